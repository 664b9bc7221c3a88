using Norvel.App;
using Norvel.Engine;

namespace Norvel.Tests;

public class SlowAnswerTests
{
    /// <summary>No answer comes before the test lets it, however busy the computer is.</summary>
    static void HoldBack(GameSession inGame, string inPath) => inGame.Server.Fault("/v3/auth/" + inPath, "pass", inTimes: -1, inDelayMs: 60000);

    [Fact]
    public void EveryWaitSaysSoAndNothingCountsTwice()
    {
        using var game = SignInTests.AtSignIn();
        HoldBack(game, "check-phone");
        game.Type("20000001");
        game.Press(Key.Enter);
        Wait(game, "Next");
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
        game.Pass(0.5f);
        HoldBack(game, "login");
        game.Type("1234");
        game.Press(Key.Enter);
        Wait(game, "Sign in");
        game.Server.EndFaults();
        game.Server.Fault("/v3/**", "pass", inTimes: -1, inDelayMs: 450);
        game.WaitForScene(PlayerSceneName.ParentHome, 60);
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        game.WaitFor(() => game.Server.Requests().Exists(static request => request.Contains("auth/logout", StringComparison.Ordinal)), "the back-end's part of it");
        game.Server.EndFaults();
        foreach (var path in new[] { "check-phone", "auth/login", "auth/logout" })
            Assert.Single(game.Server.Requests(), request => request.Contains(path, StringComparison.Ordinal));
    }

    /// <summary>Sees that the program waits, and presses everything meanwhile, as impatient people do.</summary>
    static void Wait(GameSession inGame, string inButton)
    {
        inGame.WaitFor(() => inGame.Sees("Un instant"), "the three lamps", 2);
        var rect = inGame.Find(inButton)!.Rect;
        var point = rect.ToWorld(rect.Center);
        for (var i = 0; i < 3; i++)
        {
            foreach (var kind in new[] { InputKind.PointerDown, InputKind.PointerUp })
                inGame.Host.Post(new InputEvent(kind) { X = point.X, Y = 1080 - point.Y });
            inGame.Press(Key.Tab);
            inGame.Press(Key.Enter);
        }
        Assert.True(inGame.Sees("Un instant"));
    }

    /// <summary>The number needs correcting, or the password: the late answer to the first one opens nothing.</summary>
    [Fact]
    public void WhoeverGivesUpWaitingHearsNoMoreOfIt()
    {
        using var game = SignInTests.AtSignIn();
        HoldBack(game, "check-phone");
        game.Type("29999999");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Give up") != null, "a way out", 10);
        game.Picture("sign-in-slow");
        game.Press(Key.Escape);
        game.Server.EndFaults();
        for (var i = 0; i < 8; i++) game.Press(Key.Backspace);
        SignInTests.EnterPhone(game);
        HoldBack(game, "login");
        game.Type("1234");
        game.Press(Key.Enter);
        game.Tap("Give up");
        game.Server.EndFaults();
        game.Pass(15);
        Assert.Equal(nameof(PlayerSceneName.Authentication), game.Scene);
        Assert.True(game.Sees("Mot de passe"));
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    /// <summary>What was typed is still there, and may be saved again.</summary>
    [Fact]
    public void AFormIsFreeAgainForWhoeverGivesUpWaiting()
    {
        using var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Account");
        game.Tap("Address");
        game.Type("Sfax 7");
        HoldBack(game, "parent");
        game.Tap("Save");
        game.Pass(2);
        // Nothing else hears of a key.
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Give up") != null, "a way out", 10);
        game.Picture("account-slow");
        game.Press(Key.Escape);
        game.WaitFor(() => game.Sees("Réessayer"), "the form", 2);
        game.Server.EndFaults();
        game.Tap("Save");
        game.WaitFor(() => game.Find("Change phone") == null, "the home");
    }

    /// <summary>The window is closed while something is being saved. The question about that lies over the three lamps, and the form below takes no taps meanwhile.</summary>
    /// <param name="inIsFirst">The screen for questions has to be loaded for it.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatIsAskedDuringAWaitCanBeAnswered(bool inIsFirst)
    {
        using var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Account");
        game.Tap("Address");
        game.Type("Sfax 7");
        if (!inIsFirst)
        {
            game.Tap("Back");
            game.Tap("No");
        }
        HoldBack(game, "parent");
        game.Tap("Save");
        game.WaitFor(() => game.Sees("Un instant"), "the three lamps");
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.WaitFor(() => game.Find("No") != null, "the question");
        game.Pass(0.6f);
        game.Picture($"asked-while-waiting-{inIsFirst}");
        game.Tap("No");
        game.Pass(1);
        Assert.True(game.Sees("Un instant"));
        // The keyboard reaches it, too.
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.WaitFor(() => game.Find("No") != null, "the question");
        game.Pass(0.6f);
        game.Press(Key.Tab);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Host.CloseRequested, "the end of the program", 2);
    }

    [Fact]
    public void AfterABreakTheRoadGoesOnWhereItWas()
    {
        using var game = SignInTests.AtSignIn();
        SignInTests.EnterPhone(game);
        game.Type("1234");
        game.Server.Stop();
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("La connexion est coupée"), "the message about the connection", 40);
        game.Server.Start();
        game.WaitForScene(PlayerSceneName.ParentHome, 60);
        game.WaitFor(() => game.Sees("Lina Haddad"), "the children");
    }

    /// <summary>The back-end hears of it later, and doesn't take the next sign-in for the last one.</summary>
    [Fact]
    public void WhoSignsOutWithoutAConnectionIsSignedOut()
    {
        using var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitFor(() => game.Sees("Lina Haddad"), "the children");
        game.Tap("Sign out");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Pass(0.5f);
        // From its next look on the program says that nobody is there, in front of the question: that may be in the next frame.
        game.Server.Stop();
        game.Find("Yes")!.Get<Button>()!.Click();
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Server.Start();
        game.Restart();
        game.LeaveIntro();
        Assert.Equal(nameof(PlayerSceneName.Authentication), game.Scene);
        SignInTests.EnterPhone(game);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("Lina Haddad"), "the children");
    }

    [Fact]
    public void NothingOfOneChildIsLeftWhenTheOtherComesIn()
    {
        using var game = new GameSession(inParent: "20000001");
        StartTests.Stub(game, PlayerSceneName.MainApp);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Open(game, "Adam Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.Equal(45, game.Models.achievements!.coins);
        Application.LoadPlayerScene(PlayerSceneName.ParentHome);
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Server.Fault("/v3/students/*/**", "status", 500, inTimes: -1);
        game.Server.Fault("/v2/students/*/**", "status", 500, inTimes: -1);
        Open(game, "Lina Haddad");
        game.WaitFor(() => game.Sees("Quelque chose a coincé"), "a word about it");
        Assert.Equal("Lina Haddad", game.Models.currentStudent!.fullName);
        Assert.Null(game.Models.achievements);
        Assert.Null(game.Models.tumbo);
        Assert.Empty(game.Models.selectedLevel!.subjects);
    }

    static void Open(GameSession inGame, string inChild)
    {
        inGame.WaitFor(() => inGame.Find("Adam Haddad") != null, "the children");
        inGame.Tap(inChild);
    }
}
