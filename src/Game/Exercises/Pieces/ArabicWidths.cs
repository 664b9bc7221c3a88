namespace Norvel.Exercises.Pieces;

/// <summary>Widths of Arabic words by their letters, for the time before a paragraph has got its font size.</summary>
static class ArabicWidths
{
    static readonly float[] byLength = [100, 30, 70, 100, 120, 130, 150, 155, 165, 185, 195, 210];

    /// <param name="inWord">Without vowel marks.</param>
    public static float Of(string inWord)
    {
        if (inWord.Length >= 2 && inWord.AsSpan().Count(inWord[0]) == inWord.Length) return 15 * inWord.Length;
        var width = byLength[Math.Min(inWord.Length, byLength.Length - 1)];
        var rest = inWord;
        if (inWord.Contains("ال", StringComparison.Ordinal))
        {
            width -= 15;
            rest = inWord[0] == 'ا' ? inWord[2..] : "";
        }
        if (rest.AsSpan().IndexOfAny("األ") >= 0) width -= 20;
        else if (inWord.Contains('ـ')) width *= inWord.Length < 4 ? 0.75f : 0.9f;
        if (inWord.Contains('ئ')) width -= 15;
        if (inWord.Length == 1) width = 30;
        if (inWord.EndsWith('ت')) width += 25;
        if (inWord.Contains('(')) width -= 15;
        if (inWord.Contains(')')) width -= 15;
        return width;
    }

    /// <summary>How much of its measured width a long run keeps.</summary>
    public static float PartKept(int inLetters) => inLetters switch { >= 15 and <= 34 => 0.9f, >= 61 => 0.8f, _ => 1 };

    /// <summary>Numbers take what they measure; the letter heh marks the words that only look like one.</summary>
    public static bool IsNumber(string inText) => inText.Any(char.IsDigit) && !inText.Contains('ه');
}
