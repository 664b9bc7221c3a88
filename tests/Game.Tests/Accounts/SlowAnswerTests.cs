using Norvel.App;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

public class SlowAnswerTests
{
    /// <summary>Delays the requests to a path until the test ends the fault. The limit of a minute is enough even on a busy computer.</summary>
    static void HoldBack(GameSession inGame, string inPath) => inGame.Server.Fault("/v3/auth/" + inPath, "pass", inTimes: -1, inDelayMs: 60000);

    [Fact]
    public void EveryWaitIsShownAndNoPressCountsTwice()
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

    /// <summary>Checks that the program shows that it is waiting, and presses everything meanwhile, as impatient people do.</summary>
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

    /// <summary>Requests that waited for the connection are sent one after the other. A request that was given up must not delay the next.</summary>
    [Fact]
    public void ARetryDoesNotWaitForTheRequestThatWasGivenUp()
    {
        using var game = SignInTests.AtSignIn();
        GameSession.NeverGiveUp();
        game.Server.Stop();
        game.Type("20000001");
        game.Press(Key.Enter);
        game.Pass(2);
        game.Server.Start();
        game.Server.Fault("/v3/auth/check-phone", "pass", inDelayMs: 600_000);
        game.WaitFor(() => game.Server.HasFaulted, "the late request");
        game.WaitFor(static () => !Application.GetSystem<PopUps.ServerMessages>()!.IsOpen, "the form");
        game.Pass(1);
        game.Press(Key.Escape);
        game.Pass(1);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
    }

    /// <summary>The user may want to correct the number or the password, so the first attempt must not open the next screen any more.</summary>
    [Fact]
    public void ALateAnswerDoesNothingOnceTheUserHasStoppedWaiting()
    {
        using var game = SignInTests.AtSignIn();
        HoldBack(game, "check-phone");
        game.Type("29999999");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Give up") != null, "a way out", 10);
        game.Picture("sign-in-slow");
        game.Server.EndFaults();
        // The response has arrived, but the program handles the key before it.
        Assert.True(SpinWait.SpinUntil(() => !game.Host.Main.IsEmpty, TimeSpan.FromMinutes(1)));
        game.Press(Key.Escape);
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

    /// <summary>After the user has stopped waiting, the typed words are still there and can be saved again.</summary>
    [Fact]
    public void AFormCanBeUsedAgainOnceTheUserStopsWaiting()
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
        // While the form is being saved, no other control reacts to a key.
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Give up") != null, "a way out", 10);
        game.Picture("account-slow");
        game.Press(Key.Escape);
        game.WaitFor(() => game.Sees("Réessayer"), "the form", 2);
        game.Server.EndFaults();
        game.Tap("Save");
        game.WaitFor(() => game.Find("Change phone") == null, "the home");
    }

    /// <summary>
    /// The user closes the window while a form is being saved. The question about that appears above the waiting screen, which stays after "No".
    /// </summary>
    /// <param name="inIsFirst">True when the screen for questions has not been loaded before.</param>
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
        // The question can be answered with the keyboard, too.
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.WaitFor(() => game.Find("No") != null, "the question");
        game.Pass(0.6f);
        game.Press(Key.Tab);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Host.CloseRequested, "the end of the program", 2);
    }

    /// <summary>
    /// Without a connection, a request that locks the screen fails at once. If it were sent later, it would be carried out after the user has gone on.
    /// </summary>
    [Theory]
    [InlineData("Choose", "/v2/students/", "Tap once more.")]
    [InlineData("New code", "/v3/auth/check-phone", "That did not work")]
    [InlineData("Save", "/v3/auth/password-reset/reset", "That did not work")]
    [InlineData("Confirm phone number", "/v3/auth/", "That did not work")]
    public void WhatIsPressedWithoutAConnectionIsNotDoneLater(string inButton, string inPath, string inAdvice)
    {
        using var game = inButton == "Choose" ? HubGame.WithNewChild("en") : SignInTests.AtSignIn("en");
        switch (inButton)
        {
            case "Choose":
                game.LeaveIntro();
                game.WaitForScene(PlayerSceneName.ParentHome);
                game.Pass(1);
                game.Tap(HubGame.New);
                break;
            case "New code":
                SignUpTests.AskForCode(game);
                game.WaitFor(() => game.Find("New code")!.Get<Button>()!.IsInteractable, "another code", 60);
                break;
            case "Save":
                SignInTests.EnterPhone(game);
                game.Tap("Forgot password");
                game.Tap("Yes");
                game.WaitFor(() => game.Find("New password") != null, "the question for the code");
                var code = SignUpTests.CodeOnTelephone(game);
                game.Pass(0.5f);
                game.Type(code);
                break;
            default:
                SignInTests.EnterPhone(game, ChildrenTests.Unconfirmed);
                game.Type("1234");
                game.Press(Key.Enter);
                game.WaitFor(() => game.Find(inButton) != null, "the question for the code");
                game.Type(SignUpTests.CodeOnTelephone(game));
                break;
        }
        game.WaitFor(() => game.Find(inButton) is { } found && found.Get<Button>()!.IsInteractable, "the button");
        game.Server.Stop();
        // Presses the button directly, because the message about the connection may already cover it.
        game.Find(inButton)!.Get<Button>()!.Click();
        game.WaitFor(() => game.Texts.Any(text => text.Contains(inAdvice, StringComparison.Ordinal)), "a word about it");
        game.Server.Start();
        game.WaitFor(static () => Application.GetSystem<InternetCheckSystem>() is { Status: ConnectionStatus.Connected }, "the connection");
        game.Pass(2);
        Assert.DoesNotContain(game.Server.Requests(), request => request.Contains(inPath, StringComparison.Ordinal) && (inButton == "New code" || request.StartsWith("POST", StringComparison.Ordinal)));
    }

    /// <summary>A user who stops waiting gets no message about the missing response.</summary>
    [Fact]
    public void StoppingTheCheckOfACodeShowsNoMessage()
    {
        using var game = SignInTests.AtSignIn("en");
        SignUpTests.AskForCode(game);
        game.Type(SignUpTests.CodeOnTelephone(game) == "1111" ? "2222" : "1111");
        game.WaitFor(() => game.Find("Next") != null, "the rest of the form");
        game.Tap("Box");
        HoldBack(game, "check-phone");
        game.Tap("Next");
        game.Tap("Give up");
        game.Server.EndFaults();
        game.Pass(1);
        Assert.True(game.Find("Ok") == null);
        // After that the number can still be corrected.
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.True(Application.GetPanel<Norvel.Accounts.SignIn.PhoneSectionPanel>() is { IsOpen: true });
    }

    /// <summary>The back-end has created the account, but the user has stopped waiting for the response. The next press opens that account.</summary>
    [Fact]
    public void TheYearCanBeChosenAgainAfterASignUpWasStopped()
    {
        using var game = SignInTests.AtSignIn("en");
        SignUpTests.AskForCode(game);
        game.Type(SignUpTests.CodeOnTelephone(game));
        SignUpTests.GoOnToYears(game);
        game.Server.Fault("/v3/auth/register", "late", inDelayMs: 60_000);
        game.Tap("Level");
        game.Tap("Give up");
        game.Server.EndFaults();
        game.Tap("Level");
        game.WaitFor(() => game.Find("Choose") != null, "the pets");
    }

    /// <summary>The response to a request of one family arrives when another family has signed in.</summary>
    [Fact]
    public void NobodySeesTheChildrenOfTheFamilyBefore()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.LeaveIntro();
        CareTests.Open(game, "Add child");
        CareTests.Enter(game, "Add child");
        game.Tap("Save");
        game.WaitFor(() => game.Find("Add another") != null, "the question about the other child");
        game.Server.Fault("/v3/students", "lose", inMethod: "POST", inTimes: 3);
        game.Tap("Add another");
        game.WaitFor(() => game.Find("Refused") != null, "a word on the form");
        game.Server.Fault("/v3/students", "pass", inMethod: "GET", inDelayMs: 60_000);
        game.Press(Key.Escape);
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the request for the children");
        // The back-end must not receive the sign-out, or it would refuse the delayed request.
        game.Server.Fault("/v3/auth/logout", "cut");
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        SignInTests.EnterPhone(game, ChildrenTests.Unchecked);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
        var own = game.Models.parentChildren!.Count;
        game.Server.EndFaults();
        game.Pass(2);
        Assert.Equal(own, game.Models.parentChildren!.Count);
    }

    [Fact]
    public void TheSignInContinuesAfterALostConnection()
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

    /// <summary>
    /// The program is closed before it can send the first sign-out. The back-end receives the second one only after the next sign-in, whose session
    /// must not end.
    /// </summary>
    [Fact]
    public void WhoSignsOutWithoutAConnectionIsSignedOut()
    {
        using var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitFor(() => game.Sees("Lina Haddad"), "the children");
        game.Server.Stop();
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        game.Pass(1);
        game.Tap("Retry");
        // The next checks of the connection must not show the message again, even if one ends while it slides out.
        Application.GetSystem<InternetCheckSystem>()!.CheckNow();
        game.Pass(20);
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Server.Start();
        game.Restart();
        game.LeaveIntro();
        Assert.Equal(nameof(PlayerSceneName.Authentication), game.Scene);
        SignIn();

        HoldBack(game, "logout");
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        SignIn();
        game.Server.EndFaults();
        game.WaitFor(() => game.Server.Requests().Exists(static request => request.Contains("auth/logout", StringComparison.Ordinal)), "the sign-out");
        game.Pass(0.5f);
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);

        void SignIn()
        {
            SignInTests.EnterPhone(game);
            game.Type("1234");
            game.Press(Key.Enter);
            game.WaitFor(() => game.Sees("Lina Haddad"), "the children");
        }
    }

    /// <summary>Both children are in the same school year.</summary>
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
        game.WaitForSubjects();
        Assert.NotEmpty(game.Models.selectedLevel!.subjects);
        var year = game.Models.selectedLevel.id;
        Application.LoadPlayerScene(PlayerSceneName.ParentHome);
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Models.parentChildren!.ForEach(child => child.levelId = year);
        game.Server.Fault("/v3/students/*/**", "status", 500, inTimes: -1);
        game.Server.Fault("/v2/students/*/**", "status", 500, inTimes: -1);
        Open(game, "Lina Haddad");
        game.WaitFor(() => game.Sees("Il y a eu un petit problème"), "a word about it");
        Assert.Equal("Lina Haddad", game.Models.currentStudent!.fullName);
        Assert.Null(game.Models.achievements);
        Assert.Null(game.Models.tumbo);
        Assert.Equal(year, game.Models.selectedLevel!.id);
        Assert.Empty(game.Models.selectedLevel.subjects);
    }

    static void Open(GameSession inGame, string inChild)
    {
        inGame.WaitFor(() => inGame.Find("Adam Haddad") != null, "the children");
        inGame.Tap(inChild);
    }
}
