using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil.Unsent;
using Norvel.Ui;

namespace Norvel.Tests;

public class ParentHomeTests
{
    [Theory]
    [InlineData("status", 1)]
    [InlineData("page", 2)]
    public void ChildrenThatFailedToLoadCanBeRequestedAgain(string inFault, int inTimes)
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.Server.Fault("/v3/students", inFault, inStatus: 500, inTimes: inTimes);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Sees("could not be loaded"), "the reason");
        game.Pass(1);
        game.Picture("parent-home-failed");
        game.Tap("On");
        game.WaitFor(() => game.Find("Adam Haddad") != null, "the children");
    }

    /// <summary>
    /// After the sign-out, results that could not be sent before have to wait for the next sign-in, so the question about signing out mentions them.
    /// </summary>
    [Theory]
    [InlineData("en", false)]
    [InlineData("fr", true)]
    [InlineData("ar", true)]
    public void SigningOutMentionsResultsThatAreNotSentYet(string inLanguage, bool inIsAway)
    {
        using var play = new PlaySession(inLanguage);
        var (game, pupil) = (play.Game, play.Models.PupilId);
        play.Open(321);
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        play.Solve();
        game.WaitFor(() => PendingScores.Read(pupil).Count > 0, "the result on the device");
        game.Open(PlayerSceneName.ParentHome);
        game.Pass(2);
        if (!inIsAway) game.Server.EndFaults();
        game.Tap("Sign out");
        game.WaitFor(() => game.Find("Yes") != null, "the question", 10);
        game.Pass(1);
        game.Picture("sign-out-" + inLanguage);
        Assert.Equal((inIsAway, inIsAway), (PendingScores.Read(pupil).Count > 0, game.Sees(UiTexts.Get("SignOutKept").Split('\n')[1])));
    }

    [Theory]
    [InlineData("/v2/icons/avatars")]
    [InlineData("/resources/**")]
    public void TheChildrenAppearBeforeTheirPictures(string inPath)
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.Server.Fault(inPath, "cut", inTimes: -1);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(1);
        game.Picture("parent-home-without-faces");
        Picture?[] Faces() => [.. Application.GetPanel<StudentListPanel>()!.GeneratedCards.Select(static card => card.avatar.Picture)];
        var missing = game.Host.Pictures.Get("hatching-chick");
        Assert.All(Faces(), face => Assert.Equal(missing, face));
        game.Server.EndFaults();
        game.WaitFor(() => !Faces().Contains(missing), "the faces", 65);
        game.Picture("parent-home-with-faces");
        game.Tap("Adam Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
    }

    [Fact]
    public void AChildDeletedOnAnotherDeviceIsNotOfferedForEver()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.LeaveIntro();
        game.WaitFor(() => game.Find("Adam Haddad") != null, "the children");
        var gone = game.Models.parentChildren![0].id;
        game.Server.Delete(gone);
        game.Server.Fault("/v3/students/*/achievements", "pass", inDelayMs: 60000);
        game.Tap("Adam Haddad");
        game.Tap("Later");
        // Refused requests for the deleted child don't open a second message.
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal("Lina Haddad", Assert.Single(game.Models.parentChildren!).fullName);
        Assert.DoesNotContain(PlayerPrefKeys.Of(gone), game.Host.Settings.Has);
    }

    /// <summary>When the list of children is loaded, the device removes its data of a child that is no longer in the list.</summary>
    [Fact]
    public void NothingOfAChildThatWasDeletedElsewhereStaysHere()
    {
        using var game = new GameSession(inParent: "20000001");
        game.LeaveIntro();
        game.WaitFor(() => game.Models.parentChildren != null, "the children");
        var ids = game.Models.parentChildren!.ConvertAll(static child => child.id);
        foreach (var id in ids) game.Host.Settings.Set(PlayerPrefKeys.UnsentMessages + id, "Hello?");
        game.Server.Delete(ids[0]);
        game.Restart();
        game.LeaveIntro();
        game.WaitFor(() => game.Models.parentChildren is { Count: 1 }, "the other child");
        Assert.Equal((false, true), (game.Host.Settings.Has(PlayerPrefKeys.UnsentMessages + ids[0]), game.Host.Settings.Has(PlayerPrefKeys.UnsentMessages + ids[1])));
    }

    /// <summary>Neither the form nor the choice of a pet can be completed for a child that was deleted on another device.</summary>
    [Theory]
    [InlineData("Adam Haddad")]
    [InlineData("Omar")]
    public void AParentWhoEditsADeletedChildReturnsToTheOthers(string inChild)
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        // Omar has no pet yet, so he has to choose one first.
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", "Omar"), ("levelId", "5"), ("gender", "1"));
        game.LeaveIntro();
        game.WaitFor(() => game.Find(inChild) != null, "the children");
        var child = game.Models.parentChildren!.Find(child => child.fullName == inChild)!.id;
        if (inChild == "Omar")
        {
            game.Tap(inChild);
            game.WaitFor(() => game.Find("Choose") != null, "the pets");
            game.Server.Delete(child);
            game.Tap("Choose");
        }
        else
        {
            game.Tap(game.Find(inChild)!.Get<StudentAccountCard>()!.editButton);
            game.Pass(0.5f);
            game.Tap("Full name");
            game.Type("a");
            game.Server.Delete(child);
            game.Tap("Save");
        }
        game.WaitFor(() => game.Sees("no longer in your account"), "the reason");
        game.Tap("Ok");
        game.WaitFor(() => game.Models.parentChildren is { Count: 2 } && game.Scene == nameof(PlayerSceneName.ParentHome), "the others");
    }

    /// <summary>A new password on another device has ended this session. The message offers no retry, because it could not help.</summary>
    [Fact]
    public void WhoWasSignedOutElsewhereIsToldWhenAChildIsOpened()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.LeaveIntro();
        game.WaitFor(() => game.Find("Adam Haddad") != null, "the children");
        game.Server.Fault("/v3/students/**", "status", 401, inTimes: -1);
        game.Tap("Adam Haddad");
        game.WaitFor(() => game.Sees("You are no longer signed in"), "the reason");
        game.Pass(0.5f);
        game.Picture("signed-out-elsewhere");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.Authentication);
    }

    [Fact]
    public void AfterANewStartTheLastChildIsFramedAndTheKeyboardBeginsWithTheChildren()
    {
        using var game = new GameSession(inParent: "20000001");
        StartTests.Stub(game, PlayerSceneName.MainApp);
        game.LeaveIntro();
        game.Tap("Lina Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Restart();
        game.LeaveIntro();
        game.WaitFor(() => game.Find("Lina Haddad") != null, "the children");
        game.Pass(0.5f);
        StudentAccountCard Card(string inName) => game.Find(inName)!.Get<StudentAccountCard>()!;
        Assert.True(Card("Lina Haddad").activeAccountBorder.Object.Active);
        Assert.False(Card("Adam Haddad").activeAccountBorder.Object.Active);

        var stops = new List<string>();
        for (var i = 0; i < 10; i++)
        {
            game.Press(Key.Tab);
            stops.Add(((Component)game.Host.Keyboard.Focused!).Name);
            if (i == 2) game.Picture("parent-home-keyboard");
        }
        Assert.Equal(["Add a child", "Edit", "Open", "Edit", "Open", "Account", "Chat", "Settings", "Sign out", "Close"], stops);
    }
}
