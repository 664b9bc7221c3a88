using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// A line of a text with gaps that mixes two languages, or words and numbers. Its pieces are arranged like the words of a plain text, so that "my
/// name is" doesn't become "is name my" between Arabic words.
/// </summary>
sealed class MixedLine
{
    /// <summary>Longer phrases are divided, so that they can continue in the next row.</summary>
    const int LongestPhrase = 24;

    readonly bool fromRight;

    /// <summary>The parts of the line. Neighbouring words of the other language form one part.</summary>
    public List<TextRun> Runs { get; } = [];
    /// <summary>The pieces with their texts. A gap has the text of its answer.</summary>
    public List<(RectTransform rect, string text)> Pieces { get; } = [];

    MixedLine(bool inFromRight) => fromRight = inFromRight;

    /// <returns>Null for a line whose words simply follow each other in the reading direction of the whole text.</returns>
    public static MixedLine? From(List<TextRun> inRuns, Reading inText)
    {
        var text = string.Join(' ', inRuns.Select(static run => Plain(run.Text)));
        if (!(ArabicText.HasArabic(text) ? text.Any(char.IsAsciiLetterOrDigit) || !inText.FromRight : inText.FromRight && text.Length > 0)) return null;
        var line = new MixedLine(TextVerbs.RunsFromRight(text));
        for (int from = 0, to; from < inRuns.Count; from = to)
        {
            to = from + 1;
            if (!line.IsForeign(inRuns, from) || inRuns[from].Kind == RunKind.Answer)
            {
                line.Runs.Add(inRuns[from]);
                continue;
            }
            while (line.IsForeign(inRuns, to) && inRuns[to].Kind == RunKind.Fixed) to++;
            line.AddPhrase(inRuns[from..to], line.IsForeign(inRuns, from - 1) || line.IsForeign(inRuns, to));
        }
        return line;
    }

    bool IsForeign(List<TextRun> inRuns, int inPlace) => inPlace >= 0 && inPlace < inRuns.Count
        && (fromRight ? !ArabicText.HasArabic(inRuns[inPlace].Text) && inRuns[inPlace].Text.Any(char.IsLetterOrDigit) : ArabicText.HasArabic(inRuns[inPlace].Text));

    void AddPhrase(List<TextRun> inWords, bool inGoesOn)
    {
        var first = Runs.Count;
        foreach (var word in inWords)
        {
            if (Runs.Count > first && ArabicText.StripMarks(Runs[^1].Text).Length + word.Text.Length < LongestPhrase) Runs[^1] = word with { Text = $"{Runs[^1].Text} {word.Text}" };
            else Runs.Add(word);
        }
        // The direction mark (Side) lets brackets and punctuation around a whole phrase follow the direction of the line.
        if (!inGoesOn && Runs.Count == first + 1 && !Runs[first].Text.Contains('\\')) Runs[first] = Runs[first] with { Text = Side + Runs[first].Text };
    }

    char Side => fromRight ? ArabicText.FromRight : ArabicText.FromLeft;

    // A drawn fraction counts as a number.
    static string Plain(string inText) => inText.Contains('\\') ? "1" : inText.Trim(' ', ArabicText.FromLeft, ArabicText.FromRight);

    static TextLayout Lay(string inText) => TextLayout.Create(inText, new TextStyle(20) { RightToLeft = Reading.Chapter.FromRight, IsFinished = true }, TextMode.Plain, 0);

    /// <summary>Moves the pieces of each row to where a plain text would show them. Until then, they all follow each other in one direction.</summary>
    public void Order(float inBetween)
    {
        foreach (var row in Pieces.GroupBy(static piece => piece.rect.AnchoredPosition.Y))
        {
            var text = Side.ToString();
            var starts = new List<int>();
            foreach (var (_, word) in row)
            {
                var plain = Plain(word);
                // Punctuation may be drawn at the other end of its word, so the first letter or digit determines the position.
                starts.Add(text.Length + plain.TakeWhile(static letter => !char.IsLetterOrDigit(letter)).Count() % Math.Max(1, plain.Length));
                text += plain + ' ';
            }
            var layout = Lay(text);
            var left = row.Min(static piece => piece.rect.AnchoredPosition.X - piece.rect.Width / 2);
            foreach (var (piece, _) in row.Zip(starts).OrderBy(pair => layout.RangeRects(pair.Second, pair.Second + 1).Select(static box => box.MidX).FirstOrDefault()))
            {
                piece.rect.AnchoredPosition = piece.rect.AnchoredPosition with { X = left + piece.rect.Width / 2 };
                left += piece.rect.Width + inBetween;
            }
        }
    }
}
