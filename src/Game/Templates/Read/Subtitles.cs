using System.Globalization;
using System.Text;
using System.Text.RegularExpressions;
using System.Text.Unicode;

namespace Norvel.Templates;

/// <summary>The subtitles of a SubRip file, in its order. Blocks that can't be read are left out and logged.</summary>
public sealed partial class Subtitles : List<Subtitle>
{
    readonly Log log;

    public Subtitles(string inText, Log inLog)
    {
        log = inLog;
        Parse(inText);
    }

    /// <summary>Decodes a file by its byte order mark. Without one, the file is UTF-8 or has the encoding of older Windows programs.</summary>
    public static string TextOf(byte[] inFile, bool inIsArabic)
    {
        var unmarked = Utf8.IsValid(inFile) ? Encoding.UTF8 : CodePagesEncodingProvider.Instance.GetEncoding(inIsArabic ? 1256 : 1252)!;
        using var reader = new StreamReader(new MemoryStream(inFile), unmarked, detectEncodingFromByteOrderMarks: true);
        return reader.ReadToEnd();
    }

    public float Duration => Count > 0 ? this[^1].End : 0;

    public void Parse(string inText)
    {
        foreach (var block in BlankLines().Split(inText.ReplaceLineEndings("\n")))
        {
            if (block.TrimStart().TrimEnd('\n') is not { Length: > 0 } text) continue;
            if (Read(text) is { } subtitle) Add(subtitle);
            else log.Error("Invalid subtitle block: " + text);
        }
    }

    static Subtitle? Read(string inBlock)
    {
        if (Block().Match(inBlock) is not { Success: true, Groups: var parts } || !int.TryParse(parts[1].ValueSpan, out var index)) return null;
        Span<int> box = stackalloc int[4];
        for (var i = 0; i < 4; i++)
            if (parts[4 + i].Success && !int.TryParse(parts[4 + i].ValueSpan, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out box[i])) return null;
        return new Subtitle(index, ParseTime(parts[2].Value), ParseTime(parts[3].Value), FixFormatting(parts[8].Value.Trim()), box[0], box[1], box[2], box[3]);
    }

    /// <summary>Returns the seconds of a time in the form "hours:minutes:seconds,milliseconds".</summary>
    public static float ParseTime(string inTime)
    {
        var parts = inTime.Split(':', ',');
        return Number(0) * 3600 + Number(1) * 60 + Number(2) + Number(3) / 1000f;

        int Number(int inPlace) => int.Parse(parts[inPlace], CultureInfo.InvariantCulture);
    }

    /// <summary>Converts the formatting tags of the file to those of the program. Tags that the program doesn't know are removed.</summary>
    public static string FixFormatting(string inText) =>
        UnknownSign().Replace(FontColour().Replace(ClosingSign().Replace(OpeningSign().Replace(inText, "<$1>"), "<$1>"), "<color=$1>$2</color>"), "");

    /// <summary>Returns the first subtitle whose interval contains this time, including both ends.</summary>
    public Subtitle GetSubtitleAt(float inSeconds)
    {
        foreach (var subtitle in this)
            if (subtitle.Start <= inSeconds && inSeconds <= subtitle.End) return subtitle;
        return Subtitle.Empty;
    }

    [GeneratedRegex(@"\n(?:[^\S\n]*\n)+")]
    private static partial Regex BlankLines();

    [GeneratedRegex(@"^([0-9]+)[ \t]*\n([0-9]{1,2}:[0-9]{2}:[0-9]{2},[0-9]{3})\s-->\s([0-9]{1,2}:[0-9]{2}:[0-9]{2},[0-9]{3})(?:\sX1:(-?[0-9]+)\sX2:(-?[0-9]+)\sY1:(-?[0-9]+)\sY2:(-?[0-9]+))?[ \t]*\n([\S\s]+)$")]
    private static partial Regex Block();

    [GeneratedRegex(@"{(\w)}")]
    private static partial Regex OpeningSign();

    [GeneratedRegex(@"{(/\w)}")]
    private static partial Regex ClosingSign();

    // Matches each pair of tags by itself, because a subtitle may contain two colours.
    [GeneratedRegex(@"<font color=""?([^""<>\r\n]*)""?>([\S\s]*?)</font>")]
    private static partial Regex FontColour();

    [GeneratedRegex(@"{\\[^{}]*}|</?(?!(?:[bi]|color|color=[^<>]*|sprite[ =][^<>]*)>)[a-zA-Z][^<>]*>")]
    private static partial Regex UnknownSign();
}
