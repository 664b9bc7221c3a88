using System.Numerics;
using SkiaSharp;

namespace Norvel.Figure;

/// <summary>Draws Tumbo's body and ears without a face. At scale 1 the body covers the whole screen; it grows and rotates around its middle.</summary>
public sealed class BodyShape : Graphic
{
    /// <summary>How many times the drawing must be enlarged to cover a screen of the usual proportions.</summary>
    const float Growth = 7.6f;
    static readonly SKRect page = SKRect.Create(400, 420);
    static readonly SKPoint middle = new(200, 226);

    readonly List<PicturePart> parts = [];
    int variant;

    public BodyShape() => Hittable = false;

    public int Variant
    {
        get => variant;
        set
        {
            if (variant == value) return;
            variant = value;
            var (own, first) = (TumboColours.Get(value), TumboColours.Get(1));
            parts.Clear();
            foreach (var side in new[] { "left", "right" })
                parts.Add(Host.Pictures.Part("tumbo", $"ear-{side}-{TumboColours.Known(value)}",
                    [.. new[] { first.Body, first.Light, first.Inner, first.Shade, new SKColor(0xFFFFDD94) }.Select(c => (c, own.Shade))]));
            parts.Add(Host.Pictures.Part("tumbo", "body", (first.Body, own.Body), (first.Light, own.Body)));
            Redraw();
        }
    }

    internal static BodyShape Build(Builder inInside, string inName, int inVariant)
    {
        var shape = inInside.Add<BodyShape>(inName);
        shape.Variant = inVariant;
        shape.Cover();
        return shape;
    }

    /// <summary>Sets the size that covers the present window.</summary>
    void Cover()
    {
        var screen = Host.Display.ScreenSize;
        var growth = Growth * Math.Max(1, screen.Length() / new Vector2(Display.LeastWidth, Display.LeastHeight).Length());
        Rect.AnchorMin = Rect.AnchorMax = new(0.5f);
        Rect.Pivot = new(middle.X / page.Width, 1 - middle.Y / page.Height);
        Rect.SizeDelta = new(page.Width * growth, page.Height * growth);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Host.Display.OnResized += Cover;
        Cover();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Host.Display.OnResized -= Cover;
    }

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        inCanvas.Save();
        if (inAlpha < 1) inCanvas.SaveLayer(Host.Display.Paints.Layer(inAlpha));
        inCanvas.Scale(inSize.Width / page.Width, inSize.Height / page.Height);
        // The page of the drawing begins at y = -10.
        inCanvas.Translate(0, 10);
        foreach (var part in parts) part.Picture!.DrawOnce(inCanvas, part.Bounds);
        if (inAlpha < 1) inCanvas.Restore();
        inCanvas.Restore();
    }
}
