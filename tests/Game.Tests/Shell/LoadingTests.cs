using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Tests;

public class LoadingTests
{
    /// <summary>Milliseconds that delay a response until the test ends the faults.</summary>
    const int Never = 600_000;

    internal static GameSession AtHome()
    {
        var game = new GameSession(inParent: "20000001");
        StartTests.Stub(game, PlayerSceneName.ParentHome, PlayerSceneName.MainApp, PlayerSceneName.InGame, PlayerSceneName.SubjectChapterSelection);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        return game;
    }

    internal static void Choose(GameSession inGame, int inPupil = 0)
    {
        var pupil = inGame.Models.parentChildren![inPupil];
        inGame.Models.playerPrefKeys.SetKeys(pupil.id);
        inGame.Models.currentStudent = pupil;
    }

    /// <summary>Checks that there are subjects, and that all of them have their pictures.</summary>
    internal static void CheckSubjects(GameSession inGame)
    {
        var subjects = inGame.WaitForSubjects();
        Assert.NotEmpty(subjects);
        Assert.All(subjects, subject => Assert.True(inGame.Models.levelIconsHolder.HasIcon(subject.iconId)));
    }

    [Fact]
    public void TheHubOpensWithItsOwnDataAndTheRestComesBehindIt()
    {
        using var game = AtHome();
        Choose(game);
        game.Server.Fault("/v2/students/*/reward-categories", "pass", inDelayMs: Never);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        var models = game.Models;
        Assert.True(models.achievements != null && models.tumbo!.id > 0);
        CheckSubjects(game);
        Assert.True(Application.GetLevelIcon(999_999).IsAlive(), "nothing stands for a picture that is missing");
        Assert.Empty(models.rewardCategories);
        game.Server.EndFaults();
        game.WaitFor(() => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(), "the rest");
        Assert.NotEmpty(models.rewardCategories);
        Assert.True(models.loadedModules.isAvatarSelectorDataLoaded);
        // The parent's home has compared the catalogue a moment ago.
        Assert.Single(game.Server.Requests(), static request => request.Contains(".hash", StringComparison.Ordinal));
    }

    [Fact]
    public void AChildWhoEntersBeforeTheAvatarsAreLoadedFindsEachOfThemOnce()
    {
        using var game = AtHome();
        var avatars = game.Models.avatarIconHolder;
        avatars.ClearAtlasIcons();
        Choose(game);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitFor(() => game.Models.loadedModules.isAvatarSelectorDataLoaded, "the avatars");
        Assert.Distinct(avatars.Icons.Select(static icon => icon.id));
        Assert.All(avatars.Icons, static icon => Assert.True(icon.sprite.IsAlive()));
    }

    [Fact]
    public void WhatAPupilWaitsForIsLoadedBeforeAllElse()
    {
        using var game = AtHome();
        var loader = Application.GetSystem<AsyncBackgroundLoader>()!;
        game.WaitFor(() => !loader.IsBusy(), "the home's data");
        var started = new List<string>();
        ActionCommand Load(string inName, AddressableScenesList inTarget) => new(() => started.Add(inName), inTarget, externalDone: true);
        var trophies = Load("trophies", AddressableScenesList.Achievements);
        loader.LoadCommands([trophies, Load("their pictures", AddressableScenesList.Achievements)], AddressableScenesList.MainApp, null, null);
        loader.LoadBeforeOthers([Load("chapters", AddressableScenesList.SubjectChapterSelection)], AddressableScenesList.SubjectChapterSelection, null, null);
        trophies.MarkAsDone();
        game.Pass(0.1f);
        Assert.Equal(["trophies", "chapters"], started);
        loader.LoadFirst(AddressableScenesList.Achievements);
        game.Pass(0.1f);
        Assert.Equal(["trophies", "chapters", "their pictures"], started);
    }

    /// <summary>The program retries the download in the background, for as long as it takes.</summary>
    [Fact]
    public void MissingBackgroundDataDoNotBlockTheChapters()
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Fault("/v2/icons/avatars/*", "status", 500, inTimes: -1);
        var play = new PlaySession(game);
        play.WalkTo(321);
        Assert.True(Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(AddressableScenesList.PlayerProfile));
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.loadedModules.isAvatarSelectorDataLoaded, "the avatars");
    }

    /// <summary>The change of the language doesn't wait for the subjects that are still loading.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(-1)]
    public void SubjectsComeInTheLanguageThatWasChosenWhileTheyWereOnTheirWay(int inLateAnswers)
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Fault("/v3/students/*/subjects", "pass", inDelayMs: Never, inTimes: inLateAnswers);
        _ = new PlaySession(game);
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Application.GetPanel<Shell.Settings.SettingsControlsPanel>()!.OpenView());
        game.Tap("en");
        game.Tap("Yes");
        game.WaitFor(() => game.Host.Settings.Get("language") == "en", "the new language", 10);
        // A single late response is requested again after a while. On a busy computer, this can happen before the language has changed.
        if (inLateAnswers < 0) Assert.Empty(game.Models.selectedLevel!.Subjects);
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.selectedLevel!.Subjects.Any(static subject => subject.title == "Science"), "the subjects in the new language");
    }

    /// <summary>A message about missing data of the hub would cover the loading screen of the chapter.</summary>
    [Theory]
    [InlineData(500)]
    [InlineData(503)]
    public void NoMessageAboutTheHubAppearsWhileAChapterLoads(int inStatus)
    {
        using var game = AtHome();
        Choose(game);
        game.Server.Fault("/v2/icons/avatars/*", "status", inStatus, inTimes: -1);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Models.selectedSubject = game.WaitForSubjects().First(static s => !s.isComingSoon);
        game.Models.selectedChapter = new ChapterModel(541);
        game.Server.Fault("/v3/students/*/chapters/*", "pass", inDelayMs: Never);
        game.Open(PlayerSceneName.GameLoading);
        for (var i = 0; i < 7; i++)
        {
            game.Pass(1);
            Assert.Null(game.Find("InternetLost"));
        }
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.InGame);
    }

    [Fact]
    public void TheCurtainOnlyReportsFailuresOfTheScreenBehindIt()
    {
        using var game = AtHome();
        Choose(game);
        game.Server.Fault("/v2/icons/rewards", "status", 500, inTimes: -1);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        var curtain = Application.GetSystem<Shell.Transition.MainAppTransitionSystem>()!;
        // Closes the curtain without waiting for anything, as when the chapters have just been loaded.
        curtain.PlayLoadTransition();
        for (var i = 0; i < 12; i++)
        {
            game.Pass(0.5f);
            Assert.Null(game.Find("InternetLost"));
        }
        curtain.LeadTo(PlayerSceneName.Achievements);
        game.WaitFor(() => game.Find("InternetLost") != null, "the message");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AChapterIsLoadedBeforeWhatTheHubStillWaitsFor(bool inTogether)
    {
        using var game = AtHome();
        var parameters = game.Host.Service<AppParameters>();
        parameters.useParallel = parameters.useBatch = inTogether;
        game.Server.Fault("/v2/icons/rewards", "pass", inDelayMs: Never);
        Choose(game);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        var models = game.Models;
        models.selectedSubject = game.WaitForSubjects().First(static s => !s.isComingSoon);
        var loader = Application.GetSystem<AsyncBackgroundLoader>()!;
        Assert.True(loader.IsBusy());
        loader.AddCommands(Shell.Loading.LoadSubjectChapters.GetCommands());
        game.WaitFor(() => models.selectedSubject.isAtlasesLoaded, "the chapters");
        models.selectedChapter = models.selectedSubject.ChapterTypes[0].chapters[0];
        // Keeps the loading screen open long enough to look at it.
        game.Server.Fault("/v3/students/*/chapters/*", "pass", inDelayMs: Never);
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        game.WaitForScene(PlayerSceneName.GameLoading);
        game.Pass(0.1f);
        game.Picture("game-loading");
        Assert.True(game.Sees("On entre dans l’histoire"));
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.InGame);
        Assert.NotEmpty(models.selectedChapter.Exercises);
        Assert.All(models.audioModelHolder.AudioClips, clip => Assert.True(clip.audioClip.IsAlive()));
        game.Open(PlayerSceneName.GameLoading);
        game.Picture("game-left");
        Assert.True(game.Sees("On prépare tout"));
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }

    [Fact]
    public void CancellingTheWayIntoPlayLeadsBackToTheChapters()
    {
        using var game = AtHome();
        Choose(game);
        game.Server.Fault("/v2/icons/rewards", "pass", inDelayMs: Never);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        var models = game.Models;
        models.selectedSubject = game.WaitForSubjects().First(static s => !s.isComingSoon);
        models.selectedChapter = new ChapterModel(301);
        game.Open(PlayerSceneName.SubjectChapterSelection);
        game.Server.Fault("/v3/students/*/chapters/*", "pass", inDelayMs: Never);
        game.Open(PlayerSceneName.GameLoading);
        game.Tap("Cancel");
        game.WaitFor(() => game.Sees("Revenir à la page précédente"), "the question");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Server.EndFaults();
        game.Pass(3);
        Assert.Equal("SubjectChapterSelection", game.Scene);
        // The data that the hub was still loading have arrived all the same.
        Assert.NotEmpty(models.rewardIconsHolder.Icons);
    }

    /// <summary>
    /// The loading screens between the chapters and play can be left whatever fails, and all subjects have their pictures afterwards.
    /// </summary>
    /// <param name="inLost">The request that fails when the pupil cancels leaving and the chapter is loaded again; empty for the way into play.</param>
    [Theory]
    [InlineData("/v2/icons/chapter/*", "status", "Later")]
    [InlineData("/v3/students/*/chapters/*", "status", "Cancel")]
    [InlineData("/v3/students/*/chapters/*", "pass", "Cancel")]
    [InlineData("", "", "Cancel")]
    public void LeavingTheLoadingScreenForTheHubKeepsAllSubjects(string inLost, string inDo, string inWayOut)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.WalkTo(321);
        if (inLost.Length > 0)
        {
            game.Server.Fault("/v3/students/*/subjects", "pass", inDelayMs: Never);
            game.Tap("Back");
            game.Tap("Yes");
            game.WaitForScene(PlayerSceneName.GameLoading);
            game.Server.Fault(inLost, inDo, 500, inTimes: -1, inDelayMs: inDo == "pass" ? Never : 0);
            game.Tap("Cancel");
            game.Tap("Yes");
            game.Pass(2);
        }
        else
        {
            // Opens play from the hub, like a message that leads to the last chapter.
            game.Open(PlayerSceneName.MainApp);
            game.Server.Fault("/v3/students/*/chapters/*", "pass", inDelayMs: Never);
            game.Open(PlayerSceneName.GameLoading);
        }
        game.Tap(inWayOut);
        if (inWayOut == "Cancel") game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Server.EndFaults();
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        Assert.All(play.Models.selectedLevel!.Subjects, subject => Assert.True(play.Models.levelIconsHolder.HasIcon(subject.iconId)));
    }

    /// <summary>Screens that wait for data always show the message about the connection, but they can be left.</summary>
    [Fact]
    public void AFamilyCanSignOutAfterAChapterThatLostItsConnection()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.WalkTo(321);
        game.Server.Stop();
        game.Tap("Retry");
        game.Tap("Back");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.GameLoading);
        game.Tap("Later");
        game.WaitForScene(PlayerSceneName.MainApp);
        // After "Later", the message stays away for a minute.
        game.Pass(60);
        game.Tap("Retry");
        game.Pass(20);
        game.Tap("My card");
        game.Tap("All children");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
    }

    /// <summary>A response that arrives after the loading was stopped must not open anything.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void CancellingTheLoadingOfAChildLeadsToTheParentsHome(bool inFromHub)
    {
        using var game = HubGame.Open();
        if (!inFromHub) game.Open(PlayerSceneName.ParentHome);
        game.Server.Fault("/v3/students/*/achievements", "pass", inDelayMs: Never, inMethod: "GET");
        var other = game.Models.parentChildren![1].fullName;
        if (inFromHub) game.Tap("My card");
        game.Tap(other);
        game.WaitForScene(PlayerSceneName.MainLoading);
        game.Tap("Cancel");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Server.EndFaults();
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the late answer");
        game.Pass(3);
        Assert.Equal("ParentHome", game.Scene);
        game.Tap(other);
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>All requests are sent at once and get no response. The loading screen can still be left.</summary>
    [Fact]
    public void TheParentsHomeIsFetchedAllAtOnceAndItsLoadingCanBeLeft()
    {
        using var game = new GameSession(inParent: "20000001");
        string[] wanted = ["/v3/students", "/v2/icons/avatars"];
        game.WaitFor(static () => Application.GetPanel<Shell.Intro.IntroPanel>() is { CanSkip: true }, "the scene behind the intro");
        foreach (var path in wanted) game.Server.Fault(path, "pass", inDelayMs: Never);
        game.LeaveIntro();
        game.WaitFor(() => wanted.All(path => game.Lines.Contains($"Log: Command Uri : {game.Server.Address}{path}")), "the questions");
        game.Tap("Cancel");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
    }

    static GameSession BeforeAChapter()
    {
        var game = HubGame.Open(inChild: 1);
        game.Models.selectedSubject = game.WaitForSubjects().First(static s => s.id == 15);
        game.Models.selectedChapter = new ChapterModel(321) { language = (int)ContentLanguage.French };
        return game;
    }

    [Fact]
    public void AChapterThatArrivesCutInHalfCanBeAskedForAgain()
    {
        using var game = BeforeAChapter();
        game.Server.Fault("/v3/students/*/chapters/*", "half", inTimes: 2);
        game.Open(PlayerSceneName.GameLoading);
        game.WaitFor(() => game.Sees("Il y a eu un petit problème"), "a word about it");
        game.Pass(1);
        game.Picture("chapter-stuck");
        game.Tap("On");
        game.WaitForScene(PlayerSceneName.InGame);
        Assert.NotEmpty(game.Models.selectedChapter!.Exercises);
    }

    /// <summary>At first every request of the chapter fails. Only one message appears, and one press of "Try again" loads everything.</summary>
    [Theory]
    [InlineData("status")]
    [InlineData("cut")]
    public void OnePressLoadsAllOfAChapterThatFailed(string inDo)
    {
        using var game = BeforeAChapter();
        foreach (var path in (string[])["/v3/students/*/chapters/*", "/v2/icons/chapter/*", "/v2/chapters/*/vocals"]) game.Server.Fault(path, inDo, 500, inTimes: -1);
        game.Open(PlayerSceneName.GameLoading);
        game.WaitFor(() => game.Find("On") != null, "the way on");
        game.Pass(8);
        Assert.Null(game.Find("InternetLost"));
        game.Server.EndFaults();
        game.Tap("On");
        game.WaitForScene(PlayerSceneName.InGame);
        Assert.NotEmpty(game.Models.audioModelHolder.AudioClips);
        Assert.NotEmpty(game.Models.chapterIconsHolder.Icons);
    }

    [Fact]
    public void TheWayOutStandsWhereReadingBegins()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "ar");
        game.LeaveIntro();
        Assert.True(game.Find("Cancel")!.Rect.Position.X > 960);
    }

    [Fact]
    public void OneVoiceThatCannotBeDeliveredLeavesTheOthersAlone()
    {
        using var game = BeforeAChapter();
        var lost = "";
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.GetVocalsByChapter(321)), reply => lost = Json.Read<Norvel.Data.AudioData>(reply).references[3], null);
        game.WaitFor(() => lost.Length > 0, "the chapter's voices");
        game.Server.Fault($"/resources/*/*/*/files/{lost}.ogg", inStatus: 404, inTimes: -1);
        game.Open(PlayerSceneName.GameLoading);
        game.WaitForScene(PlayerSceneName.InGame);
        Assert.Equal([lost], game.Models.audioModelHolder.AudioClips.Where(static clip => !clip.audioClip.IsAlive()).Select(static clip => clip.reference).Distinct());
        Assert.Contains(game.Lines, line => line.StartsWith("Error", StringComparison.Ordinal) && line.Contains(lost, StringComparison.Ordinal));
    }

    [Theory]
    [InlineData(0)]
    // The question is still appearing.
    [InlineData(0.05f)]
    [InlineData(1)]
    public void LoadingGoesOnWhenAMessageTakesThePlaceOfTheQuestionWhetherToStopIt(float inSeconds)
    {
        using var game = AtHome();
        Choose(game);
        game.Server.Fault("/v3/students/*/achievements", "pass", inDelayMs: 60_000);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitFor(() => game.Lines.Exists(static line => line.EndsWith("/achievements", StringComparison.Ordinal)), "the request");
        game.Tap("Cancel");
        game.WaitFor(() => game.Find("PlayerPopUps") != null, "the question");
        game.Pass(inSeconds);
        Application.GetSystem<PlayerPopUpsSystem>()!.QuickInfo("news");
        game.Tap("Ok");
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>The home opens although the children's pictures are missing, and takes away the question whether to stop loading.</summary>
    [Fact]
    public void LoadingGoesOnWhenTheNextScreenTakesAwayTheQuestionWhetherToStopIt()
    {
        using var game = AtHome();
        game.Server.Fault("/v2/icons/avatars", "pass", inDelayMs: Never);
        game.Open(PlayerSceneName.ParentHomeLoading);
        var loader = Application.GetSystem<AsyncBackgroundLoader>()!;
        game.WaitFor(() => loader.IsInBackground, "all but the pictures");
        game.Tap("Cancel");
        game.WaitFor(() => game.Find("PlayerPopUps") != null, "the question");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Server.EndFaults();
        game.WaitFor(() => !loader.IsBusy(), "the pictures");

        // The scene changes before such a question has appeared, so the parent can't answer it. The next loading screen works all the same.
        loader.PauseLoading();
        Choose(game);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    static void RestartAndOpenHub(GameSession game)
    {
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Choose(game);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>Waits until the catalogue is loaded, which the parent's home doesn't do, and returns the path of the stored copy.</summary>
    static string WaitForCatalogue(GameSession inGame)
    {
        inGame.WaitFor(static () => Application.GetSystem<CatalogLoaderSystem>()!.catalogLoadedSuccessfully, "the catalogue");
        return Path.Combine(inGame.Host.Options.DataFolder, "catalog_ExternalRemoteCatalog_extracted", "catalog_ExternalRemoteCatalog.json");
    }

    /// <summary>Another user of the computer has put a file in the way.</summary>
    [Fact]
    public void ACatalogueThatCannotBeStoredIsUsedAllTheSame()
    {
        using var game = AtHome();
        var folder = Path.GetDirectoryName(WaitForCatalogue(game))!;
        Directory.Delete(folder, recursive: true);
        File.WriteAllText(folder, "");
        RestartAndOpenHub(game);
    }

    /// <summary>
    /// The stored catalogue isn't the back-end's: another user of the computer has changed it, or it is an older one without the new pictures.
    /// </summary>
    /// <param name="inLost">The file that the program can't download.</param>
    /// <param name="inTimes">How often the download fails; -1 for always.</param>
    [Theory]
    [InlineData(".hash", 0)]
    [InlineData(".hash", 1)]
    [InlineData(".zip", -1)]
    public void AnotherCatalogueServesOnlyUntilTheBackEndsOneArrives(string inLost, int inTimes)
    {
        using var game = AtHome();
        var catalogue = WaitForCatalogue(game);
        var right = File.ReadAllText(catalogue);
        var other = inTimes < 0 ? right + " " : right.Replace("\"levels_", "\"others_", StringComparison.Ordinal);
        File.WriteAllText(catalogue, other);
        if (inTimes != 0) game.Server.Fault("/resources/*/*/*/catalog_ExternalRemoteCatalog" + inLost, "half", inTimes: inTimes);
        RestartAndOpenHub(game);
        CheckSubjects(game);
        Assert.Equal(inTimes < 0, game.Lines.Exists(static line => line.StartsWith("Error: Error downloading ZIP", StringComparison.Ordinal)));
        Assert.Equal(inTimes < 0 ? other : right, File.ReadAllText(catalogue));
    }

    /// <summary>A filter in the network never answers requests for such files, so the program gives up after half a minute and uses the stored catalogue.</summary>
    [Theory]
    [InlineData(".hash", "Failed to download remote hash")]
    [InlineData(".zip", "Error downloading ZIP")]
    public void AComparisonThatHangsDelaysOnlyOneScene(string inFile, string inError)
    {
        using var game = AtHome();
        File.AppendAllText(WaitForCatalogue(game), " ");
        void Hang(int inTimes) => game.Server.Fault("/resources/*/*/*/catalog_ExternalRemoteCatalog" + inFile, "cut", inTimes: inTimes, inDelayMs: Never);
        Hang(inTimes: 1);
        game.Restart();
        game.LeaveIntro();
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Pass(6);
        Assert.False(Application.GetSystem<CatalogLoaderSystem>()!.catalogLoadedSuccessfully);
        game.Server.EndFaults();
        WaitForCatalogue(game);
        Hang(inTimes: -1);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Choose(game);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        CheckSubjects(game);
        // The second request hasn't failed yet.
        Assert.Single(game.Lines, line => line.StartsWith("Error: " + inError, StringComparison.Ordinal));
    }

    [Fact]
    public void VolumesAreSavedWhenTheWindowClosesOverTheSettings()
    {
        using var game = AtHome();
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Application.GetPanel<Shell.Settings.SettingsControlsPanel>()!.OpenView());
        game.WaitFor(() => game.Find("Music") != null, "the settings");
        game.Find("Music")!.Get<Slider>()!.Value = 0.1f;
        game.Restart();
        game.LeaveIntro();
        Assert.Equal(0.1f, Application.GetSystem<AudioSystem>()!.CurrentSettings.backgroundVolume);
    }

    [Fact]
    public void TheProgramSpeaksAnotherLanguageOnlyWhenItsTextsAreHere()
    {
        using var game = AtHome();
        void Ask()
        {
            AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Application.GetPanel<Shell.Settings.SettingsControlsPanel>()!.OpenView());
            game.WaitFor(() => game.Sees("Réglages"), "the settings");
            game.Pass(0.4f);
            game.Picture("settings");
            game.Find("Music")!.Get<Slider>()!.Value = 0.1f;
            game.Tap("ar");
            game.WaitFor(() => game.Sees("العربية؟"), "the question in the wanted language");
            game.Tap("Yes");
        }
        game.Server.Fault("/v3/languages/*/content", "status", 500);
        Ask();
        game.WaitFor(() => game.Sees("Impossible de charger la nouvelle langue"), "the message");
        Assert.Equal("fr", game.Host.Settings.Get("language"));
        game.Tap("Ok");
        game.Pass(1);
        // The user closes the settings before the texts of the new language arrive.
        game.Server.Fault("/v3/languages/*/content", "pass", inDelayMs: Never);
        Ask();
        game.Pass(1);
        game.Press(Key.Escape);
        game.Pass(1);
        game.Server.EndFaults();
        game.Pass(3);
        Assert.Equal("fr", game.Host.Settings.Get("language"));
        Assert.True(game.Sees("Réglages"));
        // Requests whose responses were lost are sent again, so that no names in the old language remain.
        foreach (var path in (string[])["/v3/countries", "/v2/getConfig"]) game.Server.Fault(path, "lose", inTimes: 3);
        Ask();
        game.WaitFor(() => game.Host.Settings.Get("language") == "ar", "the new language");
        game.WaitFor(() => game.Find("Music") == null, "the scene in the new language", 20);
        Application.GetSystem<AudioSystem>()!.LoadSettings();
        Assert.Equal(0.1f, Application.GetSystem<AudioSystem>()!.CurrentSettings.backgroundVolume, 0.01f);
        Assert.Equal(1, game.Models.appLanguagesData!.CurrentLanguageId);
        Assert.Equal(("تونس", true), (game.Models.availableCountries[0].name, game.Models.remoteConfig!.updateLevelMessage.Contains('؟')));
    }
}
