using Norvel.App;
using Norvel.Data;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Rewards;

namespace Norvel.Tests;

/// <summary>What Tumbo has eaten stays eaten, and nothing else is lost.</summary>
public class MealTests
{
    static void GoToTumbo(GameSession inGame)
    {
        var keys = inGame.Models.playerPrefKeys;
        inGame.Host.Settings.Set(keys.tumboTutorialKey, "true");
        inGame.Open(PlayerSceneName.Tumbo);
        inGame.WaitFor(() => inGame.Find("Feed joy") != null, "Tumbo");
        inGame.Pass(0.6f);
    }

    static void Eat(GameSession inGame)
    {
        var (spent, meals) = (inGame.Models.spending, inGame.Models.spending.cakes + 1);
        (inGame.Models.tumbo!.energy, inGame.Models.tumbo.happiness) = (40, 40);
        inGame.Tap("Feed energy");
        inGame.Tap("Feed joy");
        inGame.WaitFor(() => (spent.donuts, spent.cakes) == (meals, meals), "a Tumbo who eats");
    }

    /// <summary>
    /// Tumbo also eats cakes that were won a moment ago. The back-end receives the report of these cakes later than that of his meals.
    /// </summary>
    [Fact]
    public void CakesThatAreNotReportedYetCanBeEaten()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var before = game.Booked().cakes;
        GoToTumbo(game);
        game.Pass(1);
        game.Server.Fault("/v2/students/*/achievements", "status", 500, 2, inMethod: "POST");
        game.Models.achievements!.AddCollectables(RewardTypes.Cakes, 3);
        Application.GetSystem<UserProgressTracker>()!.SaveLocalData();
        for (var meal = 0; meal <= before; meal++)
        {
            game.Models.tumbo!.happiness = 40;
            game.Tap("Feed joy");
            game.WaitFor(() => game.Models.spending.cakes == meal + 1, "a Tumbo who eats");
        }
        play.KillAndReturn();
        game.Server.EndFaults();
        for (var start = 0; start < 2; start++)
        {
            play.KillAndReturn();
            Assert.Equal((2, 2), (game.Models.achievements!.cakes, game.Booked().cakes));
        }
    }

    /// <summary>The request contains the mood from before the meal. Its response must not bring that mood back.</summary>
    [Fact]
    public void AMealDuringARequestMakesTumboHappierAndAFullTumboEatsNothing()
    {
        using var play = new PlaySession();
        var game = play.Game;
        GoToTumbo(game);
        Eat(game);
        game.Server.Fault("/v2/students/*/tumbo", "late", inDelayMs: 60_000, inMethod: "POST");
        var isKnown = false;
        Application.GetSystem<TumboManager>()!.UpdateTumboServerData(known => isKnown = known);
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        Feed();
        game.Server.EndFaults();
        game.WaitFor(() => isKnown, "the response");
        Assert.Equal((2, 2), (game.Models.spending.donuts, game.Models.spending.cakes));
        // The first meal leads from 40 to 50, the second one to 60. One point is lost each minute.
        Assert.InRange(game.Models.tumbo!.energy, 51, 60);
        Assert.InRange(game.Models.tumbo.happiness, 51, 60);

        (game.Models.tumbo.energy, game.Models.tumbo.happiness, game.Models.tumbo.pointPerMinute) = (100, 100, 0);
        Feed();
        Assert.Equal((2, 2), (game.Models.spending.donuts, game.Models.spending.cakes));

        void Feed()
        {
            game.Tap("Feed energy");
            game.Tap("Feed joy");
            game.Pass(1);
        }
    }

    /// <summary>
    /// A reward of 5 doughnuts is collected while Tumbo eats. The response to that request or to the report of his meals is late, lost or an error.
    /// </summary>
    [Theory]
    [InlineData("collect", "pass", 3000)]
    [InlineData("collect", "lose", 0)]
    [InlineData("tumbo", "pass", 3000)]
    [InlineData("tumbo", "lose", 0)]
    [InlineData("tumbo", "status", 0)]
    public void FoodEatenDuringARequestStaysEaten(string inRequest, string inFault, int inDelayMs)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Models.achievements!.AddCollectables(RewardTypes.Donuts, 5);
        game.Models.achievements.AddCollectables(RewardTypes.Cakes, 5);
        var isKnown = false;
        Application.GetSystem<UserProgressTracker>()!.UpdateAchievements(known => isKnown = known);
        game.WaitFor(() => isKnown, "the report");
        var before = game.Booked();
        GoToTumbo(game);
        Eat(game);
        var pupil = game.Models.currentStudent!.id;
        game.Server.Fault(inRequest == "collect" ? "/v2/students/*/reward/*/collect" : "/v2/students/*/tumbo", inFault, 500, 2, inDelayMs, "POST");
        if (inRequest == "tumbo") Application.GetSystem<TumboManager>()!.UpdateTumboServerData();
        AchievementsModel? counts = null;
        var request = Server.DataBaseManager.CreatePostRequest(ApiList.CollectReward(pupil, 31));
        Server.DataBaseManager.SendRequest(request, reply =>
        {
            counts = Json.Read<UserAchievementsSystem.AchievementRequestResult>(reply).achievement!;
            Application.GetSystem<UserProgressTracker>()!.Replace(game.Models, counts);
        }, null, skipLock: true);
        Eat(game);
        game.Pass(3);
        game.WaitFor(() => counts != null || inFault == "lose", "the reward");
        Assert.Equal(before.cakes - 2, game.Models.achievements!.cakes);
        // At the next start the back-end refuses the report of the meals.
        game.Server.Fault("/v2/students/*/tumbo", "status", 500, 3, inMethod: "POST");
        play.KillAndReturn();
        Assert.Equal((before.donuts + 5 - 2, before.cakes - 2), (game.Models.achievements!.donuts, game.Models.achievements.cakes));
        game.Server.EndFaults();
        play.KillAndReturn();
        Assert.Equal((before.donuts + 5 - 2, before.cakes - 2), (game.Models.achievements!.donuts, game.Models.achievements.cakes));
        Assert.Equal((before.donuts + 5 - 2, before.cakes - 2), (game.Booked().donuts, game.Booked().cakes));
    }
}
