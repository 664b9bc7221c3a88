using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>The glass, the cap and the halo of a lamp. Its rectangle is that of the glass.</summary>
public sealed class Lamp : Graphic
{
    LampLook style = LampLook.Post;
    SKColor cap = Look.Ink, unlit = new(0xFF6A7B9C);
    float light = 1, pulse;

    public Lamp() => Hittable = false;

    public LampLook Style { get => style; set => Set(ref style, value); }
    public SKColor Cap { get => cap; set => Set(ref cap, value); }
    /// <summary>The colour of the glass while the lamp is off.</summary>
    public SKColor Unlit { get => unlit; set => Set(ref unlit, value); }
    /// <summary>From 0 (off) to 1 (fully lit).</summary>
    public float Light { get => light; set => Set(ref light, Math.Clamp(value, 0, 1)); }
    /// <summary>How much the halo has grown in its pulse, from 0 to 1.</summary>
    public float Pulse { get => pulse; set => Set(ref pulse, value); }

    protected override float Overhang => Rect.Size.X / 2 * Math.Max(style.Outer * 1.1f - 1, 0.4f);

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var paints = Host.Display.Paints;
        var radius = inSize.Width / 2;
        if (light > 0)
        {
            var grown = radius * (1 + 0.1f * pulse) * (0.6f + 0.4f * light);
            inCanvas.DrawCircle(radius, radius, grown * style.Outer, paints.Fill(style.Halo, inAlpha * light * style.OuterAlpha));
            if (style.Inner > 0) inCanvas.DrawCircle(radius, radius, grown * style.Inner, paints.Fill(style.Halo, inAlpha * light * style.InnerAlpha));
        }
        inCanvas.DrawCircle(radius, radius, radius, paints.Fill(light >= 1 ? style.Glass : Look.Mix(unlit, style.Glass, light), inAlpha));
        float width = style.CapWidth * radius, height = style.CapHeight * radius, corner = height * 0.41f;
        inCanvas.DrawRoundRect(radius - width / 2, radius - style.CapTop * radius, width, height, corner, corner, paints.Fill(cap, inAlpha));
    }
}
