/*
 * Draws twelve rays as one path and turns them in a loop behind an object. Rays keeps the path
 * between drawings, while ItemShineEffect holds it in a square that is hidden at first, and turns
 * its rectangle by a tween. The field turning tells whether the effect runs: PlayAnimation returns
 * while it is set, and StopAnimation clears it.
 */
using Norvel.Presentation;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Rays around the middle of their rectangle. A clip area around them gives them their outline.</summary>
public sealed class Rays : Graphic
{
    const int Count = 12;

    SKPath? path;
    float drawnFor;

    public Rays()
    {
        Hittable = false;
        Color = SKColors.White.WithAlpha(100);
    }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var reach = MathF.Max(inSize.Width, inSize.Height) / 2;
        // The shape depends only on the reach, so it is traced again only when that changes; a new
        // colour needs no new path.
        if (path == null || drawnFor != reach)
        {
            path?.Dispose();
            path = Trace(reach);
            drawnFor = reach;
        }
        inCanvas.Save();
        // The path is traced around (0, 0), so the origin must move to the middle.
        inCanvas.Translate(inSize.Width / 2, inSize.Height / 2);
        inCanvas.DrawPath(path, Host.Display.Paints.Fill(Color, inAlpha));
        inCanvas.Restore();
    }

    static SKPath Trace(float inReach)
    {
        using var builder = new SKPathBuilder();
        for (var i = 0; i < Count; i++)
        {
            builder.MoveTo(0, 0);
            for (var edge = 0; edge < 2; edge++)
            {
                // Rays and gaps are 15 degrees wide each: for i = 1, the edges lie at 30 and 45
                // degrees.
                var (sine, cosine) = MathF.SinCos((i + edge * 0.5f) * 2 * MathF.PI / Count);
                builder.LineTo(cosine * inReach, sine * inReach);
            }
            builder.Close();
        }
        return builder.Detach();
    }

    protected override void OnDestroyed() => path?.Dispose();
}

/// <summary>Rays that turn slowly behind a special object.</summary>
public sealed class ItemShineEffect : TJBehaviour
{
    Tween? turning;

    public Rays shineEffect = null!;
    /// <summary>Seconds for one turn.</summary>
    public float duration = 20;

    public SceneObject SceneObject => Object;

    /// <param name="inSide">The width and height of the rays: the diagonal of the clip area that they must fill.</param>
    public static ItemShineEffect Build(Builder inInside, string inName, float inSide)
    {
        var effect = inInside.Add<ItemShineEffect>(inName).Size(inSide, inSide).Hidden();
        effect.shineEffect = effect.Inside().Add<Rays>("Rays").Fill();
        return effect;
    }

    public void PlayAnimation()
    {
        if (turning != null) return;
        Object.Active = true;
        // A full turn ends at the angle where it began, and linear easing keeps the speed even, so
        // the loop has no visible seam.
        turning = shineEffect.Rect.TurnBy(360, duration).Ease(EaseType.Linear).Loop().Decoration();
    }

    public void StopAnimation()
    {
        turning?.Kill();
        turning = null;
        shineEffect.Rect.Angle = 0;
        Object.Active = false;
    }

    public override void ReleaseReferences() => turning = null;
}
