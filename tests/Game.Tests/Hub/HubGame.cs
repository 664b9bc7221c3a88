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

    public const string New = "Nour";

    /// <summary>Before the parent's home: a third child was just added. It has no picture and no pet.</summary>
    public static GameSession WithNewChild(string inLanguage = "fr")
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", New), ("levelId", "3"));
        return game;
    }
}
