using Norvel.App;
using Norvel.Data;

namespace Norvel.Tests.Data;

public class GainsTests
{
    static void Report(GameSession inGame)
    {
        var before = Reports(inGame).Count;
        inGame.Models.UpdateAchievements();
        inGame.WaitFor(() => Reports(inGame).Count > before, "the report");
        inGame.Pass(1);
    }

    static List<string> Reports(GameSession inGame) => inGame.Server.Requests().FindAll(static r => r.Contains("/achievements", StringComparison.Ordinal));

    /// <summary>A pupil's cakes must reach the back-end once: not never, not twice.</summary>
    [Theory]
    [InlineData("status", 500, 3)]
    [InlineData("cut", 0, 3)]
    // The request itself waits to be sent again, cakes included.
    [InlineData("status", 503, 0)]
    [InlineData("pass", 200, 0)]
    public void GainsThatDidNotArriveAreReportedTheNextTime(string inAnswer, int inStatus, int inLeft)
    {
        using var game = new GameSession(inParent: "20000001");
        game.WaitForScene(PlayerSceneName.Intro);
        game.WaitFor(() => game.Models.parentUser != null, "the parent");
        game.Models.currentStudent = new UserModel(1002);
        var counters = game.Models.achievements = new AchievementsModel();
        counters.AddCollectables(RewardTypes.Cakes, 3);

        game.Server.Fault("/v2/students/*/achievements", inAnswer, inStatus);
        Report(game);
        Assert.Equal((3, inLeft), (counters.cakes, counters.gainedCakes));

        counters.AddCollectables(RewardTypes.Cakes, 2);
        Report(game);
        Assert.Equal((5, 0), (counters.cakes, counters.gainedCakes));
        Assert.EndsWith($"cakes={inLeft + 2}", Reports(game)[^1]);
    }
}
