using Norvel.App;
using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

public class StartTests
{
    sealed class EmptyEntry : AppEntry;

    /// <summary>A scene without anything in it, where only the way to it matters.</summary>
    internal static void Stub(GameSession inGame, params PlayerSceneName[] inScenes)
    {
        foreach (var scene in inScenes) inGame.Host.Assets.AddScene(scene.ToString(), static builder => ScenePlan.Begin<EmptyEntry>(builder));
    }

    [Fact]
    public void TheIntroFetchesItsDataFromABackEndThatComesLater()
    {
        using var game = new GameSession(inServer: false);
        Stub(game, PlayerSceneName.Authentication);
        game.Pass(2);
        Assert.Equal("Intro", game.Scene);
        game.Server.Start();
        game.LeaveIntro();
        Assert.Equal("Authentication", game.Scene);
        Assert.Single(game.Server.Requests(), static r => r.StartsWith("GET /v3/countries", StringComparison.Ordinal));
        Assert.Equal(2, game.Models.appLanguagesData!.CurrentLanguageId);
    }

    [Fact]
    public void AParentWhoIsSignedInComesHomeWithPupilsAndTheirPictures()
    {
        using var game = new GameSession(inParent: "20000001");
        Stub(game, PlayerSceneName.ParentHome, PlayerSceneName.MainApp);
        game.Picture("intro");
        game.LeaveIntro();
        Assert.Equal("ParentHomeLoading", game.Scene);
        game.Pass(0.6f);
        game.Picture("loading");
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal(2, game.Models.parentChildren!.Count);
        Assert.All(game.Models.avatarIconHolder.Icons, icon => Assert.True(icon.sprite.IsAlive()));
    }
}
