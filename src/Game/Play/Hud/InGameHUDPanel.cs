/*
 * Connects the buttons around the question card to the systems that act on them, and decides what
 * a press on the large button does. On a question change, InGameHUDSystem calls UpdateVisuals and
 * then EnableInput. UpdateVisuals fills the banner and lets UpdateValidationButton choose the mode
 * of the large button. ValidateAnswer later reads that mode through IsSkip and IsPdf, so the mode
 * must be set before a press can be handled correctly.
 */
using Norvel.App;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Play.List;
using Norvel.Play.Situation;
using Norvel.Play.Zoom;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Play.Hud;

/// <summary>The controls around the question card, such as the large button, the exercise's badge, and the buttons for leaving and zooming.</summary>
public sealed partial class InGameHUDPanel : AppPanel, IReadsWithChapter, IChatEntry
{
    NotificationsButtonAnimation? chat;
    /// <summary>
    /// Blocks presses on the large button, but not a call from the timer.
    /// </summary>
    bool isInputOff;

    public ValidationButton validate = null!;
    public ExerciseBanner exerciseBanner = null!;
    public Button exercisesList = null!, returnButton = null!, situationButton = null!, zoomBtn = null!, contactBtn = null!, settingsBtn = null!;

    static GameplaySystem Gameplay => Need<GameplaySystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        exercisesList.OnClick += OpenExercisesList;
        // This overload passes skip as false, so a pupil with unfinished exercises is asked before
        // leaving.
        returnButton.OnClick += () => Need<InGameControlPanel>().ReturnToSubjects();
        situationButton.OnClick += OnClickSituationButton;
        zoomBtn.OnClick += OnStartZoom;
        chat = NotificationsButtonAnimation.Of(contactBtn, OpenContactPanel);
        settingsBtn.OnClick += OpenSettings;
        if (Application.Section == AppSection.Editor) CloseGap();
        validate.Initialize();
        validate.OnValidateClick += ValidateAnswer;
    }

    protected override void OnEnabled()
    {
        Host.Display.OnResized += PlaceSettings;
        // The window may have been resized while the panel was disabled and not subscribed, so the
        // position is worked out again here.
        PlaceSettings();
    }

    protected override void OnDisabled() => Host.Display.OnResized -= PlaceSettings;

    public void Assign() => validate.Assign();

    /// <summary>
    /// The badge exists only after Initialize, and a count that arrives earlier is dropped.
    /// </summary>
    public void UpdateNotificationsChatSupport(int inCount) => chat?.SetNotifications(inCount);

    /// <param name="forceSkipBtn">Whether the large button leads on without checking.</param>
    public void UpdateVisuals(bool forceSkipBtn)
    {
        if (Gameplay.CurrentExercise is not { } exercise) return;
        exerciseBanner.BindData(exercise, Application.Section == AppSection.Editor);
        situationButton.Object.Active = Gameplay.CurrentQuestion is { HasSituation: true };
        UpdateValidationButton(forceSkipBtn);
        if (!IsOpen) OpenPanel();
    }

    public void UpdateValidationButton(bool forceSkipBtn)
    {
        if (Gameplay.CurrentQuestion is not { } question) return;
        validate.Reset();
        var kind = Exercises.TemplatesSystem.KindOf(question);
        var isSolved = question.state == QuestionState.Correct;
        if (isSolved) Gameplay.ShowCorrection(false);
        // The order of the cases matters: a solved exam paper gets the skip button, not the exam
        // text. ComesAgain is only looked up when forceSkipBtn is true, so a question that is
        // merely solved passes false.
        if (IQuestionHost.Current.Stage.IsBroken || forceSkipBtn || isSolved || kind.verificationType == TemplateVerificationType.Skip)
            validate.SetButtonAsSkip(forceSkipBtn && GetSystem<PlayableExerciseSystem>()?.ComesAgain == true);
        else if (kind.IsPaper) validate.SetDefaultExamText();
        else validate.SetValidationType(question, kind.isRightOnceRead);
    }

    public void ValidateAnswer(bool isTimer)
    {
        // The button does nothing while a question is loading.
        if (isInputOff && !isTimer || !IQuestionHost.Current.Stage.IsShown) return;
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        if (isTimer) CloseCloserLooks();
        if (validate.IsSkip)
        {
            // One press goes on by one question only. The next question enables the button again.
            DisableInput();
            // Input is disabled before this call, because a question change raised within it would
            // end in EnableInput. In the reverse order the button would stay locked on the new
            // question.
            IQuestionHost.Current.GoOn();
            return;
        }
        if (validate.IsPdf)
        {
            Gameplay.RestartQuestion();
            validate.SetButtonAsCorrectionExam();
            return;
        }
        // Reached only when the button neither skips nor restarts an exam paper.
        IQuestionHost.Current.VerifyAnswer(isTimer);
    }

    /// <summary>Closes the situation, the enlarged picture and the zoomed question. Called when the time is up or the pupil leaves.</summary>
    public static void CloseCloserLooks()
    {
        InGameSituationSystem.Close();
        ImageZoomPanel.Close();
        Application.GetSystem<ZoomSystem>()?.ExitZoomMode();
    }

    static void OnClickSituationButton()
    {
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        Need<InGameSituationSystem>().DisplayPanel();
    }

    static void OpenContactPanel()
    {
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        ContactusChatSupportPanel.Open();
    }

    static void OpenSettings()
    {
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        ChatSupportButton.OpenAppSettings();
    }

    static void OnStartZoom()
    {
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        Need<ZoomSystem>().EnterZoomMode();
    }

    public void OpenExercisesList()
    {
        if (!IsOpen) return;
        Need<VirtualKeyboardSystem>().CloseKeyboardDialog();
        var scores = Application.GetSystem<ScoreSubmitSystem>();
        scores?.StopTimer();
        if (scores != null) scores.AutoSave = false;
        IQuestionHost.Current.Stage.Template?.StopAudioSource();
        if (Application.GetSystem<PlayableExerciseSystem>() is { } results)
        {
            // The result of the current exercise is updated first, so that UpdateScore runs after
            // it.
            results.UpdateCurrentExerciseScore();
            scores?.UpdateScore();
        }
        // Pausing keeps the elapsed time, which StopTimer would clear. With 20 of 60 seconds used,
        // ContinueTimer goes on with 40 left.
        Need<InGameHUDSystem>().PauseTimer();
        Need<InGameHUDSystem>().OpenExerciseList();
        AudioSystem.StopAudio();
    }

    public void EnableInput() => isInputOff = false;
    public void DisableInput() => isInputOff = true;
}
