using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// A line of a text with gaps in which languages or numbers mix. Its pieces stand as the words of a plain text would:
/// "my name is" must not become "is name my" between Arabic words.
/// </summary>
sealed class MixedLine
{
    /// <summary>What is longer may go on in the next row.</summary>
    const int LongestPhrase = 24;

    readonly bool fromRight;

    /// <summary>Words of the other language that stand together are one piece.</summary>
    public List<TextRun> Runs { get; } = [];
    /// <summary>With what each of them reads, gaps as if they were filled.</summary>
    public List<(RectTransform rect, string text)> Pieces { get; } = [];

    MixedLine(bool inFromRight) => fromRight = inFromRight;

    /// <param name="inText">How the whole text reads.</param>
    /// <returns>Null for a line in which all words follow each other from that side.</returns>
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
        // Brackets and points around a whole phrase belong to the line.
        if (!inGoesOn && Runs.Count == first + 1 && !Runs[first].Text.Contains('\\')) Runs[first] = Runs[first] with { Text = Side + Runs[first].Text };
    }

    char Side => fromRight ? ArabicText.FromRight : ArabicText.FromLeft;

    // A fraction that is drawn is a number.
    static string Plain(string inText) => inText.Contains('\\') ? "1" : inText.Trim(' ', ArabicText.FromLeft, ArabicText.FromRight);

    static TextLayout Lay(string inText) => TextLayout.Create(inText, new TextStyle(20) { RightToLeft = Reading.Chapter.FromRight, IsFinished = true }, TextMode.Plain, 0);

    /// <summary>Puts the pieces of every row, which stand one after the other, into the order in which they are read.</summary>
    public void Order(float inBetween)
    {
        foreach (var row in Pieces.GroupBy(static piece => piece.rect.AnchoredPosition.Y))
        {
            var text = Side.ToString();
            var starts = new List<int>();
            foreach (var (_, word) in row)
            {
                var plain = Plain(word);
                // Signs may stand at the other end of their word.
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
