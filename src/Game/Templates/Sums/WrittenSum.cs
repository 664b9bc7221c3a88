using System.Text.RegularExpressions;
using Norvel.Exercises;

namespace Norvel.Templates;

/// <summary>Sums as authors write them. Of a wrong one, whoever calculates well never finds the answer.</summary>
public static partial class WrittenSum
{
    const string Number = @"[0-9]+([ .,/][0-9]+)*";

    [GeneratedRegex($"^(?<first>{Number}) ?((?<sign>[-+*:/xX]) ?(?<second>{Number}) ?)?= ?(?<result>{Number})$", RegexOptions.ExplicitCapture)]
    private static partial Regex Sum();

    /// <summary>Names the first of these lines that is a sum and isn't true.</summary>
    /// <param name="inLanguage">In which the question is asked.</param>
    public static string? WrongAmong(IEnumerable<string> inLines, ContentLanguage inLanguage) =>
        inLines.Select(static line => TypedText.Plain(line).Trim()).FirstOrDefault(line => IsWrong(line, inLanguage)) is { } wrong ? $"“{TypedText.Drawn(wrong)}” is wrong: look at its numbers." : null;

    static bool IsWrong(string inLine, ContentLanguage inLanguage)
    {
        if (Sum().Match(inLine) is not { Success: true } sum) return false;
        var (first, sign, second, result) = (sum.Groups["first"].Value, sum.Groups["sign"].Value, sum.Groups["second"].Value, sum.Groups["result"].Value);
        if (sign == "") (sign, second) = ("=", result);
        // Something may be left over.
        var isUneven = sign is ":" or "/" && TypedText.Number(first, inLanguage) % TypedText.Number(second, inLanguage) != 0;
        return !isUneven && new[] { first, second, result }.All(number => TypedText.Number(number, inLanguage) is not null) && !ExpressionData.IsTrue(first, sign, second, result, inLanguage);
    }
}
