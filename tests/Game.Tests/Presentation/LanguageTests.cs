using Norvel.Accounts;
using Norvel.Accounts.Children;
using Norvel.Accounts.Profile;
using Norvel.Accounts.SignIn;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Rewards;
using Norvel.Shell.Settings;
using SkiaSharp;

namespace Norvel.Tests;

public class LanguageTests
{
    /// <summary>The program is set to Arabic and the chapter is French: in play, all messages and buttons are French.</summary>
    [Fact]
    public void OnlyTheChaptersLanguageIsSpokenInPlay()
    {
        using var play = new PlaySession("ar", inKnowsAll: false);
        var game = play.Game;
        void Listen(string inShown)
        {
            game.WaitFor(() => game.Find(inShown) != null, inShown);
            game.Pass(0.6f);
            game.Picture("spoken-" + inShown);
            Assert.DoesNotContain(game.Texts, ArabicText.HasArabic);
        }
        play.Open(321);
        Listen("ExerciseList");
        game.Tap("Back");
        Listen("Question");
        game.Tap("No");
        game.Tap("Exercise1");
        Listen("MyTurn");
        game.Tap("MyTurn");
        // The hand also explains what the story is for.
        Listen("SkipTour");
        game.Tap("SkipTour");
        Listen("SituationScreen");
        game.Tap("CloseSituation");
        game.Tap("Leave");
        Listen("Question");
        game.Tap("No");
        play.Answer(false);
        Listen("TryAgain");
        game.Tap("TryAgain");
        for (var question = 0; question < 3; question++)
        {
            play.Answer(true);
            Listen("Continue");
            game.Tap("Continue");
        }
        Listen("Collect");
        game.Server.Fault("/v2/students/**", inStatus: 500, inTimes: -1);
        Application.GetSystem<UserAchievementsSystem>()!.Collect([new() { id = 41 }], static _ => { });
        Listen("Message");
    }

    /// <summary>
    /// Returns texts and buttons that overlap. Many have fixed positions, so one more line of text could slip below a button unnoticed.
    /// </summary>
    static IEnumerable<string> Meetings(GameSession inGame)
    {
        var things = Application.Panels.Where(static panel => panel.IsOpen).SelectMany(static panel => panel.Object.GetAll<Text>().Where(static text => text.Value.Length > 0).Concat<Component>(panel.Object.GetAll<Button>()))
            .Where(static thing => thing.IsActiveAndEnabled && thing.Rect.Alpha > 0.01f && !IsHidden(thing));
        foreach (var beside in things.GroupBy(static thing => thing.Object.Parent).Select(static group => group.ToList()))
            foreach (var (place, thing) in beside.Index())
                foreach (var other in beside.Skip(place + 1).Where(other => other.Object != thing.Object))
                    if (SKRect.Intersect(PlaceOf(thing), PlaceOf(other)) is { Width: > 4, Height: > 4 } shared)
                        yield return $"{NameOf(thing)} and {NameOf(other)} share {shared.Width:0} x {shared.Height:0}";
    }

    static string NameOf(Component inThing) => inThing is Text text ? $"\"{text.Value}\"" : inThing.Name;

    /// <summary>
    /// Returns the rectangle of a component. For a text, this is where its letters are, which may be less or more than its own rectangle.
    /// </summary>
    static SKRect PlaceOf(Component inThing)
    {
        var (rect, inside) = (inThing.Rect, new SKRect(0, 0, inThing.Rect.Width, inThing.Rect.Height));
        if (inThing is Text { Layout: var layout }) inside = SKRect.Create(layout.OriginIn(inside), new(layout.Width, layout.Height));
        var (min, max) = (rect.ToWorld(new(rect.Min.X + inside.Left, rect.Max.Y - inside.Bottom)), rect.ToWorld(new(rect.Min.X + inside.Right, rect.Max.Y - inside.Top)));
        return new(min.X, min.Y, max.X, max.Y);
    }

    static bool IsHidden(Component inThing)
    {
        for (var place = inThing.Object; place != null; place = place.Parent)
            if (place.Get<Canvas>() is { Enabled: false }) return true;
        return false;
    }

    [Fact]
    public void AComingChapterUsesTheSameWordBeforeAndAfterATap()
    {
        using var game = HubGame.Open();
        game.Tap("Learn");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        var subject = game.Models.selectedLevel!.subjects.First(static subject => subject.Language == ContentLanguage.Arabic);
        game.Tap(subject.title);
        game.Tap("Go");
        game.WaitFor(() => subject.ChapterTypes.Count > 0, "the chapters");
        var group = subject.ChapterTypes[^1];
        group.chapters[0].isComingSoon = true;
        game.Tap(group.name);
        game.Tap(group.chapters[0].title);
        game.WaitFor(() => game.Find("Details") != null, "the chapter's card");
        game.Pass(1);
        game.Picture("soon");
        // Each chapter says so on its button, and the chosen one on its card, too.
        Assert.Equal(group.chapters.Count(static chapter => chapter.isComingSoon) + 1, game.Texts.Count(static text => text == "قريبا"));
        Assert.False(game.Sees("Bientôt"));
    }

    /// <summary>
    /// The buttons to press on the way to each screen of the parents. "=" types the text after it, "#" the code that was received, and ">" presses
    /// Enter.
    /// </summary>
    static readonly string[] atSignIn =
        ["=20000001/>", "=20000001/>/Forgot password/Yes", "=27654321/>/#", "=27654321/>/#/More", "=27654321/>/#/More/Agree/Next", "=27654321/>/#/More/Agree/Next/Confirm", "Chat", "Chat/Contact us", "Settings"];
    static readonly string[] atHome =
    [
        "Account", "Account/Delete account", "Account/Change phone", "Account/Change phone/Forgot password/Yes", "Add a child", "Add a child/=Hedi/Save", "Edit", "Child",
        "Chat", "Chat/Contact us", "Settings", "Sign out", "Close"
    ];

    static void Visit(GameSession inGame, string[] inWays, HashSet<Type> inMet)
    {
        foreach (var way in inWays)
        {
            foreach (var step in way.Split('/'))
            {
                if (step == ">") inGame.Press(Key.Enter);
                else if (step == "#") inGame.Type(SignUpTests.CodeOnTelephone(inGame));
                else if (step[0] == '=') inGame.Type(step[1..]);
                else inGame.Tap(step);
                inGame.Pass(1);
            }
            inGame.Picture($"language-{way.Replace('/', '-')}-{inGame.Host.Settings.Get("language")}");
            Assert.Equal([], Meetings(inGame).Select(things => $"{way}: {things}"));
            inMet.UnionWith(Application.Panels.Select(static panel => panel.GetType()));
            var phone = Application.GetPanel<PhoneSectionPanel>();
            Control start = phone != null ? phone.phoneInputField.Field : Application.GetPanel<ParentHomePanel>()!.accountSettingsButton;
            for (var left = 8; left > 0 && !(inGame.Host.Keyboard.IsReachable(start) && phone is not { IsOpen: false }); left--)
            {
                // If something was typed, the program first asks whether to leave.
                if (inGame.Sees(Norvel.Ui.UiTexts.Get("LeaveUnsaved"))) inGame.Tap("Yes");
                else inGame.Press(Key.Escape);
                inGame.Pass(1);
            }
            phone?.phoneInputField.Text = "";
            Application.GetPanel<EnterCodeSectionPanel>()?.privacyPolicy.Set(false);
        }
    }

    [Theory]
    [InlineData("ar")]
    [InlineData("en")]
    public void NothingOverlapsOnTheScreensOfTheParents(string inLanguage)
    {
        var met = new HashSet<Type>();
        using (var game = SignInTests.AtSignIn(inLanguage)) Visit(game, atSignIn, met);
        using (var game = new GameSession(inParent: ChildrenTests.Family, inLanguage: inLanguage))
        {
            game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", ""), ("levelId", "5"));
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
            game.Pass(1);
            Visit(game, atHome, met);
        }
        // A new screen of the parents must be added to the ways above. Of these four, two appear only when something has to be confirmed, and two
        // belong to a child.
        met.UnionWith([typeof(AccountVerificationPanel), typeof(StudentDataVerificationPanel), typeof(PlayerProfilePanel), typeof(SelectLevelView)]);
        Assert.Empty(typeof(FormPage).Assembly.GetTypes().Where(static type => !type.IsAbstract && type.IsAssignableTo(typeof(AppPanel)) && type.Namespace!.StartsWith("Norvel.Accounts", StringComparison.Ordinal)).Except(met));
    }

    static void Speak(GameSession inGame, string inLanguage)
    {
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Application.GetPanel<SettingsControlsPanel>()!.OpenView());
        inGame.Tap(inLanguage);
        inGame.Tap("Yes");
    }

    /// <summary>Returns the texts that the back-end writes in the program's language.</summary>
    static List<string> Names(PlayerModels inModels) =>
    [
        .. inModels.levels.Where(static level => !level.isDev).Select(static level => level.name), .. inModels.availableCountries.Select(static country => country.name), inModels.remoteConfig!.updateLevelMessage,
        .. (inModels.selectedLevel?.Subjects ?? []).Where(static subject => !subject.isLanguage).Select(static subject => subject.title),
        .. inModels.rewardCategories.Select(static category => category.title), .. inModels.notifications.Select(static message => message.body)
    ];

    /// <summary>
    /// Wherever the language is chosen, everything uses it from then on. A chapter isn't interrupted for it: the hub shows the new language
    /// afterwards.
    /// </summary>
    [Theory]
    [InlineData(PlayerSceneName.Authentication, PlayerSceneName.Authentication)]
    [InlineData(PlayerSceneName.ParentHome, PlayerSceneName.ParentHome)]
    [InlineData(PlayerSceneName.MainApp, PlayerSceneName.MainApp)]
    [InlineData(PlayerSceneName.Achievements, PlayerSceneName.MainApp)]
    [InlineData(PlayerSceneName.InGame, PlayerSceneName.MainApp)]
    public void AnotherLanguageIsSpokenEverywhere(PlayerSceneName inFrom, PlayerSceneName inTo)
    {
        using var game = inFrom == PlayerSceneName.Authentication ? SignInTests.AtSignIn() : new GameSession(inParent: "20000001");
        var play = inFrom.IsOfParents() ? null : new PlaySession(game);
        if (inFrom == PlayerSceneName.InGame) play!.Open(321);
        else if (play != null && inFrom != PlayerSceneName.MainApp) game.Open(inFrom);
        else if (inFrom == PlayerSceneName.ParentHome) game.LeaveIntro();
        game.WaitForScene(inFrom);
        game.WaitFor(static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(), "what comes behind the screen");
        var old = Names(game.Models);
        Speak(game, "ar");
        game.WaitFor(static () => Application.GetPanel<DownloadLanguagesPopUp>() is { IsOpen: true }, "the download");
        game.WaitFor(static () => Application.GetPanel<DownloadLanguagesPopUp>() is not { IsOpen: true }, "its end");
        if (inFrom == PlayerSceneName.InGame)
        {
            game.Tap("Close");
            game.Tap("Back");
            game.Tap("Yes");
        }
        game.WaitFor(() => game.Scene == inTo.ToString() && game.Find("Music") == null, "the new language");
        game.WaitFor(static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(), "what comes behind the screen");
        game.Pass(1);
        game.Picture($"spoken-after-{inFrom}");
        Assert.Empty(old.Intersect(Names(game.Models)));
        Assert.Equal(old.Count, Names(game.Models).Count);
        // The letters of the program's name are separate texts, so single letters are allowed.
        Assert.DoesNotContain(game.Texts, text => text.Length > 1 && text != game.Models.currentStudent?.fullName && game.Models.parentChildren?.Exists(child => child.fullName == text) != true && text.Any(char.IsAsciiLetterLower));
    }

    /// <summary>If the download went on, its texts could replace those of a language that is chosen next.</summary>
    [Fact]
    public void CancellingAnotherLanguageEndsItsDownload()
    {
        using var game = SignInTests.AtSignIn();
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the sign-in");
        game.Server.Fault("/v3/languages/*/content", "pass", inDelayMs: 600_000);
        Speak(game, "ar");
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        game.Tap(Application.GetPanel<DownloadLanguagesPopUp>()!.Object.Find("Close")!.Get<Engine.Button>()!);
        game.WaitFor(() => game.Host.Web.UnderWay == 0, "the end of the request");
        game.Pass(0.1f);
        // A download that only ran out of time would be logged.
        Assert.DoesNotContain(game.Lines, static line => line.Contains("Download failed", StringComparison.Ordinal));
        Assert.Equal("fr", game.Host.Settings.Get("language"));
    }

    /// <summary>The telephone that shows the code belongs to no screen.</summary>
    [Fact]
    public void TheTelephoneWithTheCodeChangesItsLanguageToo()
    {
        using var game = SignInTests.AtSignIn();
        SignUpTests.AskForCode(game);
        var code = SignUpTests.CodeOnTelephone(game);
        Speak(game, "ar");
        game.WaitFor(() => game.Find("Music") == null && game.Find("Phone number") != null, "the sign-in in the new language");
        game.Pass(1);
        game.Picture("language-telephone");
        Assert.True(game.Find("Telephone")!.Rect.Position.X > 960);
        Assert.True(game.Sees(Norvel.Ui.UiTexts.In("ar", "SignUpCodeTitle")));
        // The code is still valid.
        SignUpTests.AskForCode(game);
        Assert.Equal(code, SignUpTests.CodeOnTelephone(game));
    }

    /// <summary>
    /// The screen is built again for the new language. A user who has typed something is asked first, and nothing changes after "No".
    /// </summary>
    [Fact]
    public void AChangeOfLanguageAsksBeforeTypedWordsAreLost()
    {
        using var game = HubGame.Open();
        game.Open(PlayerSceneName.PlayerProfile);
        game.WaitFor(() => game.Find("Full name") != null, "the profile");
        game.Find("Full name")!.Get<InputField>()!.Value = "Nour";
        Speak(game, "ar");
        game.WaitFor(() => game.Sees(Norvel.Ui.UiTexts.In("fr", "LeaveUnsaved")), "the question");
        game.Tap("No");
        game.Pass(3);
        Assert.Equal(("Nour", "fr"), (game.Find("Full name")!.Get<InputField>()!.Value, game.Host.Settings.Get("language")));
        game.Tap("ar");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(Norvel.Ui.UiTexts.In("fr", "LeaveUnsaved")), "the question");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.MainApp);
        Assert.Equal("ar", game.Host.Settings.Get("language"));
    }
}
