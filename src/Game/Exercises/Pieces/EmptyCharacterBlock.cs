/*
 * Fills a crossword position that asks for no answer, so it always counts as correct and has
 * nothing to reset.
 */
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A square of a crossword that takes no letter.</summary>
public sealed class EmptyCharacterBlock : BlockBase
{
    Box face = null!;

    public static EmptyCharacterBlock Build(Builder inParent)
    {
        var face = inParent.Box("Blocked", Look.Sand, 16).Size(90, 90);
        return face.Object.Add(new EmptyCharacterBlock { face = face });
    }

    public void Resize(float inSide, SKColor inColor)
    {
        face.Size(inSide, inSide);
        // The corner grows with the side: a side of 100 gives 19.
        face.Corner = inSide * 0.19f;
        face.Color = inColor;
    }

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
