using System.Globalization;
using System.Text;

namespace Norvel.Data;

/// <summary>The letters of a crossword. The cells in which a word begins have a number.</summary>
public sealed class LetterBoard
{
    public sealed class Cell
    {
        /// <summary>Empty for a blocked cell.</summary>
        public string Letter { get; internal set; } = "";
        /// <summary>The number of the word that begins here; 0 for none.</summary>
        public int Number { get; internal set; }
    }

    /// <summary>The largest number of rows or columns that can still be read on the screen.</summary>
    public const int Most = 15;
    const int MostRead = 100;

    public int Rows { get; }
    public int Columns { get; }
    /// <summary>The cells, row by row.</summary>
    public IReadOnlyList<Cell> Cells { get; }
    public bool HasLetters => Cells.Any(static cell => cell.Letter.Length > 0);

    public LetterBoard(int inRows = 0, int inColumns = 0)
    {
        (Rows, Columns) = (inRows, inColumns);
        Cells = [.. Enumerable.Range(0, inRows * inColumns).Select(static _ => new Cell())];
    }

    public static LetterBoard Read(string? inText)
    {
        var rows = new List<List<string>> { new() };
        foreach (var run in WordGaps.Read(inText, null))
            if (run.Kind == RunKind.NewLine) rows.Add([]);
            else rows[^1].Add(run.Kind == RunKind.Answer ? "" : run.Text.Trim());
        if (rows[^1].Count == 0) rows.RemoveAt(rows.Count - 1);
        // Without a limit, a text of a few hundred kilobytes could describe a board that fills the memory.
        rows = [.. rows.Take(MostRead).Select(static row => row[..Math.Min(row.Count, MostRead)])];
        var board = new LetterBoard(rows.Count, rows.Select(static row => row.Count).DefaultIfEmpty(0).Max());
        foreach (var (row, texts) in rows.Index())
            foreach (var (column, text) in texts.Index())
            {
                if (text.Length == 0) continue;
                var cell = board.Cells[row * board.Columns + column];
                cell.Letter = text[..1];
                if (int.TryParse(text[1..], NumberStyles.None, CultureInfo.InvariantCulture, out var number)) cell.Number = number;
            }
        return board;
    }

    public string Write()
    {
        var text = new StringBuilder();
        foreach (var row in Cells.Chunk(Math.Max(1, Columns)))
        {
            foreach (var cell in row)
                if (cell.Letter.Length == 0) text.Append('@');
                else text.Append(cell.Letter).Append(cell.Number > 0 ? cell.Number.ToString(CultureInfo.InvariantCulture) : "").Append('&');
            text.Append('_');
        }
        return text.ToString();
    }

    /// <summary>Returns the letters as they appear on the board, row by row.</summary>
    public override string ToString() => string.Join('\n',
        Cells.Chunk(Math.Max(1, Columns)).Select(static row => string.Concat(row.Select(static cell => cell.Letter.Length > 0 ? cell.Letter : " ")).TrimEnd()));

    public void Type(Cell inCell, string inLetter)
    {
        inCell.Letter = inLetter;
        if (inLetter.Length == 0 && inCell.Number > 0) Turn(inCell);
    }

    /// <summary>Marks the cell as the beginning of a word, or removes the mark. If its number becomes free, the higher numbers decrease by one.</summary>
    public void Turn(Cell inCell)
    {
        var gone = inCell.Number;
        inCell.Number = gone > 0 ? 0 : Cells.Max(static cell => cell.Number) + 1;
        if (gone == 0 || Cells.Any(cell => cell.Number == gone)) return;
        foreach (var cell in Cells)
            if (cell.Number > gone) cell.Number--;
    }
}
