using Norvel.App;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>The sizes of drop-down lists. The authoring tool has smaller ones.</summary>
sealed record DropDownStyle(float Height, float Corner, float Border, SKColor Frame, float TextSize,
    float Edge, float RowHeight, float ListCorner, float Distance, int VisibleRows, TextOverflow LongText)
{
    static readonly DropDownStyle
        forms = new(88, 24, 4, Look.Line, 34, 24, 74, 28, 12, 5, TextOverflow.Shrink),
        staff = new(60, 14, 2, new SKColor(0xFFC3CCD8), 28, 18, 60, 14, 8, 6, TextOverflow.Ellipsis);

    /// <summary>The style never changes, because a process is either the game or the authoring tool.</summary>
    public static DropDownStyle Current => Application.GetDataModel() is EditorModels ? staff : forms;
}
