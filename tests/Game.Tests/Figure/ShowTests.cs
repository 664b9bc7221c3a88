using Norvel.Engine;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Tests;

public class ShowTests
{
    [Fact]
    public void TheIntroOpensOntoTheMorningAndEndsOnce()
    {
        using var host = new GameHost();
        host.Resize(960, 540);
        var intro = host.Build(null, static scene => scene.Intro());
        var ends = 0;
        intro.OnOver += () => ends++;
        SKColor Corner(float inSeconds)
        {
            host.Pass(inSeconds);
            using var picture = Sheet.Paint(host, $"intro-{host.Clock.Seconds:0.0}");
            return picture.GetPixel(5, 300);
        }
        var night = Corner(0.4f);
        Assert.Equal(night, Corner(0.6f));
        Assert.Equal(night, Corner(1));
        Assert.Equal(0, ends);
        Assert.True(Corner(1.2f).Green > night.Green + 80);
        Assert.Equal(1, ends);
        Assert.True(intro.Tumbo!.Object.ActiveInTree);
        intro.Skip();
        Assert.Equal(1, ends);
    }

    [Fact]
    public void ASkippedIntroLooksLikeOneThatWasWatched()
    {
        using var host = new GameHost();
        var intro = host.Build(null, static scene => scene.Intro());
        host.Pass(0.5f);
        intro.Skip();
        host.Pass(0.5f);
        Assert.True(intro.IsOver);
        using var picture = Sheet.Paint(host, "intro-skipped");
        Assert.Equal(TumboState.Happy, intro.Tumbo!.State);
        Assert.True(picture.GetPixel(5, 300).Green > 180);
    }

    [Theory]
    [InlineData(960, 540)]
    [InlineData(1024, 768)]
    [InlineData(1280, 540)]
    public void TheCurtainCoversEveryWindowTakesTapsAndFreesItAgain(int inWidth, int inHeight)
    {
        using var host = new GameHost();
        host.Resize(inWidth, inHeight);
        var (curtain, button) = (default(Curtain), default(Button));
        host.Build(null, scene =>
        {
            var page = scene.Scenery(SceneryKind.Valley);
            button = scene.Push("go", "Learn", Look.Primary);
            curtain = scene.Curtain("curtain", 3);
            return page;
        });
        var steps = new List<string>();
        curtain!.Close(() => steps.Add("closed"));
        host.Pass(0.35f);
        Sheet.Paint(host, $"curtain-half-{inWidth}").Dispose();
        // The pet's shape grows for 0.6 seconds until it covers the whole screen. The plain cover appears only after that.
        host.Pass(0.25f);
        var body = TumboColours.Get(3).Body;
        using (var covered = Sheet.Paint(host, $"curtain-grown-{inWidth}"))
            foreach (var (x, y) in new[] { (1, 1), (inWidth - 2, 1), (1, inHeight - 2), (inWidth - 2, inHeight - 2) })
                Assert.InRange(covered.GetPixel(x, y).Red, TumboColours.Get(3).Shade.Red - 4, body.Red + 2);
        host.Pass(0.3f);
        Assert.Equal(["closed"], steps);
        Assert.True(host.Display.Hit(button!.Rect.Position)!.Object.IsWithin(curtain.Object));
        Sheet.Paint(host, $"curtain-closed-{inWidth}").Dispose();
        curtain.Open(() => steps.Add("open"));
        host.Pass(1);
        Assert.Equal(["closed", "open"], steps);
        Assert.Equal(button.Object, host.Display.Hit(button.Rect.Position)!.Object);
    }

    [Fact]
    public void BusyLampsLightOneAfterTheOther()
    {
        using var host = new GameHost();
        var busy = host.Build(null, static scene => scene.BusyLamps());
        float[] Lights() => [.. busy.Object.GetAll<CanvasGroup>().Select(static g => g.Alpha)];
        host.Pass(0.4f);
        Assert.True(Lights() is [1, < 1 and > 0.3f, < 0.3f]);
        host.Pass(0.5f);
        Assert.Equal([1, 1, 1], Lights());
        host.Pass(0.62f);
        Assert.All(Lights(), static light => Assert.InRange(light, 0.2f, 0.4f));
    }

    /// <summary>Draws the backgrounds together with what stands on them in the program.</summary>
    [Fact]
    public void EveryPageIsDrawnWithoutAWarning()
    {
        var complaints = new List<string>();
        void Draw(string inName, Action<Builder> inLayout)
        {
            using var host = new GameHost();
            host.Log.OnEntry += entry => { if (entry.Kind != LogKind.Log) complaints.Add(entry.Text); };
            host.Resize(960, 540);
            host.Build(null, b => { var g = b.Group("page").Fill(); inLayout(g.Inside()); return g; });
            host.Pass(2);
            Sheet.Paint(host, inName).Dispose();
        }
        Draw("page-right", b =>
        {
            b.Scenery(SceneryKind.Right);
            b.Garland().At(Anchor.Top, 0, -280);
            var t = b.Tumbo("t").At(Anchor.Bottom, 0, 254).Size(417, 438);
            t.Play(TumboState.RightAnswer);
            t.IsStill = true;
        });
        Draw("page-wrong", b =>
        {
            b.Scenery(SceneryKind.Wrong);
            var t = b.Tumbo("t").At(Anchor.Bottom, 0, 240).Size(450, 470);
            t.Play(TumboState.WrongAnswer);
            t.IsStill = true;
        });
        Draw("page-result", b => { b.Scenery(SceneryKind.Evening); b.Confetti(); });
        Draw("page-busy", b => { b.Box("x", Look.Cream).Fill(); b.Push("n", "Next", Look.Adult); b.BusyCover("One moment").IsShown = true; });
        Draw("page-sign", b =>
        {
            var half = b.Group("half").Edge(Anchor.Left, 960).Inside();
            var s = half.Scenery(SceneryKind.SignIn);
            s.OnGround.Tumbo("t").Standing(960, 912, 459, 482).Play(TumboState.Happy);
            half.Wordmark(120).At(Anchor.Top, 0, -88);
        });
        Assert.Empty(complaints);
    }
}
