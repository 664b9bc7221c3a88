using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Templates;

/// <summary>Numbers to put in order.</summary>
public sealed class SortingNumbersTemplate : SortingTemplate<DragNumberBlock>
{
    protected override IEnumerable<QuizFieldModel> Sorted => NumbersOf(Question);
    protected override BlockName PieceName => BlockName.DragNumber;

    static IEnumerable<QuizFieldModel> NumbersOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.Text).Where(static field => field.SaysA);

    public static string? Missing(QuestionModel inQuestion) => NumbersOf(inQuestion).Count() < 2 ? "Write at least two numbers to sort." : OutOfOrder(inQuestion);

    /// <summary>Pupils go by the size of the numbers, and their places by what the author wrote.</summary>
    static string? OutOfOrder(QuestionModel inQuestion)
    {
        var numbers = NumbersOf(inQuestion).Select(field => (field.textA, value: TypedText.Number(field.textA, (ContentLanguage)inQuestion.languageId))).ToList();
        var steps = numbers.Zip(numbers.Skip(1)).Where(static step => step.First.value != step.Second.value).ToLookup(static step => step.First.value < step.Second.value);
        if (numbers.Exists(static number => number.value == null) || !steps[true].Any() || !steps[false].Any()) return null;
        var (first, second) = steps[steps[true].Count() < steps[false].Count()].First();
        return $"“{first.textA}” stands before “{second.textA}”: write them from the smallest to the largest, or the other way round.";
    }

    public static SortingNumbersTemplate Build(Builder inParent) => Build<SortingNumbersTemplate>(inParent);
}
