using System.Text.RegularExpressions;

namespace Norvel.Data;

/// <summary>The clues of a crossword stand in one text: every number with a point begins one.</summary>
public static partial class CrosswordClues
{
    [GeneratedRegex(@"\s*(?<![\d.,])(\d+)\.(?!\d)\s*")]
    public static partial Regex Number();

    public static IEnumerable<(string number, string clue)> Read(string inText) =>
        Number().Split(inText).Skip(1).Chunk(2).Select(static parts => (parts[0], parts[1].Trim()));
}
