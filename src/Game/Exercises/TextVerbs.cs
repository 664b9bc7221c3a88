using Norvel.Presentation;

namespace Norvel.Exercises;

/// <summary>The texts of a question's fields, shown as their author wants them.</summary>
static class TextVerbs
{
    /// <summary>Fractions are drawn as in a schoolbook where the author has switched that on for the whole question, or the field is known to hold one.</summary>
    public static bool IsMath(this Component inPiece, QuizFieldModel? inField = null) =>
        inField?.textAHasFraction == true || inPiece.Object.GetUpwards<TemplateBase>()?.Question.useMathExpressions == true;

    public static void Show(this MultiStyleText inText, QuizFieldModel inField, LayoutType inLayout) =>
        inText.SetText(inField.textA, MultiStyleText.KindFor(inLayout, inText.IsMath(inField)), inLayout);
}
