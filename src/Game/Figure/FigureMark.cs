using SkiaSharp;

namespace Norvel.Figure;

/// <summary>A star, such as the sparks around Tumbo after a right answer, or the letter z beside him while he sleeps. It fills its rectangle.</summary>
public sealed class FigureMark : Graphic
{
    static readonly SKColor snoreColour = new(0xFF5F6A89);

    bool isSnore;
    SKPath? path;
    SKSize pathSize;

    public FigureMark() => Hittable = false;

    /// <summary>Whether the mark is a z instead of a spark.</summary>
    public bool IsSnore
    {
        get => isSnore;
        set { isSnore = value; Color = value ? snoreColour : Color; }
    }

    protected override float Overhang => isSnore ? Rect.Size.X / 8 : 0;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (path == null || pathSize != inSize)
        {
            path?.Dispose();
            path = isSnore ? Snore(inSize) : Spark(inSize);
            pathSize = inSize;
        }
        var paints = Host.Display.Paints;
        inCanvas.DrawPath(path, isSnore ? paints.Stroke(Color, inAlpha, inSize.Width / 5) : paints.Fill(Color, inAlpha));
    }

    /// <summary>Draws a star with four points, whose sides curve inwards.</summary>
    static SKPath Spark(SKSize inSize)
    {
        float x = inSize.Width / 2, y = inSize.Height / 2, inX = x * 0.2f, inY = y * 0.2f;
        using var shape = new SKPathBuilder();
        shape.MoveTo(x, 0);
        shape.QuadTo(x + inX, y - inY, 2 * x, y);
        shape.QuadTo(x + inX, y + inY, x, 2 * y);
        shape.QuadTo(x - inX, y + inY, 0, y);
        shape.QuadTo(x - inX, y - inY, x, 0);
        shape.Close();
        return shape.Detach();
    }

    static SKPath Snore(SKSize inSize)
    {
        using var shape = new SKPathBuilder();
        shape.MoveTo(0, 0);
        shape.LineTo(inSize.Width, 0);
        shape.LineTo(0, inSize.Height);
        shape.LineTo(inSize.Width, inSize.Height);
        return shape.Detach();
    }

    protected override void OnDestroyed() => path?.Dispose();
}
