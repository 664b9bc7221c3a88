using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A box with a heading that shows the pictures of a slot or a column. Pictures that are dropped on the box go there, too.</summary>
public sealed class DragAnswerBlocksHolder : HeadedBlock
{
    const float Header = 72, LowHeader = 54, Edge = 12, Low = 200;

    /// <summary>The height of a heading and one row of small pictures.</summary>
    public const float LowestHeight = 118;

    static readonly Vector2 apart = new(16);

    (Anchor corner, float down, Vector2 size) home;

    public CustomGridLayout customGridLayout = null!;

    /// <summary>The slot whose content this box shows; null if the box is a column.</summary>
    public SlotDropBlock? Slot { get; internal set; }

    public static DragAnswerBlocksHolder Build(Builder inParent)
    {
        var holder = Make<DragAnswerBlocksHolder>(inParent, "Answers").Tagged(SlotFinder.SlotTag);
        holder.Object.Add<TriggerArea>();
        holder.customGridLayout = holder.Room.Inside().Add<CustomGridLayout>("Pictures");
        return holder;
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        customGridLayout.layout = Reading.Chapter.Layout;
    }

    /// <summary>How far the author moved the box from its usual position.</summary>
    public Vector2 Shift { get; set; }

    public void Arrange(Reading inReading, Anchor inCorner, float inDown, Vector2 inSize)
    {
        home = (inReading.Of(inCorner), inDown, inSize);
        Place(0);
    }

    /// <summary>Moves the box as its author wants, within the free space. A box that is moved up or down loses the same distance in height.</summary>
    /// <param name="inFree">The free width towards the middle of the card.</param>
    public void Place(float inFree)
    {
        var (corner, down, size) = home;
        var inwards = corner == Anchor.UpperLeft ? 1 : -1;
        var most = MathF.Max(0, size.Y - LowestHeight);
        var up = Math.Clamp(Shift.Y, -most, most);
        size.Y -= MathF.Abs(up);
        this.Size(size.X, size.Y).At(corner, inwards * Math.Clamp(inwards * Shift.X, 0, MathF.Max(0, inFree)), MathF.Min(0, up) - down);
        if (size.Y < Low) Divide(LowHeader, Edge, Edge / 2);
        else Divide(Header, Edge, Edge);
        Fit();
    }

    void Fit() => customGridLayout.FitRows(Room.Rect.Size, apart);

    /// <summary>Adds the option's picture, which glides to its place in the box.</summary>
    public void AddBlock(DraggableOption inOption) => AddCard(inOption.Card);

    public void AddCard(BlockBase inCard)
    {
        inCard.Object.SetParent(customGridLayout.Object, inKeepPlace: true);
        UpdateLayout();
    }

    public void UpdateLayout() => customGridLayout.Glide(Fit);
}
