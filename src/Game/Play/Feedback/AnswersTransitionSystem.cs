/*
 * Links GameplaySystem, which reports a result, with the panel that draws the screens.
 * PlayAnswerTransition first lets the panel show the marked pieces, and Show picks the screen in
 * the callback. A button press comes back through the panel's Finish to OnFinishTransition, which
 * moves the game on and closes the panel.
 */
using Norvel.App;

namespace Norvel.Play.Feedback;

/// <summary>The action that follows when the pupil presses a button on a screen after an answer.</summary>
public enum TransitionAction { RestartQuestion = 0, NextExercise = 1, NextQuestion = 2, NextPhase = 3, RestartExercise = 4, ShowCorrection = 5 }

/// <summary>Chooses the screen that follows an answer, and carries out the action of the button that the pupil presses there.</summary>
public sealed class AnswersTransitionSystem : AppSystem, IAssignable
{
    static AnswersTransitionPanel Panel => Need<AnswersTransitionPanel>();
    static GameplaySystem Gameplay => Need<GameplaySystem>();

    public void Assign() => Panel.AssignPanelData();

    /// <summary>
    /// Show runs at once if no piece is marked. Otherwise it waits 0.6 seconds after a right answer
    /// or 2 after a wrong one, unless a press ends the look earlier.
    /// </summary>
    public void PlayAnswerTransition(GameResultTransitionType inType, bool inResult) => Panel.LetLook(inResult, () => Show(inType, inResult));

    static void Show(GameResultTransitionType inType, bool inResult)
    {
        switch (inType)
        {
            // Must stay above the next case: only a right result gets the exercise screen, and a
            // wrong one falls through to the question screen.
            case GameResultTransitionType.Exercise when inResult: Panel.PlayExerciseTransition(); break;
            case GameResultTransitionType.Exercise or GameResultTransitionType.Question: Panel.PlayQuestionTransition(inResult); break;
            case GameResultTransitionType.Phase: Panel.PlayPhaseTransition(); break;
            case GameResultTransitionType.Correction: Panel.PlayCorrectionTransition(); break;
            case GameResultTransitionType.Exam: Panel.PlayExamTransition(IQuestionHost.Current.Stage.Template?.HasCorrection == true); break;
            case GameResultTransitionType.SuccessMessageTransition: Panel.PlaySuccessTransition(); break;
        }
    }

    public void OnFinishTransition(TransitionAction inAction)
    {
        switch (inAction)
        {
            // With a PlayableExerciseSystem, that system ends the exercise. Without one, as when
            // authors try their questions, the next case moves on directly.
            case TransitionAction.NextExercise when GetSystem<PlayableExerciseSystem>() is { } play: play.EndExercise(); break;
            case TransitionAction.NextExercise: Gameplay.NextExercise(); break;
            case TransitionAction.NextQuestion: Gameplay.NextQuestion(); break;
            case TransitionAction.NextPhase: IQuestionHost.Current.NextPhase(); break;
            case TransitionAction.RestartExercise: Gameplay.RestartExercise(); break;
            case TransitionAction.ShowCorrection: Gameplay.ShowCorrection(true); break;
            // Takes RestartQuestion and any value without a case of its own.
            default: Gameplay.RestartQuestion(); break;
        }
        Panel.ClosePanel();
    }

    public override void ReleaseReferences() { }
}
