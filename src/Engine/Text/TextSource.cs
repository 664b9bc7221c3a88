using System.Text;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// The text to be laid out: the visible characters with their looks, and for each of them its position
/// in the given text. A box (fraction, root, power, picture) is one character.
/// </summary>
sealed class TextSource
{
    public readonly record struct Look(SKColor? Color, bool Bold, bool Italic, InlineBox? Box);

    // These characters stand for boxes. Fractions, roots and powers use a digit that no lesson contains, so that
    // they are ordered and kept together like numbers; pictures use a sign without a direction.
    const char NumberBox = '۰', PictureBox = '&';

    readonly StringBuilder text = new();
    readonly List<int> origins = [];
    readonly List<(int start, Look look)> looks = [];
    Look present;

    public string Text => text.ToString();
    public IReadOnlyList<(int start, Look look)> Looks => looks;

    public SKColor? Color { set => present = present with { Color = value }; }
    public bool Bold { set => present = present with { Bold = value }; }
    public bool Italic { set => present = present with { Italic = value }; }

    /// <summary>Returns the position in the given text of every character and of the end.</summary>
    public int[] FinishOrigins(int inEnd) => [.. origins, inEnd];

    public void Add(char inLetter, int inOrigin)
    {
        // Stored texts may contain Arabic letters in their joined forms, which the font lacks. It joins plain letters itself.
        if (inLetter is >= '\uFB50' and <= '\uFBB1' or >= '\uFE80' and <= '\uFEFC')
            foreach (var letter in inLetter.ToString().Normalize(NormalizationForm.FormKC)) Add(letter, inOrigin, present);
        else Add(inLetter, inOrigin, present);
    }

    public void Add(InlineBox inBox, int inOrigin) =>
        Add(inBox is InlinePictureBox ? PictureBox : NumberBox, inOrigin, present with { Box = inBox });

    void Add(char inLetter, int inOrigin, Look inLook)
    {
        if (looks.Count == 0 || looks[^1].look != inLook) looks.Add((text.Length, inLook));
        text.Append(inLetter);
        origins.Add(inOrigin);
    }

    public static TextSource Plain(string inText)
    {
        var source = new TextSource();
        for (var i = 0; i < inText.Length; i++) source.Add(inText[i], i);
        return source;
    }
}
