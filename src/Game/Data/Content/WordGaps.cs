using System.Globalization;
using System.Text.RegularExpressions;

namespace Norvel.Data;

public enum RunKind { Fixed, Answer, NewLine }

/// <summary>A piece of a paragraph's text with the id of its voice clip.</summary>
public readonly record struct TextRun(RunKind Kind, string Text, int AudioId);

/// <summary>
/// Reads paragraphs with gaps: "&amp;" ends fixed text, "@" an answer, "_" a line. What no sign ends is left out.
/// The voice clips lie beside the text in the same form.
/// </summary>
public static partial class WordGaps
{
    public static IEnumerable<TextRun> Read(string? inText, string? inAudio)
    {
        var clip = 0;
        foreach (var (sign, text, own) in PiecesOf(inText, inAudio, "&@_"))
        {
            // A run without a readable clip keeps the one before.
            clip = own ?? clip;
            yield return sign == '_' ? new(RunKind.NewLine, "", 0) : new(sign == '@' ? RunKind.Answer : RunKind.Fixed, text.Trim(), clip);
        }
    }

    /// <summary>Cuts a text behind each of its signs. Whoever reads one learns here which clip belongs to which piece.</summary>
    /// <param name="inSigns">Of a list it is only one, which may be missing behind the last piece.</param>
    /// <param name="inClipSigns">What ends a clip's number, if it isn't the same.</param>
    static IEnumerable<(char sign, string text, int? clip)> PiecesOf(string? inText, string? inAudio, string inSigns, string? inClipSigns = null)
    {
        var text = inText + (inSigns.Length == 1 ? inSigns : "");
        var pieces = new List<(char sign, string text)>();
        for (int at = 0, start = 0; at < text.Length; at++)
        {
            if (!inSigns.Contains(text[at])) continue;
            pieces.Add((text[at], text[at] == '_' ? "" : text[start..at]));
            start = at + 1;
        }
        var clips = new Queue<int?>(ClipsOf(inAudio, inClipSigns ?? inSigns));
        var needed = pieces.Count(static piece => piece.text.Length > 0);
        foreach (var (sign, piece) in pieces)
        {
            if (piece.Length > 0) needed--;
            int? clip = null;
            // Some programs have written a number for an empty piece, and some none: it has one when there are more than the pieces behind it need.
            if (piece.Length > 0 || sign != '_' && clips.Count > needed) clips.TryDequeue(out clip);
            yield return (sign, piece, clip);
        }
    }

    // Line ends are marked in newer data only, so empty pieces don't count.
    static IEnumerable<int?> ClipsOf(string? inAudio, string inSigns) =>
        from piece in (inAudio ?? "").Trim().Split(inSigns.ToCharArray())
        let number = piece.TrimStart('#')
        where number.Length > 0
        select int.TryParse(number, CultureInfo.InvariantCulture, out var id) ? id : (int?)null;

    /// <summary>The words of a fixed run. A fraction and a number with thousands stay whole, and French signs stay with their word.</summary>
    public static IEnumerable<string> WordsOf(string inRun)
    {
        var run = inRun.Trim();
        return run.Contains("frac", StringComparison.Ordinal) ? [run] : LineBreaks.FirmBlanks(run).Split([' ', '\t', '\n', '\r'], StringSplitOptions.RemoveEmptyEntries);
    }

    /// <summary>The words that belong into no gap, with their clips.</summary>
    /// <param name="inIsList">They lie beside words alone, where only "#" was a sign.</param>
    public static IEnumerable<(string word, int audioId)> DecoysOf(QuizFieldModel inField, bool inIsList = false)
    {
        // An older list may hold "50%": only the clips tell the forms apart.
        if (inField.audioData.Contains('%'))
            return from piece in PiecesOf(inField.textA, inField.audioData, "%") where !string.IsNullOrWhiteSpace(piece.text) select (piece.text.Trim(), piece.clip ?? 0);
        if (inIsList) return Cut(inField.textA, '#').Select(word => (word, inField.textAVocal));
        var list = (inField.textA ?? "").Trim();
        if (list.Length > 0 && list[^1] is not ('&' or '#')) list += '&';
        return Cut(list[..(list.LastIndexOf('&') + 1)], '&').Select(word => (word, inField.textAVocal));
    }

    static string[] Cut(string? inList, char inSign) => (inList ?? "").Split(inSign, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>The first clip that a text names; 0 for none.</summary>
    public static int GetAudioID(string? inText)
    {
        foreach (Match digits in Digits().Matches(inText ?? ""))
            if (int.TryParse(digits.ValueSpan, NumberStyles.None, CultureInfo.InvariantCulture, out var id) && id >= 1) return id;
        return 0;
    }

    [GeneratedRegex(@"\d+")]
    private static partial Regex Digits();
}
