using Norvel.App;
using Norvel.Rewards.Contests;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>The buttons that lead out of the hub must work while data that load in the background don't arrive.</summary>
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

    static void Press(GameSession inGame, string inDoor)
    {
        // The pet on the meadow has the same name as the button that leads to its home.
        if (inDoor == "Tumbo") inGame.Tap(inGame.Host.Scenes.Active.GetAll<NavigationButton>().First(static button => button.Name == "Tumbo"));
        else inGame.Tap(inDoor);
    }

    /// <summary>Presses a button of the hub, and returns true when its screen opens at once.</summary>
    static bool Opens(GameSession inGame, string inDoor)
    {
        Press(inGame, inDoor);
        for (var left = 1f; left > 0 && !IsOpen(inGame, inDoor); left -= 0.1f) inGame.Pass(0.1f);
        return IsOpen(inGame, inDoor);
    }

    [Theory]
    [InlineData("/v2/icons/avatars", "")]
    [InlineData("/v2/icons/avatars/*", "")]
    [InlineData("/v2/students/*/reward-categories", "Achievements")]
    [InlineData("/v2/icons/rewards", "Achievements")]
    [InlineData("/v2/icons/prizes", "Contest")]
    [InlineData("/v2/students/*/competitions", "Contest")]
    [InlineData("/v2/students/*/in-app-notifications", "")]
    [InlineData("/v3/students/*/subjects", "Learn")]
    [InlineData("/v2/icons/level/*", "Learn")]
    public void OnlyTheButtonThatNeedsAListWaitsForIt(string inList, string inDoor)
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Fault(inList, inStatus: 500, inTimes: -1);
        _ = new PlaySession(game);
        OpenOthers();
        game.Server.EndFaults();

        // Now the list is delayed instead of refused.
        game.Server.Fault(inList, "pass", inTimes: -1, inDelayMs: Never);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        OpenOthers();
        if (inDoor.Length == 0) return;
        game.Pass(1);
        game.Tap(inDoor);
        game.Pass(3);
        Assert.False(IsOpen(game, inDoor));
        game.Server.EndFaults();
        game.WaitFor(() => IsOpen(game, inDoor), "the door");

        void OpenOthers()
        {
            foreach (var door in doors.Where(door => door != inDoor))
            {
                Press(game, door);
                game.WaitFor(() => IsOpen(game, door), $"{door}, which doesn't need {inList}");
                game.Open(PlayerSceneName.MainApp);
            }
        }
    }

    /// <summary>
    /// If no response begins within a few seconds, the program sends the request again, long before its timeout. So the button still opens its screen.
    /// </summary>
    [Theory]
    [InlineData("/v3/students/*/subjects", "Learn")]
    [InlineData("/v2/icons/rewards", "Achievements")]
    public void ARequestThatWasNeverAnsweredIsRepeatedByItself(string inList, string inDoor)
    {
        using var game = new GameSession(inParent: "20000001");
        GameSession.NeverGiveUp();
        game.Server.Fault(inList, "pass", inDelayMs: Never);
        _ = new PlaySession(game);
        game.Pass(6);
        Opens(game, inDoor);
        game.WaitFor(() => IsOpen(game, inDoor), "the door");
        // The first request was cancelled before it was sent again, so no late response to it arrives when the fault ends.
        game.Server.EndFaults();
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the late answer");
    }

    /// <summary>The response to the first request never arrives, and the pupil has gone back.</summary>
    [Fact]
    public void ASecondAttemptToOpenASubjectDoesNotWaitForTheFirst()
    {
        using var game = new GameSession(inParent: "20000001");
        GameSession.NeverGiveUp();
        _ = new PlaySession(game);
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        var subjects = game.WaitForSubjects();
        game.Server.Fault("/v3/students/*/subjects/15/chapter-types", "pass", inTimes: -1, inDelayMs: Never);
        game.Tap(subjects.Find(static subject => subject.id == 15)!.title);
        game.Tap("Go");
        game.Tap("Cancel");
        game.Tap("Yes");
        game.Tap(subjects.Find(static subject => subject.id == 1)!.title);
        game.Tap("Go");
        game.WaitFor(static () => Application.GetPanel<Shell.Browser.ChaptersPanel>() is { IsOpen: true }, "the chapters", 5);
    }

    /// <summary>The shop's data are delayed or refused. Neither Tumbo's home nor a second visit to the shop waits for the first request.</summary>
    [Theory]
    [InlineData("/v2/students/*/item-categories", "pass")]
    [InlineData("/v2/students/*/item-categories", "status")]
    [InlineData("/v2/tumbo-characters/*/icons", "pass")]
    [InlineData("/v2/tumbo-characters/*/icons", "status")]
    public void AnEmptyShopBlocksNoOtherScreen(string inList, string inDo)
    {
        using var game = new GameSession(inParent: "20000001");
        GameSession.NeverGiveUp();
        var keys = new PlaySession(game).Models.playerPrefKeys;
        foreach (var key in (string[])[keys.tumboTutorialKey, keys.tumboShopTutorialKey]) game.Host.Settings.Set(key, "true");
        // The program repeats a delayed request once, and the second request is delayed, too.
        game.Server.Fault(inList, inDo, 500, inDo == "pass" ? 2 : 1, inDo == "pass" ? Never : 0);
        VisitShop();
        if (inDo == "status") game.WaitFor(() => game.Sees("Il y a eu un petit problème"), "a word about it", 3);
        game.Pass(1);
        game.Picture("shop-" + inDo);
        game.Tap("Back");
        game.Pass(1);
        game.Tap("Back");
        game.WaitForScene(PlayerSceneName.MainApp);
        VisitShop();
        game.WaitFor(() => game.Find("Cap") != null, "the shop", 5);

        void VisitShop()
        {
            game.Pass(1);
            Assert.True(Opens(game, "Tumbo"), "Tumbo's home waits for the shop");
            game.Pass(1);
            game.Tap("Shop");
            game.Pass(1);
        }
    }
}
