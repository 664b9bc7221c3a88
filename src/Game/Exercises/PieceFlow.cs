using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>
/// Arranges pieces in rows, such as the words and gaps of a text. Too many pieces first shrink while they stay readable, then they scroll.
/// </summary>
public sealed class PieceFlow : SceneBehaviour
{
    public const float BarRoom = 30;
    const float TickRoom = 18, Blank = 10, Step = 0.06f, LeastFree = 160;

    ScrollView view = null!;
    float scale = 1;
    // The text of the last piece; null at the beginning of a line.
    string? last;

    public CustomGridLayout pieces = null!;
    /// <summary>The height of the highest piece.</summary>
    public float rowHeight = 100;
    /// <summary>Whether the pieces show ticks, which reach over their edges. Rows that scroll then leave space for them.</summary>
    public bool hasTicks;
    /// <summary>Whether several rows are centred, too. Otherwise only a single row is, and several rows begin where reading begins.</summary>
    public bool isCentred;
    /// <summary>
    /// Whether all rows together stand in the middle. Their start is found by <see cref="Fit"/> and then stays the same, also when a gap gets wider.
    /// </summary>
    public bool isBlock;
    /// <summary>The alignment of the rows, which is mirrored for Arabic. It takes precedence over <see cref="isCentred"/>.</summary>
    public Alignment? alignment;

    /// <summary>Raised when all pieces stand in their rows.</summary>
    public event Action? OnArranged;

    /// <summary>How far all rows are moved up, or down if negative. It is limited to the free space.</summary>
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

    /// <summary>
    /// Sets the distances between pieces and between rows. Words always keep a blank between them, even if the stored distance is smaller.
    /// </summary>
    public void Spread(float inBetweenPieces, float inBetweenRows) => pieces.spacing = new Vector2(MathF.Max(inBetweenPieces, Blank), inBetweenRows);

    /// <summary>Prepares for the pieces of another text.</summary>
    public void BeginText()
    {
        pieces.joined.Clear();
        BeginLine();
    }

    public void BeginLine() => last = null;

    /// <summary>
    /// Joins the newest piece with the one before it if no row may break between them, such as before a full stop or after an opening bracket.
    /// </summary>
    /// <param name="inText">The text of the newest piece; empty for a gap.</param>
    public void GoOn(string inText)
    {
        if (last != null && LineBreaks.BelongTogether(last, inText)) pieces.joined.Add(pieces.Object.Children[^1]);
        last = inText;
    }

    public float WidestPiece => pieces.Object.Children.Select(static piece => piece.Rect.Width).Append(1).Max();

    /// <summary>Sets the largest scale at which all rows fit.</summary>
    /// <param name="inLargest">The largest scale to try. It is above 1 if a few pieces have the whole card for themselves.</param>
    /// <returns>Whether all rows fit. Otherwise they scroll.</returns>
    public bool Fit(float inSmallest, float inLargest = 1)
    {
        pieces.padding.X = 0;
        for (scale = Math.Clamp(Rect.Width / WidestPiece, 1, inLargest); Arrange() > Rect.Height + 1; scale = MathF.Max(scale > 1 ? 1 : inSmallest, scale - Step))
            if (scale <= inSmallest) return false;
        // Rows that nearly fill the width stay below the question's text. Moved by a few units, they would look crooked.
        if (isBlock && pieces.FreeWidth > LeastFree) pieces.padding.X = pieces.FreeWidth / 2;
        return true;
    }

    /// <summary>Scrolls until the piece is visible.</summary>
    public void Reveal(BlockBase inPiece)
    {
        if (view.Enabled) view.Reveal(inPiece.Rect);
    }

    /// <summary>Arranges the pieces again, at the same scale.</summary>
    public void UpdateLayout() => Arrange();

    float Arrange()
    {
        var needed = Place(Rect.Width);
        var isLong = needed > Rect.Height + 1;
        if (isLong) needed = Place(Rect.Width - BarRoom) + (hasTicks ? 2 * TickRoom : 0);
        view.Content.Height = MathF.Max(needed, Rect.Height);
        view.Enabled = isLong;
        // Rows that fit are not clipped, because ticks and shadows may reach over their edge.
        view.Get<ClipArea>()!.Enabled = isLong;
        if (!isLong) view.VerticalPosition = 1;
        OnArranged?.Invoke();
        return needed;
    }

    /// <returns>The height that all rows need.</returns>
    float Place(float inWidth)
    {
        pieces.Rect.Scale = new Vector2(scale);
        pieces.Rect.Width = inWidth / scale;
        pieces.UpdateLayout();
        var needed = scale * (pieces.LineCount * (rowHeight + pieces.spacing.Y) - pieces.spacing.Y);
        var reading = new Reading(pieces.layout);
        pieces.alignment = alignment is { } place ? reading.Of(place) : isCentred || pieces.LineCount == 1 && pieces.padding.X == 0 ? Alignment.MiddleCenter : reading.Of(Alignment.MiddleLeft);
        // The layout places the rows around the middle of their rectangle, so its height must be set first.
        pieces.Rect.Height = MathF.Max(needed, Rect.Height) / scale;
        var free = MathF.Max(0, Rect.Height - needed) / 2;
        pieces.padding.Y = Math.Clamp(Up, -free, free) / scale;
        pieces.UpdateLayout();
        pieces.Rect.AnchoredPosition = new Vector2(reading.Way * (inWidth - Rect.Width) / 2, 0);
        return needed;
    }

    public override void ReleaseReferences() => OnArranged = null;
}
