/*
 * Turns HTML into a flat list of blocks in one pass, without building a tree. ReadAll collects the
 * text between tags in a buffer, and ReadTag decides whether a tag is skipped, ignored or passed
 * to Divide, which closes the current paragraph, heading or cell and may start the next. The
 * fields hold the state of one page, so Read makes a new reader for each call.
 */
using System.Net;
using System.Text;

namespace Norvel.Pages;

/// <summary>
/// Extracts headings, paragraphs and tables from an HTML page. Elements that could run code, ask
/// for input or lead to other pages are left out with all their content.
/// </summary>
public sealed class PageReader
{
    /// <summary>The maximum number of headings, paragraphs and tables. More would only delay the program.</summary>
    const int MostBlocks = 300;

    /// <summary>
    /// A tag in withinText neither ends a block nor adds a space, so a bold 5 followed by a plain 0
    /// reads as 50.
    /// </summary>
    static readonly HashSet<string>
        leftOut = ["head", "script", "style", "template", "noscript", "form", "select", "textarea", "button", "a", "svg", "iframe", "object", "video", "audio", "math"],
        withinText = ["b", "strong", "i", "em", "u", "s", "span", "small", "sub", "sup", "code", "mark", "abbr", "time", "bdi", "bdo", "font", "img", "input", "wbr", "link", "meta"];

    readonly List<PageBlock> blocks = [];
    readonly StringBuilder words = new();
    List<List<PageCell>>? rows;
    bool isInCell, isMarked, hasHead, fromRight;
    int level;

    public static Page Read(string inHtml) => new PageReader().ReadAll(inHtml);

    Page ReadAll(string inHtml)
    {
        for (var at = 0; at < inHtml.Length && blocks.Count < MostBlocks;)
        {
            var tag = inHtml.IndexOf('<', at);
            words.Append(inHtml, at, (tag < 0 ? inHtml.Length : tag) - at);
            if (tag < 0) break;
            at = inHtml.AsSpan(tag).StartsWith("<!--") ? After(inHtml, "-->", tag) : ReadTag(inHtml, tag);
        }
        EndBlock();
        EndTable();
        return new Page(fromRight, blocks);
    }

    /// <summary>
    /// Without inEnd, the result is the end of the page, so an unclosed comment swallows the rest.
    /// </summary>
    static int After(string inHtml, string inEnd, int inFrom) => inHtml.IndexOf(inEnd, inFrom, StringComparison.OrdinalIgnoreCase) is >= 0 and var end ? end + inEnd.Length : inHtml.Length;

    /// <returns>The position where reading continues.</returns>
    int ReadTag(string inHtml, int inStart)
    {
        var next = After(inHtml, ">", inStart);
        var tag = inHtml[(inStart + 1)..next].TrimEnd('>', '/');
        var isEnd = tag.StartsWith('/');
        var name = string.Concat(tag.TrimStart('/').TakeWhile(char.IsLetterOrDigit)).ToLowerInvariant();
        // This is a less-than sign in the text, not a tag.
        if (name.Length == 0 && !tag.StartsWith('!'))
        {
            words.Append("&lt;");
            return inStart + 1;
        }
        if (leftOut.Contains(name)) return isEnd ? next : After(inHtml, ">", After(inHtml, "</" + name, next) - 1);
        if (name == "html" && !isEnd) fromRight = tag.Contains("rtl", StringComparison.OrdinalIgnoreCase);
        // Stays set until EndBlock, so one marked word highlights its whole cell.
        isMarked |= name == "mark";
        if (!withinText.Contains(name)) Divide(name, isEnd);
        return next;
    }

    void Divide(string inName, bool inIsEnd)
    {
        // In a cell, a paragraph or heading adds only a space, so the cell remains one text.
        if (inName == "br" || isInCell && inName is not ("td" or "th" or "tr" or "table" or "tbody" or "thead" or "tfoot"))
        {
            words.Append(' ');
            return;
        }
        // Must come before the switch, because it resets isInCell and level, which the cases set
        // for the next block. It also closes a cell that has no end tag.
        EndBlock();
        switch (inName)
        {
            case "table":
                EndTable();
                if (!inIsEnd) rows = [];
                break;
            case "tr" when !inIsEnd:
                rows?.Add([]);
                break;
            case "td" or "th" when !inIsEnd && rows is { Count: > 0 }:
                isInCell = true;
                hasHead |= inName == "th" && rows.Count == 1;
                break;
            case ['h', >= '1' and <= '6' and var size] when !inIsEnd:
                level = size - '0';
                break;
        }
    }

    void EndBlock()
    {
        var text = string.Join(' ', WebUtility.HtmlDecode(words.ToString()).Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries));
        words.Clear();
        // An empty cell is kept, so that later cells stay in their columns. The last row exists,
        // because isInCell is set only when rows has one.
        if (isInCell) rows![^1].Add(new PageCell(text, isMarked));
        else if (text.Length > 0) blocks.Add(new PageText(text, level));
        isInCell = isMarked = false;
        level = 0;
    }

    /// <summary>
    /// A table is added when it ends, so its caption becomes a paragraph before it.
    /// </summary>
    void EndTable()
    {
        rows?.RemoveAll(static row => row.Count == 0);
        if (rows is { Count: > 0 }) blocks.Add(new PageTable(rows, hasHead));
        rows = null;
        hasHead = false;
    }
}
