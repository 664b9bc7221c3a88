using Norvel.App;
using Norvel.Exercises;

namespace Norvel.Play;

/// <summary>
/// Whoever has questions answered: the pupil's play, or authors who try theirs. What stands around a question and what follows
/// an answer ask nobody else. The scene has one such system; it stands before those that surround the question, for questions
/// change in the order of the systems. What a pupil earns is no matter of this: see <see cref="PlayableExerciseSystem"/>.
/// </summary>
public interface IQuestionHost
{
    QuestionStage Stage { get; }

    /// <param name="isTimer">The time for the answer is over: it counts as it is.</param>
    void VerifyAnswer(bool isTimer);
    /// <summary>Another try.</summary>
    void RestartQuestion();
    void NextPhase();
    /// <summary>The pupil has compared an answer that no program can judge.</summary>
    /// <param name="inMistakes">None when it says the same.</param>
    void TakeOwnJudgement(int inMistakes);
    /// <summary>Leads on from a question with nothing to judge.</summary>
    void GoOn();
    /// <summary>How a question was answered so far: its lantern shows it.</summary>
    QuestionState StateOf(QuestionModel inQuestion);
    /// <summary>What the exercise has brought, 1 to 3.</summary>
    int Stars { get; }
    /// <summary>Leaves the question for the list that it was chosen from.</summary>
    void OpenExerciseList();

    /// <summary>Nobody judges an exam paper.</summary>
    static bool IsRight(QuestionModel inQuestion, bool inIsCorrect) => inIsCorrect && !TemplatesSystem.KindOf(inQuestion).IsPaper;

    /// <summary>Three without a mistake, two with up to one mistake for each question, else one.</summary>
    static int StarsFor(ExerciseModel? inExercise, int inMistakes)
    {
        var questions = Math.Max(1, inExercise?.PlayableQuestions.Count ?? 0);
        return Math.Clamp((3 * questions - inMistakes) / questions, 1, 3);
    }

    static IQuestionHost Current =>
        Application.FindSystem<IQuestionHost>() ?? throw new InvalidOperationException($"No system of the scene {GameHost.Current.Scenes.Active.Name} has questions answered");
}
