using Norvel.Engine;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Tests;

public class SceneryTests
{
    [Theory]
    [InlineData(SceneryKind.Valley)]
    [InlineData(SceneryKind.SignIn)]
    [InlineData(SceneryKind.Intro)]
    [InlineData(SceneryKind.Night)]
    [InlineData(SceneryKind.Play)]
    [InlineData(SceneryKind.Evening)]
    [InlineData(SceneryKind.Parent)]
    public void EveryWindowIsCoveredAlsoAfterItChanged(SceneryKind inKind)
    {
        using var host = new GameHost();
        host.Display.Background = SKColors.Magenta;
        host.Build(null, scene => scene.Scenery(inKind, inKind == SceneryKind.Play ? Look.Subjects[0] : null, inRightToLeft: true));
        foreach (var (width, height) in new[] { (1920, 1080), (1024, 768), (2101, 901), (1280, 720) })
        {
            host.Resize(width, height);
            host.Step(1 / 60f);
            using var picture = Sheet.Paint(host, $"{inKind}-{width}");
            for (var i = 0; i <= 40; i++)
            {
                int x = (width - 1) * i / 40, y = (height - 1) * i / 40;
                Assert.DoesNotContain(SKColors.Magenta, new[] { picture.GetPixel(x, 0), picture.GetPixel(x, height - 1), picture.GetPixel(0, y), picture.GetPixel(width - 1, y) });
            }
        }
    }

    [Fact]
    public void TumbosHeadStaysVisibleInALowWindow()
    {
        using var host = new GameHost();
        var tumbo = host.Build(null, static scene => scene.Scenery(SceneryKind.Valley).OnGround.Tumbo("Tumbo").Standing(960, 878, 552, 580)).Rect;
        host.Resize(1800, 400);
        host.Step(1 / 60f);
        Assert.InRange(tumbo.ToWorld(tumbo.Max).Y, 900, 1080);
        Assert.InRange(tumbo.ToWorld(tumbo.Min).Y, 300, 600);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheRoomCoversTheWindowAlsoWhileItMakesRoomForTheShop(bool inRightToLeft)
    {
        using var host = new GameHost();
        host.Display.Background = SKColors.Magenta;
        var room = host.Build(null, scene =>
        {
            var room = scene.PetRoom(inRightToLeft);
            room.Place(room.Stand.Tumbo("Tumbo"), 545, 572);
            return room;
        });
        var tumbo = room.Object.Find("Tumbo")!.Rect;
        host.Resize(1100, 700);
        host.Step(1 / 60f);
        Assert.Equal(host.Display.ScreenSize.X / 2, tumbo.ToWorld(tumbo.Center).X, 1f);
        room.SlideAside(true);
        host.Pass(0.5f);
        using var picture = Sheet.Paint(host, $"room-{inRightToLeft}");
        Assert.Equal(inRightToLeft, tumbo.ToWorld(tumbo.Center).X > host.Display.ScreenSize.X / 2);
        for (var y = 0; y < 700; y += 20)
        {
            Assert.NotEqual(SKColors.Magenta, picture.GetPixel(0, y));
            Assert.NotEqual(SKColors.Magenta, picture.GetPixel(1099, y));
        }
        room.SlideAside(false);
        room.IsSad = true;
        host.Pass(0.5f);
        Sheet.Paint(host, $"room-sad-{inRightToLeft}").Dispose();
    }

    [Fact]
    public void CloudsAndHalosMoveEightTimesASecondButNotInPlay()
    {
        using var host = new GameHost { HasNoGraphicsCard = true };
        using var picture = new SKBitmap(1280, 720);
        using var canvas = new SKCanvas(picture);
        int Changes()
        {
            var changes = 0;
            for (var i = 0; i < 120; i++)
            {
                host.Step(1 / 60f);
                if (host.NeedsDraw) changes++;
                host.Draw(canvas);
            }
            return changes;
        }
        var valley = host.Build(null, static scene => scene.Scenery(SceneryKind.Valley));
        Changes();
        Assert.InRange(Changes(), 14, 16);
        valley.Object.Destroy();
        host.Build(null, static scene => scene.Scenery(SceneryKind.Play, Look.Subjects[2]));
        Changes();
        Assert.Equal(0, Changes());
    }
}
