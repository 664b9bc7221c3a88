using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>The tray that pieces are taken from, at the lower edge of the card. A held piece leaves a hole; once it lies elsewhere the tray closes up. Each piece has its own place to come back to.</summary>
public sealed class PieceTray : SceneBehaviour
{
    const float Edge = 24, SeveralRows = 232, SmallestInOneRow = 0.8f, Smallest = 0.62f;

    readonly List<BlockBase> made = [], order = [];
    Box hole = null!;
    PieceFlow rows = null!;
    int? front;

    /// <summary>Stands beside the exercise, where its kind puts it, in place of below it.</summary>
    public bool isBeside;
    /// <summary>How small the pieces may become beside the exercise before they scroll.</summary>
    public float smallest = Smallest;
    /// <summary>Between its edge and the pieces.</summary>
    public float Margin { set => rows.Fill(value, value, value, value); }
    public void Spread(float inBetweenPieces, float inBetweenRows) => rows.Spread(inBetweenPieces, inBetweenRows);
    public float RowHeight { set => rows.rowHeight = value; }
    /// <summary>What its widest piece needs where it stands beside the exercise.</summary>
    public float LeastWidth => smallest * rows.WidestPiece + 2 * Edge + PieceFlow.BarRoom;

    /// <summary>Nobody need arrange anything yet: see <see cref="Together"/>.</summary>
    public bool IsChanging { get; private set; }
    /// <summary>New pieces go into this.</summary>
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

    /// <summary>Mixes new pieces. All of them lie in the tray now.</summary>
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

    /// <summary>One row if the pieces can be read then, else a higher tray.</summary>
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

    /// <summary>The piece is taken into the hand.</summary>
    public void Lend(BlockBase inPiece)
    {
        hole.Rect.Position = inPiece.Rect.Position;
        hole.Rect.Size = inPiece.Dress.Face.Rect.Size * rows.Scale;
        hole.Object.Active = true;
    }

    /// <summary>The piece flies to a place by itself: over the tray and not from under it.</summary>
    internal void LetFly()
    {
        front ??= Object.SiblingIndex;
        Object.SiblingIndex = 0;
    }

    /// <summary>The piece glides back to where it lay.</summary>
    public void TakeBack(BlockBase inPiece)
    {
        // Over the places again.
        if (front is { } index) Object.SiblingIndex = index;
        inPiece.Object.SetParent(Options.Object, inKeepPlace: true);
        var place = order.IndexOf(inPiece);
        inPiece.Object.SiblingIndex = Options.Object.Children.Count(child => child != inPiece.Object && order.IndexOf(child.Get<BlockBase>()!) < place);
        CloseUp();
    }

    /// <summary>Many pieces come and go: everything finds its place once, at the end.</summary>
    public void Together(Action inChange, Action inArrange)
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
