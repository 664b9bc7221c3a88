using Norvel.App;
using Norvel.Rewards.Contests;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>The ways out of the hub, while something that loads behind it doesn't come.</summary>
public class DoorTests
{
    const int Never = 600_000;

    static readonly string[] doors = ["Achievements", "PlayerProfile", "Tumbo", "Contest", "Learn"];

    static bool IsOpen(GameSession inGame, string inDoor) => inDoor switch
    {
        "Contest" => Application.GetPanel<EventsPanel>() is { IsOpen: true },
        "Learn" => inGame.Scene == nameof(PlayerSceneName.SubjectChapterSelection),
        _ => inGame.Scene == inDoor
    };

    static void PassUntilOpen(GameSession inGame, string inDoor)
    {
        for (var left = 1f; left > 0 && !IsOpen(inGame, inDoor); left -= 0.1f) inGame.Pass(0.1f);
    }

    [Theory]
    [InlineData("/v2/icons/avatars/*", "PlayerProfile")]
    [InlineData("/v2/students/*/reward-categories", "Achievements")]
    [InlineData("/v2/icons/rewards", "Achievements")]
    [InlineData("/v2/icons/prizes", "Contest")]
    [InlineData("/v2/students/*/in-app-notifications", "")]
    public void OnlyTheDoorThatNeedsItWaitsForAList(string inList, string inDoor)
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Fault(inList, inStatus: 500, inTimes: -1);
        _ = new PlaySession(game);
        OpenOthers();
        game.Server.EndFaults();

        // Now it comes late.
        game.Server.Fault(inList, "pass", inDelayMs: Never);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        OpenOthers();
        if (inDoor.Length == 0) return;
        game.Tap(inDoor);
        game.Pass(3);
        Assert.False(IsOpen(game, inDoor));
        game.Server.EndFaults();
        game.WaitFor(() => IsOpen(game, inDoor), "the door");

        void OpenOthers()
        {
            foreach (var door in doors.Where(door => door != inDoor))
            {
                // What else comes behind the hub is a moment on its way.
                game.Pass(1);
                // The pet on the meadow has the same name as the door to its home.
                if (door == "Tumbo") game.Tap(game.Host.Scenes.Active.GetAll<NavigationButton>().First(static button => button.Name == "Tumbo"));
                else game.Tap(door);
                PassUntilOpen(game, door);
                Assert.True(IsOpen(game, door), $"{door} waits for {inList}");
                game.Open(PlayerSceneName.MainApp);
            }
        }
    }

    /// <summary>The first answer is lost, and the pupil has gone back.</summary>
    [Fact]
    public void ASecondTryAtASubjectWaitsForNothingOfTheFirst()
    {
        using var game = new GameSession(inParent: "20000001");
        var play = new PlaySession(game);
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        var subjects = play.Models.selectedLevel!.subjects;
        game.Server.Fault("/v3/students/*/subjects/*/chapter-types", "pass", inDelayMs: Never);
        game.Tap(subjects.Find(static subject => subject.id == 15)!.title);
        game.Tap("Go");
        game.Tap("Cancel");
        game.Tap("Yes");
        game.Tap(subjects.Find(static subject => subject.id == 1)!.title);
        game.Tap("Go");
        game.WaitFor(static () => Application.GetPanel<Shell.Browser.ChaptersPanel>() is { IsOpen: true }, "the chapters", 5);
    }

    [Fact]
    public void ASecondVisitToTheShopWaitsForNothingOfTheFirst()
    {
        using var game = new GameSession(inParent: "20000001");
        var keys = new PlaySession(game).Models.playerPrefKeys;
        foreach (var key in (string[])[keys.tumboTutorialKey, keys.tumboShopTutorialKey]) game.Host.Settings.Set(key, "true");
        game.Server.Fault("/v2/students/*/item-categories", "pass", inDelayMs: Never);
        VisitShop();
        game.Open(PlayerSceneName.MainApp);
        VisitShop();
        game.WaitFor(() => game.Find("Cap") != null, "the shop", 5);

        void VisitShop()
        {
            game.Open(PlayerSceneName.Tumbo);
            game.Pass(1);
            game.Tap("Shop");
            game.Pass(1);
        }
    }
}
