using Norvel.App;
using Norvel.Engine;
using Norvel.PopUps;

namespace Norvel.Tests;

public class StartTests
{
    sealed class EmptyEntry : AppEntry;

    /// <summary>Replaces scenes with empty ones, for tests that only check the way there.</summary>
    internal static void Stub(GameSession inGame, params PlayerSceneName[] inScenes)
    {
        foreach (var scene in inScenes)
            inGame.Host.Assets.AddScene(scene.ToString(), static builder => Scenes.PlayerScene.Begin<EmptyEntry>(builder));
    }

    [Fact]
    public void TheIntroFetchesItsDataFromABackEndThatComesLater()
    {
        using var game = new GameSession(inServer: false);
        Stub(game, PlayerSceneName.Authentication);
        game.WaitFor(() => game.Sees("Réessayer"), "the offer to try again");
        Assert.Equal("Intro", game.Scene);
        game.Picture("intro-without-server");
        game.Server.Start();
        game.LeaveIntro();
        Assert.Equal("Authentication", game.Scene);
        Assert.Single(game.Server.Requests(), static r => r.StartsWith("GET /v3/levels", StringComparison.Ordinal));
        Assert.Equal(2, game.Models.appLanguagesData!.CurrentLanguageId);
    }

    /// <summary>Without the list of countries no parent could sign in, and without the settings an outdated program would not be stopped.</summary>
    /// <param name="inRefusals">How often the user has to press the retry button.</param>
    [Theory]
    [InlineData("pass", 3000)]
    [InlineData("pass", 600_000)]
    [InlineData("lose")]
    [InlineData("status", 0, 500, 1)]
    [InlineData("status", 0, 503, 1)]
    [InlineData("status", 0, 500, 3)]
    public void TheIntroWaitsForTheDataThatAllScreensNeed(string inDo, int inDelayMs = 0, int inStatus = 0, int inRefusals = 0)
    {
        using var game = new GameSession();
        game.LeaveIntro();
        foreach (var path in (string[])["/v3/countries", "/v2/getConfig"]) game.Server.Fault(path, inDo, inStatus, Math.Max(1, inRefusals), inDelayMs);
        game.Restart();
        GameSession.NeverGiveUp();
        for (var i = 0; i < inRefusals; i++)
        {
            game.WaitFor(() => Application.GetSystem<ServerMessages>() is { IsOpen: true }, "the offer to try again");
            game.Tap("Retry");
        }
        game.LeaveIntro();
        Assert.True(game.Sees("+216"));
        Assert.NotNull(game.Models.remoteConfig);
    }

    /// <summary>A damaged file or a full disk must not be reported as a lost connection.</summary>
    [Theory]
    [InlineData("ar", "لا يمكن فتح", false)]
    [InlineData("fr", "Données illisibles", false)]
    [InlineData("ar", "نسخة أخرى", true)]
    [InlineData("fr", "autre version", true)]
    public void WhenItsOwnBackEndFailsTheProgramNamesTheFolder(string inLanguage, string inWords, bool inIsOther)
    {
        using var game = new GameSession(inServer: false, inLanguage: inLanguage);
        var settings = game.Host.Service<ProgramSettings>();
        settings.ServerStart = Task.FromException(new IOException("The disk is full"));
        settings.HasOtherData = inIsOther;
        settings.ServerFolder = "/home/salma/.local/share/lumora/server";
        game.WaitFor(() => game.Sees(inWords) && game.Sees(settings.ServerFolder), "the message");
        game.Pass(1);
        game.Picture($"data-{(inIsOther ? "other" : "broken")}-{inLanguage}");
        game.Tap("Retry");
        game.WaitFor(() => game.Host.CloseRequested, "the end");
    }

    [Fact]
    public void AParentWhoIsSignedInComesHomeAlsoWhenTheTextsArriveCutInHalf()
    {
        using var game = new GameSession(inParent: "20000001");
        Stub(game, PlayerSceneName.ParentHome);
        game.Server.Fault("/v3/languages/*/content", "half");
        game.LeaveIntro();
        Assert.Equal("ParentHomeLoading", game.Scene);
        Assert.Equal("Passer", game.Models.appLanguagesData!.GetTextById("SkipIntroText"));
        game.Pass(0.6f);
        game.Picture("loading");
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal(2, game.Models.parentChildren!.Count);
        // The home doesn't wait for the catalogue, and so not for the pictures.
        game.WaitFor(static () => Shell.Loading.LoadParentHome.HasFaces, "the children's pictures");
    }

    [Fact]
    public void OnlyTheFirstIntroPlaysOutWhenTheNextSceneIsReady()
    {
        using var game = new GameSession(inParent: "20000001");
        Assert.True(game.Becomes(static () => Application.GetPanel<Shell.Intro.IntroPanel>() is { CanSkip: true }));
        for (var i = 0; i < 10; i++) game.Host.Step(0);
        Assert.Equal("Intro", game.Scene);
        game.LeaveIntro();
        game.Server.Fault("/v3/students", "pass", inDelayMs: 60_000);
        game.Restart();
        Assert.Equal("Intro", game.Scene);
        Assert.True(game.Becomes(() => game.Scene == "ParentHomeLoading"));
        // The home usually opens within a moment. Until then, the intro's last picture covers the loading screen.
        var picture = Assert.Single(game.Host.Scenes.Permanent.GetAll<Figure.IntroShow>()).Object;
        game.Pass(0.4f);
        Assert.Equal(1, picture.Get<CanvasGroup>()!.Alpha);
        game.Pass(0.5f);
        Assert.False(picture.IsAlive());
    }

    /// <summary>On a full device the program's own back-end refuses requests, as an overloaded one does.</summary>
    [Theory]
    [InlineData("/resources/**", "cut", "Le téléchargement s’est arrêté", "Adam Haddad")]
    [InlineData("/v3/students", "status", "Il y a beaucoup de monde")]
    public void AFullDeviceIsReportedInsteadOfItsConsequences(string inPath, string inDo, string inElse, string? inChild = null)
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Fault(inPath, inDo, inTimes: -1);
        var messages = Application.GetSystem<ServerMessages>()!;
        messages.leastRoom = long.MaxValue;
        game.LeaveIntro();
        // The parent's home opens without pictures, but a child needs them.
        if (inChild != null) game.Tap(inChild);
        game.WaitFor(() => game.Sees("Cet appareil est plein"), "the message");
        game.Pass(1);
        game.Picture("full device");
        messages.leastRoom = 0;
        game.Tap("Retry");
        game.WaitFor(() => game.Sees(inElse), "the other message");
    }

    [Fact]
    public void DamagedDataAreReportedInsteadOfARetry()
    {
        using var game = new GameSession(inParent: "20000001") { ExpectsErrors = true };
        game.Server.Fault("/v3/students", inStatus: 500, inTimes: -1);
        game.Host.Service<ProgramSettings>().HasDamagedData = true;
        game.LeaveIntro();
        game.WaitFor(() => game.Sees("Données illisibles"), "the message");
        game.Pass(1);
        game.Picture("damaged data");
        game.Tap("Retry");
        game.WaitFor(() => game.Host.CloseRequested, "the end");
    }

    [Fact]
    public void AnErrorOfTheBackEndAtTheStartSignsNobodyOut()
    {
        using var game = new GameSession(inParent: "20000001");
        Stub(game, PlayerSceneName.ParentHome, PlayerSceneName.Authentication);
        game.Server.Fault("/v3/auth/parent", inStatus: 500);
        game.LeaveIntro();
        Assert.Equal("ParentHomeLoading", game.Scene);
    }

    [Fact]
    public void ATokenThatIsNoLongerValidIsForgotten()
    {
        using var game = new GameSession();
        Stub(game, PlayerSceneName.Authentication);
        game.Host.Settings.SetSecret("accessToken", "old");
        game.Restart();
        Stub(game, PlayerSceneName.Authentication);
        game.LeaveIntro();
        Assert.Equal(("Authentication", ""), (game.Scene, game.Host.Settings.Get("accessToken")));
    }

    /// <summary>The program asks for everything in the stored language at once, before it knows the back-end's list of languages.</summary>
    [Fact]
    public void AllTextsComeInAnotherLanguageWhenTheStoredOneIsNoLongerOffered()
    {
        using var game = new GameSession(inServer: false, inLanguage: "fr");
        game.Server.RemoveLanguage(2);
        game.Server.Start();
        game.LeaveIntro();
        Assert.Equal((3, "en"), (game.Models.appLanguagesData!.CurrentLanguageId, game.Host.Settings.Get("language")));
        Assert.Contains("Germany", game.Models.availableCountries.Select(static country => country.name));
    }

    [Fact]
    public void TheIntroFadesOverAWholeSignIn()
    {
        using var game = new GameSession();
        game.LeaveIntro();
        Assert.InRange(game.Find("intro")!.Rect.Alpha, 0.3f, 1);
        Assert.Equal(1, Application.GetPanel<Accounts.SignIn.PhoneSectionPanel>()!.CanvasGroup.Alpha);
        game.Picture("intro-gives-way");
        game.Pass(0.5f);
        Assert.Null(game.Find("intro"));
    }
}
