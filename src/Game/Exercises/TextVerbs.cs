using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Decides in which direction the texts of a question are arranged, and how their fractions are drawn.</summary>
static class TextVerbs
{
    public static bool RunsFromRight(string inSentence) =>
        TextLayout.Create(inSentence, new TextStyle(20) { RightToLeft = Reading.Chapter.FromRight, IsFinished = true }, TextMode.Math, 0).RightToLeft;

    /// <summary>Returns the direction in which the pieces of a text are arranged: that of the text's language, and for sums that of the chapter.</summary>
    public static Reading ReadingOf(IEnumerable<string> inPieces) => new(RunsFromRight(string.Join(' ', inPieces)));

    /// <summary>Like the other overload, for a text of several lines. If their directions differ, the text is arranged in that of the chapter.</summary>
    public static Reading ReadingOf(IEnumerable<TextRun> inText)
    {
        var lines = string.Join(' ', inText.Select(static run => run.Kind == RunKind.NewLine ? "\n" : run.Text)).Split('\n').Where(static line => line.Any(char.IsLetter)).ToList();
        return lines.Select(RunsFromRight).Distinct().Count() == 1 ? new(RunsFromRight(lines[0])) : Reading.Chapter;
    }

    /// <summary>Returns the direction in which the letters of a word are arranged. A number, such as 2025, always runs from the left.</summary>
    public static Reading ReadingOfWord(IEnumerable<string> inLetters) => new(string.Concat(inLetters) is var word && word.Any(char.IsLetter) && RunsFromRight(word));

    /// <summary>
    /// Returns a function that prepares a word of the sentence for a piece of its own. It adds a direction mark, which puts punctuation on the side
    /// where the sentence continues, whatever the script of the word is.
    /// </summary>
    public static Func<string, string> Pieces(IEnumerable<string> inSentence)
    {
        var sentence = string.Join(' ', inSentence);
        if (!Reading.Chapter.FromRight && !ArabicText.HasArabic(sentence)) return static word => word;
        var side = RunsFromRight(sentence) ? ArabicText.FromRight : ArabicText.FromLeft;
        return word => word.Contains('\\') ? word : side + word;
    }

    /// <summary>Whether fractions are drawn as in a schoolbook, because the whole question asks for it or because the field contains one.</summary>
    public static bool IsMath(this Component inPiece, QuizFieldModel? inField = null) =>
        inField?.textAHasFraction == true || inPiece.Object.GetUpwards<TemplateBase>()?.Question.IsMath == true;

    public static void Show(this MultiStyleText inText, QuizFieldModel inField, LayoutType inLayout) =>
        inText.SetText(inField.textA, MultiStyleText.KindFor(inLayout, inText.IsMath(inField)), inLayout);
}
