using System.Collections;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Changes from one scene to the next, in small scenes that are defined here.</summary>
public class SceneChangeTests
{
    sealed class Entry : AppEntry;

    /// <summary>Records which of its methods were called. As a permanent system, it also keeps the guest's name from scene to scene.</summary>
    sealed class Guestbook : AppSystem, IAssignable, ITick
    {
        public readonly List<string> Heard = [];
        public string guest = "";
        public override void Initialize() => Heard.Add("initialized");
        public override void StartSystem() { base.StartSystem(); Heard.Add("started"); }
        public void Assign() => Heard.Add("assigned");
        public void Tick() { if (Heard[^1] != "ticked") Heard.Add("ticked"); }
        public override void ReleaseReferences() => Heard.Add("gone");
    }

    /// <summary>Asks for a name and opens the next scene.</summary>
    sealed class DoorPanel : AppPanel
    {
        public static DoorPanel Build(Builder inScene)
        {
            var panel = inScene.Add<DoorPanel>("Door").Fill();
            var field = panel.Inside().Entry("Name", "").At(Anchor.Center, 0, 100);
            field.Field.OnSubmitted += static name => GetSystem<Guestbook>()!.guest = name;
            panel.Inside().Push("Enter", "Entrer", Look.Primary).At(Anchor.Center).OnClick += () => panel.ClosePanel(static () => Application.LoadPlayerScene(PlayerSceneName.MainApp));
            return panel;
        }

        // A panel's own method finds only the systems of its scene.
        static new T? GetSystem<T>() where T : AppSystem => App.Application.GetSystem<T>();
    }

    /// <summary>Shows a sentence above a piece that can be dropped into a slot.</summary>
    sealed class TablePanel : AppPanel
    {
        public const string Sentence = "أكلت Lina القطعة 12 ثم (3/4) الفطيرة";

        public string dropped = "";
        public MultiStyleText sentence = null!;

        public static TablePanel Build(Builder inScene)
        {
            var panel = inScene.Add<TablePanel>("Table").Fill();
            panel.sentence = panel.Inside().Add<MultiStyleText>("Sentence").At(Anchor.Top, 0, -100);
            panel.sentence.SetText(Sentence, MultiTypeText.Math, LayoutType.RTL);
            panel.sentence.SetAutoWidth();
            panel.Inside().Box("Slot", Look.Sand).At(Anchor.Center, 400).Size(200, 120).Object.Add<TriggerArea>();
            var piece = panel.Inside().Word("Piece", "maison").At(Anchor.Center, -400).Object;
            var area = piece.Add<TriggerArea>();
            piece.Add<TriggerMover>();
            var touched = new List<TriggerArea>();
            piece.Add<DragBlock>().onDrop += () =>
            {
                area.FindTouched(touched);
                panel.dropped = string.Join(",", touched.Select(static slot => slot.Name));
            };
            return panel;
        }
    }

    [Fact]
    public void APupilReachesTheNextSceneByKeyboardAndPointer()
    {
        var isCleanedUp = false;
        IEnumerator Waiting()
        {
            try { while (true) yield return null; }
            finally { isCleanedUp = true; }
        }

        using var app = new UiApp("fr", "Authentication", static (plan, _) => plan.Panel(DoorPanel.Build, inOpens: true), inSystems: static root => root.AddChild("Guestbook").Add<Guestbook>());
        app.Host.Assets.AddScene("MainApp", static scene => ScenePlan.Begin<Entry>(scene).Panel(TablePanel.Build, inOpens: true));
        var door = Application.GetPanel<DoorPanel>()!;
        door.StartRoutine(Waiting());
        app.Tap("Name");
        app.Type("Lina");
        app.Key(Key.Enter);
        app.Tap("Enter");
        app.Pass(Application.Parameters.editor.panelsFadeSpeed / 2);
        Assert.InRange(door.CanvasGroup.Alpha, 0.2f, 0.8f);
        Assert.False(isCleanedUp);
        app.Pass(0.5f);

        Assert.Equal((PlayerSceneName.MainApp, PlayerSceneName.Authentication, true), (Application.CurrentScene, Application.PreviousScene, isCleanedUp));
        var book = Application.GetSystem<Guestbook>()!;
        Assert.Equal("Lina", book.guest);
        Assert.Equal(["initialized", "started", "assigned", "ticked", "started", "ticked"], book.Heard);

        var table = Application.GetPanel<TablePanel>()!;
        var frame = app.Host.Clock.Frame;
        app.Drag(app.Find("Piece"), new(800, 0));
        Assert.Equal(("Slot", frame + 1), (table.dropped, app.Host.Clock.Frame));

        // The words stand from right to left, and the fraction is drawn with a bar.
        var layout = table.sentence.Renderer.Layout;
        string[] parts = ["أكلت", "Lina", "القطعة", "12", "ثم", "(3/4)", "الفطيرة"];
        var places = parts.Select(part => layout.RangeRects(TablePanel.Sentence.IndexOf(part, StringComparison.Ordinal), TablePanel.Sentence.IndexOf(part, StringComparison.Ordinal) + part.Length)[0]).ToArray();
        Assert.Equal(parts, parts.OrderByDescending(part => places[Array.IndexOf(parts, part)].Left));
        Assert.True(places[5].Width < places[3].Width * 1.5f);
        app.Picture("two-scenes");
        Assert.Empty(app.Problems);
    }

    static UiApp WithScenes(params PlayerSceneName[] inScenes)
    {
        var app = new UiApp();
        foreach (var name in inScenes) app.Host.Assets.AddScene(name.ToString(), static scene => ScenePlan.Begin<Entry>(scene));
        return app;
    }

    [Fact]
    public void OneSceneChangeRunsAtATimeAndAFailedOneBlocksNoOther()
    {
        using var app = WithScenes(PlayerSceneName.Tumbo, PlayerSceneName.Achievements);
        var heard = new List<string>();
        void Go(PlayerSceneName inScene) => Application.LoadPlayerScene(inScene, () => heard.Add($"in {inScene}"));
        Application.OnPlayerSceneChange += scene =>
        {
            heard.Add($"changed to {scene}");
            Go(PlayerSceneName.Achievements);
        };
        app.Host.Assets.Fail("Achievements", "no such file");
        Go(PlayerSceneName.Achievements);
        app.Pass(0.1f);
        Assert.Contains("no such file", Assert.Single(app.Problems));
        Assert.Equal(PlayerSceneName.MainApp, Application.CurrentScene);
        app.Host.Assets.Fail("Achievements", "");
        Go(PlayerSceneName.Tumbo);
        Go(PlayerSceneName.Achievements);
        app.Pass(0.1f);
        Assert.Equal(["changed to Tumbo", "in Tumbo"], heard);
        // During a reload, unlike during a change of the scene, the handler of OnPlayerSceneChange can open another scene.
        heard.Clear();
        Application.ReloadScene();
        app.Pass(0.1f);
        Assert.Equal(["changed to Tumbo", "changed to Achievements", "in Achievements"], heard);
    }

    [Fact]
    public void ThePermanentSystemsOfTheFirstSceneStayAndLaterOnesAreIgnored()
    {
        using var app = new UiApp(inSystems: static root => root.AddChild("Guestbook").Add<Guestbook>());
        var first = Application.GetSystem<Guestbook>();
        Guestbook second = null!;
        app.Host.Assets.AddScene("Tumbo", scene => ScenePlan.Begin<Entry>(scene).Permanent(new Norvel.Data.PlayerModels(), root => second = root.AddChild("Guestbook").Add<Guestbook>()));
        Application.LoadPlayerScene(PlayerSceneName.Tumbo);
        app.Pass(0.1f);
        Assert.Same(first, Application.GetSystem<Guestbook>());
        Assert.Same(app.Models, Application.GetPlayerModel());
        Assert.Empty(second.Heard);
    }

    [Theory]
    [InlineData(GameLoop.Update, "assigned,ticked")]
    [InlineData(GameLoop.Routine, "ticked,assigned,ticked")]
    [InlineData(GameLoop.None, "assigned")]
    public void TheLoopOfASceneDecidesWhenItsSystemsTick(GameLoop inLoop, string inHeard)
    {
        using var app = new UiApp(inContent: (plan, scene) =>
        {
            plan.System<Guestbook>();
            scene.Host.Scenes.Active.Find("Application")!.Get<Application>()!.gameLoop = inLoop;
        });
        Assert.Equal("initialized,started," + inHeard, string.Join(",", Application.GetSystem<Guestbook>()!.Heard));
    }
}
