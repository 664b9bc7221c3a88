/*
 * Finds mistakes in a crossword and words each one for the author of the content. The static part
 * works on texts alone: it judges the stored board by itself and takes the answers out of the
 * clues. An instance belongs to one board and compares it with the clues in two calls of FaultsOf,
 * first for the words across, then for those down. Both calls fill the same sets of squares, from
 * which the second tells what no clue reaches.
 */
using System.Text.RegularExpressions;
using Norvel.Engine;
using Norvel.Exercises;

namespace Norvel.Content.Building;

/// <summary>A crossword's board, held against the words that stand in brackets behind their clues: by itself neither shows that letters were lost.</summary>
sealed partial class Crossword(string inBoard)
{
    readonly LetterBoard board = LetterBoard.Read(inBoard);
    /// <summary>
    /// WrongIn puts the squares at which a clue's word starts into begun, and all squares the word
    /// runs through into asked. Unasked reads both.
    /// </summary>
    readonly HashSet<LetterBoard.Cell> begun = [], asked = [];
    /// <summary>
    /// Once set by either direction it stays set: a faulty clue can make squares look unasked that
    /// are covered once it is corrected.
    /// </summary>
    bool isWrong;

    // As stored: "C1&" is a letter with the number of the word that begins there, "@" a blocked square, "_" ends a row.
    [GeneratedRegex(@"^([\p{L}\d]\d*&|@|_)*$")]
    private static partial Regex Board();

    [GeneratedRegex(@"\s*\[(?<word>[^\[\]]*)\]")]
    private static partial Regex Word();

    /// <summary>What pupils read.</summary>
    public static string WithoutWords(string inClues) => Word().Replace(inClues, "");

    /// <summary>What keeps the board itself from being read or typed.</summary>
    public static string? FaultOf(string inBoard) =>
        inBoard.FirstOrDefault(static sign => char.IsLetter(sign) && !TypedText.FitsSquare(sign)) is not '\0' and var letter ? $"nobody can type \"{letter}\" into one square: write only what one key types, such as \"O E\" for \"Œ\""
        : inBoard.Contains('&') && Board().IsMatch(inBoard) ? UnevenRow(inBoard)
        : "write the board letter by letter, with a blank between two squares, \".\" for a blocked one and \"/\" between rows, such as \"C1 A T2 / A . E\" (the numbers are those of the clues)";

    static string? UnevenRow(string inBoard)
    {
        // A letter square ends in one "&" and a blocked one is an "@", so counting these signs
        // counts squares: "C1&A&@" has 3. A "_" at the end would add a row of 0 squares and is cut
        // off first.
        var rows = inBoard.TrimEnd('_').Split('_').Select(static row => row.Count(static sign => sign is '&' or '@')).ToList();
        // Of two different rows the shorter one has more often lost something.
        var usual = rows.CountBy(static squares => squares).OrderByDescending(static length => length.Value).ThenByDescending(static length => length.Key).First().Key;
        // For "C1&A&T2&_A&@" the lengths 3 and 2 occur once each, the tie goes to the longer, and
        // row 2 is reported with 2 squares against 3.
        var row = rows.FindIndex(squares => squares != usual);
        return row < 0 ? null : $"row {row + 1} has {Plural.Count(rows[row], "squares")}, {(rows.Count == 2 ? "the other has" : "others have")} {usual}: "
            + (rows[row] < usual ? "a letter, a \".\" for an empty square or a \"/\" between two rows is missing" : "one is too many, or a \"/\" between two rows is missing");
    }

    /// <param name="isDown">These come last: then it is known what no clue asks for.</param>
    public IEnumerable<string> FaultsOf(string inClues, bool isDown)
    {
        // ToList runs the iterator to its end: only then are the sets filled and the faults known
        // on which the next two lines depend.
        var faults = WrongIn(inClues, isDown).ToList();
        isWrong |= faults.Count > 0;
        return isDown && !isWrong ? Unasked() : faults;
    }

    IEnumerable<string> WrongIn(string inClues, bool isDown)
    {
        var clues = CrosswordClues.Read(inClues).ToList();
        if (clues.Count == 0)
            yield return $"\"{Faults.Short(inClues)}\" has no number: begin each clue with that of its word, such as \"1. It meows. [cat]\"";
        foreach (var (number, clue) in clues)
        {
            var word = Word().Match(clue).Groups["word"].Value.Trim();
            if (word == "")
                yield return $"clue {number} doesn't say which word it asks for: write that in brackets behind it, such as \"1. It meows. [cat]\" (pupils don't see it)";
            else if (WithoutWords(clue) == "")
                yield return $"clue {number} says nothing about \"{word}\": pupils would read the number alone";
            else if (board.Cells.FirstOrDefault(cell => cell.Number.ToString() == number) is not { } first)
                yield return $"no square of the board has the number {number}: write it behind the letter with which \"{word}\" begins, such as {char.ToUpperInvariant(word[0])}{number}";
            else
            {
                var cells = Run(first, isDown).ToList();
                begun.Add(first);
                asked.UnionWith(cells);
                // Spaces, hyphens and marks take no square: "ice-cream" is compared as 8 letters.
                var letters = ArabicText.StripMarks(word).Where(char.IsLetterOrDigit).Select(static letter => letter.ToString()).ToList();
                // Zip stops at the shorter side, so the lengths are compared as well: "cat" would
                // otherwise pass where the board reads "cats".
                if (letters.Count != cells.Count || !letters.Zip(cells).All(static pair => TypedText.IsSameLetter(pair.First, pair.Second.Letter)))
                    yield return $"clue {number} asks for \"{word}\", and on the board \"{string.Concat(cells.Select(static cell => cell.Letter))}\" stands there {(isDown ? "from top to bottom" : "in the row")}: letters or rows are missing on the board, or the word is another one";
            }
        }
    }

    IEnumerable<string> Unasked()
    {
        foreach (var cell in board.Cells.Where(cell => cell.Number > 0 && !begun.Contains(cell)))
            yield return $"the word that begins at \"{cell.Letter}{cell.Number}\" has no clue: write one that begins with its number, such as \"{cell.Number}. It meows. [cat]\"";
        if (board.Cells.FirstOrDefault(cell => cell.Letter != "" && !asked.Contains(cell)) is { } lone)
            yield return $"no clue asks for the \"{lone.Letter}\" in row {board.Cells.Index().First(cell => cell.Item == lone).Index / board.Columns + 1}: write \".\" there, or a clue for its word";
    }

    /// <summary>The letters from a square on, up to a blocked one or the edge.</summary>
    IEnumerable<LetterBoard.Cell> Run(LetterBoard.Cell inFirst, bool isDown)
    {
        // The squares are stored row by row: with 5 columns, place 7 is row 1, column 2, both
        // counted from 0.
        var place = board.Cells.Index().First(cell => cell.Item == inFirst).Index;
        for (var (row, column) = (place / board.Columns, place % board.Columns); row < board.Rows && column < board.Columns; (row, column) = isDown ? (row + 1, column) : (row, column + 1))
            if (board.Cells[row * board.Columns + column] is { Letter: not "" } cell)
                yield return cell;
            else
                yield break;
    }
}
