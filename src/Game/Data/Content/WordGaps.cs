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
        var text = (inText ?? "").Trim();
        var clips = ClipsOf(inAudio).GetEnumerator();
        var clip = 0;
        for (int at = 0, start = 0; at < text.Length; at++)
        {
            if (text[at] is not ('&' or '@' or '_')) continue;
            var run = text[start..at];
            start = at + 1;
            if (text[at] == '_')
            {
                yield return new TextRun(RunKind.NewLine, "", 0);
                continue;
            }
            // A run without a readable clip keeps the one before.
            if (clips.MoveNext()) clip = clips.Current ?? clip;
            yield return new TextRun(text[at] == '@' ? RunKind.Answer : RunKind.Fixed, run, clip);
        }
    }

    // Line ends are marked in newer data only, so empty pieces don't count.
    static IEnumerable<int?> ClipsOf(string? inAudio)
    {
        var audio = (inAudio ?? "").Trim();
        for (int at = 0, start = 0; at < audio.Length; at++)
        {
            var isEmpty = at == start;
            if (audio[at] == '#' ? !isEmpty : audio[at] is not ('&' or '@' or '_')) continue;
            if (!isEmpty) yield return int.TryParse(audio.AsSpan(start, at - start), NumberStyles.Integer, CultureInfo.InvariantCulture, out var id) ? id : null;
            start = at + 1;
        }
    }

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
        {
            var clips = inField.audioData.Split('%');
            return Cut(inField.textA, '%').Select((word, place) => (word, int.TryParse(clips.ElementAtOrDefault(place), CultureInfo.InvariantCulture, out var clip) ? clip : 0));
        }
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
