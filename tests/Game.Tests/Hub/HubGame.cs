using Norvel.Accounts;
using Norvel.App;

namespace Norvel.Tests.Hub;

/// <summary>A game in which a child has just arrived at the hub.</summary>
static class HubGame
{
    /// <param name="inFault">A request that the back-end refuses once on the way.</param>
    public static GameSession Open(string inLanguage = "fr", int inChild = 0, string? inFault = null)
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        StartTests.Stub(game, PlayerSceneName.InGame);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Models.Enter(game.Models.parentChildren![inChild]);
        if (inFault != null) game.Server.Fault(inFault, inStatus: 500);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        return game;
    }
}
