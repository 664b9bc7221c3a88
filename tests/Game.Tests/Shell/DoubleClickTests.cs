using Norvel.App;

namespace Norvel.Tests;

/// <summary>Some press everything twice. The second press must not reach what the first one has uncovered.</summary>
public class DoubleClickTests
{
    [Theory]
    [InlineData("Close card", PlayerSceneName.MainApp, "My card")]
    [InlineData("Back", PlayerSceneName.MainApp, "Contest")]
    [InlineData("Back", PlayerSceneName.MainApp, "Achievements")]
    [InlineData("Back", PlayerSceneName.MainApp, "PlayerProfile")]
    [InlineData("Back", PlayerSceneName.Tumbo, "PlayerProfile", "To Tumbo", "Shop")]
    [InlineData("Back", PlayerSceneName.SubjectChapterSelection, "Learn", "Français", "Go")]
    public void WhoeverPressesTwiceLeavesOnce(string inButton, PlayerSceneName inTo, params string[] inWay)
    {
        using var game = HubGame.Open("en");
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboShopTutorialKey, "1");
        foreach (var apart in new[] { 0.28f, 0.45f })
        {
            game.Pass(1.5f);
            foreach (var step in inWay)
            {
                game.Tap(step);
                game.Pass(2.5f);
            }
            game.Tap(inButton, 2, apart);
            game.Pass(2);
            Assert.Equal(inTo.ToString(), game.Scene);
            Assert.False(game.Sees("Who else is playing?") || game.Sees("My messages"));
            if (inTo != PlayerSceneName.MainApp) game.Open(PlayerSceneName.MainApp);
        }
    }
}
