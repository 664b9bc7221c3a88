using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Several families use the same computer and a common back-end, as at school.</summary>
public class SharedComputerTests
{
    const int Child = KeptTests.Child;

    /// <summary>
    /// The child learns without a connection, and another family signs in before the child's family does so again. Meanwhile, another pupil has added
    /// lines to the settings file.
    /// </summary>
    [Theory]
    [InlineData("signs out")]
    [InlineData("signs out and closes the program")]
    [InlineData("signs out and is killed")]
    [InlineData("is killed while signing out")]
    [InlineData("is signed out by the back-end")]
    [InlineData("is signed out by the back-end before the next start")]
    [InlineData("follows a link")]
    [InlineData("has used an earlier version")]
    [InlineData("was never here")]
    public void OnlyWhatTheChildHasEarnedArrivesAndOnlyOnce(string inHow)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Server.EarnElsewhere(Child, inCoins: 500);
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{Child}/tumbo-item/{KeptTests.Glasses}/attach");
        game.Server.WearElsewhere(Child, play.Models.currentStudent!.tumboId);
        Connect();
        if (inHow != "has used an earlier version") game.Server.ForgetOldUsers();
        play.KillAndReturn();
        game.WaitFor(() => Application.GetSystem<TumboManager>()!.IsLoaded && game.Models.notifications.Count > 0, "the pet and the messages");
        var (before, coins) = (KeptTests.Known(game), 0);
        game.Server.Stop();
        if (inHow != "was never here") coins = KeptTests.Live(play);
        game.Pass(1);

        Leave();
        if (inHow is not ("follows a link" or "has used an earlier version"))
        {
            Assert.DoesNotContain(PlayerPrefKeys.Of(Child), game.Host.Settings.Has);
            game.Host.Settings.Set($"achievements{Child}", """{"gains":[{"number":"planted","cakes":50}]}""");
            game.Host.Settings.Set($"tumbo{Child}", """{"id":1,"happiness":5,"energy":5,"spending":"planted","spentCakes":4}""");
        }
        if (inHow != "follows a link")
        {
            SignIn(game, ChildrenTests.Unchecked);
            SignOut(game);
            SignIn(game, ChildrenTests.Family);
        }
        var wanted = inHow == "was never here" ? before : (before.stars + 3, before.cakes + 2, before.coins + coins, true, $"{KeptTests.Glasses}");
        for (var visit = 0; visit < 2; visit++)
        {
            var now = KeptTests.Known(game);
            for (var left = 60; left > 0 && now != wanted; left -= 5)
            {
                game.Pass(5);
                now = KeptTests.Known(game);
            }
            Assert.Equal(wanted, now);
            SignOut(game);
            SignIn(game, ChildrenTests.Family);
        }

        void Connect()
        {
            game.Server.Stop();
            game.Server.Start(inIsCommon: true);
        }

        void Leave()
        {
            switch (inHow)
            {
                case "is killed while signing out":
                    game.Host.Settings.Delete(game.Models.playerPrefKeys.accessToken);
                    Connect();
                    game.Restart(inIsKilled: true);
                    break;
                case "is signed out by the back-end":
                    game.Server.ForgetTokens();
                    Connect();
                    game.Tap("Ok");
                    break;
                case "is signed out by the back-end before the next start":
                    game.Server.ForgetTokens();
                    Connect();
                    game.Restart();
                    break;
                case "follows a link":
                    Connect();
                    foreach (var path in KeptTests.paths) game.Server.Fault(path, inStatus: 500, inTimes: -1, inMethod: "POST");
                    game.WaitFor(() =>
                    {
                        if (game.Host.Clock.Frame % 60 == 0) MessageTests.Push(game, "Bravo !");
                        return Application.GetSystem<PushNotificationsSystem>()!._authToken.Length > 0;
                    }, "the message");
                    game.Link = "lumora://open?" + Application.GetSystem<PushNotificationsSystem>()!._authToken;
                    game.Restart();
                    game.LeaveIntro();
                    game.WaitForScene(PlayerSceneName.ParentHome);
                    game.Server.EndFaults();
                    return;
                default:
                    // An earlier version has no key of the family.
                    if (inHow == "has used an earlier version") game.Host.Settings.Delete("family");
                    game.Open(PlayerSceneName.ParentHome);
                    game.Tap("Later");
                    game.WaitForScene(PlayerSceneName.Authentication);
                    if (inHow is "signs out and closes the program" or "signs out and is killed") game.Restart(inIsKilled: inHow == "signs out and is killed");
                    Connect();
                    break;
            }
            if (game.Scene == nameof(PlayerSceneName.Intro)) game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.Authentication);
            game.Pass(1);
        }
    }

    /// <summary>A child learns on two computers without a connection, and the family signs out on both.</summary>
    [Fact]
    public void WhatTwoComputersHaveStoredAddsUp()
    {
        using var first = new PlaySession();
        first.Game.Server.Stop();
        first.Game.Server.Start(inIsCommon: true);
        first.Game.Server.ForgetOldUsers();
        first.KillAndReturn();
        using var game = new GameSession(inParent: ChildrenTests.Family, inBeside: first.Game);
        PlaySession[] both = [first, new(game)];
        var before = KeptTests.Known(game);
        game.Server.Stop();
        foreach (var play in both)
        {
            play.Game.Step();
            // An exercise that is finished twice counts once, so the cakes are a reward of their own.
            PendingScores.Write(Child, [new ScoreModel { exerciseId = 32401, isDone = true, stars = play == first ? 3 : 2, canUpdate = false, payment = Guid.NewGuid().ToString() }]);
            Application.GetSystem<UserProgressTracker>()!.Earn(RewardTypes.Cakes, 2, Guid.NewGuid().ToString());
            play.Game.Open(PlayerSceneName.ParentHome);
            play.Game.Tap("Later");
            play.Game.WaitForScene(PlayerSceneName.Authentication);
        }
        game.Server.Start(inIsCommon: true);
        foreach (var play in both)
        {
            play.Game.Step();
            SignIn(play.Game, ChildrenTests.Family);
            play.Game.Pass(5);
        }
        var now = KeptTests.Known(game);
        Assert.Equal((before.stars + 3, before.cakes + 4), (now.stars, now.cakes));
    }

    static void SignIn(GameSession inGame, string inPhone)
    {
        inGame.WaitFor(static () => Application.GetSystem<InternetCheckSystem>()!.Status == ConnectionStatus.Connected && !Application.GetSystem<ServerMessages>()!.IsOpen, "the connection");
        inGame.Pass(0.5f);
        SignInTests.EnterPhone(inGame, inPhone);
        inGame.Type("1234");
        inGame.Press(Key.Enter);
        inGame.WaitForScene(PlayerSceneName.ParentHome);
    }

    static void SignOut(GameSession inGame)
    {
        inGame.Pass(1);
        inGame.Tap("Sign out");
        inGame.Tap("Yes");
        inGame.WaitForScene(PlayerSceneName.Authentication);
    }

    /// <summary>Otherwise the next pupil would be in this family's account as soon as the connection is back.</summary>
    /// <param name="inIsKnown">Whether the back-end has already confirmed the sign-in of the last time.</param>
    [Theory]
    [InlineData("en", false)]
    [InlineData("fr", true)]
    [InlineData("ar", true)]
    public void AFamilyCanSignOutInTheIntroWithoutAConnection(string inLanguage, bool inIsKnown)
    {
        using var game = new GameSession(inParent: ChildrenTests.Family, inLanguage: inLanguage);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        if (inIsKnown) game.Server.Fault("/v3/countries", "pass", inDelayMs: 600_000);
        else game.Server.Stop();
        game.Restart();
        if (inIsKnown)
        {
            game.WaitFor(() => game.Models.parentUser != null, "the parent");
            game.Server.Stop();
        }
        game.WaitFor(() => game.Find("Later") != null, "the message");
        game.Pass(1);
        game.Picture("sign-out-in-intro-" + inLanguage);
        // The Escape key closes messages, but must not sign out.
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.NotNull(game.Find("Later"));
        game.Tap("Later");
        game.WaitFor(() => game.Find("InternetLost") == null, "the end of the message");
        game.WaitFor(() => game.Find("Retry") != null, "the next message");
        Assert.Null(game.Find("Later"));
        game.Server.Start(inIsCommon: true);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Pass(1);
        Assert.Equal((nameof(PlayerSceneName.Authentication), false), (game.Scene, game.Host.Settings.Has("accessToken")));
        SignInTests.EnterPhone(game, ChildrenTests.Unchecked);
    }

    /// <summary>On a family's own computer, the sign-out without a connection would only keep the family out.</summary>
    [Fact]
    public void WithItsOwnBackEndAFamilyIsNotOfferedToSignOut()
    {
        using var game = LoadingTests.AtHome();
        game.Host.Service<ProgramSettings>().ServerStart = Task.CompletedTask;
        game.Server.Stop();
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        Assert.Null(game.Find("Later"));
    }
}
