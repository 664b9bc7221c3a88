using System.Text.RegularExpressions;

namespace Norvel.Data;

/// <summary>
/// Splits the text that contains all clues of a crossword. Each clue begins with a number of one or two digits and a full stop.
/// </summary>
public static partial class CrosswordClues
{
    // Inside a sentence, a number may belong to that sentence, as in "It is the double of 5." There it begins a clue only if a text follows.
    [GeneratedRegex(@"\s*(?<![\d.,])(\d{1,2})\.(?!\d)(?:(?<=(?:^|[\n.!?…؟])\W*\d+\.)|(?![\s\p{P}]*(?:$|\d+\.(?!\d))))\s*")]
    public static partial Regex Number();

    public static IEnumerable<(string number, string clue)> Read(string inText) =>
        Number().Split(inText).Skip(1).Chunk(2).Select(static parts => (parts[0], parts[1].Trim()));
}
