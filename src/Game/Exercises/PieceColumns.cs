using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Equal pieces in columns, however many there are and however little room: the way in which all kinds fit them in. Pieces of their own widths are for <see cref="PieceFlow"/>.</summary>
public static class PieceColumns
{
    const float BetweenColumns = 24, NarrowestGap = 12;

    static readonly Vector2 usual = new(BetweenColumns, 43);

    /// <summary>Places all pieces around the middle. Rows keep their distance as long as there is room; then they move together, and at last all shrink.</summary>
    /// <param name="inPieces">Holds nothing else. Its own width follows. Its padding moves them up or down as far as there is room.</param>
    /// <param name="inRoom">What they may fill.</param>
    /// <param name="inWidest">Texts become as wide as there is room, up to this. Without it pieces keep their proportions, as pictures need it.</param>
    /// <param name="inApart">How far columns and rows stand apart where there is room.</param>
    /// <returns>The scale; below 1 things became smaller than they were meant.</returns>
    public static float Fit(this CustomGridLayout inPieces, Vector2 inRoom, int inColumns = 1, float inWidest = 0, Vector2? inApart = null)
    {
        var pieces = PiecesOf(inPieces);
        if (pieces.Count == 0) return 1;
        var apart = Vector2.Max(inApart ?? usual, new Vector2(BetweenColumns, NarrowestGap));
        var heights = pieces.Chunk(inColumns).Select(static row => row.Max(static piece => piece.Height)).ToList();
        var (rows, height) = (heights.Count, heights.Sum());
        var gap = rows > 1 ? Math.Clamp((inRoom.Y - height) / (rows - 1), NarrowestGap, apart.Y) : 0;
        var scale = MathF.Min(1, inRoom.Y / (height + (rows - 1) * gap));
        var between = (inColumns - 1) * BetweenColumns;
        // Lower texts don't have to become narrower, too.
        if (inWidest > 0) foreach (var piece in pieces) piece.Width = MathF.Min(inWidest / scale, (inRoom.X / scale - between) / inColumns);
        var columns = inColumns * pieces.Max(static piece => piece.Width);
        scale = MathF.Min(scale, inRoom.X / (columns + between));
        // Smaller pieces stay together.
        apart.X = scale < 1 || inColumns == 1 ? BetweenColumns : Math.Clamp((inRoom.X - columns) / (inColumns - 1), BetweenColumns, apart.X);
        var width = columns + (inColumns - 1) * apart.X;
        var free = MathF.Max(0, inRoom.Y / scale - height - (rows - 1) * gap) / 2;
        inPieces.padding.Y = Math.Clamp(inPieces.padding.Y, -free, free);
        inPieces.spacing = new Vector2(apart.X, gap);
        inPieces.alignment = Alignment.MiddleCenter;
        inPieces.isVertical = true;
        // Rounding must not push the last column into the next row.
        inPieces.Rect.Width = width + 1;
        inPieces.Rect.Scale = new Vector2(scale);
        inPieces.UpdateLayout();
        return scale;
    }

    /// <summary>Pictures, numbers and the like: in as many rows as leave them largest.</summary>
    public static void FitRows(this CustomGridLayout inPieces, Vector2 inRoom, Vector2 inApart)
    {
        var pieces = PiecesOf(inPieces);
        if (pieces.Count == 0) return;
        var piece = new Vector2(pieces.Max(static p => p.Width), pieces.Max(static p => p.Height));
        inPieces.Fit(inRoom, Enumerable.Range(1, pieces.Count).Select(ColumnsIn).MaxBy(Scale), inApart: inApart);

        int ColumnsIn(int inRows) => (pieces.Count + inRows - 1) / inRows;

        float Scale(int inColumns)
        {
            var rows = ColumnsIn(inColumns);
            var needed = new Vector2(inColumns * piece.X + (inColumns - 1) * BetweenColumns, rows * piece.Y + (rows - 1) * NarrowestGap);
            return MathF.Min(1, MathF.Min(inRoom.X / needed.X, inRoom.Y / needed.Y));
        }
    }

    /// <summary>Mixes pieces, but never into the order in which they were made: it may be the answer.</summary>
    /// <param name="inMade">All that lie there.</param>
    public static void Mix(this CustomGridLayout inPieces, IReadOnlyList<BlockBase> inMade)
    {
        inPieces.Rect.ShuffleSiblingIndexes();
        if (inPieces.Object.Children.Select(static child => Look(child)).SequenceEqual(inMade.Select(static piece => Look(piece.Object)))) inPieces.Object.Children[0].SiblingIndex = inMade.Count - 1;

        // Nobody can tell some of them apart.
        static string Look(SceneObject inPiece) => inPiece.Get<BlockBase>()?.Model?.iconA + string.Join('|', inPiece.GetAll<Text>().Select(static text => text.Value));
    }

    /// <summary>Arranges pieces anew; they glide from where they are to where they belong.</summary>
    public static void Glide(this CustomGridLayout inPieces, Action inArrange)
    {
        var scale = inPieces.Rect.Scale;
        var before = inPieces.Object.Children.ToDictionary(static child => child, static child => child.Rect.Position);
        inArrange();
        foreach (var (child, position) in before)
        {
            // A place that is kept open is there at once.
            if (child.Get<BlockBase>() is not { } piece) continue;
            var place = child.Rect.AnchoredPosition;
            child.Rect.Position = position;
            child.Rect.Scale *= scale / inPieces.Rect.Scale;
            piece.Settle(place);
        }
    }

    static List<RectTransform> PiecesOf(CustomGridLayout inPieces) =>
        [.. inPieces.Object.Children.Where(static piece => piece.Active).Select(static piece => piece.Rect)];
}
