using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>The place for a label on a picture. It keeps its size, whatever lies in it.</summary>
public sealed class FixedBlock : SlotParagraphBlock
{
    public static new FixedBlock Build(Builder inParent) => Make<FixedBlock>(inParent);

    public override void Resize(Vector2 inSize) { }
}
