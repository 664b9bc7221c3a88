using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

public class StaffSignInTests
{
    /// <summary>
    /// Opens the authoring tool and signs in with the keyboard alone: as the author of the sample data, or as a second author beside another session.
    /// </summary>
    /// <param name="inBeside">The session of a colleague who uses the same back-end.</param>
    internal static GameSession AtTree(GameSession? inBeside = null)
    {
        const string Colleague = "nadia";
        inBeside?.Server.Hire(Colleague);
        var game = new GameSession(inSection: AppSection.Editor, inBeside: inBeside);
        SignIn(game, "1234", inBeside == null ? "editor" : Colleague);
        game.WaitForScene("MainEditor");
        game.Pass(0.5f);
        return game;
    }

    internal static void SignIn(GameSession inGame, string inPassword, string inName = "editor")
    {
        inGame.WaitFor(() => inGame.Host.Keyboard.Focused is InputField, "the form");
        inGame.Pass(0.3f);
        inGame.Type(inName);
        inGame.Press(Key.Enter);
        inGame.Type(inPassword);
        inGame.Press(Key.Enter);
    }

    [Fact]
    public void StaffSignInWronglyThenRightlyAndStaySignedInUntilTheyLeave()
    {
        using var game = new GameSession(inSection: AppSection.Editor);
        SignIn(game, "4321");
        game.WaitFor(() => game.Sees("do not match"), "the reason");
        game.Pass(0.5f);
        game.Picture("editor-sign-in-refused");
        Assert.False(game.Sees("Request Failed"));
        game.Tap("Ok");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField { Content: InputContent.Masked }, "the password to be typed again");
        game.Press(Key.Backspace);
        game.Press(Key.Backspace);
        game.Press(Key.Backspace);
        game.Press(Key.Backspace);
        game.Type("1234");
        game.Tap("Sign in");
        game.WaitForScene("MainEditor");
        Assert.False(game.Tells("4321") || game.Tells("1234"));

        game.Restart();
        for (var visit = 0; visit < 2; visit++)
        {
            if (visit > 0) SignIn(game, "1234");
            game.WaitForScene("MainEditor");
            // The second time, there is no connection. The author is signed out on this device all the same.
            if (visit > 0) game.Server.Stop();
            var token = DataBaseManager.GetToken()!;
            game.Tap("Log out");
            game.Tap("Yes");
            game.WaitForScene("EditorAuthentication");
            if (visit == 0) game.WaitFor(() => !game.Server.Knows(token), "the end of the session");
        }
        game.Server.Start();
        game.Restart();
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        Assert.False(game.Tells("1234"));
    }

    /// <summary>An author who is still signed in doesn't need the password, even if the back-end responds after the end of the intro.</summary>
    [Fact]
    public void ASignedInAuthorEntersHoweverLateTheAnswerIs()
    {
        using var game = AtTree();
        game.Server.Fault("/v3/auth/parent", "pass", inTimes: -1, inDelayMs: 60000);
        game.Restart();
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the form");
        game.Server.EndFaults();
        game.WaitForScene("MainEditor");
    }

    /// <summary>The session ends while the author works. Once the password is typed, the refused request is repeated.</summary>
    [Fact]
    public void AnAuthorWhoseSessionHasEndedSignsInAgainWithoutLeaving()
    {
        using var game = AtTree();
        game.Server.Fault("/v2/levels/*/subjects", inStatus: 401);
        game.Tap(TreeTests.Entry(game, "Year 3"));
        game.WaitFor(() => game.Sees("Your session has ended."), "the question for the password");
        game.Pass(0.5f);
        game.Type("1234");
        game.Picture("editor-sign-in-again");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("Français"), "the subjects");
        game.Pass(0.5f);
        Assert.False(game.Sees("Your session has ended."));
        Assert.Equal("MainEditor", game.Scene);
    }

    [Fact]
    public void TypingContinuesWhenTheSessionEnds()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var text = Application.GetPanel<EditModePanel>()!.questionForm.mainQuestion.Field;
        game.Server.Fault("/v2/questions/*", inStatus: 401, inMethod: "PUT");
        game.Tap(text);
        game.Press(Key.End);
        game.Type(" Et");
        game.WaitFor(() => game.Sees("Your session has ended."), "the question for the password");
        game.Pass(1);
        game.Type(" après ?");
        Assert.EndsWith(" Et après ?", text.Value);
        game.Picture("editor-session-ends");
        game.Tap("Password again");
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitFor(() => !game.Sees("Your session has ended."), "the way back");
        WritingTests.WaitUntilSaved(game);
    }

    [Fact]
    public void AnAuthorWhoLeavesDuringTheNewSignInStaysSignedOut()
    {
        using var game = AtTree();
        game.Server.Fault("/v2/levels/*/subjects", inStatus: 401);
        game.Tap(TreeTests.Entry(game, "Year 3"));
        game.WaitFor(() => game.Sees("Your session has ended."), "the question for the password");
        game.Pass(0.5f);
        game.Server.Fault("/v2/auth/login/EDITOR", "pass", inDelayMs: 60_000);
        game.Type("1234");
        game.Press(Key.Enter);
        game.Tap("Leave");
        game.WaitForScene("EditorAuthentication");
        game.Server.EndFaults();
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the late answer");
        game.Pass(2);
        Assert.Equal(("EditorAuthentication", null), (game.Scene, DataBaseManager.GetToken()));
    }

    /// <summary>The author types the password before the back-end has responded that the last session is over.</summary>
    [Fact]
    public void AnAuthorCanSignInBeforeTheLastSessionWasChecked()
    {
        using var game = AtTree();
        game.Server.Fault("/v3/auth/parent", inStatus: 401, inDelayMs: 60_000);
        game.Restart();
        SignIn(game, "1234");
        game.Server.EndFaults();
        game.WaitForScene("MainEditor");
    }

    /// <summary>A request from before the sign-out is refused late, which must not affect the next sign-in.</summary>
    [Fact]
    public void AnAuthorWhoSignsOutDuringARequestCanSignInAgain()
    {
        using var game = AtTree();
        game.Server.Fault("/v2/levels/*/subjects", inStatus: 401, inDelayMs: 60000);
        game.Tap(TreeTests.Entry(game, "Year 3"));
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Tap("Log out");
        game.Tap("Yes");
        game.WaitForScene("EditorAuthentication");
        game.Server.EndFaults();
        game.WaitFor(() => game.Server.Requests().Exists(static request => request.Contains("/subjects", StringComparison.Ordinal)), "the late answer");
        game.Pass(1);
        Assert.False(game.Sees("Your session has ended."));
        SignIn(game, "1234");
        game.WaitForScene("MainEditor");
    }
}
