using System.Numerics;
using Norvel.Exercises.Stage;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A label, the slot where it belongs, and the line from that slot to the point of the picture that the label names.</summary>
public sealed class LinkedZoneHolder : BlockBase
{
    const float LongestStub = 48;

    // The vertical positions of slots and points that no author has placed. Fields 1 to 5 form the right column, 6 to 10 the left one.
    static readonly float[] slotRows = [245, 150, 55, -40, -135], targetRows = [163, 100, 37, -26, -94];

    PolyLine line = null!;
    StagePlace? slotPlace;

    public FixedBlock FixedZone { get; private set; } = null!;
    public DraggableBlock DraggableBlock { get; private set; } = null!;
    public TargetLink Target { get; private set; } = null!;

    public static LinkedZoneHolder Build(Builder inParent)
    {
        var holder = inParent.Add<LinkedZoneHolder>("Linked zone").Size(0, 0);
        var inside = holder.Inside();
        holder.line = inside.Add<PolyLine>("Line").Size(0, 0);
        holder.line.Thickness = 6;
        holder.line.Color = Look.Ink;
        holder.FixedZone = FixedBlock.Build(inside);
        holder.DraggableBlock = DraggableBlock.Build(inside);
        holder.Target = TargetLink.Build(inside);
        return holder;
    }

    /// <param name="inOrder">The number of the field, from 1.</param>
    public void LieOn(PictureStage inStage, QuizFieldModel inField, int inOrder, bool inHasLine)
    {
        Initialize(inField);
        FixedZone.Object.SetParent(inStage.Things.Object);
        Target.Object.SetParent(inStage.Things.Object);
        FixedZone.Initialize(inField.SignA);
        var (slot, point) = Defaults(inOrder);
        slotPlace = inStage.Put(FixedZone, inField, default, inDefault: slot);
        // Only authors can touch the slot, to drag it elsewhere.
        FixedZone.Dress.Face.Hittable = slotPlace.Enabled;
        var target = Target.LieOn(inStage, inField, point);
        slotPlace.OnMoving += DrawLine;
        target.OnMoving += DrawLine;
        line.Object.Active = Target.Object.Active = inHasLine;
        // Lines are drawn below all slots.
        Object.SiblingIndex = 0;
    }

    static (Vector2 slot, Vector2 target) Defaults(int inOrder) => inOrder switch
    {
        >= 1 and <= 5 => (new(583.2f, slotRows[inOrder - 1]), new(156, targetRows[inOrder - 1])),
        >= 6 and <= 10 => (new(-200, slotRows[inOrder - 6]), new(50, targetRows[inOrder - 6])),
        _ => default
    };

    public void Resize(Vector2 inSize, Vector2 inLeast) => (slotPlace!.Size, slotPlace.Least) = (inSize, inLeast);

    /// <summary>Draws the line straight out of the slot, and then straight to the point.</summary>
    public void DrawLine()
    {
        var (from, to) = (FixedZone.Rect.AnchoredPosition, Target.Rect.AnchoredPosition);
        var way = to - from;
        var half = FixedZone.Rect.Size / 2;
        // If the point lies beside the slot, the line leaves through that side, otherwise through the upper or lower edge.
        var axis = MathF.Abs(way.X) > half.X ? 0 : 1;
        var bend = from;
        bend[axis] += MathF.Sign(way[axis]) * (half[axis] + MathF.Min(LongestStub, MathF.Max(0, MathF.Abs(way[axis]) - half[axis]) / 2));
        line.Points = [from, bend, to];
    }

    /// <summary>Moves all parts back into this piece before it returns to the pool.</summary>
    public override void ResetBlock()
    {
        DraggableBlock.ResetBlock();
        FixedZone.ResetBlock();
        foreach (var part in (BlockBase[])[FixedZone, Target, DraggableBlock])
        {
            Host.Tweens.KillTree(part.Object);
            part.Object.SetParent(Object);
            part.Rect.Scale = Vector2.One;
            part.Rect.Angle = 0;
        }
    }

    public override bool IsCorrect() => false;
}
