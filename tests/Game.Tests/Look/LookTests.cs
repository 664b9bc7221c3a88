using Norvel.Data;
using Norvel.Presentation;

namespace Norvel.Tests;

public class LookTests
{
    /// <summary>Writes the page of all parts as pictures when LUMORA_PICTURES names a folder.</summary>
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
}
