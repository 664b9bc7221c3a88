using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>How a lamp is drawn; lengths are parts of the radius of its glass.</summary>
/// <param name="Inner">A second, smaller halo; 0 for none.</param>
/// <param name="CapTop">From the middle of the glass up to the top of the cap.</param>
public sealed record LampLook(SKColor Glass, SKColor Halo, float Outer, float OuterAlpha, float Inner, float InnerAlpha, float CapWidth, float CapHeight, float CapTop)
{
    static readonly SKColor glass = new(0xFFFFE08A), halo = new(0xFFFFF3C2);

    /// <summary>On a post in the valley.</summary>
    public static readonly LampLook Post = new(glass, halo, 1.75f, 0.38f, 1.32f, 0.5f, 1, 0.34f, 1.16f);
    /// <summary>The o of the wordmark.</summary>
    public static readonly LampLook Letter = new(Look.Sun, Look.Sun, 1.29f, 0.32f, 0, 0, 0.85f, 0.42f, 1.38f);
    /// <summary>While people wait.</summary>
    public static readonly LampLook Waiting = new(Look.Sun, Look.Sun, 1.4f, 0.28f, 0, 0, 0.87f, 0.4f, 1.27f);
    /// <summary>On a string, or on a coloured ground.</summary>
    public static readonly LampLook Garland = new(glass, halo, 1.68f, 0.3f, 0, 0, 0.89f, 0.43f, 1.23f);
    /// <summary>Unlit and white, on the back of a card.</summary>
    public static readonly LampLook Card = new(new(0xA0FFFFFF), SKColors.White, 1.6f, 0.25f, 0, 0, 0.8f, 0.36f, 1.36f);
}
