using Norvel.App;
using Norvel.Exercises;
using Norvel.Play.Hud;
using Norvel.Play.OwnJudgement;
using Norvel.Play.Situation;
using Norvel.Play.Zoom;
using Norvel.Ui;

namespace Norvel.Play;

/// <summary>Shows each pupil every exercise kind once. A hand plays it while the exercise is locked; after a moment the pupil may take over.</summary>
public sealed class TemplatesTutorialSystem : AppSystem, IPlay
{
    const float SkipDelay = 2;

    HashSet<int>? completedTutorialIds;
    string tutorialKey = "";
    Canvas? indicatorCanvas;
    Routine? skipDelay;
    int templateId;

    public HandIndicator handIndicator = null!;

    public bool IsPlaying { get; private set; }
    public bool CanSkipTutorial { get; private set; }
    /// <summary>True while the pupil is shown how to use a situation.</summary>
    public bool IsSituationTutorialPlaying { get; set; }

    public HandIndicator Hand => handIndicator;
    public float QuestionDelta => PlayClock.QuestionDelta;

    static PlayableExercisePanel? Panel => GetPanel<PlayableExercisePanel>();

    public override void Initialize()
    {
        base.Initialize();
        handIndicator = HandIndicator.Build(this.Inside());
        handIndicator.Initialize(false);
        if (Application.Section == AppSection.Editor) return;
        tutorialKey = Application.GetPlayerModel()!.playerPrefKeys.templateTutorialKey;
        completedTutorialIds = [.. Host.Settings.ReadList<int>(tutorialKey)];
    }

    public bool Precedes(QuestionModel inQuestion) => InGameSituationSystem.Precedes(inQuestion);

    public void LeadOut(bool inLeavesExercise)
    {
        if (Application.Panels.OfType<InGameHUDPanel>().FirstOrDefault() is { } surround) surround.returnButton.IsWayOut = inLeavesExercise;
    }

    public void Zoom(Picture inPicture) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.ImagesZoom, () => Need<ImageZoomPanel>().ZoomOnPicture(inPicture));

    /// <summary>Returns true when the tutorial with this id needn't be shown, for example because the pupil has completed it.</summary>
    public bool CanPassTutorial(int templateId) =>
        completedTutorialIds?.Contains(templateId) != false || IScriptRunner.Current is { SkipsTutorials: true };

    public void StartTutorial(QuestionModel inExercise)
    {
        IsPlaying = true;
        CanSkipTutorial = false;
        templateId = inExercise.templateId;
        Panel?.EnableTutorialEffect();
        skipDelay?.Stop();
        skipDelay = CallLater(nameof(SkipDelay), () =>
        {
            CanSkipTutorial = true;
            Panel?.AllowSkip();
        }, SkipDelay);
    }

    /// <summary>Ends the tutorial because the pupil takes over, and never shows it again. A press that comes too early is ignored.</summary>
    public void StopTutorial()
    {
        if (!CanSkipTutorial || !IsPlaying) return;
        Remember(templateId);
        EndTutorial();
    }

    /// <summary>Ends the tutorial about judging one's own answer, and never shows it again.</summary>
    public void StopManualAnswerTutorial()
    {
        Remember(ManualAnswerSystem.ManualAnswerId);
        ResetIndicator();
    }

    /// <summary>Ends the tutorial about situations, and never shows it again.</summary>
    public void StopSituationTutorial()
    {
        Remember(InGameSituationSystem.SituationId);
        IsSituationTutorialPlaying = false;
        ResetIndicator();
    }

    void Remember(int inTutorial)
    {
        completedTutorialIds?.Add(inTutorial);
        if (completedTutorialIds != null && tutorialKey.Length > 0) Host.Settings.Set(tutorialKey, Json.WriteList(completedTutorialIds));
    }

    /// <summary>Stops the hand. If the question was closed before the pupil took over, the tutorial is shown again next time.</summary>
    public void EndTutorial()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        skipDelay?.Stop();
        ResetIndicator();
        Panel?.DisableTutorialEffect();
        // The Tab key then begins at the question, and not at the buttons around it.
        Host.Keyboard.ForgetFocus();
    }

    public void SetIndicatorParent(Component inParent)
    {
        handIndicator.Object.SetParent(inParent.Object, true);
        handIndicator.Rect.LocalPosition = default;
    }

    public void MoveAnimation(List<HandPosition> positions) => handIndicator.MoveTo(positions, true);

    public void OverrideIndicatorOrder(int sortOrder)
    {
        handIndicator.Object.Active = true;
        indicatorCanvas ??= handIndicator.Object.Add<Canvas>();
        indicatorCanvas.Enabled = true;
        indicatorCanvas.Order = sortOrder;
    }

    public void ResetIndicator()
    {
        handIndicator.StopAnimation(false);
        handIndicator.Object.SetParent(Object);
        if (indicatorCanvas != null) indicatorCanvas.Order = null;
    }

    public override void ReleaseReferences() => completedTutorialIds = null;
}
