using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises in which pupils drag pieces from a tray into a row of slots, in the right order. The row begins where reading begins.
/// </summary>
public abstract class SortingTemplate<T> : PlaceTemplate<T, Slot> where T : CarriedCard
{
    const float Side = 213, Apart = 50, Closest = 17, TrayEdge = 16, MostBetween = 38;
    /// <summary>The ratio of height to width for narrow pieces with a name.</summary>
    const float Slim = 1.25f;

    public CustomGridLayout slotsHolder = null!;

    /// <summary>The fields that become pieces, in the right order.</summary>
    protected abstract IEnumerable<QuizFieldModel> Sorted { get; }
    protected abstract BlockName PieceName { get; }
    protected virtual bool HasNames => false;

    protected static TTemplate Build<TTemplate>(Builder inParent) where TTemplate : SortingTemplate<T>, new()
    {
        var template = inParent.Template<TTemplate>();
        var area = template.Area.Inside();
        template.slotsHolder = area.Add<CustomGridLayout>("Places");
        template.options = PieceTray.Build(area);
        template.options.isBeside = true;
        template.options.Margin = TrayEdge;
        return template;
    }

    protected override void Build()
    {
        var showIndex = Question.GetFieldByType(QuizFieldsType.Toggle)?.toggleA == true;
        foreach (var field in Sorted)
        {
            Offer(PieceName, field);
            MakePlace(BlockName.SquareSlot, slotsHolder, field).SetIndexData(slots.Count, showIndex);
        }
    }

    public override void GenerateCompleted()
    {
        Arrange();
        options.Shuffle();
    }

    void Arrange()
    {
        var (reading, room, count) = (Reading.Chapter, Area.Rect.Size, slots.Count);
        // A long question leaves less height for both rows.
        var side = MathF.Min(Side, (room.Y - 2 * TrayEdge - Closest) / 2);
        var width = MathF.Min(side, (room.X - 2 * TrayEdge + Closest) / count - Closest);
        var size = new Vector2(width, HasNames ? MathF.Min(side, width * Slim) : width);
        foreach (var slot in slots) slot.Resize(size);
        foreach (var piece in pieces) piece.Resize(size);
        var apart = count == 1 ? 0 : Math.Clamp((room.X - 2 * TrayEdge - count * width) / (count - 1), Closest, Apart);
        var tray = size.Y + 2 * TrayEdge;
        // Slots and tray stay close together in the middle of the card.
        var between = MathF.Min(MostBetween, room.Y - size.Y - tray);
        var free = (room.Y - size.Y - between - tray) / 2;
        slotsHolder.Edge(Anchor.Top, size.Y, inDistance: free);
        slotsHolder.alignment = Alignment.MiddleCenter;
        slotsHolder.layout = reading.Layout;
        slotsHolder.spacing = new Vector2(apart, 0);
        slotsHolder.UpdateLayout();
        options.Edge(Anchor.Bottom, tray, inDistance: free);
        options.Turn(reading);
        options.RowHeight = size.Y;
        options.Spread(apart, 0);
    }

    protected override bool Belongs(T inPiece, Slot inSlot) => inPiece.Model!.id == inSlot.Model!.id;
}
