using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Tests;

public class PanelTests
{
    sealed class Screen : AppPanel;

    static Screen Build(Builder inScene)
    {
        var panel = inScene.Add<Screen>("Screen").Fill();
        foreach (var id in (string[])["NobodyWroteThis", "ButtonNext"])
            panel.changeableTexts.Add(panel.Inside().Text(id, "drawn", 30, 700, default).Size(300, 40).Object.Add(new LanguageSetter { textId = id }));
        return panel;
    }

    [Theory]
    [InlineData("MainApp", "en", "Next")]
    [InlineData("Intro", "en", "drawn")]
    public void ATextThatTheLanguageFileLacksKeepsWhatWasDrawn(string inScene, string inLanguage, string inShown)
    {
        using var app = new UiApp(inLanguage, inScene, static (plan, _) => plan.Panel(Build, inOpens: true));
        // The table of texts arrives after the first scene has started.
        Application.GetPlayerModel()!.appLanguagesData!.SetData(new LanguageContent(3, "English", "LTR", [new("ButtonNext", "Next", 0)]));
        var panel = Application.GetPanel<Screen>()!;
        panel.UpdateLanguageLayout();
        Assert.Equal(["drawn", inShown], panel.Object.GetAll<Text>().Select(static text => text.Value));
        Assert.Equal(inShown == "drawn" ? 0 : 1, app.Problems.Count(static line => line.Contains("NobodyWroteThis", StringComparison.Ordinal)));
    }

    [Fact]
    public void AMissingSystemIsReportedWithTheNameOfItsScene()
    {
        using var app = new UiApp(inContent: static (plan, _) => plan.Panel(Build));
        Assert.Same(Application.GetPanel<Screen>(), Application.Need<Screen>());
        var error = Assert.Throws<InvalidOperationException>(static () => Application.Need<PoolSystem>());
        Assert.Equal("The scene MainApp has no PoolSystem", error.Message);
    }

    /// <summary>The child's counters look for the hub's panel every 30 seconds, also in scenes that don't have it.</summary>
    [Fact]
    public void AMissingPanelIsNotedOnce()
    {
        using var app = new UiApp();
        var lines = new List<string>();
        app.Host.Log.OnEntry += entry => lines.Add(entry.Text);
        for (var i = 0; i < 3; i++) Assert.Null(Application.GetPanel<Screen>());
        Assert.Equal([$"Panel {typeof(Screen).FullName} not found"], lines);
    }

    [Fact]
    public void APanelFadesAndObeysTheLastCall()
    {
        using var app = new UiApp(inContent: static (plan, _) => plan.Panel(Build));
        var panel = Application.GetPanel<Screen>()!;
        Assert.False(panel.IsOpen || panel.Canvas.Enabled);
        var heard = new List<string>();
        panel.OpenPanel(() => heard.Add("open"));
        app.Pass(0.1f);
        panel.ClosePanel(() => heard.Add("closed"));
        app.Pass(0.1f);
        panel.OpenPanel(() => heard.Add("open again"));
        Assert.Equal(0, panel.CanvasGroup.Alpha);
        app.Pass(0.5f);
        Assert.Equal(["open again"], heard);
        Assert.True(panel.Canvas.Enabled);
        panel.permanent = true;
        panel.ClosePanel(() => heard.Add("never"));
        panel.ClosePanelImmediately();
        app.Pass(0.5f);
        Assert.Single(heard);
        Assert.True(panel is { IsOpen: true, Canvas.Enabled: true, CanvasGroup.Alpha: 1 });
    }

    [Theory]
    [InlineData(DebugType.All, "all,none,panel,system")]
    [InlineData(DebugType.Panels, "panel")]
    [InlineData(DebugType.Systems | DebugType.Helpers, "system")]
    [InlineData(DebugType.Other, "")]
    public void TheParametersSayWhoMayWriteDebugLines(DebugType inKinds, string inWriters)
    {
        using var app = new UiApp(inContent: static (plan, _) => plan.System<PoolSystem>());
        var lines = new List<string>();
        app.Host.Log.OnEntry += entry => lines.Add(entry.Text);
        Application.Parameters.debuggingType = inKinds;
        Debugger.Print("all", typeof(AudioSettings));
        Debugger.Print("none");
        Debugger.Print("panel", typeof(Screen));
        Application.GetSystem<PoolSystem>()!.Log("system");
        Assert.Equal(inWriters, string.Join(",", lines).Replace("[<color=Red>S-PoolSystem</color>] > ", ""));
    }

    [Fact]
    public void SecretsOfAFormAreNotWritten()
    {
        using var app = new UiApp();
        var lines = new List<string>();
        app.Host.Log.OnEntry += entry => lines.Add(entry.Text);
        Application.Parameters.debuggingType = DebugType.All;
        Debugger.PrintDictionary(new Dictionary<string, string> { ["name"] = "Lina", ["password"] = "1234" }, "Form");
        Assert.Equal("<color=Yellow>-------- Dictionary [Form] -------</color>", lines[0]);
        Assert.Contains("Lina", lines[1]);
        Assert.DoesNotContain(lines, static line => line.Contains("1234", StringComparison.Ordinal));
        Assert.Equal(new string('_', 43), lines[^1]);
    }

    [Theory]
    [InlineData(" ", "http://second")]
    [InlineData("http://own", "http://own")]
    public void TheFirstActiveAddressIsUsed(string inOwn, string inUsed)
    {
        var database = new DataBaseParameters { _baseUrl = inOwn, availableBaseUrls = [new("old", "http://first", false), new("new", "http://second", true), new("newer", "http://third", true)] };
        Assert.Equal(inUsed, database.BaseUrl);
    }
}
