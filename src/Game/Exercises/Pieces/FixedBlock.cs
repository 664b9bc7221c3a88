using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>The slot for a label on a picture. It keeps its size, whichever label lies in it.</summary>
public sealed class FixedBlock : SlotParagraphBlock
{
    public static new FixedBlock Build(Builder inParent) => Make<FixedBlock>(inParent);

    public override void Resize(Vector2 inSize) { }
}
