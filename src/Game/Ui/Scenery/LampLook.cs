using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>How a lamp is drawn. Lengths are fractions of the radius of its glass.</summary>
/// <param name="Inner">The size of a second, smaller halo; 0 for none.</param>
/// <param name="CapTop">The distance from the middle of the glass to the top of the cap.</param>
public sealed record LampLook(SKColor Glass, SKColor Halo, float Outer, float OuterAlpha, float Inner, float InnerAlpha, float CapWidth, float CapHeight, float CapTop)
{
    static readonly SKColor glass = new(0xFFFFE08A), halo = new(0xFFFFF3C2);

    /// <summary>A lamp on a post in the valley.</summary>
    public static readonly LampLook Post = new(glass, halo, 1.75f, 0.38f, 1.32f, 0.5f, 1, 0.34f, 1.16f);
    /// <summary>The lamp in place of the o in the program's name.</summary>
    public static readonly LampLook Letter = new(Look.Sun, Look.Sun, 1.29f, 0.32f, 0, 0, 0.85f, 0.42f, 1.38f);
    /// <summary>One of the lamps that are shown while the user waits. The button to the hub shows the same lamp.</summary>
    public static readonly LampLook Waiting = new(Look.Sun, Look.Sun, 1.4f, 0.28f, 0, 0, 0.87f, 0.4f, 1.27f);
    /// <summary>A lamp on a string.</summary>
    public static readonly LampLook Garland = new(glass, halo, 1.68f, 0.3f, 0, 0, 0.89f, 0.43f, 1.23f);
    /// <summary>A white lamp on the back of a card.</summary>
    public static readonly LampLook Card = new(new(0xA0FFFFFF), SKColors.White, 1.6f, 0.25f, 0, 0, 0.8f, 0.36f, 1.36f);
}
