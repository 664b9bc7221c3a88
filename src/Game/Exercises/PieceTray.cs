using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>
/// The tray from which pupils take pieces. A held piece leaves a hole, which closes when the piece lies elsewhere. Each piece returns to its own
/// position.
/// </summary>
public sealed class PieceTray : SceneBehaviour
{
    const float Edge = 24, SeveralRows = 232, SmallestInOneRow = 0.8f, Smallest = 0.62f;

    readonly List<BlockBase> made = [], order = [];
    Box hole = null!;
    PieceFlow rows = null!;
    int? front;

    /// <summary>
    /// Whether the exercise kind places the tray, mostly beside the exercise. Otherwise the tray lies at the lower edge of the card.
    /// </summary>
    public bool isBeside;
    /// <summary>The smallest scale of the pieces in a tray beside the exercise. If they still don't fit, they scroll.</summary>
    public float smallest = Smallest;
    /// <summary>The distance between the edge of the tray and the pieces.</summary>
    public float Margin { set => rows.Fill(value, value, value, value); }
    public void Spread(float inBetweenPieces, float inBetweenRows) => rows.Spread(inBetweenPieces, inBetweenRows);
    public float RowHeight { set => rows.rowHeight = value; }
    /// <summary>The smallest width of a tray beside the exercise that holds its widest piece.</summary>
    public float LeastWidth => smallest * rows.WidestPiece + 2 * Edge + PieceFlow.BarRoom;

    /// <summary>True while <see cref="ArrangeOnce"/> moves several pieces. They are arranged only at its end.</summary>
    public bool IsChanging { get; private set; }
    /// <summary>The container for new pieces.</summary>
    public CustomGridLayout Options => rows.pieces;

    public static PieceTray Build(Builder inInside)
    {
        var ground = inInside.Box("Tray", Look.Sand, 28).Untouchable();
        var tray = ground.Object.Add<PieceTray>();
        tray.hole = ground.Inside().Box("Hole", new SKColor(0xFFE6DAC3), 24).Untouchable().Hidden();
        tray.rows = PieceFlow.Build(ground.Inside(), "Options").Fill(Edge, Edge, Edge, Edge);
        tray.rows.isCentred = true;
        tray.rows.Spread(28, 8);
        return tray;
    }

    public void Turn(Reading inReading) => rows.Turn(inReading);

    /// <summary>Shuffles new pieces. Call this while all of them lie in the tray.</summary>
    public void Shuffle()
    {
        Keep(made);
        Mix();
    }

    void Mix()
    {
        Options.Mix(made);
        Keep(order);
        Fit();
    }

    void Keep(List<BlockBase> inOrder)
    {
        inOrder.Clear();
        inOrder.AddRange(Options.Object.Children.Select(static child => child.Get<BlockBase>()!));
    }

    /// <summary>Fits the pieces into the tray. A tray at the lower edge of the card becomes higher if they are unreadable in one row.</summary>
    public void Fit()
    {
        if (isBeside)
        {
            rows.Fit(smallest);
            return;
        }
        this.Edge(Anchor.Bottom, rows.rowHeight + 2 * Edge);
        if (rows.Fit(SmallestInOneRow)) return;
        this.Edge(Anchor.Bottom, SeveralRows);
        rows.Fit(Smallest);
    }

    /// <summary>Shows a hole where the piece lies that is being taken.</summary>
    public void ShowHole(BlockBase inPiece)
    {
        hole.Rect.Position = inPiece.Rect.Position;
        hole.Rect.Size = inPiece.Dress.Face.Rect.Size * rows.Scale;
        hole.Object.Active = true;
    }

    /// <summary>Moves the tray behind the slots, so that a piece that flies into a slot by itself is not hidden by the tray.</summary>
    internal void MoveBehindSlots()
    {
        front ??= Object.SiblingIndex;
        Object.SiblingIndex = 0;
    }

    /// <summary>Returns a piece to the tray, where it glides to its old position.</summary>
    public void TakeBack(BlockBase inPiece)
    {
        // The tray lies in front of the slots again.
        if (front is { } index) Object.SiblingIndex = index;
        inPiece.Object.SetParent(Options.Object, inKeepPlace: true);
        var place = order.IndexOf(inPiece);
        inPiece.Object.SiblingIndex = Options.Object.Children.Count(child => child != inPiece.Object && order.IndexOf(child.Get<BlockBase>()!) < place);
        CloseUp();
    }

    /// <summary>Moves many pieces at once and arranges them only once, at the end.</summary>
    public void ArrangeOnce(Action inChange, Action inArrange)
    {
        IsChanging = true;
        try { inChange(); }
        finally { IsChanging = false; }
        inArrange();
    }

    public void CloseUp() => Glide(rows.UpdateLayout);
    public void ShuffleAgain() => Glide(Mix);

    void Glide(Action inArrange)
    {
        if (IsChanging) return;
        hole.Object.Active = false;
        Options.Glide(inArrange);
    }

    public override void ReleaseReferences()
    {
        made.Clear();
        order.Clear();
    }
}
