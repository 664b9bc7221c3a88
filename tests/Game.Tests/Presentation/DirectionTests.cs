using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

public class DirectionTests
{
    readonly GameHost host = new();

    LayoutElement Element(LayoutElementTypes inType, FlipType inFlip, Action<Box> inPlace)
    {
        var box = host.Build(null, b => b.Add<Box>("parent").Size(1000, 500));
        var child = host.Build(box.Object, b => b.Add<Box>("child").With(inPlace));
        return child.Object.Add(new LayoutElement { type = inType, flipLayout = inFlip, startLayout = LayoutType.RTL });
    }

    [Fact]
    public void ElementsChangeSidesWithTheReadingDirection()
    {
        var corner = Element(LayoutElementTypes.FreeAnchors, FlipType.ToLayout, static b => b.At(Anchor.UpperLeft, 40, -20));
        var left = corner.Rect.LocalPosition;
        corner.UpdateLayout(LayoutType.LTR);
        Assert.Equal(FreeAnchorsTypes.TopRight, corner.Rect.GetFreeAnchorsType());
        Assert.Equal(left with { X = -left.X }, corner.Rect.LocalPosition);
        corner.UpdateLayout(LayoutType.LTR);
        Assert.Equal(left with { X = -left.X }, corner.Rect.LocalPosition);
        corner.UpdateLayout(LayoutType.RTL);
        Assert.Equal(left, corner.Rect.LocalPosition);
    }

    [Fact]
    public void StretchedElementsSwapTheirEdges()
    {
        var full = Element(LayoutElementTypes.FullStretched, FlipType.ToLayout, static b => b.Fill(10, 0, 30));
        full.offset = new Vector2(5, 7);
        full.UpdateLayout(LayoutType.LTR);
        Assert.Equal((35f, 3f), (full.Rect.GetLeft(), full.Rect.GetRight()));
        var strip = Element(LayoutElementTypes.SideStretched, FlipType.ToLayout, static b => b.Edge(Anchor.Right, 100));
        strip.UpdateLayout(LayoutType.LTR);
        Assert.Equal(-450, strip.Rect.LocalPosition.X);
    }

    [Fact]
    public void AGroupIsMirroredAtOnceButForItsMiddle()
    {
        var parent = host.Build(null, static b => b.Add<MLElement>("row").Size(400, 100));
        var side = host.Build(parent.Object, static b => b.Add<Box>("side").Size(50, 50)).Rect;
        var middle = host.Build(parent.Object, static b => b.Add<Box>("middle").At(Anchor.Top, 30)).Rect;
        side.SetAnchorsAndPivotByType(FreeAnchorsTypes.MiddleLeft);
        side.AnchoredPosition = new Vector2(12, 8);
        parent.FillElements();
        parent.SwitchLayout(LayoutType.RTL);
        parent.SwitchLayout(LayoutType.RTL);
        Assert.Equal((FreeAnchorsTypes.MiddleRight, new Vector2(-12, 8)), (side.GetFreeAnchorsType(), side.AnchoredPosition));
        Assert.Equal(30, middle.AnchoredPosition.X);
    }

    [Fact]
    public void ChangingThePivotLeavesTheRectangleInPlace()
    {
        var parent = host.Build(null, static b => b.Add<Box>("parent").Size(400, 100));
        var turned = host.Build(parent.Object, static b => b.Add<Box>("turned").Size(50, 80).Turned(30).Scaled(2));
        var filled = host.Build(parent.Object, static b => b.Add<Box>("filled").Fill(10));
        foreach (var rect in new[] { turned.Rect, filled.Rect })
        {
            var corner = rect.ToWorld(rect.Max);
            rect.SetPivot(new Vector2(0, 1));
            Assert.True(Vector2.Distance(corner, rect.ToWorld(rect.Max)) < 0.01f);
        }
    }
}
