using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>What users see, and what happens to their requests, while the back-end is unreachable or overloaded.</summary>
public class ServerTroubleTests
{
    const string Busy = "Il y a beaucoup de monde";

    [Fact]
    public void RequestsOfAnOutageArriveInTheirOrder()
    {
        using var game = LoadingTests.AtHome();
        game.Server.Stop();
        var answers = new List<string>();
        foreach (var path in (string[])["countries", "levels", "languages"])
            DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(game.Server.Address + "/v3/" + path), _ => answers.Add(path), error => answers.Add(error), skipLock: true);
        game.WaitFor(() => game.Sees("Réessayer"), "the message about the connection");
        game.Picture("connection-lost");
        Assert.Empty(answers);
        game.Server.Start();
        game.WaitFor(() => answers.Count == 3, "the answers");
        Assert.Equal(["countries", "levels", "languages"], answers);
    }

    [Fact]
    public void AnOverloadedServerGetsTheSameFormsAgainWhenTheUserWants()
    {
        using var game = LoadingTests.AtHome();
        game.Server.Fault("/v2/push-notifications/subscribe", inTimes: 2);
        var request = DataBaseManager.CreatePostRequest(ApiList.PushNotificationSubscribe());
        request.form.Add("token", "this device");
        request.queryParams.Add("from", "test");
        var answers = 0;
        // A single message covers both requests.
        DataBaseManager.SendRequest(request, _ => answers++, null);
        DataBaseManager.SendRequest(request, _ => answers++, null);
        game.WaitFor(() => game.Sees(Busy), "the message");
        game.Pass(2);
        game.Tap("Retry");
        game.WaitFor(() => answers == 2, "the answers to the second try");
        var sent = game.Server.Requests().FindAll(static r => r.Contains("subscribe", StringComparison.Ordinal));
        Assert.Equal(4, sent.Count);
        Assert.All(sent[2..], static r => Assert.EndsWith("?from=test token=***", r));
    }

    [Fact]
    public void WhileRequestsWaitForTheirTurnANewOneWaitsToo()
    {
        using var game = LoadingTests.AtHome();
        game.Server.Stop();
        var answers = new List<string>();
        void Ask(string inPath) => DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(game.Server.Address + "/v3/" + inPath), _ => answers.Add(inPath), answers.Add, skipLock: true);
        Ask("countries");
        Ask("levels");
        game.WaitFor(() => game.Sees("Réessayer"), "the message about the connection");
        game.Server.Start();
        game.Server.Fault("/v3/countries", "pass", inDelayMs: 700);
        game.WaitFor(() => Connection.Status == ConnectionStatus.Connected, "the connection");
        Ask("languages");
        game.WaitFor(() => answers.Count == 3, "the answers");
        Assert.Equal(["countries", "levels", "languages"], answers);
    }

    [Theory]
    [InlineData(RequestSort.Awaited)]
    [InlineData(RequestSort.Ahead)]
    public void ACallbackThatFailsGetsNoSecondAnswer(RequestSort inSort)
    {
        using var game = new GameSession(inParent: "20000001") { ExpectsErrors = true };
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        var request = DataBaseManager.CreateGetRequest(ApiList.AvailableCountries());
        (request.sort, request.isHarmlessTwice) = (inSort, true);
        var calls = new List<string>();
        DataBaseManager.SendRequest(request, _ =>
        {
            calls.Add("answer");
            throw new InvalidOperationException("failure");
        }, calls.Add);
        game.WaitFor(() => calls.Contains("failure"), "the failure");
        Assert.Equal(["answer", "failure"], calls);
    }

    static InternetCheckSystem Connection => Application.GetSystem<InternetCheckSystem>()!;

    [Fact]
    public void RequestsGoOnWhateverHappensToTheMessage()
    {
        using var game = new GameSession(inParent: "20000001") { ExpectsErrors = true };
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Connection.OnChecked += static () => throw new InvalidOperationException("the message broke");
        game.Server.Stop();
        var isAnswered = false;
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.AvailableCountries()), _ => isAnswered = true, null, skipLock: true);
        game.WaitFor(() => Connection.Status == ConnectionStatus.NoConnection, "the loss");
        game.Server.Start();
        game.WaitFor(() => isAnswered, "the answer");
    }

    [Theory]
    [InlineData("/v3/students/*/achievements")]
    [InlineData("/v3/students/*/tumbo")]
    public void ARefusedRequestOfALoadingScreenSucceedsAfterARetry(string inPath)
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        game.Server.Fault(inPath);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitFor(() => game.Sees(Busy), "the message");
        game.Pass(1);
        game.Picture("busy-loading");
        Assert.Equal("MainLoading", game.Scene);
        game.Tap("Retry");
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.True(game.Models is { achievements: not null, tumbo.id: > 0 });
    }

    /// <summary>Without its counters, the hub would neither show nor store what the pupil earns.</summary>
    [Theory]
    [InlineData("/v3/students/*/achievements", "status")]
    [InlineData("/v3/students/*/achievements", "half")]
    [InlineData("/v3/students/*/achievements", "cut")]
    [InlineData("/v3/students/*/tumbo", "half")]
    [InlineData("/v3/students/*", "half")]
    public void TheHubOpensOnlyWithItsData(string inPath, string inDo)
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        // The request fails at both visits to the loading screen. If its response is cut off or lost, it is sent twice at each visit.
        game.Server.Fault(inPath, inDo, 500, inTimes: inDo == "status" ? 2 : 4);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitFor(() => game.Sees("Il y a eu un petit problème"), "the message");
        game.Pass(1);
        game.Picture("hub-stuck");
        game.Tap("Later");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Open(PlayerSceneName.MainLoading);
        game.Tap("Retry");
        game.WaitForScene(PlayerSceneName.MainApp);
        var (models, child) = (game.Models, game.Models.parentChildren![0]);
        Assert.Equal((child.id, child.tumboId, child.level!.id), (models.achievements?.id, models.tumbo?.id, models.currentStudent?.level?.id));
        LoadingTests.CheckSubjects(game);
    }

    [Fact]
    public void TheUserCanGoBackWhenTheServerIsOverloaded()
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        game.Server.Fault("/**", inTimes: -1);
        game.Open(PlayerSceneName.MainLoading);
        game.Tap("Retry");
        game.Pass(2);
        game.Tap("Later");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(12);
        Assert.Null(game.Find("InternetLost"));
    }

    /// <summary>In the parent's home, the same button signs the family out.</summary>
    [Fact]
    public void LaterDoesNotSignOutAfterAMessageThatOfferedIt()
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        game.Server.Stop();
        game.WaitFor(() => game.Sees("Se déconnecter"), "the offer to sign out");
        game.Server.Start();
        game.WaitFor(() => game.Find("InternetLost") == null, "the end of the message");
        game.Server.Stop();
        game.Open(PlayerSceneName.MainLoading);
        game.Tap("Later");
        game.WaitFor(() => game.Scene != nameof(PlayerSceneName.MainLoading), "the way back");
        Assert.Equal((nameof(PlayerSceneName.ParentHome), true), (game.Scene, game.Host.Settings.Has("accessToken")));
    }

    /// <summary>
    /// While the message is open, the program repeats the requests that the screen waits for. Once they succeed, the message closes by itself.
    /// </summary>
    [Theory]
    [InlineData("/v2/icons/level/*", "Learn")]
    [InlineData("/v2/icons/rewards", "Achievements")]
    [InlineData("/v2/icons/prizes", "Contest")]
    [InlineData("/v3/students/*/achievements", null)]
    [InlineData("/v3/students/*/achievements", null, 503)]
    [InlineData("/v2/icons/rewards", "Achievements", 500, 170)]
    public void TheMessageClosesOnceItsRequestSucceeds(string inPath, string? inDoor, int inStatus = 500, int inOutage = 8)
    {
        using var game = new GameSession(inParent: "20000001");
        // No screen waits for these pictures.
        game.Server.Fault("/v2/icons/avatars/*", inStatus: 500, inTimes: -1);
        if (inDoor != null) game.Server.Fault(inPath, inStatus: inStatus, inTimes: -1);
        _ = new PlaySession(game);
        if (inDoor != null) game.Tap(inDoor);
        else
        {
            game.Server.Fault(inPath, inStatus: inStatus, inTimes: -1);
            game.Open(PlayerSceneName.MainLoading);
        }
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        game.Pass(inOutage);
        Assert.NotNull(game.Find("Retry"));
        game.Server.EndFaults();
        var start = game.Host.Clock.Seconds;
        game.WaitFor(() => game.Find("Retry") == null, "the end of the message");
        // The message closes soon, however long the outage was.
        Assert.InRange(game.Host.Clock.Seconds - start, 0, 35);
        game.WaitFor(() => game.Scene != "MainLoading" && !Application.GetSystem<Shell.Transition.MainAppTransitionSystem>()!.IsWaiting, "the screen");
        game.WaitFor(() => game.Models.loadedModules.isAvatarSelectorDataLoaded, "the avatars");
        Assert.Null(game.Find("Retry"));
    }

    [Fact]
    public void TheMessageStaysWhileOtherRequestsNeedIt()
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        game.Server.Fault("/v3/students/*/achievements", inStatus: 500, inTimes: -1);
        game.Server.Fault("/v3/countries", inTimes: 1);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        var isAnswered = false;
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.AvailableCountries()), _ => isAnswered = true, null);
        game.WaitFor(static () => DataBaseManager.IsUserWaiting, "another refusal");
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(2);
        game.Tap("Retry");
        game.WaitFor(() => isAnswered && game.Find("Retry") == null, "the answer");

        game.Server.Stop();
        game.WaitFor(() => game.Find("Retry") != null, "the message about the connection");
        game.Pass(1);
        var button = game.Find("Retry")!.Get<Button>()!;
        button.OnPointerDown(new PointerEvent());
        game.Server.Start();
        game.WaitFor(static () => Connection.Status == ConnectionStatus.Connected, "the connection");
        game.Pass(2);
        Assert.NotNull(game.Find("Retry"));
        button.OnPointerUp(new PointerEvent());
        game.Pass(1);
        Assert.Null(game.Find("InternetLost"));
    }

    [Fact]
    public void TheMessageAboutTheConnectionClosesWhenTheConnectionReturns()
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        game.Server.Stop();
        game.Open(PlayerSceneName.MainLoading);
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        game.Server.Start();
        game.Server.Fault("/v3/students/*/achievements", "pass", inDelayMs: 2000);
        game.WaitFor(() => game.Find("Retry") == null, "the end of the message");
        Assert.Equal("MainLoading", game.Scene);
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>Otherwise the message would cover the way back to the sign-out. The sign-in needs the connection, so its users are told at once.</summary>
    [Theory]
    [InlineData(PlayerSceneName.SubjectChapterSelection, false)]
    [InlineData(PlayerSceneName.Authentication, true)]
    public void AfterARetryTheMessageStaysAwayFromScreensThatHaveTheirData(PlayerSceneName inScene, bool isToldAgain)
    {
        using var game = HubGame.Open("en");
        game.Open(inScene);
        game.Server.Stop();
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        game.Pass(1);
        game.Tap("Retry");
        game.Pass(20);
        Assert.Equal(isToldAgain, game.Find("Retry") != null);
    }

    [Fact]
    public void TheHubRetriesBackgroundDataWithoutAMessage()
    {
        using var game = LoadingTests.AtHome();
        LoadingTests.Choose(game);
        game.Server.Fault("/v2/students/*/reward-categories", inTimes: 2);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.WaitFor(() =>
        {
            Assert.False(game.Sees(Busy));
            return game.Models.rewardCategories.Count > 0;
        }, "the rewards");
    }

    [Fact]
    public void ARefusedRequestIsNotRepeatedForAnotherChild()
    {
        using var game = LoadingTests.AtHome();
        var (adam, lina) = (game.Models.parentChildren![0], game.Models.parentChildren[1]);
        game.Models.Enter(adam);
        var answers = new List<string>();
        void Ask(int inId) => DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(ApiList.UserSubjects(inId)), _ => answers.Add("subjects of " + inId), _ => answers.Add("none for " + inId));
        game.Server.Fault("/v3/students/*/subjects", inTimes: 2);
        Ask(adam.id);
        game.WaitFor(() => game.Sees(Busy), "the message");
        game.Models.Enter(lina);
        Ask(lina.id);
        game.Pass(1);
        game.Tap("Retry");
        game.WaitFor(() => answers.Count == 2, "the answers");
        Assert.Equal(["none for " + adam.id, "subjects of " + lina.id], answers);
    }

    /// <summary>The request fails, and another family signs in before it could be repeated.</summary>
    [Fact]
    public void AFailedChangeIsNotRepeatedForAnotherFamily()
    {
        using var game = LoadingTests.AtHome();
        game.Server.Fault("/v3/students", "cut", inDelayMs: 500, inMethod: "POST");
        var request = DataBaseManager.CreatePostRequest(ApiList.Students());
        request.form.Add("fullName", "Nour");
        request.isHarmlessTwice = true;
        DataBaseManager.SendRequest(request, null, null);
        DataBaseManager.RemoveToken();
        DataBaseManager.SetToken(game.Server.SignIn("20000002"), "Bearer");
        List<string> Sent() => game.Server.Requests().FindAll(static r => r.StartsWith("POST /v3/students", StringComparison.Ordinal));
        game.WaitFor(() => Sent().Count > 0 && Application.Interactive, "the loss");
        game.Pass(1);
        Assert.Single(Sent());
    }

    [Fact]
    public void AWrongNumberCanBeCorrectedWhileTheServerIsBusy()
    {
        using var game = SignInTests.AtSignIn();
        game.Server.Fault("/**", inTimes: -1);
        game.Type("20000009");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees(Busy), "the message");
        game.Pass(1);
        game.Picture("busy-sign-in");
        game.Tap("Later");
        game.Pass(1);
        Assert.Null(game.Find("PlayerPopUps"));
        game.Server.EndFaults();
        game.Press(Key.Backspace);
        game.Type("1");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
    }

    [Fact]
    public void InAChapterTheMessageSpeaksTheChaptersLanguage()
    {
        using var play = new PlaySession();
        play.Open(301);
        play.Game.Server.Stop();
        play.Game.WaitFor(() => play.Game.Find("Retry") != null, "the message");
        play.Game.Pass(1);
        play.Game.Picture("lost-in-arabic-chapter");
        Assert.True(play.Game.Sees("اِنْقَطَعَ الاتِّصالُ") && play.Game.Sees("إِعادَةُ المُحاوَلَةِ"));
    }

    [Fact]
    public void ABusyServerDoesNotBlockTheWayFromPlayToTheHub()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        game.Server.Fault("/**", inTimes: -1);
        game.Tap("Back");
        game.Tap("Yes");
        game.Tap("Later");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Server.EndFaults();
        game.WaitFor(static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(AddressableScenesList.SubjectMenuSelection), "the subjects behind the hub");
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        Assert.All(play.Models.selectedLevel!.Subjects, subject => Assert.True(play.Models.levelIconsHolder.HasIcon(subject.iconId)));
    }

    [Fact]
    public void ACommandThatFailsLeavesTheQueueRunning()
    {
        using var game = new GameSession(inParent: "20000001") { ExpectsErrors = true };
        game.Host.Assets.AddScene("ParentHome", static scene => Scenes.PlayerScene.Begin<Scenes.ParentHomeEP>(scene).System<CommandSystem>());
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        var commands = Application.GetSystem<CommandSystem>()!;
        var isDone = false;
        commands.AddCommand(new ActionCommand(static () => throw new InvalidOperationException("no such file"), default));
        commands.AddCommand(new ActionCommand(() => isDone = true, default));
        commands.StartInvoker("two", true);
        game.Pass(1);
        Assert.True(isDone);
    }
}
