/*
 * Checks the layout of rectangles: sizes from margins, places kept under a new parent, and the
 * logical screen. The tests build boxes in a GameHost or resize it, and read the results without a
 * Step, so layout must be current at once. Y grows upwards.
 */
using System.Numerics;
using Norvel.Engine;

namespace Norvel.Tests;

public class RectTests
{
    [Fact]
    public void SizesAndPlacesAreRightWithinOneCall()
    {
        using var host = new GameHost();
        var parent = host.Build(null, b => b.Add<Box>("parent").At(Anchor.LowerLeft, 100, 50).Size(400, 200));
        var child = host.Build(parent.Object, b => b.Add<Box>("child").Fill(10, 20, 30, 40));
        // Fill takes left, top, right and bottom: 400 - 10 - 30 = 360 and 200 - 20 - 40 = 140.
        Assert.Equal(new Vector2(360, 140), child.Rect.Size);
        Assert.Equal(new Vector2(110 + 180, 90 + 70), child.Rect.Position);
        parent.Rect.Width = 500;
        Assert.Equal(460, child.Rect.Width);
        child.Rect.OffsetMin = new Vector2(0, 40);
        Assert.Equal(470, child.Rect.Width);
        Assert.Equal(-30, child.Rect.OffsetMax.X, 3);
    }

    [Fact]
    public void AnotherParentCanKeepThePlaceOnTheScreenEvenAtNoSize()
    {
        using var host = new GameHost();
        var turned = host.Build(null, b => b.Add<Box>("turned").At(Anchor.Center, 50, 60).Turned(350));
        var other = host.Build(null, b => b.Add<Box>("other").At(Anchor.LowerLeft, 5, 6).Scaled(2));
        var piece = host.Build(turned.Object, b => b.Add<Box>("piece").At(Anchor.Center, 70, 0));
        var place = piece.Rect.Position;
        piece.Object.SetParent(other.Object, true);
        Assert.Equal(place.X, piece.Rect.Position.X, 2);
        Assert.Equal(place.Y, piece.Rect.Position.Y, 2);
        // The new parent is not turned, so the piece itself takes over the 350 degrees.
        Assert.Equal(350, piece.Rect.Angle, 3);
        other.Rect.Scale = Vector2.Zero;
        piece.Object.SetParent(null, true);
        piece.Object.SetParent(other.Object, true);
        // A scale of zero cannot be divided out. The sum is NaN if either value is.
        Assert.False(float.IsNaN(piece.Rect.Position.X + piece.Rect.Scale.X));
    }

    [Theory]
    [InlineData(1280, 720, 1920, 1080)]
    [InlineData(2560, 1080, 2560, 1080)]
    [InlineData(1024, 768, 1920, 1440)]
    public void TheLogicalScreenHasTheWindowsShape(int inWidth, int inHeight, float inLogicalWidth, float inLogicalHeight)
    {
        using var host = new GameHost();
        host.Resize(inWidth, inHeight);
        // The larger of 1920 / width and 1080 / height scales both sides: 1024 by 768 gives 1.875,
        // hence 1920 by 1440.
        Assert.Equal(new Vector2(inLogicalWidth, inLogicalHeight), host.Display.ScreenSize);
    }
}
