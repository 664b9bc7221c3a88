using Norvel.Data;
using Norvel.Engine;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Tests;

public class WidgetTests
{
    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void WidgetsAreDrawn(string inLanguage)
    {
        using var app = new UiApp(inLanguage, "MainApp", static (_, scene) => scene.Box("Page", Look.Paper).Fill());
        var page = app.Find("Page");
        string[] names = ["العربية", "Français", "English"];
        for (var i = 0; i < 3; i++)
        {
            var button = app.Host.Build(page, LanguageButton.Build).At(Anchor.UpperLeft, 40 + 360 * i, -40);
            button.Initialize();
            button.BindData(new LanguageModel { name = names[i] });
            if (i == 1) button.Select();
            if (i == 2) { button.Select(); button.Unselect(); }
        }
        ButtonState[] states = [ButtonState.Unlocked, ButtonState.Locked, ButtonState.ComingSoon];
        // The button uses the language of the chapter; without a chapter, that of the subject.
        var subject = new SubjectModel { Language = ContentLanguage.Arabic };
        for (var i = 0; i < 3; i++)
        {
            var button = app.Host.Build(page, b => MultiStateButton.Build(b, "State" + i)).At(Anchor.UpperLeft, 40 + 520 * i, -190).Size(500, 128);
            button.Initialize();
            button.SetButtonState(states[i], subject, true, i == 1 ? null : new ChapterModel { Language = ContentLanguage.French });
            Assert.Equal(i == 0, button.button.IsInteractable);
        }
        Assert.Equal("مغلق", app.Find("State1").Find("Label")!.Get<Text>()!.Value);

        var slider = app.Host.Build(page, static b => AudioSlider.Build(b, "Volume")).At(Anchor.UpperLeft, 40, -380);
        var heard = new List<float>();
        slider.OnValueChange += heard.Add;
        slider.Initialize(inLanguage != "ar");
        slider.StartSlider(0.8f);
        Assert.Empty(heard);
        var bar = app.Host.Build(page, static b => b.Progress("Bar")).At(Anchor.UpperLeft, 700, -396).Animated();
        bar.ChangeDirection(inLanguage != "ar");
        bar.SetProgressImmediately(0.8f);
        bar.SetProgress(0.5f);
        Assert.True(bar.background.Value < 0.1f);
        var plate = app.Host.Build(page, static b => b.Box("Plate", Look.Sun, 40)).At(Anchor.UpperLeft, 40, -500).Size(640, 350);
        plate.Object.Add<ClipArea>().Corner = 40;
        var rays = app.Host.Build(plate.Object, static b => ItemShineEffect.Build(b, "Rays", 760));
        rays.PlayAnimation();
        app.Host.Build(page, static b => EmptyNote.Build(b, "Empty", TumboState.Asleep, UiTexts.Get("ChaptersEmptyTitle"), UiTexts.Get("ChaptersEmptyText"), UiTexts.Get("ChaptersEmptyButton")))
            .At(Anchor.UpperLeft, 800, -330).Scaled(0.8f);
        var ring = app.Host.Build(page, static b => b.Add<CustomRoundedFillImage>("Ring")).At(Anchor.UpperLeft, 760, -500).Size(200, 200);
        ring.UpdateProgression(0.7f);
        app.Pass(1);
        Assert.Equal(0.5f, bar.background.Value, 3);
        app.Press(app.Find("Volume"));
        app.Pass(0.3f);
        app.Picture("widgets-" + inLanguage);
        app.Release();
        Assert.Equal([0.5f], heard);
        Assert.Empty(app.Problems);
    }

    /// <summary>The times of presses and releases in turn. In the result, "c" is a click, "d" a double click and "h" a hold.</summary>
    [Theory]
    [InlineData("c", 0f, 0.1f)]
    [InlineData("cd", 0f, 0.1f, 0.2f, 0.3f)]
    [InlineData("cdc", 0f, 0.1f, 0.2f, 0.3f, 0.4f, 0.5f)]
    [InlineData("cc", 0f, 0.1f, 0.6f, 0.7f)]
    [InlineData("ccc", 0f, 0.1f, 0.6f, 0.7f, 0.8f, 0.9f)]
    [InlineData("h", 0f, 1.3f)]
    public void TapsAreToldApart(string inExpected, params float[] inTimes)
    {
        using var app = new UiApp(inContent: static (_, scene) => scene.Box("Thing", Look.Sun).Size(200, 200).Object.Add<Clickable>());
        var thing = app.Find("Thing");
        var told = "";
        var clickable = thing.Get<Clickable>()!;
        clickable.onClick += () => told += "c";
        clickable.onDoubleClick += () => told += "d";
        clickable.onHoldClick += () => told += "h";
        var start = app.Host.Clock.Seconds;
        for (var i = 0; i < inTimes.Length; i++)
        {
            app.Pass((float)(start + inTimes[i] - app.Host.Clock.Seconds));
            if (i % 2 == 0) app.Press(thing);
            else app.Release();
        }
        Assert.Equal(inExpected, told);
    }

    [Fact]
    public void TheFocusRingLiesOutsideEveryFrame()
    {
        using var app = new UiApp("en", "ParentHome", static (_, scene) => scene.Box("Page", Look.Cream).Fill());
        var button = app.Host.Build(app.Find("Page"), static b => b.Push("Tile", "Maths", Look.Adult).At(Anchor.Center));
        var frame = button.Inside().Box("Frame", SkiaSharp.SKColors.Transparent, 50).Fill(-10, -10, -10, -10);
        frame.Border = 10;
        frame.BorderColor = Look.Sun;
        app.Host.Keyboard.Focus(button, true);
        app.Pass(0.1f);
        app.Picture("focus-ring");
        Assert.Equal(frame.Rect.Width + 2 * (8 + 4), button.Object.Find("Focus")!.Rect.Width);
    }

    [Fact]
    public void EveryControlShowsItsFocus()
    {
        using var app = new UiApp("en", "ParentHome", static (_, scene) => scene.Box("Page", Look.Cream).Fill());
        var page = app.Find("Page").Get<Box>()!;
        Control[] controls =
        [
            page.Inside().Push("Word", "Maths", Look.Adult).At(Anchor.Top), page.Inside().Switch("Switch").At(Anchor.Left), page.Inside().Knob("Volume", 0, 1).At(Anchor.Center),
            page.Inside().Entry("Name", "").At(Anchor.Right).Field, page.Inside().Button("Picture", Look.Sun).Size(80, 80).At(Anchor.Bottom),
        ];
        foreach (var control in controls)
        {
            app.Host.Keyboard.Focus(null);
            var bare = Seen();
            app.Host.Keyboard.Focus(control, true);
            Assert.False(bare.SequenceEqual(Seen()), control.Name);
        }

        byte[] Seen()
        {
            app.Pass(0.02f);
            using var picture = Sheet.Paint(app.Host);
            return picture.GetPixelSpan().ToArray();
        }
    }
}
