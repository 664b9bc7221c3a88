using System.Globalization;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Reads the colours in texts: RRGGBB or RRGGBBAA, with or without #.</summary>
static class TextColor
{
    /// <summary>Returns null for "black" and any unknown name: the text then keeps its own colour.</summary>
    public static SKColor? Parse(ReadOnlySpan<char> inName)
    {
        var digits = inName.Trim().Trim('"').TrimStart('#');
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var value)) return null;
        return digits.Length == 6 ? new SKColor(value | 0xFF000000) : new SKColor(value >> 8 | value << 24);
    }
}
