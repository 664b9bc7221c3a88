using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Fits pieces of equal width into columns. Pieces of different widths use <see cref="PieceFlow"/>.</summary>
public static class PieceColumns
{
    const float BetweenColumns = 24, NarrowestGap = 12;

    static readonly Vector2 usual = new(BetweenColumns, 43);

    /// <summary>Centres all pieces. If the space is not high enough, the rows first move closer together, then all pieces shrink.</summary>
    /// <param name="inPieces">Contains only the pieces. This method sets its width. Its padding moves the pieces up or down, as far as there is
    /// space.</param>
    /// <param name="inRoom">The space for the pieces.</param>
    /// <param name="inWidest">The largest width of text pieces, which become as wide as the space allows. Pass 0 for pictures and other
    /// pieces that keep their width.</param>
    /// <param name="inApart">The distances between columns and between rows, if there is enough space.</param>
    /// <returns>The scale; below 1, the pieces are smaller than designed.</returns>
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
        // Dividing by the scale keeps the width of pieces that shrink only for lack of height.
        if (inWidest > 0) foreach (var piece in pieces) piece.Width = MathF.Min(inWidest / scale, (inRoom.X / scale - between) / inColumns);
        var columns = inColumns * pieces.Max(static piece => piece.Width);
        scale = MathF.Min(scale, inRoom.X / (columns + between));
        // Pieces that had to shrink stand as close together as possible.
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

    /// <summary>Fits pictures, numbers and similar pieces into as many rows as leave them largest.</summary>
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

    /// <summary>Shuffles the pieces, but never into the order in which they were created: that may be the answer.</summary>
    /// <param name="inMade">All pieces in the layout, in the order of their creation.</param>
    public static void Mix(this CustomGridLayout inPieces, IReadOnlyList<BlockBase> inMade)
    {
        inPieces.Rect.ShuffleSiblingIndexes();
        if (inPieces.Object.Children.Select(static child => Look(child)).SequenceEqual(inMade.Select(static piece => Look(piece.Object)))) inPieces.Object.Children[0].SiblingIndex = inMade.Count - 1;

        // Returns the same text for pieces that look alike.
        static string Look(SceneObject inPiece) => inPiece.Get<BlockBase>()?.Model?.iconA + string.Join('|', inPiece.GetAll<Text>().Select(static text => text.Value));
    }

    /// <summary>Arranges the pieces again and lets them glide from their old to their new positions.</summary>
    public static void Glide(this CustomGridLayout inPieces, Action inArrange)
    {
        var scale = inPieces.Rect.Scale;
        var before = inPieces.Object.Children.ToDictionary(static child => child, static child => child.Rect.Position);
        inArrange();
        foreach (var (child, position) in before)
        {
            // A placeholder, which keeps a position free, moves without gliding.
            if (child.Get<BlockBase>() is not { } piece) continue;
            var place = child.Rect.AnchoredPosition;
            child.Rect.Position = position;
            child.Rect.Scale *= scale / inPieces.Rect.Scale;
            piece.GlideTo(place);
        }
    }

    static List<RectTransform> PiecesOf(CustomGridLayout inPieces) =>
        [.. inPieces.Object.Children.Where(static piece => piece.Active).Select(static piece => piece.Rect)];
}
