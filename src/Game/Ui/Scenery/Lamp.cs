using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>The glass, the cap and the halo of a lamp. Its rectangle is that of the glass.</summary>
public sealed class Lamp : Graphic
{
    static readonly SKColor halo = new(0xFFFFF3C2);

    float light = 1, pulse;

    public Lamp()
    {
        Hittable = false;
        Color = new SKColor(0xFFFFE08A);
    }

    public SKColor Cap { get; set; } = new(0xFF27304F);
    /// <summary>The glass while it is dark.</summary>
    public SKColor Unlit { get; set; } = new(0xFF6A7B9C);

    /// <summary>0 dark, 1 shining.</summary>
    public float Light { get => light; set => Set(ref light, value); }

    /// <summary>How far the halo has grown, from 0 to 1.</summary>
    public float Pulse { get => pulse; set => Set(ref pulse, value); }

    protected override float Overhang => Rect.Size.X / 2 * 0.95f;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var paints = Host.Display.Paints;
        var radius = inSize.Width / 2;
        if (light > 0)
        {
            var grown = radius * (1 + 0.1f * pulse) * Math.Min(1, 0.5f + light / 2);
            inCanvas.DrawCircle(radius, radius, grown * 1.75f, paints.Fill(halo, inAlpha * light * 0.38f));
            inCanvas.DrawCircle(radius, radius, grown * 1.32f, paints.Fill(halo, inAlpha * light * 0.5f));
        }
        inCanvas.DrawCircle(radius, radius, radius, paints.Fill(light >= 1 ? Color : Look.Mix(Unlit, Color, Math.Max(0, light)), inAlpha));
        inCanvas.DrawRoundRect(radius / 2, -0.16f * radius, radius, 0.34f * radius, 0.14f * radius, 0.14f * radius, paints.Fill(Cap, inAlpha));
    }
}
