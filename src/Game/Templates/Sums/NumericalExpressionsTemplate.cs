/*
 * Shows a question's calculations below each other, with fields for the parts that pupils type.
 * SumsOf reads them from the question: a parent field is the heading, and its child fields are the
 * parts. Build makes a block for each and collects its fields in answers. GenerateCompleted then
 * needs these blocks to share out the height and align them. Missing reads through SumsOf as well,
 * so it checks the same calculations that Build shows.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Calculations in which pupils type the missing numbers or signs.</summary>
public sealed class NumericalExpressionsTemplate : TypingTemplate
{
    /// <summary>
    /// Up to two calculations get high rows. From three on, the rows are low and have a column for
    /// titles.
    /// </summary>
    const int Parts = 5, MostHighRows = 2;
    const float HighRow = 227, LowRow = 144, Gap = 30, LowGap = 16, WidestTitle = 600;

    readonly List<ExpressionBlock> expressions = [];

    public CustomGridLayout mainHolder = null!;

    public static NumericalExpressionsTemplate Build(Builder inParent)
    {
        var template = inParent.Template<NumericalExpressionsTemplate>();
        template.mainHolder = template.Area.Inside().Add<CustomGridLayout>("Sums").Fill();
        return template;
    }

    /// <summary>Returns the calculations that aren't empty and have a field for each part. Only the field for the unit may be missing.</summary>
    static IEnumerable<(QuizFieldModel heading, List<ExpressionData> parts)> SumsOf(QuestionModel inQuestion) =>
        from heading in inQuestion.Fields
        where heading.isParent
        let parts = PartsOf(inQuestion, heading)
        where parts.Count == Parts && parts.Exists(static part => !part.IsMissing)
        select (heading, parts);

    static List<ExpressionData> PartsOf(QuestionModel inQuestion, QuizFieldModel inHeading)
    {
        var parts = inQuestion.Fields.FindAll(field => field.isChild && field.parentId == inHeading.id).ConvertAll(static field => new ExpressionData(field.textA ?? "", field.toggleA));
        // Many calculations have no unit, and no field for it.
        if (parts.Count == Parts - 1) parts.Add(new("", false));
        // Four fields have become five parts here. With three or six fields the count doesn't
        // match, and SumsOf leaves the calculation out.
        return parts;
    }

    /// <summary>
    /// The order matters: without a calculation the second condition would hold as well and give a
    /// misleading message.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        !SumsOf(inQuestion).Any() ? "Write a calculation: two numbers, their sign and the result."
        : !SumsOf(inQuestion).Any(static sum => sum.parts.Exists(static part => part.IsTyped)) ? "Everything is given: switch on “Pupils write this” at a number or a sign." : null;

    protected override void Build()
    {
        // Blocks of an earlier question would otherwise be judged and laid out with the new ones.
        expressions.Clear();
        foreach (var (heading, parts) in SumsOf(Question)) BuildExpression(heading, parts);
    }

    void BuildExpression(QuizFieldModel inParent, List<ExpressionData> inParts)
    {
        var expression = Take<ExpressionBlock>(BlockName.ExpressionBlock, mainHolder);
        expression.Initialize(inParent, inParts);
        AddVoice(inParent.textAVocal, expression.audioAnimations);
        expressions.Add(expression);
        answers.AddRange(expression.Answers);
    }

    public override void GenerateCompleted()
    {
        var room = Area.Rect.Size;
        var isHigh = expressions.Count <= MostHighRows;
        var gap = isHigh ? Gap : LowGap;
        // Shares the height that remains after the gaps. In a room 600 high, five calculations get
        // (600 - 4 * 16) / 5 = 107.2 each, while two would have 285 and are held at 227. There
        // must be at least one calculation, because Max and Min below throw on an empty list.
        var height = MathF.Min(isHigh ? HighRow : LowRow, (room.Y - (expressions.Count - 1) * gap) / expressions.Count);
        // All low rows get the same title width, that of the widest title up to 600, so that their
        // calculations line up.
        var title = isHigh ? 0 : MathF.Min(WidestTitle, expressions.Max(static expression => expression.TitleWidth));
        foreach (var expression in expressions) expression.InitializeElements(new Vector2(room.X, height), title);
        // The longest calculation stands in the middle, and the others begin at the same place.
        var middle = expressions.Min(static expression => expression.Middle);
        // The smallest Middle is known only after all blocks have been asked, so this needs a loop
        // of its own.
        foreach (var expression in expressions) expression.Indent(middle);
        mainHolder.spacing = new Vector2(0, gap);
        mainHolder.alignment = Alignment.MiddleCenter;
        mainHolder.UpdateLayout();
    }

    /// <summary>
    /// One wrong block makes the whole answer wrong. TrueForAll would also be true for an empty
    /// list.
    /// </summary>
    public override bool GetResult() => expressions.TrueForAll(static expression => expression.IsCorrect());
    public override bool IsFinished() => expressions.TrueForAll(static expression => expression.IsFinished());

    /// <summary>Any number or sign would make the calculation false, or give its answer away.</summary>
    protected override string SampleFor(IEnumerable<TypedAnswer> inFields) => "…";

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var expression in expressions) expression.SetColor();
    }
}
