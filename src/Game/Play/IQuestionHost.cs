using Norvel.App;
using Norvel.Exercises;

namespace Norvel.Play;

/// <summary>
/// A system that lets questions be answered: by pupils in play, or by authors who try their questions. The controls around a question and the screens
/// after an answer work with either. Each scene with questions has one. It must come before the systems of those controls, because a new question
/// reaches the systems in their order. Results and rewards exist only in <see cref="PlayableExerciseSystem"/>.
/// </summary>
public interface IQuestionHost
{
    QuestionStage Stage { get; }

    /// <param name="isTimer">Whether the time has run out. Then an unfinished answer is judged, too, unless the question has several phases.</param>
    void VerifyAnswer(bool isTimer);
    /// <summary>Removes the answer, so that the question can be tried again.</summary>
    void RestartQuestion();
    void NextPhase();
    /// <summary>Takes the pupil's own judgement of an answer that the program can't judge.</summary>
    /// <param name="inMistakes">The number of mistakes that the answer counts as; 0 if it says the same as the author's.</param>
    void TakeOwnJudgement(int inMistakes);
    /// <summary>Goes on without judging the current question.</summary>
    void GoOn();
    /// <summary>Returns how a question was answered so far, as its lantern shows it.</summary>
    QuestionState StateOf(QuestionModel inQuestion);
    /// <summary>The number of stars, 1 to 3, that the exercise earns with the mistakes made so far.</summary>
    int Stars { get; }
    /// <summary>Leaves the question and returns to the screen from which it was opened.</summary>
    void OpenExerciseList();

    /// <summary>Returns false for every exam paper, because the program can't judge it.</summary>
    static bool IsRight(QuestionModel inQuestion, bool inIsCorrect) => inIsCorrect && !TemplatesSystem.KindOf(inQuestion).IsPaper;

    /// <summary>Returns 3 stars without a mistake, 2 with up to one mistake per question, otherwise 1.</summary>
    static int StarsFor(ExerciseModel? inExercise, int inMistakes)
    {
        var questions = Math.Max(1, inExercise?.PlayableQuestions.Count ?? 0);
        return Math.Clamp((3 * questions - inMistakes) / questions, 1, 3);
    }

    static IQuestionHost Current =>
        Application.FindSystem<IQuestionHost>() ?? throw new InvalidOperationException($"No system of the scene {GameHost.Current.Scenes.Active.Name} has questions answered");
}
