using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>A progress ring around a picture. It fills from the top and has round ends.</summary>
public sealed class CustomRoundedFillImage : Graphic
{
    const float Thickness = 14;

    float value;
    Tween? filling;

    public CustomRoundedFillImage()
    {
        Hittable = false;
        Color = Look.Leaf;
    }

    /// <summary>Seconds that the ring takes to fill.</summary>
    public float duration = 0.75f;

    public float ProgressValue { get => value; set => Set(ref this.value, Math.Clamp(value, 0, 1)); }

    public void UpdateUi(float inProgress)
    {
        filling?.Kill();
        ProgressValue = inProgress;
    }

    /// <param name="onStartAnimation">Called with the position at which the ring will end, relative to its middle.</param>
    public void UpdateProgression(float inProgress, Action<Vector2>? onStartAnimation = null)
    {
        filling?.Kill();
        var (sine, cosine) = MathF.SinCos(Math.Clamp(inProgress, 0, 1) * 2 * MathF.PI);
        onStartAnimation?.Invoke(new Vector2(sine, cosine) * (MathF.Min(Rect.Width, Rect.Height) - Thickness) / 2);
        filling = Host.Tweens.To(this, () => ProgressValue, part => ProgressValue = part, inProgress, duration).Ease(EaseType.CubicEaseIn);
    }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var side = MathF.Min(inSize.Width, inSize.Height) - Thickness;
        if (side <= 0) return;
        var frame = SKRect.Create((inSize.Width - side) / 2, (inSize.Height - side) / 2, side, side);
        var paints = Host.Display.Paints;
        inCanvas.DrawOval(frame, paints.Stroke(Look.Sand, inAlpha, Thickness));
        if (value > 0) inCanvas.DrawArc(frame, -90, 360 * value, false, paints.Stroke(Color, inAlpha, Thickness));
    }
}
