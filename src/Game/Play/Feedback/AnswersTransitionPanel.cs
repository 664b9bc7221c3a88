using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Play.Feedback;

/// <summary>The stage of the screens that follow an answer. One is seen at a time, and one press ends it.</summary>
public sealed class AnswersTransitionPanel : AppPanel, IReadsWithChapter, IPointerClick
{
    const float LookSeconds = 2;

    bool isChosen;
    Action? afterLook;

    public AnswerFullTransition fullTransition = null!;
    public AnswerQuickTransition quickTransition = null!;
    public AnswerSuccessMessageTransition successMessageTransition = null!;
    public AnswerCorrectionTransition correctionTransition = null!;
    public Backdrop rightGround = null!, wrongGround = null!, eveningGround = null!;
    public Box scrim = null!;
    /// <summary>All of the screen, for whoever has seen enough of the marks.</summary>
    public Button seen = null!;

    static GameplaySystem Gameplay => Need<GameplaySystem>();
    static string? NextStars => Gameplay.CurrentExercise?.score?.nextTimeResetAt;
    // Nobody counts when authors try their questions.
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
        Begin(fullTransition, eveningGround);
        fullTransition.ResetStates();
        OpenPanel(fullTransition.PlayCorrectAnimation);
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

    /// <summary>What was right and what wasn't is seen before anything covers it. Where nothing is marked there is nothing to look at.</summary>
    public void LetLook(Action inThen)
    {
        if (IQuestionHost.Current.Stage.Template?.Object.GetAll<PieceDress>().Any(static piece => piece.State is PieceState.Right or PieceState.Wrong) != true)
        {
            inThen();
            return;
        }
        Begin(null, null);
        afterLook = inThen;
        seen.Object.Active = true;
        // Its keyboard would cover some.
        Host.Input.Focus(null);
        OpenPanelImmediately();
        CallLater(nameof(EndLook), EndLook, LookSeconds);
    }

    void EndLook()
    {
        CancelCall(nameof(EndLook));
        seen.Object.Active = false;
        afterLook?.Invoke();
    }

    void Begin(AnswerTransitionBase? inScreen, Backdrop? inGround)
    {
        isChosen = false;
        foreach (var screen in (AnswerTransitionBase[])[fullTransition, quickTransition, successMessageTransition, correctionTransition])
            if (screen != inScreen) screen.Hide();
        foreach (var ground in (Backdrop[])[rightGround, wrongGround, eveningGround]) ground.Object.Active = ground == inGround;
        // The grounds take no taps: this does, seen or not.
        scrim.Color = inGround == null && inScreen != null ? Ui.Look.Scrim : Ui.Look.Scrim.WithAlpha(0);
        inScreen?.Show();
    }

    void IPointerClick.OnPointerClick(PointerEvent inEvent) => fullTransition.FinishAnimations();

    /// <summary>Whether this is the first press on the screen that is shown; only that one counts.</summary>
    internal bool Choose()
    {
        if (isChosen) return false;
        return isChosen = true;
    }

    internal void Finish(TransitionAction inAction) => Need<AnswersTransitionSystem>().OnFinishTransition(inAction);

    /// <summary>The message of the last question is followed by the result, where there is one.</summary>
    internal void CloseSuccessTransition()
    {
        if (Results?.CompletesExercise == true) PlayExerciseTransition();
        else Finish(Gameplay.IsLastQuestion ? TransitionAction.NextExercise : TransitionAction.NextQuestion);
    }
}
