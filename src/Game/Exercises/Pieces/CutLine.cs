using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A dashed line that shows where a text is cut. An unbroken line could be read as a letter.</summary>
sealed class CutLine : Graphic
{
    const int Dashes = 4;
    const float Gap = 9;

    public CutLine() => Hittable = false;

    protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var paint = Host.Display.Paints.Fill(Color, inAlpha);
        var (length, corner) = ((inSize.Height - (Dashes - 1) * Gap) / Dashes, inSize.Width / 3);
        for (var i = 0; i < Dashes; i++) inCanvas.DrawRoundRect(0, i * (length + Gap), inSize.Width, length, corner, corner, paint);
    }
}
