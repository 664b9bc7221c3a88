/*
 * Shows the verdict on an answer or a finished phase, with one button that leads on.
 * PlayTransition and PlayPhaseTransition store the next step in transitionType and start the
 * celebration. A tap runs CloseTransition, which lets the celebration leave and only then gives
 * the stored step to the panel.
 */
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>The screen after a question. It tells the pupil whether the answer was right, and leads on.</summary>
public sealed class AnswerQuickTransition : AnswerTransitionBase
{
    const float LeaveSeconds = 0.65f;

    /// <summary>
    /// Must keep its value until the celebration has left, because the callback in CloseTransition
    /// reads it only then.
    /// </summary>
    TransitionAction transitionType;

    public Celebration celebration = null!;
    public ResultButton continueButton = null!, againButton = null!;
    public ResetCountdown remainingTime = null!;

    public static AnswerQuickTransition Build(Builder inInside)
    {
        var screen = inInside.Add<AnswerQuickTransition>("Quick").Fill().Hidden();
        var (inside, reading) = (screen.Inside(), Reading.Chapter);
        screen.celebration = Celebration.Build(inside);
        screen.continueButton = ResultButton.Build(inside, "Continue", "FeedbackContinue", Look.Primary, reading.Onward, 540, inSize: Look.Huge).At(Anchor.Bottom, 0, 36);
        screen.againButton = ResultButton.Build(inside, "TryAgain", "FeedbackTryAgain", Look.Primary, "retry", 540, true, Look.Huge).At(Anchor.Bottom, 0, 36);
        screen.remainingTime = ResetCountdown.Build(inside).At(reading, Anchor.LowerRight, -124, 44);
        screen.continueButton.InnerButton.OnClick += screen.CloseTransition;
        screen.againButton.InnerButton.OnClick += screen.CloseTransition;
        return screen;
    }

    /// <param name="nextTimeResetAt">When the exercise can earn stars again; empty if it can now.</param>
    /// <param name="isTimeOver">Whether the answer was judged because its time had run out.</param>
    public void PlayTransition(bool isCorrect, string? nextTimeResetAt, bool isLastQuestion, bool isTimeOver)
    {
        // A wrong answer always repeats the question, even the last one. A right answer leads to
        // the next question, or after the last question to the next exercise.
        transitionType = !isCorrect ? TransitionAction.RestartQuestion : isLastQuestion ? TransitionAction.NextExercise : TransitionAction.NextQuestion;
        Play(isCorrect, isTimeOver);
        // After a wrong answer the pupil tries again at once, so no time is passed on.
        remainingTime.Play(isCorrect ? nextTimeResetAt : null);
    }

    public void PlayPhaseTransition()
    {
        transitionType = TransitionAction.NextPhase;
        Play(true);
        remainingTime.Play(null);
    }

    void Play(bool inIsRight, bool inIsTimeOver = false)
    {
        Panel.PlaySound(inIsRight);
        celebration.Play(inIsRight, inIsTimeOver);
        // Both buttons lie in the same place, so the one that doesn't fit the verdict has to be
        // hidden.
        var (button, other) = inIsRight ? (continueButton, againButton) : (againButton, continueButton);
        other.Object.Active = false;
        button.Object.Active = true;
        button.ResetState();
        button.PlayAnimation(true);
    }

    void CloseTransition()
    {
        // Until the panel accepts the choice nothing is changed, so a refused tap leaves the
        // screen as it is.
        if (!Panel.Choose()) return;
        continueButton.ResetState();
        againButton.ResetState();
        remainingTime.Play(null);
        celebration.Leave(LeaveSeconds, () => Panel.Finish(transitionType));
    }
}
