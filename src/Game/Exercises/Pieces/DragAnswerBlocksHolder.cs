using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A heading with room below it, which shows what was put into a place. What is let go over it goes there, too.</summary>
public sealed class DragAnswerBlocksHolder : HeadedBlock
{
    const float Header = 72, LowHeader = 54, Edge = 12, Low = 200;

    static readonly Vector2 apart = new(16);

    Vector2 home, shift;

    public CustomGridLayout customGridLayout = null!;

    /// <summary>The place on the picture.</summary>
    public SlotDropBlock? Place { get; internal set; }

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

    public void Arrange(Reading inReading, Anchor inCorner, float inDown, Vector2 inSize)
    {
        this.Size(inSize.X, inSize.Y).At(inReading, inCorner, 0, -inDown);
        home = Rect.AnchoredPosition;
        Shift(shift);
        if (inSize.Y < Low) Divide(LowHeader, Edge, Edge / 2);
        else Divide(Header, Edge, Edge);
        Fit();
    }

    /// <summary>How far an author has moved it from its usual place.</summary>
    public void Shift(Vector2 inWay)
    {
        shift = inWay;
        Rect.AnchoredPosition = home + shift;
    }

    void Fit() => customGridLayout.FitRows(Room.Rect.Size, apart);

    /// <summary>The option's picture glides to the others.</summary>
    public void AddBlock(DraggableOption inOption) => AddCard(inOption.Card);

    public void AddCard(BlockBase inCard)
    {
        inCard.Object.SetParent(customGridLayout.Object, inKeepPlace: true);
        UpdateLayout();
    }

    public void UpdateLayout() => customGridLayout.Glide(Fit);
}
