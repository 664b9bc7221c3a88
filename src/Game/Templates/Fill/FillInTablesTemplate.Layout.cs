using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

// The layout of the table. If there is much content, first the gaps shrink, then the cells, then the text.
partial class FillInTablesTemplate
{
    const int FewColumns = 2;
    const float BetweenColumns = 24, BesideTable = 55, WidestTray = 700;
    const float CloseColumns = 17, CloseToTable = 24;
    // The additional width of a tray with two pieces in a row: edges, a gap and the scroll bar.
    const float AroundPieces = 76, TrayEdge = 10;
    const float AroundCell = 28, AboveCell = 7, BetweenCells = 38, ClosestCells = 6;
    const float LowHeader = 64, HeaderText = 0.62f, CellText = 0.62f, LeastFont = 28, FontLess = 5;

    public CanvasGroup tablesHolder = null!;

    public static FillInTablesTemplate Build(Builder inParent)
    {
        var template = inParent.Template<FillInTablesTemplate>();
        var area = template.Area.Inside();
        template.tablesHolder = area.Group("Table").Fill();
        // The tray is drawn above the table, so that words on their way out of the tray stay visible.
        template.options = PieceTray.Build(area);
        template.options.isBeside = true;
        return template;
    }

    public override void GenerateCompleted()
    {
        Arrange();
        options.Shuffle();
    }

    /// <summary>Places two words side by side in the tray. If texts would become too small there, each word gets its own row.</summary>
    void Arrange()
    {
        Arrange(2);
        if (given.Concat(pieces).Any(static word => word.IsTextSmall)) Arrange(1);
    }

    void Arrange(int inRow)
    {
        var (values, room, count) = (layout.Values, Area.Rect.Size, tables.Count);
        var (apart, beside) = count > FewColumns ? (CloseColumns, CloseToTable) : (BetweenColumns, BesideTable);

        var header = Math.Clamp(values.headerHeight, LowHeader, 200);
        var height = Math.Clamp(values.dragOptionHeight - AboveCell, 46, 200);
        if (header + maxLines * (height + ClosestCells) + ClosestCells > room.Y) header = LowHeader;
        var below = room.Y - header;
        height = MathF.Min(height, (below - ClosestCells) / maxLines - ClosestCells);
        var gap = MathF.Min(BetweenCells, (below - maxLines * height) / (maxLines + 1));
        var free = (below - maxLines * (height + gap) + gap) / 2;

        // The words in the tray are as wide as the cells, so both share the available width.
        var gaps = beside + (count - 1) * apart;
        var width = MathF.Min(Math.Clamp(values.dragOptionWidth, 200, 600) * (inRow == 1 ? 2 : 1) - AroundCell, (room.X - gaps - AroundPieces - count * AroundCell) / (count + inRow));
        var column = MathF.Max(width + AroundCell, MathF.Min(values.headerWidth - BetweenColumns, (room.X - gaps - AroundPieces - inRow * width) / count));
        var table = count * column + gaps;
        var tray = MathF.Min(WidestTray, room.X - table);

        var reading = Reading.Chapter;
        var start = (room.X - table - tray) / 2;
        var font = Math.Clamp(values.headerLabelFontSize - FontLess, LeastFont, header * HeaderText);
        var up = Math.Clamp(values.position - SettingsData.Default.position, -free, free);
        foreach (var (i, block) in tables.Index())
        {
            block.Size(column, room.Y).At(reading, Anchor.Left, start + i * (column + apart));
            block.Arrange(header, font, new Vector2(width, height), gap, up);
        }
        PlaceTray(reading, start, tray, inRow, new Vector2(width, height), MathF.Min(MathF.Max(values.dragOptionLabelFontSize - FontLess, LeastFont), height * CellText));
    }

    void PlaceTray(Reading inReading, float inStart, float inWidth, int inRow, Vector2 inPiece, float inFontSize)
    {
        foreach (var piece in pieces.Concat(given)) piece.ResizeFace(inPiece, inFontSize);
        options.Size(inWidth, Area.Rect.Height).At(inReading, Anchor.Right, -inStart);
        options.Turn(inReading);
        options.Margin = TrayEdge;
        var (height, rows) = (inPiece.Y + 2 * DraggableParagraphBlock.Edge, (pieces.Count + inRow - 1) / inRow);
        options.RowHeight = height;
        var apart = Math.Clamp(inWidth - inRow * inPiece.X - AroundPieces, 0, BetweenCells);
        // The rows move closer together before the words shrink.
        options.Spread(apart, Math.Clamp((Area.Rect.Height - 2 * TrayEdge - rows * height) / MathF.Max(1, rows - 1), 0, apart));
        options.smallest = MathF.Min(1, LeastFont / inFontSize);
        options.Fit();
    }
}
