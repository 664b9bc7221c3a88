using Norvel.App;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Tests;

public class TourTests
{
    static void WaitForTour(GameSession inGame) => inGame.WaitFor(() => inGame.Find("Guide") != null, "the tour");

    static RectTransform Door(GameSession inGame) => inGame.Host.Scenes.Active.GetAll<NavigationButton>().Single(static door => door.scene == PlayerSceneName.Tumbo).Rect;

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void ANewChildIsShownAroundOnce(string inLanguage)
    {
        using var game = HubGame.WithNewChild(inLanguage, inKnowsHub: false);
        if (inLanguage == "ar") game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        game.EnterNewChild();
        // Nothing can be pressed before the tour begins.
        game.Pass(0.3f);
        Assert.Equal("Scrim", game.Host.Display.Hit(new(960, 110))!.Name);
        game.Press(Key.Escape);
        WaitForTour(game);
        Assert.Equal("!", game.Find("PlayerProfile")!.Find("Badge")!.Find("Number")!.Get<Text>()!.Value);
        game.Pass(2);
        game.Picture("tour-1-" + inLanguage);
        // The window changes its size during the tour.
        if (inLanguage == "ar") game.Host.Resize(1600, 1200);
        game.Pass(2);
        game.Picture("tour-1b-" + inLanguage);
        Assert.Equal("Target", game.Host.Display.Hit(Door(game).ToWorld(Door(game).Center))!.Name);
        // The tap must only continue the tour, not press the button below, which leads out of the hub.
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
        // The help button is hidden, because the tour's last button needs its place.
        Assert.Null(game.Find("Chat"));
        game.Tap("Understood");
        game.Pass(1);
        game.Picture("tour-5-" + inLanguage);
        Assert.NotNull(game.Find("Chat"));
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Open(PlayerSceneName.MainApp);
        game.Pass(3);
        Assert.Null(game.Find("Guide"));
        Assert.NotNull(game.Find("Tumbo"));
    }
}
