using System.Text;

namespace Norvel.Content;

/// <summary>What somebody who mistyped a name may have meant.</summary>
static class Guess
{
    /// <returns>Null when no name is near.</returns>
    public static string? Nearest(string inWritten, IEnumerable<string> inNames)
    {
        var names = inNames.ToList();
        return Slip(inWritten, names) ?? (names.Where(name => name.Split(' ', '-').Contains(inWritten, StringComparer.OrdinalIgnoreCase)).Take(2).ToList() is [var only] ? only : null);
    }

    /// <returns>The text that a letter or two make of it; null when there is none.</returns>
    public static string? Slip(string inWritten, IEnumerable<string> inTexts)
    {
        var most = inWritten.Length switch { < 3 => 0, < 5 => 1, _ => 2 };
        // "Year 7" is no slip for "Year 1", and "3" means "Year 3".
        return inTexts.Where(text => Math.Abs(text.Length - inWritten.Length) <= most && (Digits(text) == Digits(inWritten) || Digits(inWritten) == ""))
            .Select(text => (Text: text, Steps: Distance(inWritten.ToLowerInvariant(), text.ToLowerInvariant())))
            .Where(near => near.Steps <= most).OrderBy(static near => near.Steps).Select(static near => near.Text).FirstOrDefault();
    }

    /// <summary>Whether the same letters stand in another order, or one is missing or too many. Signs, accents and vowel marks don't count.</summary>
    public static bool IsSlip(string inOne, string inOther)
    {
        var (one, other) = (Letters(inOne), Letters(inOther));
        return one != other && Math.Min(one.Length, other.Length) > 1 && (one.Order().SequenceEqual(other.Order()) || one.Length != other.Length && Distance(one, other) == 1);
    }

    static string Letters(string inText) => string.Concat(inText.Normalize(NormalizationForm.FormD).Where(char.IsLetter)).ToLowerInvariant();

    static string Digits(string inText) => string.Concat(inText.Where(char.IsDigit));

    /// <summary>The end of a sentence that says what there isn't.</summary>
    /// <param name="inElse">When no name is near.</param>
    public static string Ask(string inWritten, IEnumerable<string> inNames, string inElse) => Nearest(inWritten, inNames) is { } name ? $": is it \"{name}\"?" : inElse;

    /// <summary>How many letters are missing, too many, others or exchanged with their neighbour.</summary>
    public static int Distance(string inOne, string inOther)
    {
        var steps = new int[inOne.Length + 1, inOther.Length + 1];
        for (var i = 0; i <= inOne.Length; i++)
            for (var j = 0; j <= inOther.Length; j++)
            {
                if (i == 0 || j == 0)
                {
                    steps[i, j] = i + j;
                    continue;
                }

                var change = inOne[i - 1] == inOther[j - 1] ? 0 : 1;
                steps[i, j] = Math.Min(steps[i - 1, j - 1] + change, Math.Min(steps[i - 1, j], steps[i, j - 1]) + 1);
                if (i > 1 && j > 1 && inOne[i - 1] == inOther[j - 2] && inOne[i - 2] == inOther[j - 1])
                    steps[i, j] = Math.Min(steps[i, j], steps[i - 2, j - 2] + 1);
            }

        return steps[inOne.Length, inOther.Length];
    }
}
