using System.Numerics;
using Norvel.App;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>The positions of pieces and of the lines between them.</summary>
public class PlaceTests
{
    /// <summary>The ends of a line lie in different groups, which may be scaled, mirrored, turned or nested.</summary>
    [Theory]
    [InlineData(1, 1, 0)]
    [InlineData(0.6f, 1, 0)]
    [InlineData(1, -1, 0)]
    [InlineData(0.8f, 1, 90)]
    public void LinesMeetTheirPieces(float inScale, float inMirrored, float inAngle)
    {
        using var app = new ExerciseApp();
        var blocks = Application.GetSystem<BlocksSystem>()!;
        var inside = app.Card.Inside();
        var area = inside.Group("Area").Fill(200, 100, 20, 40);
        area.Rect.Scale = new Vector2(inMirrored, 1);
        RectTransform End(Component inColumn, float inY) => inColumn.Inside().Box("End", Look.Lagoon).Size(40, 40).At(Anchor.Center, 30, inY).Rect;
        var left = area.Inside().Group("Left").Size(300, 400).At(Anchor.Left, 80, 20);
        var right = area.Inside().Group("Outer").Fill(500, 10, 30, 90).Inside().Group("Right").Size(200, 500).At(Anchor.Right, -70);
        right.Rect.Scale = new Vector2(inScale);
        right.Rect.Angle = inAngle;
        var line = blocks.GetBlock<CurvedLineRenderer>(BlockName.CurvedLine, area.Object);
        var (from, to) = (End(left, 120), End(right, -90));
        line.SetTargets(from, to);
        line.axis = Axis.Vertical;
        void AssertMeet()
        {
            app.Pass(0.05f);
            var points = line.Get<PolyLine>()!.Points.Select(line.Rect.ToWorld).ToList();
            Assert.Equal(0, Vector2.Distance(points[0], from.Position), 0.1f);
            Assert.Equal(0, Vector2.Distance(points[^1], to.Position), 0.1f);
        }
        AssertMeet();
        left.Size(100, 200);
        area.Fill(10, 10, 400, 40);
        AssertMeet();
        app.Picture($"line {inScale} {inMirrored} {inAngle}");

        line.SetLineColor(SkiaSharp.SKColors.Red);
        line.SetThickness(40);
        line.midPoint = 7;
        blocks.RestoreBlocks(BlockName.CurvedLine, [line]);
        var next = blocks.GetBlock<CurvedLineRenderer>(BlockName.CurvedLine, area.Object);
        var drawn = next.Get<PolyLine>()!;
        Assert.Equal((line, Look.Sun, 12f, Axis.Both, null, 0), (next, drawn.Color, drawn.Thickness, next.axis, next.midPoint, drawn.Points.Count));
    }

    /// <summary>Texts grow as wide as there is room, at most to the given width. Pictures keep their proportions.</summary>
    [Theory]
    [InlineData(3, 1, 900, 100, 900)]
    [InlineData(12, 1, 900, 100, 900)]
    [InlineData(12, 2, 2000, 100, 735)]
    [InlineData(9, 3, 0, 350, 0)]
    [InlineData(5, 5, 0, 350, 0)]
    [InlineData(1, 1, 0, 800, 0)]
    public void ColumnsFitTheirPlace(int inCount, int inColumns, float inWidest, float inHeight, float inSeen)
    {
        using var app = new ExerciseApp();
        var area = app.Card.Inside().Group("Area").Fill(48, 172, 48, 48);
        var holder = area.Inside().Add<CustomGridLayout>("Pieces").Fill();
        var pieces = Enumerable.Range(0, inCount).Select(i => holder.Inside().Box("Piece" + i, Look.Sun).Size(inHeight, inHeight)).ToList();
        // The second call begins with the result of the first.
        for (var i = 0; i < 2; i++) holder.Fit(area.Rect.Size, inColumns, inWidest);
        app.Pass(0.05f);
        app.Picture($"columns {inCount} {inColumns}");
        foreach (var corner in pieces.SelectMany(static p => new[] { p.Rect.ToWorld(p.Rect.Min), p.Rect.ToWorld(p.Rect.Max) }))
            Assert.True(area.Rect.Contains(Vector2.Lerp(corner, area.Rect.ToWorld(area.Rect.Center), 0.001f)), $"{corner} lies outside");
        Assert.Equal(Math.Min(inCount, inColumns), pieces.Select(static p => (int)p.Rect.Position.X).Distinct().Count());
        Assert.Equal((inCount + inColumns - 1) / inColumns, pieces.Select(static p => (int)p.Rect.Position.Y).Distinct().Count());
        var seen = pieces[0].Rect.Size * holder.Rect.Scale;
        Assert.Equal(inSeen > 0 ? inSeen : seen.Y, seen.X, 0.5f);
    }
}
