using Norvel.Data;

namespace Norvel.Editor.Chapter;

/// <summary>How messages name an exercise or a question: by its place in the list, and by the first words that its author knows there. Ask before anything changes: by the time that it is read, both may be others.</summary>
static class NameInList
{
    /// <param name="inQuestion">Nothing for the whole exercise.</param>
    /// <param name="inOwnText">What its author has made of the main question last, where that isn't in the record.</param>
    public static string Of(ExerciseModel inExercise, QuestionModel? inQuestion = null, string? inOwnText = null)
    {
        var place = inQuestion == null ? $"{ArabicText.FromLeft}{GroupQuestionButton.NameOf(inExercise)}" : GroupQuestionButton.PlaceOf(inExercise, inExercise.Questions.IndexOf(inQuestion));
        var words = (inQuestion == null ? inExercise.Questions : [inQuestion]).SelectMany(WordsIn).Prepend(inOwnText).FirstOrDefault(static text => !string.IsNullOrWhiteSpace(text));
        return words == null ? place : $"{place} {Quotation.Of(words)}";
    }

    /// <summary>As they are read; what is said after the answer comes last.</summary>
    static IEnumerable<string?> WordsIn(QuestionModel inQuestion) =>
        [inQuestion.mainQuestion, inQuestion.subQuestion, .. inQuestion.Fields.SelectMany(static field => (string[])[field.WordsIn("textA"), field.WordsIn("textB")]), inQuestion.successMessage];
}
