using Norvel.App;
using Norvel.Pupil;

namespace Norvel.Tests;

/// <summary>Opens sessions in which a child has just arrived at the hub.</summary>
static class HubGame
{
    /// <param name="inBeside">The session on the family's other device.</param>
    public static GameSession Open(string inLanguage = "fr", int inChild = 0, GameSession? inBeside = null)
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage, inBeside: inBeside);
        StartTests.Stub(game, PlayerSceneName.InGame);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Models.Enter(game.Models.parentChildren![inChild]);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitForSubjects();
        return game;
    }

    public const string New = "Nour";

    /// <summary>Starts a session in which a third child was just added. It has no picture and no pet.</summary>
    public static GameSession WithNewChild(string inLanguage = "fr", bool inKnowsHub = true)
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage, inKnowsHub: inKnowsHub);
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", New), ("levelId", "3"));
        return game;
    }

    /// <summary>Goes from the intro to the hub. A child without a pet chooses one first.</summary>
    public static void EnterNewChild(this GameSession inGame)
    {
        inGame.LeaveIntro();
        inGame.WaitForScene(PlayerSceneName.ParentHome);
        var hasPet = inGame.Models.parentChildren!.Find(static child => child.fullName == New)!.tumboId > 0;
        inGame.Tap(New);
        if (!hasPet)
        {
            inGame.Tap("Scrim");
            inGame.Tap("Choose");
        }
        inGame.WaitForScene(PlayerSceneName.MainApp);
    }
}
