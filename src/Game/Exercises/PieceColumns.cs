using System.Numerics;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>Equal pieces in columns, however many there are and however little room: the way in which all kinds fit them in. Pieces of their own widths are for <see cref="PieceFlow"/>.</summary>
public static class PieceColumns
{
    const float BetweenColumns = 24, WidestGap = 43, NarrowestGap = 12;

    /// <summary>Places all pieces around the middle. Rows keep their distance as long as there is room; then they move together, and at last all shrink.</summary>
    /// <param name="inPieces">Holds nothing else. Its own width follows.</param>
    /// <param name="inRoom">What they may fill.</param>
    /// <param name="inWidest">Texts become as wide as there is room, up to this. Without it pieces keep their proportions, as pictures need it.</param>
    /// <returns>The scale; below 1 things became smaller than they were meant.</returns>
    public static float Fit(this CustomGridLayout inPieces, Vector2 inRoom, int inColumns = 1, float inWidest = 0)
    {
        var pieces = inPieces.Object.Children.Where(static piece => piece.Active).Select(static piece => piece.Rect).ToList();
        if (pieces.Count == 0) return 1;
        var heights = pieces.Chunk(inColumns).Select(static row => row.Max(static piece => piece.Height)).ToList();
        var (rows, height) = (heights.Count, heights.Sum());
        var gap = rows > 1 ? Math.Clamp((inRoom.Y - height) / (rows - 1), NarrowestGap, WidestGap) : 0;
        var scale = MathF.Min(1, inRoom.Y / (height + (rows - 1) * gap));
        var between = (inColumns - 1) * BetweenColumns;
        // Lower texts don't have to become narrower, too.
        if (inWidest > 0) foreach (var piece in pieces) piece.Width = MathF.Min(inWidest / scale, (inRoom.X / scale - between) / inColumns);
        var width = inColumns * pieces.Max(static piece => piece.Width) + between;
        scale = MathF.Min(scale, inRoom.X / width);
        inPieces.spacing = new Vector2(BetweenColumns, gap);
        inPieces.alignment = Alignment.MiddleCenter;
        inPieces.isVertical = true;
        // Rounding must not push the last column into the next row.
        inPieces.Rect.Width = width + 1;
        inPieces.Rect.Scale = new Vector2(scale);
        inPieces.UpdateLayout();
        return scale;
    }
}
