using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Pieces in rows, such as the words and gaps of a text. Many of them shrink together as far as they can be read, then they scroll.</summary>
public sealed class PieceFlow : SceneBehaviour
{
    public const float BarRoom = 30;
    const float TickRoom = 18, Blank = 10, Step = 0.06f;

    ScrollView view = null!;
    float scale = 1;
    // What the last piece reads; nothing at the beginning of a line.
    string? last;

    public CustomGridLayout pieces = null!;
    /// <summary>That of the highest piece.</summary>
    public float rowHeight = 100;
    /// <summary>Ticks reach over the edge of their piece. Where rows scroll, those of the first one are seen whole, too.</summary>
    public bool hasTicks;
    /// <summary>Several rows stand in the middle, too. Without this only a single one does, and others begin where reading begins.</summary>
    public bool isCentred;
    /// <summary>Where all rows stand, however many there are, as for reading from the left.</summary>
    public Alignment? alignment;

    /// <summary>All pieces stand in their rows.</summary>
    public event Action? OnArranged;

    /// <summary>Moves all rows up, or down, as far as there is room.</summary>
    public float Up { get; set; }

    public float Scale
    {
        get => scale;
        set => scale = value;
    }
    public bool Scrolls => view.Enabled;

    public static PieceFlow Build(Builder inInside, string inName)
    {
        var view = inInside.Scroll(inName);
        view.Content.SetRight(0);
        view.VerticalBar!.AddKeys();
        var flow = view.Object.Add(new PieceFlow { view = view });
        flow.pieces = view.Content.Object.Inside().Add<CustomGridLayout>("Rows");
        flow.pieces.Object.Add<TextOrder>();
        return flow;
    }

    public void Turn(Reading inReading)
    {
        pieces.layout = inReading.Layout;
        view.VerticalBar!.Edge(inReading.Of(Anchor.Right), 14);
    }

    /// <summary>Whatever a record says, there is a blank between words.</summary>
    public void Spread(float inBetweenPieces, float inBetweenRows) => pieces.spacing = new Vector2(MathF.Max(inBetweenPieces, Blank), inBetweenRows);

    /// <summary>Another text comes.</summary>
    public void BeginText()
    {
        pieces.joined.Clear();
        BeginLine();
    }

    public void BeginLine() => last = null;

    /// <summary>No row begins with a point or a unit, or ends with an opened bracket.</summary>
    /// <param name="inText">What the newest piece reads; empty for a gap.</param>
    public void GoOn(string inText)
    {
        if (last != null && LineBreaks.BelongTogether(last, inText)) pieces.joined.Add(pieces.Object.Children[^1]);
        last = inText;
    }

    public float WidestPiece => pieces.Object.Children.Select(static piece => piece.Rect.Width).Append(1).Max();

    /// <summary>Finds the largest scale at which all rows are seen.</summary>
    /// <param name="inLargest">More than 1 where a few pieces have the whole card.</param>
    /// <returns>Whether there is one.</returns>
    public bool Fit(float inSmallest, float inLargest = 1)
    {
        for (scale = Math.Clamp(Rect.Width / WidestPiece, 1, inLargest); Arrange() > Rect.Height + 1; scale = MathF.Max(scale > 1 ? 1 : inSmallest, scale - Step))
            if (scale <= inSmallest) return false;
        return true;
    }

    /// <summary>Scrolls a piece into sight.</summary>
    public void Reveal(BlockBase inPiece)
    {
        if (view.Enabled) view.Reveal(inPiece.Rect);
    }

    /// <summary>Places the pieces anew, at the same scale.</summary>
    public void UpdateLayout() => Arrange();

    float Arrange()
    {
        var needed = Place(Rect.Width);
        var isLong = needed > Rect.Height + 1;
        if (isLong) needed = Place(Rect.Width - BarRoom) + (hasTicks ? 2 * TickRoom : 0);
        view.Content.Height = MathF.Max(needed, Rect.Height);
        view.Enabled = isLong;
        // What is seen whole may reach over its edge, with ticks and shadows.
        view.Get<ClipArea>()!.Enabled = isLong;
        if (!isLong) view.VerticalPosition = 1;
        OnArranged?.Invoke();
        return needed;
    }

    /// <returns>The height of all rows.</returns>
    float Place(float inWidth)
    {
        pieces.Rect.Scale = new Vector2(scale);
        pieces.Rect.Width = inWidth / scale;
        pieces.UpdateLayout();
        var needed = scale * (pieces.LineCount * (rowHeight + pieces.spacing.Y) - pieces.spacing.Y);
        var reading = new Reading(pieces.layout);
        pieces.alignment = alignment is { } place ? reading.Of(place) : isCentred || pieces.LineCount == 1 ? Alignment.MiddleCenter : reading.Of(Alignment.MiddleLeft);
        // The rows count from the middle of their rectangle, so it must have its height first.
        pieces.Rect.Height = MathF.Max(needed, Rect.Height) / scale;
        var free = MathF.Max(0, Rect.Height - needed) / 2;
        pieces.padding.Y = Math.Clamp(Up, -free, free) / scale;
        pieces.UpdateLayout();
        pieces.Rect.AnchoredPosition = new Vector2(reading.Way * (inWidth - Rect.Width) / 2, 0);
        return needed;
    }

    public override void ReleaseReferences() => OnArranged = null;
}
