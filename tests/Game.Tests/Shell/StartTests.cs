using Norvel.App;

namespace Norvel.Tests;

public class StartTests
{
    [Fact]
    public void TheIntroFetchesItsDataFromABackEndThatComesLater()
    {
        using var game = new GameSession(inServer: false);
        game.Pass(2);
        Assert.Equal("Intro", game.Scene);
        game.Server.Start();
        game.WaitFor(() => game.Models.availableLanguages.Count > 0 && game.Models.remoteConfig != null, "the first data");
        Assert.Equal(1, game.Server.Requests().Count(r => r.StartsWith("GET /v3/countries")));
        game.WaitFor(() => game.Models.appLanguagesData?.CurrentLanguageId == 2, "the French texts");
    }
}
