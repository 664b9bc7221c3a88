using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Messages.Notifications;
using Norvel.Pupil.Unsent;
using Norvel.Shell.Hub;

namespace Norvel.Tests;

public class NewsTests
{
    /// <summary>Opens the hub for a child that has three new messages, among them a welcome and a present of 50 coins.</summary>
    /// <param name="inSeenFault">The fault for requests that mark a message as seen.</param>
    static GameSession WithNews(string inLanguage = "en", bool inComesByItself = true, string inSeenFault = "")
    {
        var game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        game.Server.LetMessagesCome(inComesByItself);
        if (inSeenFault.Length > 0) game.Server.Fault("/v2/students/*/in-app-notifications/*/seen", inSeenFault, inTimes: -1);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Enter(game);
        game.WaitFor(() => game.Models.notifications.Count > 0, "the messages");
        return game;
    }

    /// <summary>The child's coins before the present.</summary>
    const int coins = 45;

    static void Enter(GameSession inGame)
    {
        inGame.Tap("Open");
        inGame.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>Returns the child's coins from the back-end, once every gain has been reported there.</summary>
    static int Coins(GameSession inGame)
    {
        inGame.WaitFor(() => PendingGains.Read(inGame.Models.PupilId).gains.Sum(static gain => gain.coins) == 0, "the report of what was earned");
        return inGame.Booked().coins;
    }

    static int Shown(GameSession inGame) => int.Parse(inGame.Find("Coins")!.Find("Number")!.Get<Text>()!.Value, null);

    static int Bell(GameSession inGame) => inGame.Find("Messages")?.Find("Badge") is { Active: true } badge ? int.Parse(badge.Find("Number")!.Get<Text>()!.Value, null) : 0;

    [Fact]
    public void APresentThatComesByItselfIsPaidOnceAndTheNextMessageFollows()
    {
        using var game = WithNews();
        game.WaitFor(() => game.Sees("A present is waiting!"), "the present");
        // The present doesn't cover a hub whose buttons are still popping in.
        Assert.All(Application.Need<HomePanel>().animationButtons, static button => Assert.Equal(Vector2.One, button.Scale));
        game.Pass(1);
        game.Picture("news-present");
        Assert.Equal(coins, Shown(game));
        game.Tap("Answer", inTimes: 4, inApart: 0.05f);
        game.Pass(0.9f);
        game.Picture("news-coins-fly");
        game.WaitFor(() => Shown(game) == coins + 50, "the coins in their counter");
        game.WaitFor(() => game.Sees("Welcome to Lumora"), "the next message");
        Assert.Equal(coins + 50, game.Models.achievements!.coins);
        Assert.Equal(coins + 50, Coins(game));
        game.Pass(1);
        game.Tap("Answer");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);

        // At the next visit no message opens by itself, and the bell counts the unread one.
        game.Open(PlayerSceneName.MainApp);
        game.Pass(2);
        Assert.False(game.Sees("Welcome to Lumora"));
        Assert.Equal(1, Bell(game));
    }

    /// <summary>The Escape key collects the present, but opens no other screen.</summary>
    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void WhoClosesAMessageStaysInTheHub(string inLanguage)
    {
        using var game = WithNews(inLanguage);
        game.WaitFor(() => game.Find("Answer") != null, "the present");
        game.Pass(1);
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Close message") != null, "the next message");
        game.Pass(1);
        game.Picture("news-welcome-" + inLanguage);
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.Equal((nameof(PlayerSceneName.MainApp), coins + 50), (game.Scene, Coins(game)));
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }

    [Fact]
    public void APresentIsPaidOnOneDeviceOnly()
    {
        using var game = WithNews(inComesByItself: false);
        var gift = game.Models.notifications.Find(static message => message.ActionType == NotificationAction.CollectReward)!;
        game.Server.SeeElsewhere(game.Models.currentStudent!.id, gift.id);
        game.Pass(1);
        Assert.Equal(3, Bell(game));
        game.Picture("hub-bell");
        game.Tap("Messages");
        game.WaitFor(() => game.Find("Row") != null, "the list");
        game.Pass(1);
        game.Picture("news-list");
        game.Tap("Row");
        game.Pass(1);
        game.Picture("news-details");
        game.Tap("Action", inTimes: 3, inApart: 0.05f);
        game.WaitFor(() => game.Sees("You have this present already."), "an explanation");
        game.WaitFor(() => Bell(game) == 2, "that it is no news any more");
        Assert.Equal(coins, game.Models.achievements!.coins);
        Assert.Equal(coins, Coins(game));
    }

    /// <summary>A lost request or response must neither cost the child the present nor pay it twice.</summary>
    [Theory]
    [InlineData("lose")]
    [InlineData("cut")]
    public void APresentWithoutAnAnswerCanBeTakenAgain(string inFault)
    {
        using var game = WithNews("ar", inComesByItself: false);
        game.Tap("Messages");
        game.Tap("Row");
        game.Server.Fault("/v2/students/*/in-app-notifications/*/seen", inFault);
        game.Tap("Action");
        game.Tap("Ok");
        game.Picture("news-details-arabic");
        game.Tap("Action");
        game.WaitFor(() => game.Models.achievements!.coins == coins + 50, "the coins");
        Assert.Equal(coins + 50, Coins(game));
    }

    /// <summary>A retry in the background collects the present while the child still looks at it.</summary>
    [Fact]
    public void APresentThatWasPaidLaterIsTakenNoSecondTime()
    {
        using var game = WithNews(inComesByItself: false);
        game.Tap("Messages");
        game.Tap("Row");
        game.Server.Fault("/v2/students/*/in-app-notifications/*/seen", "cut");
        game.Tap("Action");
        game.Tap("Ok");
        game.WaitFor(() => game.Models.achievements!.coins == coins + 50, "the coins", 60);
        game.Pass(1);
        Assert.Equal(2, Bell(game));
        game.Tap("Action");
        for (var i = 0; i < 50; i++)
        {
            game.Step();
            Assert.Equal(coins + 50, game.Models.achievements!.coins);
        }
    }

    /// <summary>The card of a present closes only when the present is collected, which the back-end refuses for a deleted child.</summary>
    [Fact]
    public void AChildDeletedOnAnotherDeviceCanCloseAPresent()
    {
        using var game = WithNews();
        game.WaitFor(() => game.Sees("A present is waiting!"), "the present");
        game.Pass(1);
        game.Server.Delete(game.Models.currentStudent!.id);
        game.Tap("Answer");
        game.WaitFor(() => game.Sees("no longer in your account"), "the reason");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    /// <summary>The program is killed while the card is open, or after the child has pressed its button, whether or not a response arrives.</summary>
    [Theory]
    [InlineData("pass", "")]
    [InlineData("lose", "")]
    [InlineData("pass", "Answer")]
    [InlineData("lose", "Answer")]
    [InlineData("cut", "Action")]
    public void APresentIsPaidOnceWhereverTheProgramEnds(string inFault, string inPressed)
    {
        using var game = WithNews(inComesByItself: inPressed != "Action", inSeenFault: inFault);
        if (inPressed == "Action")
        {
            game.Tap("Messages");
            game.Tap("Row");
        }
        else game.WaitFor(() => game.Sees("A present is waiting!"), "the present");
        game.Pass(1);
        if (inPressed.Length > 0) game.Tap(inPressed);
        if (inPressed == "Action") game.WaitFor(() => game.Find("Ok") != null, "that it went wrong");
        game.Server.EndFaults();
        game.Server.LetMessagesCome(false);
        for (var start = 0; start < 2; start++)
        {
            game.Restart(inIsKilled: true);
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
            Enter(game);
            game.WaitFor(() => game.Models.achievements!.coins == coins + 50, "the coins");
            Assert.Equal(coins + 50, Coins(game));
            // The messages load while the hub is already open.
            game.WaitFor(() => game.Models.notifications.Find(static message => message.ActionType == NotificationAction.CollectReward)?.isSeen == true, "the message that was seen");
        }
    }

    /// <summary>No response arrives when the child takes the present. After a new sign-in, the back-end still grants it to this device.</summary>
    [Fact]
    public void ACollectedPresentIsPaidAfterTheNextSignIn()
    {
        using var game = WithNews(inSeenFault: "lose");
        game.WaitFor(() => game.Sees("A present is waiting!"), "the present");
        game.Pass(1);
        game.Tap("Answer");
        game.Server.EndFaults();
        game.Server.LetMessagesCome(false);
        game.Host.Settings.SetSecret(game.Models.playerPrefKeys.accessToken, game.Server.SignIn());
        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Enter(game);
        game.WaitFor(() => game.Models.achievements!.coins == coins + 50, "the coins");
        Assert.Equal(coins + 50, Coins(game));
    }

    /// <summary>A message leads to a screen whose data take too long to load.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheHubCanBeUsedAfterAMessagesScreenWasCancelled(bool inFromList)
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Server.Fault("/v2/students/*/reward-categories", "pass", inDelayMs: 600_000);
        Enter(game);
        Receive(game, NotificationAction.Navigation, "12", !inFromList);
        game.Models.notifications.Add(new() { id = 2, title = "One more", body = "Hello", isAuto = !inFromList });
        game.Tap(inFromList ? "Action" : "Answer");
        game.Tap("Cancel");
        game.Tap("Yes");
        if (!inFromList)
        {
            game.WaitFor(() => game.Sees("One more"), "the next message");
            game.Pass(1);
            game.Tap("Answer");
        }
        game.Tap("Messages");
        game.Pass(1);
        Assert.True(game.Find("Row") != null && game.Find("Answer") == null && game.Find("Action") == null);
        game.Server.EndFaults();
    }

    /// <summary>Gives the child a single message and opens it.</summary>
    static void Receive(GameSession inGame, NotificationAction inAction, string inTarget, bool inComesByItself)
    {
        inGame.WaitFor(() => inGame.Models.notifications.Count > 0, "the messages of the back-end");
        inGame.Models.notifications = [new() { id = 1, title = "A new trophy", body = "Look!", action = (int)inAction, redirectTo = inTarget, isAuto = inComesByItself }];
        if (inComesByItself) Application.GetSystem<InAppNotificationSystem>()!.Execute();
        else
        {
            inGame.Tap("Messages");
            inGame.Tap("Row");
        }
        inGame.Pass(1);
    }

    [Theory]
    [InlineData(NotificationAction.Navigation, "99")]
    [InlineData(NotificationAction.Navigation, "")]
    [InlineData(NotificationAction.Extern, "javascript:1")]
    public void AMessageThatLeadsNowhereSaysSo(NotificationAction inAction, string inTarget)
    {
        using var game = WithNews(inComesByItself: false);
        foreach (var comesByItself in (bool[])[false, true])
        {
            Receive(game, inAction, inTarget, comesByItself);
            game.Tap(comesByItself ? "Answer" : "Action");
            game.WaitFor(() => game.Sees("This page can’t be opened."), "the reason");
            game.Tap("Ok");
            game.Pass(1);
            game.Press(Key.Escape);
            game.Pass(1);
        }
        game.Tap("Settings");
    }

    /// <summary>The messages fail to load at first, or load slowly, and the child has opened their list meanwhile.</summary>
    [Theory]
    [InlineData("status", "Something went wrong")]
    [InlineData("pass", "Getting everything ready")]
    public void MessagesThatComeLateAreInTheOpenListAndAPresentFollowsOnceItIsClosed(string inTrouble, string inReason)
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.Server.LetMessagesCome();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Server.Fault("/v2/students/*/in-app-notifications", inTrouble, 500, inTimes: -1, inDelayMs: inTrouble == "pass" ? 600_000 : 0);
        Enter(game);
        game.Tap("Messages");
        game.WaitFor(() => game.Sees(inReason), "the reason why the list is empty");
        game.Pass(1);
        game.Picture("news-missing-" + inTrouble);
        Assert.False(game.Sees("No messages yet"));
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Row") != null, "the messages");
        game.Pass(1);
        game.Picture("news-late");
        Assert.Equal((3, null), (Bell(game), game.Find("Answer")));
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Answer") != null, "the present");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AReadMessageStaysReadUntilTheBackEndIsNotified(bool inRestarts)
    {
        using var game = WithNews(inComesByItself: false, inSeenFault: "cut");
        var read = game.Models.notifications.FindIndex(static message => message.ActionType != NotificationAction.CollectReward);
        game.Tap("Messages");
        game.WaitFor(() => game.Find("Row") != null, "the list");
        game.Tap(Application.GetPanel<InAppNotificationPanel>()!.Object.GetAll<NotificationButton>().ElementAt(read));
        game.Pass(1);
        Assert.Equal(2, Bell(game));
        if (inRestarts)
        {
            game.Restart(inIsKilled: true);
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
            Enter(game);
            game.WaitFor(() => Bell(game) == 2, "that one was read");
        }
        var key = PlayerPrefKeys.SeenMessages + game.Models.currentStudent!.id;
        Assert.True(game.Host.Settings.Has(key));
        game.Server.EndFaults();
        game.WaitFor(() => !game.Host.Settings.Has(key), "that the back-end knows", 40);
    }

    /// <summary>The child opens the message in Tumbo's home, which has the button for messages, too.</summary>
    [Fact]
    public void CakesFromAMessageCanBeFedAtOnce()
    {
        using var game = WithNews(inComesByItself: false);
        game.Models.notifications.Find(static message => message.ActionType == NotificationAction.CollectReward)!.type = RewardTypes.Cakes;
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboTutorialKey, "true");
        game.Open(PlayerSceneName.Tumbo);
        var cakes = game.Models.achievements!.cakes;
        game.Tap("Messages");
        game.Tap("Row");
        game.Tap("Action");
        game.WaitFor(() => game.Find("Feed joy") is { } button && button.GetAll<Text>().Any(text => text.Value == $"{cakes + 50}"), "the cakes on their button");
    }

    [Theory]
    [InlineData(300)]
    [InlineData(850)]
    public void ALongMessageStaysLegible(int inLetters)
    {
        using var game = WithNews(inComesByItself: false);
        var words = string.Concat(Enumerable.Repeat("On Monday there is a new chapter about the stars. ", 20))[..inLetters];
        game.Models.notifications = [new() { id = 1, title = "News", body = words, isAuto = true }];
        Application.GetSystem<InAppNotificationSystem>()!.Execute();
        game.WaitFor(() => game.Sees(words), "the message");
        game.Pass(1);
        game.Picture($"news-long-{inLetters}");
        void CheckText()
        {
            var text = Application.GetPanel<InAppNotificationPanel>()!.Object.GetAll<Text>().First(text => text.Value == words);
            Assert.InRange(text.Layout.Size, 26, 60);
            Assert.InRange(text.Layout.Width, 0, text.Rect.Width + 1);
            Assert.InRange(text.Layout.Height, 0, text.Rect.Height + 1);
        }
        CheckText();
        game.Tap("Answer");
        game.Pass(1);
        game.Tap("Messages");
        game.Tap("Row");
        game.Pass(1);
        game.Picture($"news-long-{inLetters}-details");
        CheckText();
    }

    [Fact]
    public void ManyMessagesAreTurnedPageByPage()
    {
        using var game = WithNews(inComesByItself: false);
        game.Models.notifications = [.. Enumerable.Range(1, 12).Select(static number => new NotificationModel { id = 100 + number, title = $"Message {number}", body = "Hello", isSeen = number > 3 })];
        game.Tap("Messages");
        game.WaitFor(() => game.Sees("Message 5"), "the first page");
        game.Tap("Next page");
        game.Tap("Next page");
        game.Pass(0.5f);
        Assert.Equal(["Message 11", "Message 12"], game.Texts.Where(static text => text.StartsWith("Message ", StringComparison.Ordinal)));
        game.Picture("news-last-page");
        game.Tap("Previous page");
        Assert.Equal(5, game.Texts.Count(static text => text.StartsWith("Message ", StringComparison.Ordinal)));

        game.Press(Key.Escape);
        game.Pass(1);
        game.Models.notifications = [.. Enumerable.Range(1, 203).Select(static number => new NotificationModel { id = 100 + number, title = $"Message {number}", body = "Hello" })];
        game.Tap("Messages");
        game.WaitFor(() => game.Sees("1/41"), "the number of pages");
        game.Tap("Next page");
        game.Pass(0.5f);
        game.Picture("news-many-pages");
        Assert.True(game.Sees("2/41"));

        game.Press(Key.Escape);
        game.Pass(1);
        game.Models.notifications = [];
        game.Tap("Messages");
        game.WaitFor(() => game.Sees("No messages yet"), "the empty list");
        game.Pass(1);
        game.Picture("news-none");
    }
}
