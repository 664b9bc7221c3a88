using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Play;
using Norvel.Shell.Transition;

namespace Norvel.Tests;

/// <summary>The program runs by itself: to a screen that a developer names, or to a chapter and back while it measures the time.</summary>
public class ScriptedRunTests
{
    const string Phone = "20000001", Password = "1234";
    static readonly string course = Path.Combine(AppContext.BaseDirectory, "course", "course.json");

    static GameSession Go(string inWanted, string? inParent = null) =>
        new(inParent, inComputer: "fr-FR", inScript: ScriptedRun.To(Destination.Find(inWanted, course, LumoraGame.SceneNames), Phone, Password));

    [Theory]
    // A question in the middle of an exercise; in a chapter that isn't open yet; in another group of a subject, for the other child; in a subject that
    // only Arabic families see.
    [InlineData("3010203")]
    [InlineData("5220203")]
    [InlineData("5050101")]
    [InlineData("4410101")]
    public void AQuestionIsShownByItsNumber(string inNumber)
    {
        using var game = Go(inNumber);
        game.WaitForScene(PlayerSceneName.InGame, 60);
        game.WaitFor(static () => Application.GetSystem<PlayableExerciseSystem>()?.CurrentQuestion != null, "the question");
        Assert.Equal(inNumber, Application.GetSystem<PlayableExerciseSystem>()!.CurrentQuestion!.id.ToString());
        game.WaitFor(static () => Application.GetSystem<MainAppTransitionSystem>()!.transitionPanel.isLoadingCompleted, "the curtain to open");
    }

    [Theory]
    [InlineData("Authentication", "Authentication", "Phone")]
    [InlineData("parenthome", "ParentHome", "Adam Haddad")]
    [InlineData("SettingsControls", "MainApp", "Settings")]
    [InlineData("322", "InGame", "Exercise1")]
    [InlineData("Tumbo", "Tumbo", "Feed joy")]
    [InlineData("TumboSelector", "MainApp", "Pet 6")]
    public void AScreenIsShownByItsName(string inName, string inScene, string inThing)
    {
        using var game = Go(inName, Phone);
        game.WaitForScene(inScene, 60);
        game.WaitFor(() => game.Find(inThing) != null, inThing);
        game.Pass(2);
        Assert.Equal(inScene, game.Scene);
    }

    [Theory]
    [InlineData("SettingsControl", "SettingsControls")]
    [InlineData("3990101", "There is no chapter 399. There are: 301, 302")]
    [InlineData("3019901", "There is no exercise 30199. There are: 30101, 30102")]
    [InlineData("3010199", "There is no question 3010199. There are: 3010101, 3010102")]
    [InlineData("-5", "There is no chapter -5")]
    public void AnUnknownNameIsAnsweredWithTheKnownOnes(string inWanted, string inAnswer) =>
        Assert.Contains(inAnswer, Assert.Throws<ArgumentException>(() => Destination.Find(inWanted, course, LumoraGame.SceneNames)).Message, StringComparison.Ordinal);

    [Fact]
    public void ARoundTripWritesDownHowLongEverythingTook()
    {
        var script = ScriptedRun.RoundTrip(Phone, Password);
        using var game = new GameSession(inScript: script);
        var file = Path.Combine(game.Host.Options.DataFolder, "BenchmarkLog.json");
        File.WriteAllText(file, """{"Items":[{"clockTime":"yesterday"}]}""");
        game.WaitFor(() => game.Find("Figures") != null, "the running times");
        game.WaitFor(() => game.Lines.Exists(static line => line.Contains("The times are in", StringComparison.Ordinal)), "the end of the run", 120);
        var results = Json.ReadList<BenchmarkResult>(File.ReadAllText(file));
        Assert.Equal(2, results.Count);
        var mine = results[1];
        Assert.Equal(script.Steps.Select(static step => step.ToString()), mine.CustomScenarioBenchmarks.Select(static step => step.stateName));
        Assert.All([mine.parentHomeLoadingDuration, mine.mainLoadingDuration, mine.gameLoadingDuration, mine.gameUnLoadingDuration], static seconds => Assert.InRange(seconds, 0.01f, 60));
        Assert.Contains(mine.apiBenchmarks, static request => request.endPoint.EndsWith("/auth/login", StringComparison.Ordinal) && request.sceneName == "Authentication");
        Assert.Contains(mine.addressableBenchmarks, static sheet => sheet.sceneName == "GameLoading");
        Assert.Contains(mine.addressableScenesBenchmarks, static screen => screen.name == "PlayableExercise");
        Assert.Single(mine.subjectBenchmarks);
        game.WaitForScene(PlayerSceneName.ParentHome);
    }
}
