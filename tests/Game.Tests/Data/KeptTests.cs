using Norvel.Accounts;
using Norvel.App;
using Norvel.Data;
using Norvel.Messages.Notifications;
using Norvel.Pupil;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>What a child did on this device must reach the back-end later, although the requests failed at first.</summary>
public class KeptTests
{
    internal const int Child = 1003, Glasses = 201;
    const int Sunglasses = 202, Cap = 102;

    internal static readonly string[] paths =
        ["/v3/students/*/scores", "/v2/students/*/achievements", "/v2/students/*/tumbo", "/v2/students/*/tumbo/items/equip", "/v2/students/*/in-app-notifications/*/seen"];

    internal static (int stars, int cakes, int coins, bool isGlad, string worn) Known(GameSession inGame)
    {
        var (counts, pet) = ((AchievementsModel?)null, (TumboModel?)null);
        DataBaseManager.SendRequestGeneric<AchievementsModel>(DataBaseManager.CreateGetRequest(ApiList.GetAchievements(Child)), reply => counts = reply.data, null);
        DataBaseManager.SendRequestGeneric<TumboModel>(DataBaseManager.CreateGetRequest(ApiList.GetTumbo(Child, -1, -1)), reply => pet = reply.data, null);
        inGame.WaitFor(() => counts != null && pet != null, "the back-end's word");
        return (counts!.stars, counts.cakes, counts.coins, pet!.happiness > 90, string.Join(' ', pet.equippedItems.Select(static item => item.id)));
    }

    /// <summary>Solves an exercise, collects a present, feeds Tumbo and dresses it. Returns the coins from the present.</summary>
    internal static int Live(PlaySession inPlay)
    {
        var (models, tracker) = (inPlay.Models, Application.GetSystem<UserProgressTracker>()!);
        PendingScores.Write(models.PupilId, [new ScoreModel { exerciseId = 32401, isDone = true, stars = 3, canUpdate = false, payment = "solved" }]);
        tracker.Earn(RewardTypes.Cakes, 3, "solved");
        models.tumbo!.happiness = 95;
        models.achievements!.cakes--;
        models.spending.cakes++;
        var pets = Application.GetSystem<TumboManager>()!;
        pets.UpdateTumboLocalData();
        pets.UpdateTumboServerData();
        models.tumbo.equippedItems = [new() { id = Glasses, ItemCategory = ItemCategory.Glasses }];
        PendingClothes.Change(Child, models.tumbo, ItemCategory.Glasses);
        var present = models.notifications.Find(static message => message is { ActionType: NotificationAction.CollectReward, isSeen: false })!;
        Application.GetSystem<InAppNotificationSystem>()!.Collect(present, static _ => { });
        return present.amount;
    }

    [Theory]
    [InlineData("in the hub", "status")]
    [InlineData("in a chapter", "status")]
    [InlineData("in the parent's home", "status")]
    [InlineData("in the parent's home", "lose")]
    [InlineData("with a brother or sister", "status")]
    [InlineData("signed out", "status")]
    [InlineData("signed out", "lose")]
    // The requests are delayed until the faults end.
    [InlineData("in the hub", "pass")]
    [InlineData("with a brother or sister", "pass")]
    [InlineData("signed out", "pass")]
    public void StoredChangesReachTheBackEndWithinAMinute(string inWhere, string inFault)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Server.EarnElsewhere(Child, inCoins: 500);
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{Child}/tumbo-item/{Glasses}/attach");
        // On another device the pet takes the glasses off again.
        game.Server.WearElsewhere(Child, play.Models.currentStudent!.tumboId);
        game.WaitFor(static () => Application.GetSystem<TumboManager>()!.IsLoaded, "the pet");
        var before = Known(game);
        Assert.Equal((false, ""), (before.isGlad, before.worn));
        // A present that arrives late is a reason of its own to send everything. In this row the present arrives, so only the other data are a reason to send.
        var isPresentLate = (inWhere, inFault) != ("with a brother or sister", "status");
        foreach (var path in paths.Where(path => isPresentLate || !path.EndsWith("/seen", StringComparison.Ordinal)))
            game.Server.Fault(path, inFault, 500, inTimes: -1, inFault == "pass" ? 600_000 : 0, "POST");
        var coins = Live(play);
        game.Pass(2);
        switch (inWhere)
        {
            case "in a chapter": play.Open(323); break;
            case "in the parent's home": game.Open(PlayerSceneName.ParentHome); break;
            case "with a brother or sister":
                game.Models.Enter(game.Models.parentChildren!.Find(static child => child.id != Child)!);
                game.Open(PlayerSceneName.MainLoading);
                game.WaitForScene(PlayerSceneName.MainApp);
                break;
            case "signed out":
                game.Models.ForgetParent();
                game.Models.GoToSignIn();
                game.WaitForScene(PlayerSceneName.Authentication);
                game.Host.Settings.SetSecret(game.Models.playerPrefKeys.accessToken, game.Server.SignIn());
                game.Restart();
                game.LeaveIntro();
                game.WaitForScene(PlayerSceneName.ParentHome);
                break;
        }
        game.Pass(2);
        game.Server.EndFaults();
        var (wanted, now) = ((before.stars + 3, before.cakes + 2, before.coins + coins, true, $"{Glasses}"), Known(game));
        for (var left = 60; left > 0 && now != wanted; left -= 5)
        {
            game.Pass(5);
            now = Known(game);
        }
        Assert.Equal(wanted, now);
    }

    /// <summary>Changes that were made on this device still reach the pet, unless they contradict newer ones.</summary>
    /// <param name="inPause">Seconds in the parent's home before the child enters the hub.</param>
    [Theory]
    [InlineData("mood", 3)]
    [InlineData("clothes", 3)]
    [InlineData("mood", 0)]
    [InlineData("clothes", 0)]
    [InlineData("glasses", 3)]
    public void LaterChangesToThePetOnAnotherDeviceAreKept(string inWhat, float inPause)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Server.EarnElsewhere(Child, inCoins: 500);
        foreach (var item in (int[])[Glasses, Cap, Sunglasses]) game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{Child}/tumbo-item/{item}/attach");
        // On another device the pet takes the clothes off again.
        game.Server.WearElsewhere(Child, play.Models.currentStudent!.tumboId);
        game.WaitFor(static () => Application.GetSystem<TumboManager>()!.IsLoaded, "the pet");
        var before = Known(game);
        foreach (var path in paths.Where(static path => path.Contains("tumbo", StringComparison.Ordinal))) game.Server.Fault(path, inStatus: 500, inTimes: -1, inMethod: "POST");
        Live(play);
        game.Pass(2);
        game.Server.EndFaults();
        if (inWhat == "mood") game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{Child}/tumbo", ("happiness", "50"), ("energy", "50"), ("spending", "elsewhere"), ("spentDonuts", "0"), ("spentCakes", "0"));
        else
        {
            var (item, kind) = inWhat == "clothes" ? (Cap, ItemCategory.Hats) : (Sunglasses, ItemCategory.Glasses);
            game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{Child}/tumbo/items/equip", ("selectedItems[0]", $"{item}"), ("pet", $"{play.Models.tumbo!.id}"), ($"age[{(int)kind}]", "0"));
        }
        game.Restart(inIsKilled: true);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(inPause);
        game.Models.Enter(game.Models.parentChildren!.Find(static child => child.id == Child)!);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(35);
        var now = Known(game);
        var worn = inWhat switch { "mood" => $"{Glasses}", "clothes" => $"{Cap} {Glasses}", _ => $"{Sunglasses}" };
        Assert.Equal((before.cakes + 2, inWhat != "mood", worn), (now.cakes, now.isGlad, now.worn));
    }

    [Fact]
    public void GainsReachTheBackEndWhileTheChildRestsInAChapter()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(323);
        game.Pass(35);
        var before = Known(game).cakes;
        var tracker = Application.GetSystem<UserProgressTracker>()!;
        tracker.Earn(RewardTypes.Cakes, 3, "solved");
        game.Pass(60);
        Assert.Equal(before + 3, Known(game).cakes);
        // The next report is sent soon, also when nothing has changed about the pet.
        var isKnown = false;
        tracker.UpdateAchievements(known => isKnown = known);
        game.WaitFor(() => isKnown, "the report");
        tracker.Earn(RewardTypes.Cakes, 3, "solved again");
        tracker.SendKeptSoon();
        game.Pass(1);
        Assert.Equal(before + 6, Known(game).cakes);
    }
}
