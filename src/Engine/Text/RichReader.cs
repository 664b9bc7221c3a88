/*
 * Turns marked-up text into a TextSource in one pass: Tag finds the tags, and Read copies the
 * characters between them, switching bold, italic or colour on the source before it adds the next
 * ones.
 */
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Reads text with &lt;b&gt;, &lt;i&gt;, &lt;color=#RRGGBB&gt; and &lt;sprite=name&gt;. Anything else in angle brackets is shown as text.
/// </summary>
static partial class RichReader
{
    public static TextSource Read(string inText, float inSize)
    {
        var source = new TextSource();
        var colors = new Stack<SKColor?>();
        int bold = 0, italic = 0, at = 0;
        foreach (Match tag in Tag().Matches(inText))
        {
            // Each character is added with its index in the marked-up text: after "a" and an
            // opening bold tag, the next letter gets 4, not 1.
            for (; at < tag.Index; at++) source.Add(inText[at], at);
            at += tag.Length;
            var opens = !tag.Value.StartsWith("</", StringComparison.Ordinal);
            var value = tag.Groups["value"].Value.Trim(' ', '"');
            switch (tag.Groups["name"].Value)
            {
                case "b":
                    // The depth stops at 0, so a stray closing tag can't cancel a later opening
                    // one.
                    source.Bold = (bold = Math.Max(0, bold + (opens ? 1 : -1))) > 0;
                    break;
                case "i":
                    source.Italic = (italic = Math.Max(0, italic + (opens ? 1 : -1))) > 0;
                    break;
                case "color":
                    // An unreadable colour is pushed as null, so its closing tag removes that
                    // entry and the enclosing colour returns.
                    if (opens) colors.Push(TextColor.Parse(value));
                    else colors.TryPop(out _);
                    source.Color = colors.TryPeek(out var color) ? color : null;
                    break;
                default:
                    source.Add(new InlinePictureBox(value, inSize), tag.Index);
                    break;
            }
        }
        for (; at < inText.Length; at++) source.Add(inText[at], at);
        return source;
    }

    [GeneratedRegex(@"<(?<name>sprite)(?: name)?=(?<value>[^<>]+)>|<(?<name>color)=(?<value>[^<>]+)>|</?(?<name>[bi])>|</(?<name>color)>", RegexOptions.ExplicitCapture)]
    private static partial Regex Tag();
}
