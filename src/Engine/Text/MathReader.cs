using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// Reads school mathematics in running text. A fraction can be written (3/4), )a/b(, \frac {a}{b} or, in
/// stored Arabic texts, {b} {a} \frac. Also supported are x^2, x^{10}, a_{1}, \sqrt{2}, \sqrt[3]{8}, √16,
/// \color[RRGGBB], and names such as \times. Anything that can't be read is shown as it was typed.
/// </summary>
sealed partial class MathReader
{
    // Formulas that lie deeper within others are shown as they were typed. Thousands of levels would end the program with a stack overflow.
    const int DeepestLevel = 20;

    static readonly Dictionary<string, char> signs = new()
    {
        ["times"] = '×', ["div"] = '÷', ["cdot"] = '·', ["pm"] = '±', ["leq"] = '≤', ["le"] = '≤', ["geq"] = '≥', ["ge"] = '≥',
        ["neq"] = '≠', ["ne"] = '≠', ["approx"] = '≈', ["pi"] = 'π', ["infty"] = '∞', ["in"] = '∈', ["notin"] = '∉', ["subset"] = '⊂',
        ["cup"] = '∪', ["cap"] = '∩', ["emptyset"] = '∅', ["angle"] = '∠', ["perp"] = '⊥', ["parallel"] = '∥', ["degree"] = '°',
        ["rightarrow"] = '→', ["Rightarrow"] = '⇒',
    };

    readonly string text;
    readonly TextStyle style;
    readonly float size;
    readonly int level;
    readonly TextSource source = new();
    int at, openBrackets;

    MathReader(string inText, in TextStyle inStyle, float inSize, int inLevel) => (text, style, size, level) = (inText, inStyle, inSize, inLevel);

    /// <param name="inLevel">The number of formulas around this text.</param>
    public static TextSource Read(string inText, in TextStyle inStyle, float inSize, int inLevel = 0)
    {
        var reader = new MathReader(inText, inStyle, inSize, inLevel);
        while (reader.at < inText.Length) reader.Next();
        return reader.source;
    }

    void Next()
    {
        var read = level < DeepestLevel && text[at] switch
        {
            '\\' => Command(),
            '{' => FractionBehindItsParts(at),
            ' ' when at + 1 < text.Length && text[at + 1] == '{' => FractionBehindItsParts(at + 1),
            ')' when openBrackets == 0 => TurnedFraction(),
            '(' => TypedFraction(),
            '^' => Script(inRaised: true),
            '_' when at + 1 < text.Length && text[at + 1] == '{' => Script(inRaised: false),
            '√' => Root(at + 1, null),
            _ => false,
        };
        if (read) return;
        if (text[at] == '(') openBrackets++;
        if (text[at] == ')') openBrackets = Math.Max(0, openBrackets - 1);
        source.Add(Sign(), at);
        at++;
    }

    /// <summary>Returns the character to show. In calculations, the typed characters * and - are shown as × and −.</summary>
    char Sign()
    {
        var sign = text[at];
        if (sign is not ('*' or '-')) return sign;
        var before = text.AsSpan(0, at).TrimEnd();
        var after = text.AsSpan(at + 1).TrimStart();
        if (after.IsEmpty || !(char.IsDigit(after[0]) || after[0] is '(' or ')' or '\\' or '√' || IsVariable(after, 0))) return sign;
        var follows = !before.IsEmpty && (char.IsDigit(before[^1]) || before[^1] is ')' or '(' or '}' or '²' or '³' || IsVariable(before, before.Length - 1));
        if (sign == '*') return follows ? '×' : sign;
        var belongsToNumber = after.Length == text.Length - at - 1 && (at == 0 || !char.IsLetter(text[at - 1]));
        return follows || belongsToNumber ? '−' : sign;
    }

    static bool IsVariable(ReadOnlySpan<char> inText, int inPlace) =>
        char.IsAsciiLetter(inText[inPlace])
        && (inPlace == 0 || !char.IsLetter(inText[inPlace - 1]))
        && (inPlace + 1 == inText.Length || !char.IsLetter(inText[inPlace + 1]));

    bool Command()
    {
        var end = at + 1;
        while (end < text.Length && char.IsAsciiLetter(text[end])) end++;
        var name = text[(at + 1)..end];
        switch (name)
        {
            case "frac":
                return Group(end) is { } upper && Group(upper.end) is { } lower && Fraction(upper.content, lower.content, lower.end);
            case "sqrt":
                var degree = Group(end, '[', ']');
                return Root(degree?.end ?? end, degree?.content);
            case "color" when Group(end, '[', ']') is { } color:
                source.Color = TextColor.Parse(color.content);
                at = color.end;
                if (at < text.Length && text[at] == ' ') at++;
                return true;
        }
        if (!signs.TryGetValue(name, out var sign)) return false;
        source.Add(sign, at);
        at = end;
        return true;
    }

    /// <summary>Reads {b} {a} \frac. A space before and after this form isn't shown.</summary>
    bool FractionBehindItsParts(int inFrom)
    {
        if (Group(inFrom) is not { } lower || Group(lower.end) is not { } upper) return false;
        var end = SkipBlanks(upper.end);
        if (string.CompareOrdinal(text, end, "\\frac", 0, 5) != 0) return false;
        end += 5;
        return Fraction(upper.content, lower.content, end < text.Length && text[end] == ' ' ? end + 1 : end);
    }

    bool TurnedFraction()
    {
        var end = text.IndexOf('(', at);
        var slash = end < 0 ? -1 : text.IndexOf('/', at, end - at);
        // In "a) 3/4 (three quarters)" the first bracket belongs to the label of an answer, not to a fraction.
        var isLabel = text[(at + 1)..].StartsWith(' ') && Label().IsMatch(text[..at]);
        return slash > 0 && !isLabel && Fraction(text[(at + 1)..slash], text[(slash + 1)..end], end + 1);
    }

    /// <summary>Reads a fraction such as (3/4). Words as in "(garçon/fille)" and dates stay as they are.</summary>
    bool TypedFraction()
    {
        var match = NumberFraction().Match(text, at);
        return match.Success && Fraction(match.Groups[1].Value, match.Groups[2].Value, at + match.Length);
    }

    bool Fraction(string inUpper, string inLower, int inEnd)
    {
        // "f(x\frac { = )1}{2}" means "f(x) = 1/2", but its fraction begins too early, at the closing bracket of f(x).
        // So this bracket and the text up to the next one are added unchanged.
        var stray = StrayBracket(inUpper);
        if (stray >= 0)
        {
            source.Add(')', at);
            foreach (var letter in inUpper.AsSpan(0, stray)) source.Add(letter, at);
            inUpper = inUpper[(stray + 1)..];
            openBrackets = Math.Max(0, openBrackets - 1);
        }
        source.Add(new FractionBox(Row(inUpper, FractionBox.Scale), Row(inLower, FractionBox.Scale), size), at);
        at = inEnd;
        return true;
    }

    static int StrayBracket(string inText)
    {
        var open = 0;
        for (var i = 0; i < inText.Length; i++)
        {
            if (inText[i] == '(') open++;
            if (inText[i] == ')' && --open < 0) return i;
        }
        return -1;
    }

    bool Script(bool inRaised)
    {
        if (at == 0 || char.IsWhiteSpace(text[at - 1])) return false;
        if (Group(at + 1) is { } group) return Add(group.content, group.end);
        var match = ShortPower().Match(text, at + 1);
        return match.Success && Add(match.Value, at + 1 + match.Length);

        bool Add(string inContent, int inEnd)
        {
            source.Add(new ScriptBox(Row(inContent, ScriptBox.Scale), size, inRaised), at);
            at = inEnd;
            return true;
        }
    }

    bool Root(int inFrom, string? inDegree)
    {
        var content = Group(inFrom) ?? Group(inFrom, '(', ')');
        if (content == null && Radicand().Match(text, inFrom) is { Success: true } match) content = (match.Value, inFrom + match.Length);
        if (content is not { } found) return false;
        source.Add(new RootBox(Row(found.content, 1), inDegree == null ? null : Row(inDegree, RootBox.DegreeScale), size), at);
        at = found.end;
        return true;
    }

    TextRow Row(string inContent, float inScale)
    {
        var content = inContent.Trim().ReplaceLineEndings(" ");
        var plain = style with { Overflow = TextOverflow.Overflow };
        return new TextComposer(Read(content, plain, size * inScale, level + 1), content.Length, plain, TextMode.Math, size * inScale, 0, float.PositiveInfinity, 1).Rows[0];
    }

    /// <summary>Returns the text between the next pair of brackets. There may be spaces before them.</summary>
    (string content, int end)? Group(int inFrom, char inOpen = '{', char inClose = '}')
    {
        var start = SkipBlanks(inFrom);
        if (start >= text.Length || text[start] != inOpen) return null;
        var open = 0;
        for (var i = start; i < text.Length; i++)
        {
            if (text[i] == inOpen) open++;
            if (text[i] == inClose && --open == 0) return (text[(start + 1)..i], i + 1);
        }
        return null;
    }

    int SkipBlanks(int inFrom)
    {
        while (inFrom < text.Length && text[inFrom] == ' ') inFrom++;
        return inFrom;
    }

    [GeneratedRegex(@"\G\(((?:[^()/\p{L}]|(?<!\p{L})\p{L}(?!\p{L}))+)/((?:[^()/\p{L}]|(?<!\p{L})\p{L}(?!\p{L}))+)\)")]
    private static partial Regex NumberFraction();

    [GeneratedRegex(@"(?:^|\s)(?:\p{L}|[A-Za-z\p{N}.]{1,3})$")]
    private static partial Regex Label();

    [GeneratedRegex(@"\G[-−+]?(?:[0-9٠-٩]+|\p{L})")]
    private static partial Regex ShortPower();

    [GeneratedRegex(@"\G(?:[0-9٠-٩]+(?:[.,][0-9٠-٩]+)?|\p{L}(?!\p{L}))")]
    private static partial Regex Radicand();
}
