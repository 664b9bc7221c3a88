using SkiaSharp;

namespace Norvel.Engine;

public enum TextAnchor { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

public enum TextMode { Plain, RightToLeft, Math, Rich }

public enum TextOverflow
{
    /// <summary>Wraps at the width. A long text becomes higher than its rectangle.</summary>
    Overflow,
    /// <summary>
    /// Stays in one line down to 80 % of the size, then uses several lines. Letters become smaller still only when nothing else helps.
    /// </summary>
    Shrink,
    /// <summary>Ends with "…" where the frame ends.</summary>
    Ellipsis,
}

/// <summary>Draws a picture that a rich text contains.</summary>
public delegate void InlinePicture(SKCanvas inCanvas, string inName, SKRect inPlace);

public readonly record struct TextStyle(float Size, int Weight = 500)
{
    /// <summary>The font family; null for the program's own font.</summary>
    public string? Font { get; init; }
    public SKColor Color { get; init; } = SKColors.Black;
    /// <summary>A factor for the line height, which depends on the script: 1.15 for Latin, 1.35 for Arabic, 1.7 for Arabic with vowel marks.</summary>
    public float LineSpacing { get; init; } = 1;
    public TextAnchor Anchor { get; init; }
    /// <summary>
    /// The direction of the screen, for texts that mix languages or have no letters. Other texts follow their own language.
    /// If this isn't set, an <see cref="Engine.Text"/> uses the direction of the screen around it.
    /// </summary>
    public bool? RightToLeft { get; init; }
    /// <summary>False while the user is typing. A number at the end then doesn't change its direction with the next character.</summary>
    public bool IsFinished { get; init; }
    public bool Italic { get; init; }
    public TextOverflow Overflow { get; init; }
    public bool Wrap { get; init; } = true;
    /// <summary>
    /// The thickness of a border that covers the upper and lower edge of the text's rectangle. A text with vowel marks
    /// leaves this space free; other texts don't reach the border anyway.
    /// </summary>
    public float Frame { get; init; }
    public InlinePicture? Pictures { get; init; }
}
