using System.Globalization;
using System.Text.RegularExpressions;

namespace Norvel.Data;

public enum RunKind { Fixed, Answer, NewLine }

/// <summary>A piece of a paragraph's text with the id of its voice clip.</summary>
public readonly record struct TextRun(RunKind Kind, string Text, int AudioId);

/// <summary>
/// Reads paragraphs with gaps. "&amp;" ends a fixed text, "@" an answer, and "_" a line; text after the last
/// of these signs is left out. The ids of the voice clips are stored beside the text, in the same form.
/// </summary>
public static partial class WordGaps
{
    public static IEnumerable<TextRun> Read(string? inText, string? inAudio)
    {
        var clip = 0;
        foreach (var (sign, text, own) in PiecesOf(inText, inAudio, "&@_"))
        {
            // A piece without a readable clip id uses the clip of the piece before.
            clip = own ?? clip;
            yield return sign == '_' ? new(RunKind.NewLine, "", 0) : new(sign == '@' ? RunKind.Answer : RunKind.Fixed, text.Trim(), clip);
        }
    }

    /// <summary>Splits a text after each separator, and returns the voice clip of each piece with it.</summary>
    /// <param name="inSigns">The separators. A list has only one, which may be missing after the last piece.</param>
    /// <param name="inClipSigns">The separators of the clip ids, if they are different.</param>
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
            // Some programs have stored a clip id for an empty piece, others haven't.
            // An empty piece has one if more ids are left than the later pieces need.
            if (piece.Length > 0 || sign != '_' && clips.Count > needed) clips.TryDequeue(out clip);
            yield return (sign, piece, clip);
        }
    }

    // A line end has a separator but no clip id, so Split returns an empty piece there. It is skipped.
    static IEnumerable<int?> ClipsOf(string? inAudio, string inSigns) =>
        from piece in (inAudio ?? "").Trim().Split(inSigns.ToCharArray())
        let number = piece.TrimStart('#')
        where number.Length > 0
        select int.TryParse(number, CultureInfo.InvariantCulture, out var id) ? id : (int?)null;

    /// <summary>Returns the words of a fixed text. Fractions and long numbers stay whole, and French punctuation stays with its word.</summary>
    public static IEnumerable<string> WordsOf(string inRun) => Words().Matches(LineBreaks.FirmBlanks(inRun)).Select(static word => word.Value);

    /// <summary>Returns the wrong words, which fit into no gap, with their clips.</summary>
    /// <param name="inIsList">True for the wrong words of a sentence that pupils build. In older content, "#" is their only separator.</param>
    public static IEnumerable<(string word, int audioId)> DecoysOf(QuizFieldModel inField, bool inIsList = false)
    {
        // An older list may contain a text such as "50%", so only the clip ids show which form it has.
        if (inField.audioData.Contains('%'))
            return from piece in PiecesOf(inField.textA, inField.audioData, "%") where !string.IsNullOrWhiteSpace(piece.text) select (piece.text.Trim(), piece.clip ?? 0);
        if (inIsList) return Cut(inField.textA, '#').Select(word => (word, inField.textAVocal));
        var list = (inField.textA ?? "").Trim();
        if (list.Length > 0 && list[^1] is not ('&' or '#')) list += '&';
        return Cut(list[..(list.LastIndexOf('&') + 1)], '&').Select(word => (word, inField.textAVocal));
    }

    static string[] Cut(string? inList, char inSign) => (inList ?? "").Split(inSign, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);

    /// <summary>Returns the first clip id in a text; 0 for none.</summary>
    public static int GetAudioID(string? inText)
    {
        foreach (Match digits in Digits().Matches(inText ?? ""))
            if (int.TryParse(digits.ValueSpan, NumberStyles.None, CultureInfo.InvariantCulture, out var id) && id >= 1) return id;
        return 0;
    }

    // A fraction is stored as "\frac {3} {4}", or in texts that are read from the right as "{4} {3} \frac". A whole number before it belongs to it.
    const string Braces = @"\{(?:[^{}]|\{[^{}]*\})*\}", Fraction = $@"(?:\d+\s+)?(?:\\frac\s*{Braces}\s*{Braces}|{Braces}\s*{Braces}\s*\\frac)";
    // Between a fraction and a number, the signs - + * x belong to one calculation with them.
    const string Sign = @"(?:(?<=\}|\\frac)\s+[-+*x]\s+(?=[\d\\{])|(?<=\d)\s+[-+*x]\s+(?=[\\{]))";

    [GeneratedRegex($@"(?:{Fraction}|{Sign}|[^ \t\n\r])+")]
    private static partial Regex Words();

    [GeneratedRegex(@"\d+")]
    private static partial Regex Digits();
}
