using SkiaSharp;

namespace Norvel.Engine;

public enum TextAnchor { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight }

public enum TextMode { Plain, RightToLeft, Math, Rich }

public enum TextOverflow
{
    /// <summary>Wraps at the width and grows downwards.</summary>
    Overflow,
    /// <summary>One line down to 80 % of the size, then several lines, smaller still only when nothing else helps.</summary>
    Shrink,
    /// <summary>Ends with "…" where the frame ends.</summary>
    Ellipsis,
}

/// <summary>Draws the picture that a rich text names in its line.</summary>
public delegate void InlinePicture(SKCanvas inCanvas, string inName, SKRect inPlace);

public readonly record struct TextStyle(float Size, int Weight = 500)
{
    /// <summary>Family name; none is the program's own face.</summary>
    public string? Font { get; init; }
    public SKColor Color { get; init; } = SKColors.Black;
    /// <summary>Factor on the line height that suits the script: 1.15 Latin, 1.35 Arabic, 1.7 Arabic with vowel marks.</summary>
    public float LineSpacing { get; init; } = 1;
    public TextAnchor Anchor { get; init; }
    /// <summary>Direction of the screen, for texts that mix languages or have no letters. Others follow their own language. A <see cref="Engine.Text"/> without one takes that of the place where it stands.</summary>
    public bool? RightToLeft { get; init; }
    /// <summary>Nobody goes on typing. While somebody does, a number at the end doesn't turn round with its next sign.</summary>
    public bool IsFinished { get; init; }
    public bool Italic { get; init; }
    public TextOverflow Overflow { get; init; }
    public bool Wrap { get; init; } = true;
    /// <summary>So much of the upper and lower edge belongs to a frame. Letters have air there; marks above and below them would touch it.</summary>
    public float Frame { get; init; }
    public InlinePicture? Pictures { get; init; }
}
