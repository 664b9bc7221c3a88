using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;

namespace Norvel.Tests;

public class TextTests
{
    [Theory]
    [InlineData("Une phrase assez longue pour deux lignes", MultiTypeText.Plain, LayoutType.LTR)]
    [InlineData("جملة طويلة تكفي لسطرين أو أكثر من ذلك", MultiTypeText.RightToLeft, LayoutType.RTL)]
    [InlineData("(3/4) + (1/4) = 1 + 1 + 1 + 1 + 1 + 1", MultiTypeText.Math, LayoutType.RTL)]
    [InlineData("<b>Tumbo</b> <sprite=star> brings a lamp home", MultiTypeText.Rich, LayoutType.LTR)]
    public void APieceFitsItsWordsWithinOneCall(string inText, MultiTypeText inType, LayoutType inLayout)
    {
        using var host = new GameHost();
        var text = host.Build(null, static b => b.Add<MultiStyleText>("text").Size(200, 10));
        text.SetText(inText, inType, inLayout);
        text.SetFontSize(40);
        var narrow = text.SetAutoHeight();
        Assert.True(narrow.X == 200 && narrow.Y > 80, $"{narrow}");
        var wide = text.SetAutoWidth();
        Assert.True(wide.X > 300, $"{wide}");
        Assert.True(text.SetAutoHeight().Y < narrow.Y);
        Assert.Equal(1, text.Renderer.Layout.LineCount);
    }

    [Fact]
    public void APictureInATextIsDrawn()
    {
        using var host = new GameHost();
        host.Build(null, static b => b.Add<MultiStyleText>("text").Size(200, 60).At(Anchor.Center)).SetText("<sprite=house>", MultiTypeText.Rich, LayoutType.LTR);
        using var seen = Sheet.Paint(host);
        Assert.Contains(seen.Pixels, static pixel => pixel != SkiaSharp.SKColors.White);
    }

    [Fact]
    public void AnUnknownKindShowsNothingAndKeepsItsSize()
    {
        using var host = new GameHost();
        var text = host.Build(null, static b => b.Add<MultiStyleText>("text").Size(200, 10));
        text.SetText("hidden", (MultiTypeText)7, LayoutType.LTR);
        Assert.Equal((200, 10, 0), (text.SetAutoWidth().X, text.SetAutoHeight().Y, text.GetFontSize()));
        Assert.False(text.Renderer.Enabled);
    }

    [Fact]
    public void TheTableHoldsOneTextForEachIdAndKeepsTheIntrosForTheNextStart()
    {
        using var app = new TestApp(static _ => { });
        var table = new LanguagesDataContainer();
        Assert.Throws<InvalidOperationException>(() => table.GetTextById("ButtonNext"));
        table.SetData(new LanguageContent(3, "English", "LTR", [new("SkipIntroText", "Skip", 0), new("ButtonNext", "Next", 0), new("ButtonNext", "Again", 0)]));
        Assert.Equal("Next", table.GetTextById("ButtonNext"));
        Assert.Equal("Skip", app.Host.Settings.Get(app.Models.playerPrefKeys.skipTextKey));
        Assert.Contains("absent", Assert.Throws<KeyNotFoundException>(() => table.GetTextById("absent")).Message);
        Assert.Single(app.Lines, static l => l.Contains("ButtonNext"));
    }

    [Theory]
    [InlineData("ar", 1)]
    [InlineData("fr", 2)]
    [InlineData("en", 3)]
    public void TheProgramHasItsTextsBeforeItFetchesAny(string inIsoCode, int inId)
    {
        using var host = new GameHost();
        var texts = BuiltInTexts.Read(inIsoCode);
        Assert.Equal(inId, texts.languageId);
        Assert.NotEmpty(texts.ContentMap["SkipIntroText"]);
    }

    [Fact]
    public void AFetchedLanguageFileOutlivesTheScene()
    {
        using var app = new TestApp(static _ => { });
        Assert.Equal(LayoutType.LTR, app.Models.appLanguagesData!.Layout);
        app.Models.appLanguagesData.SetData(new LanguageContent(1, "العربية", "RTL", []));
        App.Application.ReloadScene();
        app.Pass(0.2f);
        Assert.Equal(LayoutType.RTL, app.Models.appLanguagesData.Layout);
    }

    [Fact]
    public void FetchedTextsAreUsedAlsoWhenTheyCannotBeStored()
    {
        using var host = new GameHost();
        // A folder takes the file's name, so the file can't be written.
        Directory.CreateDirectory(Path.Combine(host.Options.DataFolder, "language_data.json"));
        File.WriteAllText(LanguageFile.PathOfNew, """{"data":{"languageId":2,"content":[{"textId":"ButtonNext","text":"Suivant"}]}}""");
        Assert.Equal(2, LanguageFile.Accept(LanguageFile.PathOfNew)?.languageId);
    }

    /// <summary>At school, other users of the computer can change the file.</summary>
    [Theory]
    [InlineData(true, "Passer")]
    [InlineData(false, "Suivant")]
    public void StoredTextsAreUsedOnlyOnAFamilysOwnComputer(bool inIsCommon, string inShown)
    {
        using var host = new GameHost();
        host.Service<App.ProgramSettings>().ServerStart = inIsCommon ? null : Task.CompletedTask;
        host.Settings.Set(new PlayerPrefKeys().languageSettingsKey, "fr");
        File.WriteAllText(LanguageFile.PathOfNew, """{"data":{"languageId":2,"content":[{"textId":"SkipIntroText","text":"Suivant"}]}}""");
        LanguageFile.Accept(LanguageFile.PathOfNew);
        Assert.Equal(inShown, LanguageFile.ReadLast().ContentMap["SkipIntroText"]);
    }

    [Fact]
    public void ABoundTextChangesSidesWithItsLanguage()
    {
        using var host = new GameHost();
        var text = host.Build(null, static b => b.Text("title", "", 30, 700, default, TextAnchor.UpperLeft).Size(300, 40));
        var setter = text.Object.Add(new LanguageSetter());
        setter.SetMainText("العنوان", true);
        Assert.Equal((TextAnchor.UpperRight, TextMode.RightToLeft), (text.Anchor, text.Mode));
        setter.SetMainText("Title", false);
        Assert.Equal((TextAnchor.UpperLeft, TextMode.Plain), (text.Anchor, text.Mode));
    }

    [Fact]
    public void ExercisesHaveALanguageOfTheirOwn()
    {
        MLSystem languages = null!;
        using var app = new TestApp(systems => languages = systems.AddChild("languages").Add<MLSystem>());
        var heard = new List<string>();
        MLSystem.OnLanguageChanged += language => heard.Add(language.label);
        languages.ChangeLanguage((int)ContentLanguage.French);
        languages.ChangeLanguage((int)ContentLanguage.French);
        languages.ChangeLanguage(2);
        Assert.Equal(["Français"], heard);
        Assert.Equal(["Log: Current language already = French", "Error: selected language it's not available !!"], app.Lines);
        Assert.Equal(LayoutType.LTR, languages.CurrentLanguage!.layout);
    }

    [Fact]
    public void EveryEffectHasItsSound()
    {
        using var host = new GameHost();
        Assert.All(Enum.GetValues<AudioList>(), static effect => Assert.True(SoundFiles.Find(effect.ToString()) is { Length: > 0 }, $"{effect}"));
    }
}
