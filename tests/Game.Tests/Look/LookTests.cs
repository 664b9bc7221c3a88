using System.Text.RegularExpressions;
using Norvel.Data;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

public class LookTests
{
    /// <summary>Draws the page of all components, and saves it as pictures when LUMORA_PICTURES names a folder.</summary>
    [Theory]
    [InlineData(1280, 720, false)]
    [InlineData(1920, 1080, false)]
    [InlineData(1024, 768, false)]
    [InlineData(1280, 720, true)]
    [InlineData(1920, 1080, true)]
    [InlineData(1024, 768, true)]
    public void AllPartsAreDrawnWithoutAnError(int inWidth, int inHeight, bool inArabic)
    {
        var language = (int)(inArabic ? ContentLanguage.Arabic : ContentLanguage.French);
        using var app = new UiApp(inArabic ? "ar" : "en", inWidth: inWidth, inHeight: inHeight,
            inSystems: root => root.AddChild("Languages").Add(new MLSystem { startLanguage = language }));
        app.Models.selectedSubject = new SubjectModel { id = 15 };
        ComponentsPage page = null!;
        app.Host.Build(null, scene => (page = new ComponentsPage(scene, inArabic)).Build());
        page.Use();
        app.Pass(0.1f);
        app.Picture($"components-{inWidth}{(inArabic ? "-ar" : "")}");
        Assert.Empty(app.Problems);
    }

    /// <summary>Checks the names in calls of <c>Pictures.Get</c> and <c>UiTexts.Get</c>. A missing picture would appear as a grey shape, a missing text as its id.</summary>
    [Fact]
    public void EveryPictureAndTextThatTheCodeNamesExists()
    {
        using var app = new UiApp();
        var code = Directory.GetFiles(Repository.PathOf("src/Game"), "*.cs", SearchOption.AllDirectories).Select(File.ReadAllText).ToList();
        List<string> NamesIn(string inCall) => [.. code.SelectMany(file => Regex.Matches(file, $@"\b{inCall}\(((?:[^()]|\([^()]*\))*)\)"))
            .SelectMany(static call => Regex.Matches(call.Groups[1].Value, "\"([^\"]+)\"(?! \\+)")).Select(static name => name.Groups[1].Value).Distinct()];
        var (pictures, texts) = (NamesIn(@"Pictures\.Get"), NamesIn(@"UiTexts\.Get"));
        Assert.Contains("red-heart", pictures);
        Assert.Contains("SettingsLanguage", texts);
        pictures.ForEach(name => app.Host.Pictures.Get(name));
        texts.ForEach(name => UiTexts.Get(name));
        Assert.Empty(app.Problems);
    }
}
