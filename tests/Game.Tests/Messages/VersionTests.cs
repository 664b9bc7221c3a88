using System.Text;
using Norvel.App;
using Norvel.Engine;
using Norvel.Messages;

namespace Norvel.Tests;

public class VersionTests
{
    [Theory]
    [InlineData("2.3.0", "2.4", true)]
    [InlineData("2.4", "2.4.0", true)]
    [InlineData("2.10.0", "2.9.9", false)]
    [InlineData("2.4.0", "2.4.0", false)]
    [InlineData("2.4.0", "", false)]
    [InlineData("2.4.0", "next", false)]
    public void AnOlderVersionIsRecognized(string inVersion, string inOther, bool inIsOld) => Assert.Equal(inIsOld, VersionComparerSystem.IsOutDated(inVersion, inOther));

    static GameSession AtHome(string inLatest, string inLeast, string inLanguage)
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        using var versions = new StringContent($$$"""
            {"versionParams":{"minSupportedAndroidVersion":"{{{inLeast}}}","lastUploadedAndroidVersion":"{{{inLatest}}}","outDatedMessage":"Too old\nA new one helps.","upgradableMessage":"Something new\nWhenever you like."}}
            """, Encoding.UTF8);
        game.Server.Send(HttpMethod.Post, "/dev/config", versions);
        // The program may have loaded the old configuration already.
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        return game;
    }

    [Fact]
    public void ANewVersionIsAnnouncedOnce()
    {
        using var game = AtHome("9.1.0", "1.0.0", "fr");
        game.WaitFor(() => game.Sees("Something new (9.1.0)"), "the news");
        game.Pass(1);
        game.Picture("version-new");
        game.Press(Key.Escape);
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(2);
        Assert.False(game.Sees("Something new"));
    }

    [Fact]
    public void NobodyGetsPastAVersionThatIsTooOld()
    {
        using var game = AtHome("9.1.0", "9.0.0", "en");
        game.WaitFor(() => game.Sees("Too old"), "the message");
        game.Pass(1);
        game.Picture("version-old");
        game.Press(Key.Escape);
        game.WaitFor(() =>
        {
            // The device may not be connected to the back-end yet, so the message is sent repeatedly.
            if (game.Host.Clock.Frame % 60 == 0) MessageTests.Push(game, "Come in", "5", 1002);
            return game.Lines.Exists(static line => line.Contains("Message Received", StringComparison.Ordinal));
        }, "a message that leads elsewhere");
        game.Pass(2);
        Assert.False(game.Sees("Come in"));
        Assert.True(game.Sees("Too old"));
        Assert.Null(game.Find("Version")!.Find("Close") is { Active: true } cross ? cross : null);
    }
}
