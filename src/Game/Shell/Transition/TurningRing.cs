/*
 * Draws a faint full ring with a brighter arc on top, and turns the whole object by a looping
 * tween. Turn first goes through Rest, so two tweens never run at once.
 */
using SkiaSharp;

namespace Norvel.Shell.Transition;

/// <summary>A part of a ring that turns while the pupil waits.</summary>
sealed class TurningRing : Graphic
{
    const float Thickness = 26, Sweep = 110, SecondsPerTurn = 2;

    Tween? turning;

    public TurningRing() => Hittable = false;

    public void Turn()
    {
        Rest();
        turning = Host.Tweens.To(this, static () => 0, angle => Rect.Angle = angle, -360, SecondsPerTurn).Ease(EaseType.Linear).Loop();
    }

    public void Rest()
    {
        turning?.Kill();
        turning = null;
        Rect.Angle = 0;
    }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var paints = Host.Display.Paints;
        // Inset by half the stroke, so that the line stays within the bounds: at 408 wide, the
        // oval starts at 13 and is 382 wide.
        var ring = SKRect.Create(Thickness / 2, Thickness / 2, inSize.Width - Thickness, inSize.Height - Thickness);
        inCanvas.DrawOval(ring, paints.Stroke(Color, inAlpha * 0.4f, Thickness));
        inCanvas.DrawArc(ring, -90, Sweep, false, paints.Stroke(Color, inAlpha, Thickness));
    }
}
