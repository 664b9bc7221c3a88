using Norvel.Engine;
using Norvel.Figure;
using SkiaSharp;

namespace Norvel.Tests;

public class TumboTests
{
    static TumboFigure Stand(GameHost inHost, int inVariant = 1)
    {
        var tumbo = inHost.Build(null, scene => scene.Tumbo("Tumbo", inVariant).Size(600, 630));
        inHost.Pass(0.1f);
        return tumbo;
    }

    /// <summary>While a child has no pet, the pet's number is 0. For this and for unknown numbers, the first Tumbo is shown.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(7)]
    public void AChildWithoutAPetSeesTheFirstTumbo(int inVariant)
    {
        using var host = new GameHost();
        var tumbo = Stand(host, 3);
        tumbo.Variant = inVariant;
        host.Pass(0.1f);
        Assert.Equal(1, tumbo.Variant);
    }

    static bool Shows(TumboFigure inTumbo, string inPart) => inTumbo.Object.Find(inPart)!.ActiveInTree;

    [Theory]
    [InlineData(TumboState.Idle, "eyes-open", "mouth-smile", false, 0.75f)]
    [InlineData(TumboState.Happy, "eyes-joy", "mouth-laugh", false, 0.9f)]
    [InlineData(TumboState.Sad, "eyes-sad", "mouth-frown", false, 0.12f)]
    [InlineData(TumboState.Eating, "eyes-joy", "mouth-bite", true, 0.7f)]
    [InlineData(TumboState.RightAnswer, "eyes-wide", "mouth-laugh", false, 1)]
    [InlineData(TumboState.WrongAnswer, "eyes-aside", "mouth-oops", true, 0.4f)]
    [InlineData(TumboState.Asleep, "eyes-closed", "mouth-snore", false, 0.2f)]
    public void EveryStateHasItsOwnFaceHandsAndLamp(TumboState inState, string inEyes, string inMouth, bool inHandOverFace, float inLamp)
    {
        using var host = new GameHost();
        var tumbo = Stand(host);
        tumbo.Play(TumboState.Eating);
        host.Pass(0.3f);
        tumbo.Play(inState);
        host.Pass(0.3f);
        var shown = tumbo.Object.GetAll<Graphic>().Select(static g => g.Name).ToHashSet();
        Assert.Equal([inEyes, inMouth], shown.Where(static n => n.StartsWith("eyes", StringComparison.Ordinal) || n.StartsWith("mouth", StringComparison.Ordinal)));
        Assert.Equal(inHandOverFace, shown.Contains("hand-right-front"));
        Assert.NotEqual(inHandOverFace, shown.Contains("hand-right"));
        Assert.Equal(inLamp, tumbo.Object.Find("lamp")!.Get<Graphic>()!.Color.Alpha / 255f, 0.01f);
    }

    [Fact]
    public void StatesThatEndByThemselvesEndOnce()
    {
        using var host = new GameHost();
        var tumbo = Stand(host);
        var ended = new List<TumboState>();
        tumbo.OnEnded += ended.Add;
        tumbo.Play(TumboState.RightAnswer);
        host.Pass(1.5f);
        Assert.Equal([TumboState.RightAnswer], ended);
        tumbo.Play(TumboState.WrongAnswer);
        host.Pass(TumboFigure.SecondsOf(TumboState.WrongAnswer) + 0.1f);
        Assert.Equal([TumboState.RightAnswer, TumboState.WrongAnswer], ended);
        Assert.Equal(TumboState.Idle, tumbo.State);
    }

    [Fact]
    public void ATapMakesHimGladForAMomentButNotWhenHeIsSad()
    {
        using var host = new GameHost();
        var tumbo = Stand(host);
        tumbo.Tap();
        tumbo.Tap();
        Assert.Equal(TumboState.Happy, tumbo.State);
        host.Pass(1);
        Assert.Equal(TumboState.Idle, tumbo.State);
        tumbo.Play(TumboState.Sad);
        tumbo.Tap();
        Assert.Equal(TumboState.Sad, tumbo.State);
    }

    [Fact]
    public void HeBlinksAndOpensHisEyesAgain()
    {
        using var host = new GameHost();
        var tumbo = Stand(host);
        var closed = 0;
        for (var i = 0; i < 60 * 7; i++)
        {
            host.Step(1 / 60f);
            if (Shows(tumbo, "eyes-closed")) closed++;
            else if (closed != 0) break;
        }
        Assert.InRange(closed, 6, 9);
        Assert.True(Shows(tumbo, "eyes-open"));
    }

    [Fact]
    public void AHatHidesTheTuft()
    {
        using var host = new GameHost();
        var tumbo = Stand(host, 4);
        tumbo.Wear(ClothesSlot.Hat, "graduation-cap");
        Assert.False(Shows(tumbo, "tuft"));
        tumbo.Wear(ClothesSlot.Hat, (Picture?)null);
        Assert.True(Shows(tumbo, "tuft"));
    }

    /// <summary>
    /// The picture of the goggles has a strap at its top. Without the position from their record, they would cover the pet's mouth.
    /// </summary>
    [Fact]
    public void AnItemIsWornWhereItsRecordSays()
    {
        using var host = new GameHost();
        var tumbo = Stand(host);
        (float x, float y, float width) Place() => tumbo.Mask.Rect.ToWorld(tumbo.Mask.Rect.Center) is var middle ? (middle.X, middle.Y, tumbo.Mask.Rect.Width) : default;
        var picture = host.Pictures.Get("goggles");
        tumbo.Wear(ClothesSlot.Mask, picture);
        var own = Place();
        tumbo.Wear(ClothesSlot.Mask, picture, new ClothesFit(20, 40, 1.5f, 0));
        // Another kind of pet wears them at the same position.
        tumbo.Variant = 4;
        var moved = Place();
        Assert.True(moved.x > own.x);
        Assert.Equal(2, (moved.y - own.y) / (moved.x - own.x), 0.01f);
        Assert.Equal(1.5f, moved.width / own.width, 0.01f);
        tumbo.Wear(ClothesSlot.Mask, "sunglasses");
        Assert.Equal(own, Place());
    }

    [Fact]
    public void BreathingTakesNoMemoryAndAStillFigureIsNotDrawnAgain()
    {
        using var host = new GameHost();
        var tumbo = Stand(host);
        using var picture = new SKBitmap(1280, 720);
        using var canvas = new SKCanvas(picture);
        void Frames()
        {
            for (var i = 0; i < 40; i++)
            {
                host.Step(1 / 60f);
                host.Draw(canvas);
            }
        }
        long MemoryOfFrames()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Frames();
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Frames();
        // The runtime itself sometimes allocates memory on this thread, but not in every round.
        Assert.Equal(0, Enumerable.Range(0, 5).Min(_ => MemoryOfFrames()));
        tumbo.IsStill = true;
        Frames();
        host.Step(1 / 60f);
        Assert.False(host.NeedsDraw);
    }

    /// <summary>Draws all variants and states of Tumbo on one sheet, some with clothes.</summary>
    [Fact]
    public void TheWholeSheetIsDrawnWithoutAWarning()
    {
        using var host = new GameHost();
        var complaints = new List<string>();
        host.Log.OnEntry += entry => { if (entry.Kind != LogKind.Log) complaints.Add(entry.Text); };
        host.Resize(1920, 1080);
        host.Build(null, static scene =>
        {
            var page = scene.Box("page", new SKColor(0xFFFFEECA)).Fill();
            var inside = page.Inside();
            for (var i = 0; i < TumboColours.Count; i++)
            {
                var tumbo = inside.Tumbo("variant", i + 1).At(Anchor.UpperLeft, 75 + 306 * i, -120).Size(234, 246);
                tumbo.IsStill = true;
                if (i % 2 == 1) tumbo.Wear(ClothesSlot.Hat, "graduation-cap");
                if (i > 3) tumbo.Wear(ClothesSlot.Outfit, "sports-medal");
            }
            foreach (var state in Enum.GetValues<TumboState>())
            {
                var tumbo = inside.Tumbo("state").At(Anchor.UpperLeft, 74.5f + 262 * (int)state, -490).Size(196, 205.8f);
                tumbo.Play(state, scene.Host.Pictures.Get("doughnut"));
                tumbo.IsStill = true;
            }
            return page;
        });
        host.Pass(0.1f);
        using var picture = Sheet.Paint(host, "tumbo");
        Assert.Empty(complaints);
    }
}
