/*
 * Feeds the sorting base with the usable text fields of a question, as pieces that stay square
 * because HasNames keeps its default of false.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>Pupils put numbers in order.</summary>
public sealed class SortingNumbersTemplate : SortingTemplate<DragNumberBlock>
{
    protected override IEnumerable<QuizFieldModel> Sorted => NumbersOf(Question);
    protected override BlockName PieceName => BlockName.DragNumber;

    /// <summary>
    /// Missing and Sorted share this filter, so the check counts exactly the fields that become
    /// pieces.
    /// </summary>
    static IEnumerable<QuizFieldModel> NumbersOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.Text).Where(static field => field.SaysA);

    public static string? Missing(QuestionModel inQuestion) => NumbersOf(inQuestion).Count() < 2 ? "Write at least two numbers to sort." : null;

    public static SortingNumbersTemplate Build(Builder inParent) => Build<SortingNumbersTemplate>(inParent);
}
