using System.Text.Json;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil.Unsent;
using Norvel.Rewards.Trophies;
using Norvel.Server;

namespace Norvel.Tests.Rewards;

public class TrophyTests
{
    static AchievementHistoryPanel History => Application.GetPanel<AchievementHistoryPanel>()!;
    static RewardModel Reward(GameSession inGame, int inId) => inGame.Models.rewardCategories.SelectMany(static category => category.rewards).Single(reward => reward.id == inId);

    /// <summary>Returns what all uncollected trophies on the open screen pay together, whichever the course contains.</summary>
    static int Waiting(RewardTypes inType) => History.Cards.Where(card => !card.Data.isCollected && card.Data.RewardType == inType).Sum(static card => card.Data.rewardValue);

    static void Visit(GameSession inGame, string inTab = "")
    {
        inGame.Tap("Achievements");
        inGame.WaitForScene(PlayerSceneName.Achievements);
        if (inTab.Length == 0) return;
        inGame.Tap("All trophies");
        inGame.Tap(inTab);
        inGame.Pass(1);
    }

    static void Enter(GameSession inGame, int inChild = 0)
    {
        inGame.LeaveIntro();
        inGame.WaitForScene(PlayerSceneName.ParentHome);
        inGame.Tap(inGame.Models.parentChildren![inChild].fullName);
        inGame.WaitForScene(PlayerSceneName.MainApp);
    }

    static void Post(GameSession inGame, string inAddress, Form inForm)
    {
        var request = DataBaseManager.CreatePostRequest(inAddress);
        request.form = inForm;
        var isDone = false;
        DataBaseManager.SendRequest(request, _ => isDone = true, null);
        inGame.WaitFor(() => isDone, inAddress);
    }

    /// <summary>A pupil who doesn't wait for a slow back-end still sees the coins arrive.</summary>
    [Theory]
    [InlineData(PlayerSceneName.Tumbo)]
    [InlineData(PlayerSceneName.MainApp)]
    public void ALatePaymentIsShownInEveryScene(PlayerSceneName inScene)
    {
        using var game = HubGame.Open();
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboTutorialKey, "true");
        game.Models.achievements!.finishedChapters = 5;
        Visit(game, "TrophiesWon");
        var coins = game.Models.achievements.coins;
        game.Server.Fault("/v2/students/*/reward/**", "pass", inTimes: -1, inDelayMs: 60000);
        game.Tap("Collect all");
        game.Pass(0.1f);
        game.Open(inScene);
        game.WaitFor(() => game.Find("Coins") != null, "the counters");
        Assert.Equal(coins, game.Models.achievements.coins);
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.achievements.coins > coins, "the payment");
        game.WaitFor(() => game.Find("Coins")!.Find("Number")!.Get<Text>()!.Value == $"{game.Models.achievements.coins}", "the new number");
        // The coins may already be in the response to an earlier request.
        game.WaitFor(() => game.Find("Achievements")?.GetAll<Norvel.Ui.Badge>().Any(static badge => badge.Object.ActiveInTree) != true, "that all trophies are paid");
    }

    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void OnlyATrophyThatIsWonHasAHundredPercent(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage);
        Visit(game, "TrophiesNow");
        var trophy = History.Cards[0];
        foreach (var (progress, shown) in new[] { (0.125f, 12), (0.375f, 38), (344 / 345f, 99), (1, 100) })
        {
            trophy.Data.progress = progress;
            trophy.SetProgress();
            Assert.Contains(inLanguage == "ar" ? $"%{shown}" : $"{shown}%", trophy.Object.GetAll<Text>(true).Select(static text => text.Value));
        }
    }

    /// <summary>
    /// The pupil has done most chapters, but every kind of trophy has a next one to reach. The pictures show whether the large counts fit.
    /// </summary>
    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void EveryKindOfTrophyHasANextStepOnTheThirtiethDay(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage, inChild: 1);
        var pupil = game.Models.currentStudent!.id;
        var scores = new Form();
        var course = JsonElement.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "course", "course.json")));
        scores.AddList("scores", course.GetProperty("chapters").EnumerateArray().SelectMany(static chapter => chapter.GetProperty("exercises").EnumerateArray())
            .Select(static exercise => exercise.GetProperty("id").GetInt32()).Where(static id => id < 36200 && id % 12 > 0).Select(static id => Json.Write(new ScoreModel { exerciseId = id, isDone = true, canUpdate = false, payment = $"{id}", stars = 3, time = 90 })));
        Post(game, ApiList.Score(pupil), scores);
        Post(game, ApiList.Achievements(pupil), new Form
        {
            { "gains[0]", Json.Write(new Gain { addedTime = 44_640, cakes = 1_412, coins = 2_450, donuts = 1_036 }) }, { "longestSessionTime", 1_320 }, { "questionsCombo", 45 }
        });
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitFor(() => game.Find("Badge") != null, "the number of trophies that wait");
        game.Pass(1);
        game.Picture("month-hub-" + inLanguage);
        Visit(game);
        game.Pass(2);
        game.Picture("month-trophies-" + inLanguage);
        game.Tap("All trophies");
        game.Tap("TrophiesNow");
        game.Pass(2);
        game.Picture("month-now-" + inLanguage);
        Assert.Equal(6, History.Cards.Count);
        Assert.Equal(History.Cards.OrderByDescending(static card => card.Data.progress), History.Cards);
        game.Tap("TrophiesNext");
        game.Pass(2);
        game.Picture("month-next-" + inLanguage);
        game.Tap("TrophiesWon");
        game.Pass(2);
        game.Picture("month-won-" + inLanguage);
        var before = game.Booked();
        var (coins, count) = (Waiting(RewardTypes.Coins), History.Cards.Count);
        game.Tap("Collect all", 2);
        game.Pass(0.9f);
        game.Picture("month-fly-" + inLanguage);
        game.Pass(3);
        game.Picture("month-all-" + inLanguage);
        Assert.True(count > 10);
        Assert.Equal((before.coins + coins, before.coins + coins), (game.Models.achievements!.coins, game.Booked().coins));
        Assert.Single(game.Server.Requests(), static r => r.Contains("/reward/collect", StringComparison.Ordinal));
    }

    /// <summary>
    /// The pupil presses repeatedly, whatever happens to the response, and the program is killed while the coins move to their counter.
    /// </summary>
    [Theory]
    [InlineData("pass", 0, 1, false)]
    [InlineData("pass", 0, 1, true)]
    [InlineData("lose", 0, 1, true)]
    [InlineData("lose", 0, 2, false)]
    [InlineData("cut", 0, 2, true)]
    [InlineData("status", 500, 1, false)]
    [InlineData("status", 503, 1, true)]
    public void ATrophyIsPaidOnce(string inFault, int inStatus, int inTimes, bool inTakesAll)
    {
        using var game = HubGame.Open();
        Visit(game, "TrophiesWon");
        var expected = game.Booked().coins + (inTakesAll ? Waiting(RewardTypes.Coins) : Reward(game, 41).rewardValue);
        game.Server.Fault(inTakesAll ? "/v2/students/*/reward/collect" : "/v2/students/*/reward/*/collect", inFault, inStatus, inTimes, inDelayMs: inFault == "pass" ? 3000 : 0);
        void Collect()
        {
            if (inTakesAll) game.Tap("Collect all", 3);
            else game.Tap(History.Cards.Single(static card => card.Data.id == 41).Object.Find("Collect")!.Get<Button>()!);
        }
        Collect();
        game.WaitFor(() => Reward(game, 41).isCollected || game.Find("Ok") != null || game.Find("Retry") != null, "an answer");
        if (!Reward(game, 41).isCollected)
        {
            game.Pass(1);
            game.Tap(game.Find("Ok") != null ? "Ok" : "Retry");
            game.Pass(1);
            if (inStatus != 503) Collect();
            game.WaitFor(() => Reward(game, 41).isCollected, "the payment");
        }
        game.Pass(0.3f);
        Assert.NotNull(game.Find("Reward"));
        game.Restart(inIsKilled: true);
        Enter(game);
        Assert.Equal((expected, expected), (game.Models.achievements!.coins, game.Booked().coins));
        game.WaitFor(() => game.Models.rewardCategories.Count > 0, "the trophies");
        Assert.True(Reward(game, 41).isCollected);
    }

    /// <summary>The counters in the response replace those of the device, but the chapter that was just finished still counts.</summary>
    [Fact]
    public void CollectingATrophyKeepsTheFinishedChapters()
    {
        using var game = HubGame.Open();
        var finished = ++game.Models.achievements!.finishedChapters;
        // The chapter's result doesn't arrive, so the response lacks the chapter.
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        PendingScores.Write(game.Models.PupilId, [new() { exerciseId = 56501, isDone = true, stars = 3, canUpdate = false }]);
        Visit(game, "TrophiesWon");
        game.Tap("Collect all");
        game.WaitFor(() => Reward(game, 41).isCollected, "the payment");
        Assert.Equal(finished, game.Models.achievements!.finishedChapters);
        game.Server.EndFaults();
        game.Restart(inIsKilled: true);
        Enter(game);
        Assert.Equal((finished, finished), (game.Models.achievements!.finishedChapters, game.Booked().finishedChapters));
    }

    /// <summary>While the back-end is slow, the pupil collects the next trophy and opens another page.</summary>
    [Fact]
    public void TrophiesCollectedWhileTheBackEndIsSlowArePaid()
    {
        using var game = HubGame.Open("ar");
        Visit(game, "TrophiesWon");
        var before = game.Booked();
        var expected = (before.coins + Waiting(RewardTypes.Coins), before.cakes + Waiting(RewardTypes.Cakes), before.donuts + Waiting(RewardTypes.Donuts));
        game.Server.Fault("/**", "pass", inDelayMs: 60_000, inTimes: -1);
        void Collect(int inId) => game.Tap(History.Cards.Single(card => card.Data.id == inId).Object.Find("Collect")!.Get<Button>()!);
        Collect(41);
        Collect(11);
        game.Pass(0.5f);
        game.Picture("trophies-late");
        game.Tap("TrophiesNow");
        game.Tap("TrophiesWon");
        Assert.True(History.Cards.Single(static card => card.Data.id == 41).IsBusy);
        game.Tap("Collect all");
        game.Server.EndFaults();
        game.WaitFor(() => History.Cards.All(static card => card.Data.isCollected), "all of them", 60);
        game.Pass(2);
        var now = game.Booked();
        Assert.Equal(expected, (now.coins, now.cakes, now.donuts));
        Assert.Equal((now.coins, now.cakes, now.donuts), (game.Models.achievements!.coins, game.Models.achievements.cakes, game.Models.achievements.donuts));
        Assert.Equal(3, game.Server.Requests().Count(static r => r.EndsWith("/collect", StringComparison.Ordinal) || r.Contains("/collect ", StringComparison.Ordinal)));
    }

    /// <summary>Another device has collected the trophy first, and has earned something else as well.</summary>
    [Fact]
    public void WhatWasCollectedElsewhereIsNotPaidAgain()
    {
        using var game = HubGame.Open();
        Visit(game, "TrophiesWon");
        var (pupil, before) = (game.Models.currentStudent!.id, game.Models.achievements!);
        var expected = (before.coins + Waiting(RewardTypes.Coins), before.cakes + 5 + Waiting(RewardTypes.Cakes), before.donuts + Waiting(RewardTypes.Donuts));
        game.Server.EarnElsewhere(pupil, 5);
        Post(game, ApiList.CollectReward(pupil, 41), []);
        game.Tap("Collect all");
        game.WaitFor(() => Reward(game, 41).isCollected, "the answer");
        var now = game.Models.achievements!;
        Assert.Equal(expected, (now.coins, now.cakes, now.donuts));
        Assert.Equal((now.coins, now.cakes, now.donuts), game.Booked() is var known ? (known.coins, known.cakes, known.donuts) : default);
    }

    [Fact]
    public void TheTrophiesOpenWhereOneCanBeCollected()
    {
        using var game = HubGame.Open();
        Visit(game);
        var nearest = TrophyShelf.GetNearest(game.Models.rewardCategories);
        game.Tap("Nearest trophy");
        game.WaitFor(static () => Application.GetPanel<AchievementHistoryPanel>() is { IsOpen: true }, "the trophies");
        Assert.Equal((AchievementSectionType.CurrentAchievements, nearest), (History.CurrentSection, History.Cards[0].Data));
        game.Tap("Back");
        game.Tap("All trophies");
        game.Tap("Collect all");
        game.WaitFor(static () => History.Cards.All(static card => card.Data.isCollected), "the payment");
        game.Pass(0.1f);
        Assert.Equal((null, null), (game.Find("Collect all"), game.Find("Collect")));
        game.Tap("Back");
        game.Tap("All trophies");
        game.WaitFor(static () => History is { IsOpen: true, CurrentSection: AchievementSectionType.CurrentAchievements }, "the current trophies");
    }

    [Fact]
    public void WhoHasWonNothingYetReadsWhatToDo()
    {
        using var game = new GameSession(inParent: "20000003", inLanguage: "en");
        game.Server.ElsewhereAs("20000003", HttpMethod.Post, "/v3/auth/verify-students");
        // The program may have loaded the parent's record already.
        game.Restart();
        Enter(game);
        Visit(game, "TrophiesWon");
        game.Picture("trophies-none");
        Assert.Null(game.Find("Collect all"));
        Assert.True(game.Sees(TrophyShelf.GetNearest(game.Models.rewardCategories)!.description));
        game.Tap("On");
        game.WaitFor(static () => History is { CurrentSection: AchievementSectionType.CurrentAchievements, Cards.Count: 6 }, "what is on now");
        game.Tap("Back");
        game.Pass(1);
        game.Tap("Back");
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    [Fact]
    public void TheHubCountsATrophyThatIsReachedThere()
    {
        using var game = HubGame.Open();
        int Count() => int.Parse(game.Find("Achievements")!.Find("Badge")!.Find("Number")!.Get<Text>()!.Value, null);
        game.WaitFor(() => game.Find("Achievements")?.Find("Badge") is { Active: true }, "the trophies");
        var before = Count();
        game.Models.achievements!.totalTime = 3_590;
        game.Pass(31);
        Assert.Equal(before + 1, Count());
    }

    /// <summary>The back-end may refuse a trophy that a newer course no longer has.</summary>
    [Fact]
    public void ATrophyThatIsRefusedHoldsUpNoOther()
    {
        using var game = HubGame.Open();
        game.WaitFor(() => game.Models.lockedRewards.Count > 0, "the trophies");
        var counters = game.Models.achievements!;
        counters.finishedChapters = counters.totalTime = 1_000_000;
        List<int> reached = [.. game.Models.lockedRewards.Where(reward => reward.GetProgress(counters) >= 1).Select(static reward => reward.id)];
        Assert.True(reached.Count > 1);
        game.Server.Fault($"/v2/students/*/reward/{reached[0]}/attach", inStatus: 404, inTimes: -1);
        game.Pass(35);
        game.Pass(35);
        Assert.Contains(game.Server.Requests(), request => request.Contains($"/reward/{reached[1]}/attach", StringComparison.Ordinal));
    }

    [Fact]
    public void ATrophyThatIsReachedMeanwhileCanBeCollected()
    {
        using var game = HubGame.Open();
        Visit(game, "TrophiesNow");
        var reward = Reward(game, 43);
        game.Models.achievements!.totalTime = 3_590;
        game.Tap("TrophiesNext");
        game.Tap("TrophiesNow");
        Assert.Contains(History.Cards, card => card.Data == reward);
        game.Pass(31);
        game.Tap("TrophiesWon");
        Assert.Equal((reward, true), (History.Cards[^1].Data, reward.isUnlocked));
        game.Tap("TrophiesNow");
        Assert.Contains(History.Cards, static card => card.Data.id == 42);
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.Contains("/reward/43/attach", StringComparison.Ordinal)), "the report");
    }

    [Fact]
    public void WithoutAnswerTheTrophiesAreAskedForAgain()
    {
        using var game = HubGame.Open();
        game.WaitFor(() => game.Models.rewardCategories.Count > 0, "the trophies");
        game.Models.rewardCategories = [];
        Visit(game);
        game.Pass(1);
        game.Picture("trophies-failed");
        game.Tap("On");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitFor(() => game.Models.rewardCategories.Count > 0, "the trophies");
    }
}
