using System.Text;
using System.Text.RegularExpressions;

namespace Norvel.Content.Building;

/// <summary>
/// Converts "The cat [sits] on the mat." into the stored form of a words field and of its clips, piece by piece. Each piece ends with a
/// sign: "&amp;" for fixed text, "@" for a gap, "#" for a word of a list; "_" begins a new line.
/// </summary>
static partial class WordMarkup
{
    /// <summary>Marks a point inside a word where a pupil who separates the words of a sentence might cut by mistake.</summary>
    const string FalseEnd = "|";

    sealed record Piece(string Text, char End);

    [GeneratedRegex(@"\[([^\]]*)\]|\n|[^\[\n]+")]
    private static partial Regex Pieces();

    /// <param name="inVoice">Returns the id of the clip that speaks a word; 0 for none.</param>
    public static (string Text, string Audio) Write(string inText, TemplateName inKind, Func<string, int> inVoice)
    {
        StringBuilder text = new(), audio = new();
        foreach (var piece in Split(inText, inKind))
        {
            if (piece.End == '_')
            {
                text.Append('_');
                audio.Append('_');
                continue;
            }

            var clip = inKind switch
            {
                TemplateName.CompleteParagraphByWriting or TemplateName.SelectWord => 0,
                // One clip reads the whole sentence. The game uses the first id that it finds.
                TemplateName.DisassembleSentence => text.Length == 0 ? inVoice(inText.Replace(FalseEnd, "")) : 0,
                _ => piece.End == '&' ? 0 : inVoice(piece.Text),
            };
            text.Append(piece.Text).Append(piece.End);
            audio.Append(clip).Append(piece.End);
        }

        return IsExchanged(inKind)
            ? (Exchange(text.ToString()), Exchange(audio.ToString()))
            : (text.ToString(), audio.ToString());
    }

    /// <summary>These two kinds are stored with the signs for fixed text and for a gap exchanged.</summary>
    static bool IsExchanged(TemplateName inKind) => inKind is TemplateName.CompleteParagraphByWriting or TemplateName.CompleteParagraphBySentence;

    static IEnumerable<Piece> Split(string inText, TemplateName inKind)
    {
        if (inKind == TemplateName.SelectWord)
            inText = OpeningSigns().Replace(ClosingSigns().Replace(inText, "$1]"), "[$1");
        foreach (Match match in Pieces().Matches(inText))
        {
            if (match.Value == "\n")
            {
                yield return new Piece("", '_');
                continue;
            }

            var marked = match.Value[0] == '[';
            var text = (marked ? match.Groups[1].Value : match.Value).Trim();
            if (text == "" && !marked)
                continue;
            switch (inKind)
            {
                case TemplateName.InstallPhrase or TemplateName.InstallPhraseDialogTemplate:
                    foreach (var word in marked ? [text] : Words(text))
                        yield return new Piece(word, '#');
                    break;
                case TemplateName.SelectWord:
                    foreach (var word in marked ? [JoinSigns(text)] : Words(JoinSigns(text)))
                        yield return new Piece(word, marked ? '@' : '&');
                    break;
                case TemplateName.DisassembleSentence:
                    var words = Words(JoinSigns(text));
                    foreach (var (place, word) in words.Index())
                    {
                        var parts = word.Split(FalseEnd, StringSplitOptions.RemoveEmptyEntries);
                        foreach (var (part, letters) in parts.Index())
                            yield return new Piece(letters, part < parts.Length - 1 || place == words.Length - 1 ? '&' : '@');
                    }
                    break;
                default:
                    yield return new Piece(text, marked ? '@' : '&');
                    break;
            }
        }
    }

    public static (string Text, string Audio) WriteDecoys(IEnumerable<string> inWords, Func<string, int> inVoice)
    {
        var words = inWords.Where(word => word != "").ToList();
        return (string.Concat(words.Select(word => word + "%")), string.Concat(words.Select(word => inVoice(word) + "%")));
    }

    /// <summary>
    /// Writes the board of a crossword, such as "C1 A T2 / A . E": the number after a letter is that of the word that begins there, "." is
    /// a blocked cell.
    /// </summary>
    public static string WriteBoard(string inRows) => string.Concat(inRows.Split('/').Select(row =>
        string.Concat(Words(row).Select(cell => cell == "." ? "@" : cell + "&")) + "_"));

    /// <summary>Splits a text into words. A number with spaces between its thousands stays one word.</summary>
    static string[] Words(string inText) => [.. Blanks().Split(inText).Where(static word => word != "")];

    /// <summary>
    /// Joins punctuation marks to their word: "Where is it ?" has three words, because no pupil should tap a mark alone or separate it from
    /// its word.
    /// </summary>
    static string JoinSigns(string inText) => BeforeSigns().Replace(inText, "\u00a0");

    const string Closing = "?!:;.,…»”)؟،؛–—", Opening = "«“(";

    [GeneratedRegex($@" +(?=[{Closing}]+( |$))|(?<=[{Opening}]|^[–—]) +")]
    private static partial Regex BeforeSigns();

    // These two match punctuation just outside the brackets of a marked word. Split moves it inside.
    [GeneratedRegex($@"\]((?: *[{Closing}""'’]+)+)(?=[ \n]|$)")]
    private static partial Regex ClosingSigns();

    [GeneratedRegex($@"(?<![^ \n])((?:[{Opening}""'‘]+ *|(?<![^\n])[–—] *)+)\[")]
    private static partial Regex OpeningSigns();

    [GeneratedRegex(@" +(?!(?<=[0-9] )[0-9]{3}(?![0-9]))")]
    private static partial Regex Blanks();

    static string Exchange(string inText) => string.Concat(inText.Select(sign => sign switch { '&' => '@', '@' => '&', _ => sign }));
}
