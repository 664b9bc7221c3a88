using System.Text.RegularExpressions;
using Norvel.Data;
using Norvel.Presentation;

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

    /// <summary>Checks the names in calls of <c>Pictures.Get</c>. A picture that the build left out would appear as a grey shape.</summary>
    [Fact]
    public void EveryPictureThatTheCodeNamesIsBuilt()
    {
        using var app = new UiApp();
        var calls = Directory.GetFiles(Repository.PathOf("src/Game"), "*.cs", SearchOption.AllDirectories)
            .SelectMany(static file => Regex.Matches(File.ReadAllText(file), @"\bPictures\.Get\(((?:[^()]|\([^()]*\))*)\)")).Select(static call => call.Groups[1].Value);
        var names = calls.SelectMany(static call => Regex.Matches(call, "\"([^\"]+)\"")).Select(static name => name.Groups[1].Value).Distinct().ToList();
        Assert.Contains("red-heart", names);
        foreach (var name in names) app.Host.Pictures.Get(name);
        Assert.Empty(app.Problems);
    }
}
