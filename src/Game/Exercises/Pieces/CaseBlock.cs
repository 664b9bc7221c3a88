using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A cell of a table.</summary>
public sealed class CaseBlock : PlaceBlock
{
    const float Corner = 24, CornerPart = 0.3f;

    ColumnBlock column = null!;

    /// <summary>The number of the row, from 0.</summary>
    public int Index { get; private set; }
    /// <summary>Whether the cell shows a given word from the beginning.</summary>
    public bool IsGiven => Object.Tag != SlotFinder.SlotTag;
    public DragOption? Option => (DragOption?)Block;

    public static CaseBlock Build(Builder inParent)
    {
        var face = inParent.Box("Cell", Look.Sand, Corner).Untouchable();
        face.Object.Add<TriggerArea>();
        var cell = face.Object.Add<CaseBlock>();
        cell.Dress = face.AsPiece(null, 0, 4);
        return cell;
    }

    public void Place(ColumnBlock inColumn, int inIndex)
    {
        (column, Index, Object.Tag) = (inColumn, inIndex, SlotFinder.SlotTag);
        Initialize(inColumn.Model!);
    }

    /// <summary>Returns the corner radius, which is smaller for low cells and words.</summary>
    public static float CornerFor(float inHeight) => MathF.Min(Corner, inHeight * CornerPart);

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        Dress.Face.Corner = CornerFor(inSize.Y);
    }

    /// <summary>Places a given word, which pupils can't take away.</summary>
    public void AttachStaticOption(DragOption inOption)
    {
        Object.Tag = "";
        Dress.State = PieceState.Given;
        inOption.StayIn(this);
    }

    public bool Wants(DragOption inOption) => column.Wants(inOption, this);
    public override bool IsCorrect() => column.IsRight(this);
}
