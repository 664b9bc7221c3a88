using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

/// <summary>Screens that are loaded into a running scene, and how systems and panels are found there.</summary>
public class AdditiveSceneTests
{
    abstract class SomePanel : AppPanel;
    sealed class Settings : SomePanel;
    sealed class Details : SomePanel;
    sealed class Chat : SomePanel;

    class Clock : AppSystem, ITick
    {
        public int ticks;
        public void Tick() => ticks++;
        public override void ReleaseReferences() { }
    }

    sealed class FastClock : Clock;

    static void Add<T>(UiApp inApp, AddressableScenesList inName, params AddressableScenesList[] inRelated) where T : AppPanel, new() =>
        inApp.Host.Assets.AddScene(inName.ToString(), scene => ScenePlan.Additive(scene, [static inside => inside.Add<T>(typeof(T).Name)], [static () => new Clock()], inRelated));

    static UiApp Open()
    {
        var app = new UiApp(inContent: static (plan, _) => plan.System<AddressableScenesSystem>());
        Add<Settings>(app, AddressableScenesList.SettingsControls);
        Add<Details>(app, AddressableScenesList.SubjectChapterDetails);
        Add<Chat>(app, AddressableScenesList.ChatSupport);
        return app;
    }

    [Fact]
    public void ScreensComeOneAfterTheOtherAndAMissingOneHoldsNobodyUp()
    {
        using var app = Open();
        app.Host.Assets.Fail("ChatSupport", "no such file");
        var heard = new List<string>();
        void Ask(AddressableScenesList inName) =>
            AddressableScenesSystem.OpenScene(inName, () => heard.Add($"{inName} of {app.Host.Scenes.Additive.Count}{(Application.Interactive ? "" : ", locked")}"));
        Ask(AddressableScenesList.SettingsControls);
        Assert.False(Application.Interactive);
        Ask(AddressableScenesList.SettingsControls);
        Ask(AddressableScenesList.ChatSupport);
        Ask(AddressableScenesList.SubjectChapterDetails);
        app.Pass(0.2f);
        Ask(AddressableScenesList.SettingsControls);
        Assert.Equal(["SettingsControls of 1", "SettingsControls of 1", "SubjectChapterDetails of 2", "SettingsControls of 2"], heard);
        Assert.True(Application.Interactive && Application.GetPanel<Details>() is { IsOpen: false });
    }

    [Fact]
    public void TheOldestClosedScreenMakesRoomUnlessTheNewOneNeedsIt()
    {
        using var app = Open();
        Add<Chat>(app, AddressableScenesList.ChatSupport, AddressableScenesList.SubjectChapterDetails);
        var system = AddressableScenesSystem.Instance!;
        system.maxLoadedScene = 2;
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Application.GetPanel<Settings>()!.OpenPanel());
        AddressableScenesSystem.OpenScene(AddressableScenesList.SubjectChapterDetails);
        AddressableScenesSystem.OpenScene(AddressableScenesList.ChatSupport);
        app.Pass(0.2f);
        Assert.Equal((3, 3), (app.Host.Scenes.Additive.Count, system.maxLoadedScene));

        system.maxLoadedScene = 2;
        Application.GetPanel<Settings>()!.ClosePanelImmediately();
        var clock = Application.GetSystem<Clock>()!;
        app.Host.Assets.AddScene("Zoom", static scene => ScenePlan.Additive(scene, []));
        AddressableScenesSystem.OpenScene(AddressableScenesList.Zoom);
        app.Pass(0.1f);
        Assert.Null(Application.GetPanel<Settings>());
        Assert.NotNull(Application.GetPanel<Details>());
        var ticks = clock.ticks;
        app.Pass(0.1f);
        Assert.Equal(ticks, clock.ticks);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AScreenThatWasAskedForOnTheWayOutDoesNotFollow(bool inIsLate)
    {
        using var app = Open();
        app.Host.Assets.AddScene("Tumbo", static scene => ScenePlan.Begin<Entry>(scene).System<AddressableScenesSystem>());
        if (inIsLate) Application.LoadPlayerScene(PlayerSceneName.Tumbo);
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Assert.Fail("The scene that asked is gone"));
        if (!inIsLate) Application.LoadPlayerScene(PlayerSceneName.Tumbo);
        app.Pass(0.2f);
        Assert.Empty(app.Host.Scenes.Additive);
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls);
        app.Pass(0.2f);
        Assert.True(Application.GetPanel<Settings>().IsAlive());
        Assert.Empty(app.Problems);
    }

    sealed class Entry : AppEntry;

    sealed class Finder : AppPanel
    {
        public T? FindSystem<T>() where T : AppSystem => GetSystem<T>();
    }

    [Fact]
    public void SystemsAreFoundByTheirExactTypeFirstInTheScene()
    {
        FastClock permanent = null!;
        using var app = new UiApp(inContent: static (plan, _) =>
        {
            plan.System<Clock>();
            plan.Panel(static scene => scene.Add<Finder>("Finder"));
            plan.Panel(static scene => scene.Add<Settings>("Settings"));
        }, inSystems: root =>
        {
            root.AddChild("Clock").Add<Clock>();
            permanent = root.AddChild("FastClock").Add<FastClock>();
        });
        Assert.Equal("Systems", Application.GetSystem<Clock>()!.Object.Parent!.Name);
        Assert.Same(permanent, Application.GetSystem<FastClock>());
        Assert.Null(Application.GetPanel<Finder>()!.FindSystem<FastClock>());
        Assert.Null(Application.GetSystem<AppSystem>());
        Assert.Null(Application.GetPanel<SomePanel>());
        Assert.Empty(app.Problems);
    }
}
