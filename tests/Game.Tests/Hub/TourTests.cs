using Norvel.App;
using Norvel.Engine;
using Norvel.Shell.Tour;

namespace Norvel.Tests;

/// <summary>The second child of this parent has neither name nor pet, and knows nothing yet.</summary>
public class TourTests
{
    static void Enter(GameSession inGame)
    {
        inGame.LeaveIntro();
        inGame.WaitForScene(PlayerSceneName.ParentHome);
        var cards = Application.GetPanel<Accounts.Children.StudentListPanel>()!.GeneratedCards;
        inGame.Tap(cards[1]);
        if (cards[1].Data!.tumboId == 0)
        {
            inGame.Tap("Understood");
            inGame.Tap("Choose");
        }
        inGame.WaitForScene(PlayerSceneName.MainApp);
    }

    static void WaitForTour(GameSession inGame) => inGame.WaitFor(() => inGame.Find("Guide") != null, "the tour");

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void ANewChildIsShownAroundOnce(string inLanguage)
    {
        using var game = new GameSession(inParent: "20000003", inLanguage: inLanguage, inKnowsHub: false);
        Enter(game);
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
        game.Restart(inIsKilled: true);
        Enter(game);
        WaitForTour(game);
        game.Pass(2);
        game.Tap("Next", 2);
        game.Pass(2);
        game.Picture("tour-3-" + inLanguage);
        game.Press(Key.Enter);
        game.Pass(2);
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
