using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// A fraction, a picture or the like that is drawn in a line of text as if it were one character. Heights are measured from the baseline.
/// </summary>
abstract class InlineBox
{
    public float Width { get; protected init; }
    public float Above { get; protected init; }
    public float Below { get; protected init; }

    public abstract void Emit(TextDrawing inDrawing, float inX, float inBaseline, SKColor? inColor);
}

sealed class InlinePictureBox : InlineBox
{
    readonly string name;
    readonly float side;

    public InlinePictureBox(string inName, float inSize)
    {
        name = inName;
        side = inSize * 1.2f;
        Width = side + inSize * 0.1f;
        Above = inSize * 0.9f;
        Below = side - Above;
    }

    public override void Emit(TextDrawing inDrawing, float inX, float inBaseline, SKColor? inColor) =>
        inDrawing.AddPicture(name, SKRect.Create(inX + (Width - side) / 2, inBaseline - Above, side, side));
}
