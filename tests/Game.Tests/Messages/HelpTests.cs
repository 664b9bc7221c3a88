using System.Net;
using System.Net.Sockets;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Messages.Chat;
using Norvel.Ui;

namespace Norvel.Tests;

public class HelpTests
{
    const int Parent = 1001;

    static GameSession AtHome(string inLanguage = "en")
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        return game;
    }

    static void Ask(GameSession inGame, string inText)
    {
        inGame.WaitFor(() => inGame.Host.Keyboard.Focused is InputField, "the field to type into");
        inGame.Type(inText);
        inGame.Press(Key.Enter);
    }

    /// <summary>Returns the number of unread messages on the help button.</summary>
    static string Unread(GameSession inGame) => inGame.Find("Chat")?.Find("Badge") is { Active: true } badge ? badge.Find("Number")!.Get<Text>()!.Value : "";

    static int Times(GameSession inGame, string inWords) => inGame.Texts.Count(text => text == inWords);

    [Fact]
    public void WhoeverCanNotSignInAsksForHelpAndFindsTheAnswerAfterARestart()
    {
        using var game = new GameSession(inLanguage: "ar");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        game.Pass(1);
        game.Picture("help-empty-arabic");
        Ask(game, "لا تصلني رسالة الرمز.");
        game.WaitFor(() => game.Find("Typing") != null, "somebody who writes");
        game.WaitFor(() => game.Sees("شكرا على رسالتك"), "the answer");
        game.Pass(0.5f);
        game.Picture("help-before-sign-in");
        game.Restart();
        game.LeaveIntro();
        game.WaitFor(() => Unread(game) == "1", "the number of new answers");
        game.Tap("Chat");
        game.WaitFor(() => Times(game, "لا تصلني رسالة الرمز.") == 1 && game.Sees("شكرا على رسالتك"), "the talk");
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.WaitFor(() => Unread(game) == "", "that all is read");
    }

    [Fact]
    public void ASignOutBeginsANewTalkBeforeTheSignIn()
    {
        using var game = new GameSession(inLanguage: "en");
        game.LeaveIntro();
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        Assert.True(game.Sees("The next person on this device can read your messages."));
        Ask(game, "My number is 20000001.");
        game.WaitFor(() => game.Sees("Thank you for your message"), "the answer");
        game.Type("And my");
        game.Pass(1);
        game.Press(Key.Escape);
        game.Pass(1);
        SignInTests.SignInAndOut(game);
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "an empty chat");
        Assert.Equal("", ((InputField)game.Host.Keyboard.Focused!).Value);
    }

    [Fact]
    public void AnAnswerThatCameWhileTheProgramWasClosedIsNoticed()
    {
        using var game = AtHome();
        game.Host.Dispose();
        game.Server.Answer(Parent, "Try the other cable.");
        game.Server.Answer(Parent, "And switch it on.");
        game.Restart();
        game.LeaveIntro();
        game.WaitFor(() => Unread(game) == "2", "two new answers");
        game.Pass(1);
        game.Picture("home-badge");
        game.Tap("Chat");
        game.WaitFor(() => game.Sees("And switch it on."), "the answers");
        Assert.Equal("", Unread(game));
        game.Pass(0.5f);
        // Without a connection, the answers stay unread. If the program marked them later, newer answers would be marked, too.
        game.Server.Stop();
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Retry") != null, "that the connection is lost");
        game.Server.Start();
        game.Server.Answer(Parent, "Does it work now?");
        game.WaitFor(() => game.Find("Retry") == null, "the connection");
        game.Pass(2);
        game.Restart();
        game.LeaveIntro();
        game.WaitFor(() => Unread(game) == "3", "all three answers");
        game.Tap("Chat");
        game.WaitFor(() => game.Sees("Does it work now?"), "the last answer");
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.WaitFor(() => Unread(game) == "", "that all is read");
    }

    /// <summary>The connection is interrupted before or after the message has arrived, or the back-end refuses the message at first.</summary>
    [Theory]
    [InlineData("cut", 3)]
    [InlineData("lose", 1)]
    [InlineData("lose", 3)]
    [InlineData("status", 1)]
    public void AMessageArrivesOnceWhateverBreaks(string inFault, int inTimes)
    {
        using var game = AtHome();
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        Ask(game, "yes");
        game.WaitFor(() => game.Sees("Thank you for your message"), "the first answer");
        game.Server.Fault("/v3/support/conversation", inFault, inMethod: "POST", inTimes: inTimes);
        Ask(game, "yes");
        if (inFault == "status" || inTimes > 1)
        {
            game.WaitFor(() => game.Sees("Not sent"), "that it was not sent");
            game.Picture("not-sent");
            game.Tap("Send again", inTimes: 3);
        }
        game.Pass(5);
        Assert.False(game.Sees("Not sent"));
        Assert.Equal(2, Times(game, "yes"));
        game.Restart();
        game.LeaveIntro();
        game.Tap("Chat");
        game.WaitFor(() => Times(game, "yes") == 2, "both messages");
        Assert.False(game.Sees("Not sent"));
    }

    [Fact]
    public void APupilHearsOfAnAnswerInTheNextScene()
    {
        using var game = AtHome();
        game.Tap("Open");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        Ask(game, "What is a lamp?");
        game.WaitFor(() => game.Sees("Thank you for your message"), "the first answer");
        Assert.Equal("", Unread(game));
        game.Press(Key.Escape);
        game.WaitFor(() => Unread(game) == "", "that all is read");
        game.Open(PlayerSceneName.SubjectChapterSelection);
        game.Server.Answer(game.Models.currentStudent!.id, "It shines for every right answer.");
        game.Open(PlayerSceneName.MainApp);
        game.WaitFor(() => Unread(game) == "1", "the new answer");
    }

    /// <summary>A change of language doesn't interrupt a chapter. The chat stays connected, and is built again when it is next opened.</summary>
    [Fact]
    public void TheChatOfAChapterFollowsTheLanguageWithoutMissingAnAnswer()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        new PlaySession(game).Open(321);
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        Ask(game, "What is a lamp?");
        game.WaitFor(() => game.Sees("Thank you for your message"), "the first answer");
        game.Type("And a lantern");
        game.Press(Key.Escape);
        game.WaitFor(() => Unread(game) == "", "that all is read");
        game.Tap("Settings");
        game.Tap("ar");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(UiTexts.In("ar", "SettingsTitle")) && game.Find("Music") != null, "the new language");
        game.Tap("Close");
        game.Server.Answer(game.Models.currentStudent!.id, "It shines for every right answer.");
        game.WaitFor(() => Unread(game) == "1", "the new answer");
        game.Server.Fault("/v3/students/*/support/conversation", inStatus: 503, inMethod: "GET");
        game.Tap("Chat");
        game.WaitFor(() => game.Sees("It shines for every right answer."), "the answer");
        Assert.True(game.Sees(UiTexts.In("ar", "ChatTitle")));
        Assert.Equal("And a lantern", ((InputField)game.Host.Keyboard.Focused!).Value);
    }

    /// <summary>The child and the parent each have their own unsent message.</summary>
    [Fact]
    public void AnUnsentMessageStaysInTheField()
    {
        using var game = AtHome();
        Write("Is Lina in");
        game.Press(Key.Escape);
        game.Pass(1);
        game.Tap("Open");
        game.WaitForScene(PlayerSceneName.MainApp);
        Write("What is ");
        game.Open(PlayerSceneName.SubjectChapterSelection);
        game.Open(PlayerSceneName.MainApp);
        Write("a la");
        game.Restart();
        game.LeaveIntro();
        Write(" year 3?");
        game.Press(Key.Enter);
        game.WaitFor(() => Times(game, "Is Lina in year 3?") == 1, "the parent's question");
        game.Press(Key.Escape);
        game.Pass(1);
        game.Tap("Open");
        game.WaitForScene(PlayerSceneName.MainApp);
        Write("mp?");
        game.Press(Key.Enter);
        game.WaitFor(() => Times(game, "What is a lamp?") == 1, "the child's question");
        game.Open(PlayerSceneName.MainApp);
        Write("");
        Assert.Equal("", ((InputField)game.Host.Keyboard.Focused!).Value);

        void Write(string inText)
        {
            game.Tap("Chat");
            game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the field to type into");
            game.Type(inText);
            game.Pass(1);
        }
    }

    [Theory]
    [InlineData("2026-07-01", "22:30", "00:30")]
    [InlineData("2026-12-01", "22:30", "23:30")]
    [InlineData("", "rubbish", "rubbish")]
    public void MessagesShowTheFamilysOwnClock(string inDate, string inTime, string inShown) =>
        Assert.Equal(inShown, SupportChat.TimeOf(new MessagesModel { sentDate = inDate, sentTime = inTime }, TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris")));

    [Fact]
    public void AMessageWrittenWithoutAConnectionIsSentAfterARestart()
    {
        using var game = AtHome();
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        game.Server.Stop();
        Ask(game, "The sound is off.");
        game.WaitFor(() => game.Sees("Not sent"), "that it was not sent");
        game.Restart(inIsKilled: true);
        game.Server.Start();
        game.LeaveIntro();
        game.Tap("Chat");
        game.WaitFor(() => game.Sees("Thank you for your message"), "the answer");
        Assert.Equal(1, Times(game, "The sound is off."));
    }

    [Fact]
    public void MessagesArriveInTheirOrderAfterAFailure()
    {
        using var game = AtHome();
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        // A new real-time connection also sends the messages again, in their order.
        game.Server.Answer(Parent, "Hello!");
        game.WaitFor(() => game.Sees("Hello!"), "the line to support");
        game.Server.Fault("/v3/support/conversation", inStatus: 500, inMethod: "POST");
        Ask(game, "The sound is off.");
        game.WaitFor(() => game.Sees("Not sent"), "that it was not sent");
        Ask(game, "Now it is on.");
        game.WaitFor(() => game.Sees("Thank you for your message"), "the answer");
        game.Restart();
        game.LeaveIntro();
        game.Tap("Chat");
        game.WaitFor(() => game.Sees("The sound is off."), "both messages");
        Assert.Equal(["The sound is off.", "Now it is on."], game.Texts.Where(static text => text is "The sound is off." or "Now it is on."));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void MessagesFromAnOutageAppearAfterwards(bool inFirstLookFails)
    {
        using var game = AtHome();
        game.Tap("Chat");
        game.WaitFor(() => game.Find("Greeting") != null, "the empty chat");
        game.Server.Answer(Parent, "Hello!");
        game.WaitFor(() => game.Sees("Hello!"), "the line to support");
        game.Server.Stop();
        game.Server.Start();
        if (inFirstLookFails) game.Server.Fault("/v3/support/conversation", "cut", inMethod: "GET");
        game.Server.Answer(Parent, "Are you there?");
        // The program reconnects after some seconds of real time, in which minutes of game time may pass.
        game.WaitFor(() => game.Sees("Are you there?"), "what was said meanwhile", 300);
        game.Server.Answer(Parent, "Good.");
        game.WaitFor(() => game.Sees("Good."), "the line to support");
        game.Pass(4);
        Assert.Equal((1, 1, 1), (Times(game, "Hello!"), Times(game, "Are you there?"), Times(game, "Good.")));
    }

    /// <summary>The history loads slowly, or the first message gets lost, and the child goes on playing.</summary>
    [Theory]
    [InlineData("GET", "pass")]
    [InlineData("POST", "cut")]
    public void AMessageIsSentAfterTheChildHasLeftTheChat(string inMethod, string inFault)
    {
        using var game = AtHome();
        game.Tap("Open");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Server.Fault("/v3/students/*/support/conversation", inFault, inDelayMs: 1000, inMethod: inMethod);
        game.Tap("Chat");
        Ask(game, "What is a lamp?");
        Ask(game, "And a lantern?");
        game.Press(Key.Escape);
        game.Open(PlayerSceneName.SubjectChapterSelection);
        bool IsWritten(string inWords) => game.Server.Requests().Exists(request => request.StartsWith("POST", StringComparison.Ordinal) && request.Contains(inWords, StringComparison.Ordinal));
        game.WaitFor(() => IsWritten("lantern"), "the second message");
        game.Open(PlayerSceneName.MainApp);
        game.Tap("Chat");
        game.WaitFor(() => Times(game, "What is a lamp?") == 1 && Times(game, "And a lantern?") == 1 && game.Sees("Thank you for your message"), "both messages");
        game.Pass(3);
        Assert.Equal((1, 1, false), (Times(game, "What is a lamp?"), Times(game, "And a lantern?"), game.Sees("Not sent")));
        game.Restart();
        game.LeaveIntro();
        game.Tap("Open");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Tap("Chat");
        game.WaitFor(() => Times(game, "What is a lamp?") == 1 && Times(game, "And a lantern?") == 1, "both messages as they are stored");
    }

    [Fact]
    public void AnOutageLeavesTheKeyboardWhereItWas()
    {
        using var game = AtHome();
        game.Tap("Chat");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the field to type into");
        game.Type("My que");
        game.Server.Stop();
        game.WaitFor(() => game.Find("Retry") != null, "that the connection is lost");
        game.Pass(1);
        game.Server.Start();
        game.WaitFor(() => game.Find("Retry") == null, "the connection");
        game.Type("stion");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("Thank you for your message"), "the answer");
        Assert.Equal(1, Times(game, "My question"));
    }

    [Fact]
    public void SupportDoesNotSeemToTypeDuringAnOutage()
    {
        using var game = AtHome();
        game.Tap("Chat");
        Ask(game, "The sound is off.");
        game.WaitFor(() => game.Find("Typing") != null, "the dots");
        game.Server.Stop();
        game.WaitFor(() => game.Find("Typing") == null, "that the dots disappear");
        Assert.False(game.Sees("Thank you for your message"));
    }

    /// <summary>A web server in front of the back-end may pass on only requests below a secret path.</summary>
    [Fact]
    public async Task TheRealTimeConnectionKeepsThePathOfTheAddress()
    {
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        using var host = new GameHost();
        // In the program, other requests come first, and all connections use the proxy that was set when the first one was opened.
        _ = host.Web;
        using var socket = new SupportSocket(host, $"http://{server.LocalEndpoint}/k7fq2x9m", "1001", "token");
        socket.Open();
        using var limit = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        using var client = await server.AcceptTcpClientAsync(limit.Token);
        using var request = new StreamReader(client.GetStream());
        Assert.StartsWith("GET /k7fq2x9m/socket.io/?", await request.ReadLineAsync(limit.Token));
    }
}
