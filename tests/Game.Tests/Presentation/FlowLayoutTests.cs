using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Tests;

public class FlowLayoutTests
{
    readonly GameHost host = new();

    /// <summary>Builds a container of 500 x 300 with gaps of 10. A width of 0 stands for a marker that ends the row.</summary>
    CustomGridLayout Grid(Alignment inAlignment, LayoutType inLayout, params float[] inWidths) => host.Build(null, b =>
    {
        var grid = b.Add<CustomGridLayout>("grid").Size(500, 300);
        grid.alignment = inAlignment;
        grid.layout = inLayout;
        grid.spacing = new Vector2(10);
        foreach (var width in inWidths)
        {
            var child = grid.Inside().Add<Box>("child").Size(width, 100);
            if (width == 0) child.Tagged("LayoutNewLine");
        }
        return grid;
    });

    static string Places(CustomGridLayout inGrid)
    {
        Assert.All(inGrid.Object.Children, static child => Assert.Equal(new Vector2(0.5f), child.Rect.AnchorMin));
        return string.Join(' ', inGrid.Object.Children.Where(static c => c.Tag == "Untagged").Select(static c => $"({c.Rect.LocalPosition.X:0.#},{c.Rect.LocalPosition.Y:0.#})"));
    }

    [Theory]
    [InlineData(Alignment.UpperLeft, LayoutType.LTR, "(-150,100) (60,100) (-150,-10)")]
    [InlineData(Alignment.UpperCenter, LayoutType.LTR, "(-105,100) (105,100) (0,-10)")]
    [InlineData(Alignment.UpperRight, LayoutType.RTL, "(150,100) (-60,100) (150,-10)")]
    [InlineData(Alignment.UpperLeft, LayoutType.RTL, "(60,100) (-150,100) (-150,-10)")]
    [InlineData(Alignment.MiddleCenter, LayoutType.RTL, "(105,55) (-105,55) (0,-55)")]
    [InlineData(Alignment.LowerCenter, LayoutType.RTL, "(105,10) (-105,10) (0,-100)")]
    [InlineData(Alignment.LowerRight, LayoutType.LTR, "(-60,10) (150,10) (150,-100)")]
    public void PiecesFillRowsInReadingDirection(Alignment inAlignment, LayoutType inLayout, string inPlaces)
    {
        var grid = Grid(inAlignment, inLayout, 200, 200, 200);
        grid.UpdateLayout();
        Assert.Equal(inPlaces, Places(grid));
        // The second pass begins with the anchors that the first one has set.
        grid.UpdateLayout();
        Assert.Equal((inPlaces, 2), (Places(grid), grid.LineCount));
    }

    [Theory]
    [InlineData(Alignment.UpperLeft, LayoutType.LTR, "(-200,100) (-200,-10)")]
    [InlineData(Alignment.UpperRight, LayoutType.RTL, "(200,100) (200,-10)")]
    public void AMarkerEndsItsRow(Alignment inAlignment, LayoutType inLayout, string inPlaces)
    {
        var grid = Grid(inAlignment, inLayout, 100, 0, 100);
        grid.UpdateLayout();
        Assert.Equal((inPlaces, 2), (Places(grid), grid.LineCount));
    }

    [Fact]
    public void ARowAsWideAsItsContainerDoesNotWrapAndHiddenPiecesLeaveNoGap()
    {
        var grid = Grid(Alignment.UpperLeft, LayoutType.LTR, 245, 60, 245);
        grid.Object.Children[1].Active = false;
        grid.UpdateLayout();
        Assert.Equal(1, grid.LineCount);
        Assert.Equal(127.5f, grid.Object.Children[2].Rect.LocalPosition.X);
    }
}
