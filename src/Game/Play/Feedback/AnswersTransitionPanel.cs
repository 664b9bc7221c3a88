using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Play.Feedback;

/// <summary>Contains the screens that follow an answer. Only one is visible at a time, and only the first press on its buttons counts.</summary>
public sealed class AnswersTransitionPanel : AppPanel, IReadsWithChapter, IPointerClick
{
    /// <summary>Seconds in which the pupil sees the marked answer. Mistakes take longer to find.</summary>
    const float RightLookSeconds = 0.6f, WrongLookSeconds = 2;
    const float EveningSeconds = 0.3f;

    bool isChosen, isHeard;
    Action? afterLook;

    public AnswerFullTransition fullTransition = null!;
    public AnswerQuickTransition quickTransition = null!;
    public AnswerSuccessMessageTransition successMessageTransition = null!;
    public AnswerCorrectionTransition correctionTransition = null!;
    public Backdrop rightGround = null!, wrongGround = null!, eveningGround = null!;
    public Box scrim = null!;
    /// <summary>An invisible button over the whole screen. While the marked answer is shown, a press on it goes on at once.</summary>
    public Button seen = null!;

    static GameplaySystem Gameplay => Need<GameplaySystem>();
    static string? NextStars => Gameplay.CurrentExercise?.score?.nextTimeResetAt;
    // Null when authors try their questions, because their results aren't counted.
    static PlayableExerciseSystem? Results => Application.GetSystem<PlayableExerciseSystem>();

    public static AnswersTransitionPanel Build(Builder inScene)
    {
        var panel = inScene.Add<AnswersTransitionPanel>("AnswersTransition").Fill();
        panel.Canvas.Order = 8;
        var inside = panel.Inside();
        panel.scrim = inside.Box("Scrim", Ui.Look.Scrim).Fill();
        panel.seen = inside.Button("Seen", SKColors.Transparent).Fill().Hidden();
        panel.seen.TakesFocus = false;
        panel.seen.TakesEnter = true;
        panel.seen.OnClick += panel.EndLook;
        panel.rightGround = inside.Scenery(SceneryKind.Right).Hidden();
        panel.wrongGround = inside.Scenery(SceneryKind.Wrong).Hidden();
        panel.eveningGround = inside.Scenery(SceneryKind.Evening).Hidden();
        panel.quickTransition = AnswerQuickTransition.Build(inside);
        panel.successMessageTransition = AnswerSuccessMessageTransition.Build(inside);
        panel.correctionTransition = AnswerCorrectionTransition.Build(inside);
        panel.fullTransition = AnswerFullTransition.Build(inside);
        return panel;
    }

    public void AssignPanelData()
    {
        foreach (var tumbo in Object.GetAll<Figure.TumboFigure>(true)) tumbo.LookLikePet();
    }

    public void PlayExerciseTransition()
    {
        this.LeaveTrace("On Play Exercise Transition");
        var isGreen = IsOpen && rightGround.Object.Active;
        Begin(fullTransition, eveningGround);
        fullTransition.ResetStates();
        if (!isGreen)
        {
            OpenPanel(fullTransition.PlayCorrectAnimation);
            return;
        }
        // After a success message, the result appears above the green screen. Otherwise the solved question would shine through for a moment.
        rightGround.Object.Active = true;
        foreach (var part in (Component[])[eveningGround, fullTransition])
        {
            var group = part.Get<CanvasGroup>() ?? part.Object.Add<CanvasGroup>();
            group.Alpha = 0;
            group.FadeTo(1, EveningSeconds);
        }
        CallLater(nameof(EveningSeconds), () =>
        {
            rightGround.Object.Active = false;
            fullTransition.PlayCorrectAnimation();
        }, EveningSeconds);
    }

    public void PlayQuestionTransition(bool isCorrect)
    {
        this.LeaveTrace("Play Question Transition");
        Begin(quickTransition, isCorrect ? rightGround : wrongGround);
        quickTransition.PlayTransition(isCorrect, NextStars, Gameplay.IsLastQuestion, IQuestionHost.Current.Stage.IsTimeOver);
        OpenPanel();
    }

    public void PlayPhaseTransition()
    {
        this.LeaveTrace("Play Phase Transition");
        Begin(quickTransition, rightGround);
        quickTransition.PlayPhaseTransition();
        OpenPanel();
    }

    public void PlaySuccessTransition()
    {
        this.LeaveTrace("Play Success Transition");
        Begin(successMessageTransition, rightGround);
        successMessageTransition.BindData(Gameplay.CurrentQuestion!);
        successMessageTransition.PlayTransition(NextStars);
        OpenPanel();
    }

    public void PlayCorrectionTransition()
    {
        this.LeaveTrace("Play Correction Transition");
        Begin(correctionTransition, null);
        correctionTransition.PlayCorrectionTransition(false, true);
        OpenPanel();
    }

    public void PlayExamTransition(bool hasCorrection)
    {
        this.LeaveTrace("Play Exam Transition");
        Begin(correctionTransition, null);
        correctionTransition.PlayCorrectionTransition(true, hasCorrection);
        OpenPanel();
    }

    /// <summary>Lets the pupil see which pieces were right or wrong before a screen covers them. If no piece is marked, calls back at once.</summary>
    public void LetLook(bool inIsRight, Action inThen)
    {
        isHeard = false;
        if (IQuestionHost.Current.Stage.Template?.Object.GetAll<PieceDress>().Any(static piece => piece.State is PieceState.Right or PieceState.Wrong) != true)
        {
            inThen();
            return;
        }
        Begin(null, null);
        PlaySound(inIsRight);
        afterLook = inThen;
        seen.Object.Active = true;
        // Without the focus, the on-screen keyboard closes. It would cover some of the marks.
        Host.Keyboard.Focus(null);
        OpenPanelImmediately();
        CallLater(nameof(EndLook), EndLook, inIsRight ? RightLookSeconds : WrongLookSeconds);
    }

    void EndLook()
    {
        CancelCall(nameof(EndLook));
        seen.Object.Active = false;
        afterLook?.Invoke();
    }

    /// <summary>Plays the sound of a right or wrong answer, unless the pupil has heard it with the marks.</summary>
    internal void PlaySound(bool inIsRight)
    {
        if (!isHeard) AudioSystem.Play(inIsRight ? AudioList.CorrectAnswerQuick : AudioList.WrongAnswerQuick);
        isHeard = true;
    }

    void Begin(AnswerTransitionBase? inScreen, Backdrop? inGround)
    {
        isChosen = false;
        foreach (var screen in (AnswerTransitionBase[])[fullTransition, quickTransition, successMessageTransition, correctionTransition])
            if (screen != inScreen) screen.Hide();
        foreach (var ground in (Backdrop[])[rightGround, wrongGround, eveningGround]) ground.Object.Active = ground == inGround;
        // The backgrounds let presses through to the exercise. The scrim blocks them, even while it is transparent.
        scrim.Color = inGround == null && inScreen != null ? Ui.Look.Scrim : Ui.Look.Scrim.WithAlpha(0);
        inScreen?.Show();
    }

    void IPointerClick.OnPointerClick(PointerEvent inEvent) => fullTransition.FinishAnimations();

    /// <summary>Returns true for the first press on the current screen. Later presses don't count.</summary>
    internal bool Choose()
    {
        if (isChosen) return false;
        return isChosen = true;
    }

    internal void Finish(TransitionAction inAction) => Need<AnswersTransitionSystem>().OnFinishTransition(inAction);

    /// <summary>Called when the pupil closes a success message. If the answer has completed the exercise, its result follows.</summary>
    internal void CloseSuccessTransition()
    {
        if (Results?.CompletesExercise == true) PlayExerciseTransition();
        else Finish(Gameplay.IsLastQuestion ? TransitionAction.NextExercise : TransitionAction.NextQuestion);
    }
}
