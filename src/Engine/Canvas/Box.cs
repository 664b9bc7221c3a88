using SkiaSharp;

namespace Norvel.Engine;

/// <summary>The shadow of a raised box: how far below the box it lies, and how soft its edge is.</summary>
public readonly record struct Shadow(float Drop, float Blur, SKColor Color);

/// <summary>A rounded rectangle with a face, a frame, a lip and a shadow. Most parts of the user interface are boxes.</summary>
public sealed class Box : Graphic
{
    SKColor borderColor, lipColor;
    float corner, border, lip, press, dash;
    Shadow shadow;
    SKPathEffect? dashes;

    public float Corner { get => corner; set => Set(ref corner, value); }
    public SKColor BorderColor { get => borderColor; set => Set(ref borderColor, value); }
    /// <summary>Width of the frame, which is drawn inside the rectangle.</summary>
    public float Border { get => border; set => Set(ref border, value); }
    public SKColor LipColor { get => lipColor; set => Set(ref lipColor, value); }
    /// <summary>Height of the lip, the darker lower edge of a box that can be pressed.</summary>
    public float Lip { get => lip; set => Set(ref lip, value); }
    /// <summary>How far the face is pressed down over its lip.</summary>
    public float Press { get => press; set => Set(ref press, value); }
    public Shadow Shadow { get => shadow; set => Set(ref shadow, value); }

    /// <summary>Length of the frame's dashes; 0 draws an unbroken line.</summary>
    public float Dash
    {
        get => dash;
        set
        {
            if (dash == value) return;
            dash = value;
            dashes?.Dispose();
            dashes = value > 0 ? SKPathEffect.CreateDash([value, value / 2], 0) : null;
            Redraw();
        }
    }

    protected internal override float Overhang => shadow.Blur > 0 || shadow.Drop != 0 ? shadow.Blur + MathF.Abs(shadow.Drop) : 0;

    protected internal override bool Hides(SKRect inPart, SKSize inSize)
    {
        if (Color.Alpha < 255) return false;
        // The outermost pixels are blended with what lies beneath, so they don't hide it.
        float left = inPart.Left - 1, top = inPart.Top - press - 1, right = inSize.Width - inPart.Right - 1, bottom = inSize.Height - lip + press - inPart.Bottom - 1;
        if (left < 0 || top < 0 || right < 0 || bottom < 0) return false;
        float across = corner - MathF.Min(left, right), down = corner - MathF.Min(top, bottom);
        return across <= 0 || down <= 0 || across * across + down * down < corner * corner;
    }

    protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (inSize.Width <= 0 || inSize.Height <= 0) return;
        var paints = Host.Display.Paints;
        var whole = new SKRect(0, press, inSize.Width, inSize.Height);
        var face = new SKRect(0, press, inSize.Width, inSize.Height - lip + press);
        if (shadow.Color.Alpha > 0 && !(inAlpha >= 1 && Hides(inCanvas.LocalClipBounds, inSize)))
        {
            var fallen = whole;
            fallen.Offset(0, shadow.Drop);
            Fill(inCanvas, fallen, paints.Blurred(shadow.Color, inAlpha, shadow.Blur));
        }
        if (lip - press > 0 && lipColor.Alpha > 0) Fill(inCanvas, whole, paints.Fill(lipColor, inAlpha));
        // Beneath an opaque frame the face is drawn one unit smaller. Otherwise its edge would show as a pale line around the frame.
        var under = border > 1 && lip == 0 && dashes == null && borderColor.Alpha == 255 ? 1 : 0;
        face.Inflate(-under, -under);
        if (Color.Alpha > 0) Fill(inCanvas, face, paints.Fill(Color, inAlpha), under);
        if (border <= 0 || borderColor.Alpha == 0) return;
        // The frame surrounds both the face and the lip.
        face = whole;
        face.Inflate(-border / 2, -border / 2);
        Fill(inCanvas, face, paints.Stroke(borderColor, inAlpha, border, dashes), border / 2);
    }

    void Fill(SKCanvas inCanvas, SKRect inFrame, SKPaint inPaint, float inInset = 0)
    {
        var radius = Math.Clamp(corner - inInset, 0, Math.Max(0, Math.Min(inFrame.Width, inFrame.Height) / 2));
        if (radius <= 0) inCanvas.DrawRect(inFrame, inPaint);
        else inCanvas.DrawRoundRect(inFrame, radius, radius, inPaint);
    }

    protected internal override void OnDestroyed() => dashes?.Dispose();
}
