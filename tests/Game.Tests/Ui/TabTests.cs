using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class TabTests
{
    static GameSession Open(string inScreen)
    {
        if (inScreen == "hub") return HubGame.Open("en");
        if (inScreen == "question")
        {
            var editor = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
            for (var i = 0; i < 5; i++)
            {
                editor.Tap("Add a field");
                editor.Pass(1);
            }
            return editor;
        }
        if (inScreen == "chapter")
        {
            var play = new PlaySession("en");
            play.Open([.. Enumerable.Range(1, 30).Select(static i => PlaySession.Exercise(i, ExerciseApp.Question(113, 10, "textCheckBox|7|right", "textCheckBox|8")))]);
            return play.Game;
        }
        var home = new GameSession(inParent: "20000001", inLanguage: inScreen);
        foreach (var name in (string[])["Nour", "Sami", "Aya", "Omar"]) home.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", name), ("levelId", "3"));
        home.LeaveIntro();
        home.WaitForScene(PlayerSceneName.ParentHome);
        return home;
    }

    /// <summary>Returns all controls that can be reached with the pointer, also by scrolling.</summary>
    static HashSet<Control> Touchable(GameSession inGame)
    {
        var scenes = inGame.Host.Scenes;
        List<T> All<T>() where T : Component => [.. scenes.Additive.Append(scenes.Active).Append(scenes.Permanent).SelectMany(static scene => scene.GetAll<T>())];
        var found = new HashSet<Control>();
        void Look() => found.UnionWith(All<Control>().Where(control => control.CanFocus && inGame.Host.Keyboard.IsReachable(control)));
        Look();
        foreach (var view in All<ScrollView>().Where(inGame.Host.Keyboard.IsReachable))
        {
            var start = view.NormalizedPosition;
            for (var step = 0; step <= 20; step++)
            {
                view.NormalizedPosition = new(step / 20f, step / 20f);
                Look();
            }
            view.NormalizedPosition = start;
        }
        return found;
    }

    static bool IsSeenWhole(SceneObject inRing)
    {
        var (low, high) = (inRing.Rect.ToWorld(inRing.Rect.Min), inRing.Rect.ToWorld(inRing.Rect.Max));
        for (var o = inRing; o != null; o = o.Parent)
            if (o.Get<ClipArea>() is { Enabled: true } && !(o.Rect.Contains(low) && o.Rect.Contains(high))) return false;
        return true;
    }

    /// <summary>The Tab key reaches every control exactly once, forwards and backwards.</summary>
    [Theory]
    [InlineData("hub")]
    [InlineData("question")]
    [InlineData("chapter")]
    [InlineData("en")]
    [InlineData("ar")]
    public void TheTabKeyReachesAllThatAHandReaches(string inScreen)
    {
        using var game = Open(inScreen);
        game.Pass(1);
        var all = Touchable(game);
        List<Component> Walk(KeyMods inMods) => [.. Enumerable.Range(0, all.Count).Select(_ =>
        {
            game.Press(Key.Tab, inMods);
            var stop = (Component)game.Host.Keyboard.Focused!;
            Assert.True(game.Host.Keyboard.IsReachable(stop));
            Assert.True(stop.Object.Find("Focus") is not { } ring || IsSeenWhole(ring), $"The ring around {stop.Name} is cut");
            return stop;
        })];
        string Names(IEnumerable<Component> inStops) => string.Join(", ", inStops.Select(static stop => stop.Name));
        var there = Walk(KeyMods.None);
        game.Picture("tab-" + inScreen);
        Assert.Equal("", Names(all.Except(there)));
        Assert.Equal(Names(there.SkipLast(1).Reverse().Append(there[^1])), Names(Walk(KeyMods.Shift)));
    }

    /// <summary>The order is right although the controls belong to several panels.</summary>
    [Theory]
    [InlineData("en", "My card, Messages, Settings, Tumbo, Achievements, PlayerProfile, Contest, Learn, Chat")]
    [InlineData("ar", "My card, Messages, Settings, Tumbo, Achievements, PlayerProfile, Contest, Learn, Chat")]
    public void TheTabKeyGoesThroughTheHubAsPeopleRead(string inLanguage, string inStops)
    {
        using var game = HubGame.Open(inLanguage);
        game.Pass(1);
        Assert.Equal(inStops, string.Join(", ", inStops.Split(", ").Select(_ =>
        {
            game.Press(Key.Tab);
            return ((Component)game.Host.Keyboard.Focused!).Name;
        })));
    }
}
