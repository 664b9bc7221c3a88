using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>A game in which a child has just arrived at the hub.</summary>
static class HubGame
{
    public static GameSession Open(string inLanguage = "fr", int inChild = 0)
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        StartTests.Stub(game, PlayerSceneName.InGame);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Models.Enter(game.Models.parentChildren![inChild]);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        return game;
    }
}
