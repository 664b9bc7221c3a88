using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class TourTests
{
    static void WaitForTour(GameSession inGame) => inGame.WaitFor(() => inGame.Find("Guide") != null, "the tour");

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void ANewChildIsShownAroundOnce(string inLanguage)
    {
        using var game = HubGame.WithNewChild(inLanguage, inKnowsHub: false);
        if (inLanguage == "ar") game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        game.EnterNewChild();
        // Nothing can be pressed before it begins.
        game.Pass(0.3f);
        Assert.Equal("Scrim", game.Host.Display.Hit(new(960, 110))!.Name);
        WaitForTour(game);
        game.Pass(2);
        game.Picture("tour-1-" + inLanguage);
        // Taken at its word, the thing itself would lead away.
        game.Tap("Target");
        game.Pass(2);
        game.Picture("tour-2-" + inLanguage);
        game.Server.EndFaults();
        game.Restart(inIsKilled: true);
        game.EnterNewChild();
        WaitForTour(game);
        game.Pass(2);
        game.Tap("Next", 2);
        game.Pass(2);
        game.Picture("tour-3-" + inLanguage);
        while (game.Find("Next") != null)
        {
            game.Press(Key.Enter);
            game.Pass(2);
        }
        game.Picture("tour-4-" + inLanguage);
        game.Tap("Understood");
        game.Pass(1);
        game.Picture("tour-5-" + inLanguage);
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Open(PlayerSceneName.MainApp);
        game.Pass(3);
        Assert.Null(game.Find("Guide"));
        Assert.NotNull(game.Find("Tumbo"));
    }
}
