using System.Text.RegularExpressions;

namespace Norvel.Data;

/// <summary>Splits the text that contains all clues of a crossword. Each clue begins with a number and a full stop.</summary>
public static partial class CrosswordClues
{
    [GeneratedRegex(@"\s*(?<![\d.,])(\d+)\.(?!\d)\s*")]
    public static partial Regex Number();

    public static IEnumerable<(string number, string clue)> Read(string inText) =>
        Number().Split(inText).Skip(1).Chunk(2).Select(static parts => (parts[0], parts[1].Trim()));
}
