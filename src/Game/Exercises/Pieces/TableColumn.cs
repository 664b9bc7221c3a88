/*
 * Makes a holder for dragged pieces act as one column of a table. Build puts this component on the
 * holder's own object and recolours the box found there. The column keeps no list of its pieces:
 * Attach and Disconnect leave the arrangement to the holder.
 */
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

public enum ColumnType { RightColumn = 0, LeftColumn = 1 }

/// <summary>A column that takes any number of pictures.</summary>
public sealed class TableColumn : Component, IPiecePlace
{
    Box ground = null!;

    public ColumnType type;
    public event Action? OnAttach;

    public DragAnswerBlocksHolder Holder { get; private set; } = null!;

    public static TableColumn Build(Builder inInside, ColumnType inType)
    {
        var holder = DragAnswerBlocksHolder.Build(inInside);
        return holder.Object.Add(new TableColumn { Holder = holder, type = inType, ground = holder.Get<Box>()! });
    }

    public void Initialize(QuizFieldModel inHeading)
    {
        Holder.Initialize(inHeading);
        ShowTarget(false);
    }

    public void ShowTarget(bool inIsTarget)
    {
        ground.Color = inIsTarget ? Look.SunPale : PlayLanguage.Subject.Pale;
        ground.BorderColor = Look.Sun;
        ground.Border = inIsTarget ? 5 : 0;
    }

    /// <summary>
    /// The piece goes into the grid before the layout is updated, and OnAttach comes last, so
    /// listeners find the column already arranged. Disconnect raises no event.
    /// </summary>
    public void Attach(CarriedBlock inPiece)
    {
        inPiece.PutInto(this, Holder.customGridLayout);
        Holder.UpdateLayout();
        OnAttach?.Invoke();
    }

    public void Disconnect(CarriedBlock inPiece) => Holder.UpdateLayout();
}
