using Norvel.App;
using Norvel.Shell.Transition;

namespace Norvel.Tests;

public class SidePanelTests
{
    [Fact]
    public void OneScreenLeadsToTheNextAndBackToTheHub()
    {
        using var game = HubGame.Open("ar");
        game.Tap("Achievements");
        game.WaitForScene(PlayerSceneName.Achievements);
        game.Tap("All trophies");
        game.Pass(1);
        game.Tap("To SubjectChapterSelection");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Open(PlayerSceneName.Achievements);
        game.Tap("To PlayerProfile");
        game.WaitForScene(PlayerSceneName.PlayerProfile);
        game.Tap("To Achievements");
        game.WaitForScene(PlayerSceneName.Achievements);
        game.Tap("To PlayerProfile");
        game.WaitForScene(PlayerSceneName.PlayerProfile);
        game.Tap("Back");
        game.WaitForScene(PlayerSceneName.Achievements);
        game.Tap("To Tumbo");
        game.WaitForScene(PlayerSceneName.Tumbo);
        game.Open(PlayerSceneName.PlayerProfile);
        game.Tap("To MainApp", 2);
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.False(Application.Need<MainAppTransitionSystem>().IsWaiting);
    }
}
