using Norvel.Accounts;
using Norvel.App;

namespace Norvel.Tests.Hub;

/// <summary>A game in which a child has just arrived at the hub.</summary>
static class HubGame
{
    /// <param name="inStubs">Scenes that are there but empty.</param>
    public static GameSession Open(string inLanguage = "fr", int inChild = 0, params PlayerSceneName[] inStubs)
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        StartTests.Stub(game, [PlayerSceneName.InGame, .. inStubs]);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Models.Enter(game.Models.parentChildren![inChild]);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        return game;
    }
}
