using System.Text.RegularExpressions;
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
using SkiaSharp;

namespace Norvel.Tests;

public partial class LanguageTests
{
    /// <summary>The program speaks Arabic, the chapter French: whatever is said in play is French, with all its buttons.</summary>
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
        // And what the story is for.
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

    static void Speak(GameSession inGame, string inLanguage)
    {
        inGame.Tap("Settings");
        inGame.Tap(inLanguage);
        inGame.Tap("Yes");
        inGame.WaitFor(() => inGame.Host.Settings.Get("language") == inLanguage && inGame.Find("Music") == null && Application.GetPanel<DownloadLanguagesPopUp>() is not { IsOpen: true }, "the new language");
        inGame.Pass(1);
    }

    /// <summary>Every text on the screen with its place.</summary>
    static List<string> Seen(GameSession inGame) => [.. inGame.Host.Scenes.Active.GetAll<Text>().Concat(inGame.Host.Scenes.Additive.SelectMany(static scene => scene.GetAll<Text>()))
        .Where(static text => text.Object.ActiveInTree && text.Rect.Alpha > 0.01f && text.Value.Length > 0 && !IsHidden(text))
        .Select(static text => $"{Digits().Replace(text.Value, "0")} {text.Rect.ToWorld(text.Rect.Center):0}").Order()];

    /// <summary>Much lies by fixed places: one more line on a card would slip below its button or another line, and nobody notice.</summary>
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

    /// <summary>Of a text, where its letters stand: that may be less or more than its rectangle.</summary>
    static SKRect PlaceOf(Component inThing)
    {
        var (rect, inside) = (inThing.Rect, new SKRect(0, 0, inThing.Rect.Width, inThing.Rect.Height));
        if (inThing is Text { Layout: var layout }) inside = SKRect.Create(layout.OriginIn(inside), new(layout.Width, layout.Height));
        var (min, max) = (rect.ToWorld(new(rect.Min.X + inside.Left, rect.Max.Y - inside.Bottom)), rect.ToWorld(new(rect.Min.X + inside.Right, rect.Max.Y - inside.Top)));
        return new(min.X, min.Y, max.X, max.Y);
    }

    /// <summary>Seconds go by, and codes differ.</summary>
    [GeneratedRegex(@"\d+")]
    private static partial Regex Digits();

    static bool IsHidden(Component inThing)
    {
        for (var place = inThing.Object; place != null; place = place.Parent)
            if (place.Get<Canvas>() is { Enabled: false }) return true;
        return false;
    }

    [Fact]
    public void WhatIsStillToComeSaysSoInTheSameWordBeforeAndAfterATap()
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
        Assert.Equal(2, game.Texts.Count(static text => text == "قريبا"));
        Assert.False(game.Sees("Bientôt"));
    }

    /// <summary>Somebody notices in the middle of a form that the program could speak another language.</summary>
    [Theory]
    [InlineData("fr", "ar")]
    [InlineData("ar", "en")]
    public void ACodeThatIsBeingTypedStays(string inFrom, string inTo)
    {
        using var game = SignInTests.AtSignIn(inFrom);
        SignInTests.EnterPhone(game, "20123456");
        game.Type("12");
        Speak(game, inTo);
        game.Picture($"language-code-{inTo}");
        Assert.Equal("12", Application.GetPanel<Accounts.SignUp.EnterCodeSectionPanel>()!.accessCodeFields.Value.Trim());
        game.Tap("Back");
        game.Pass(1);
        var phone = Application.GetPanel<Accounts.SignIn.PhoneSectionPanel>()!.phoneInputField;
        Assert.Equal("20123456", phone.Text);
        phone.Text = "";
        game.Picture($"language-phone-{inTo}");
        // As if the program had never spoken otherwise.
        var seen = Seen(game);
        Application.ReloadScene();
        game.Pass(2);
        game.Picture($"language-phone-{inTo}-anew");
        Assert.Equal(Seen(game), seen);
    }

    /// <summary>What is left to do lies on the other side now.</summary>
    [Fact]
    public void TheHandPointsAtItInTheNewLanguage()
    {
        using var game = SignInTests.AtSignIn("fr");
        SignUpTests.AskForCode(game);
        game.Type(SignUpTests.CodeOnTelephone(game));
        Speak(game, "ar");
        game.Picture("language-hand");
        var panel = Application.GetPanel<EnterCodeSectionPanel>()!;
        var place = panel.handIndicator.Rect.Position;
        game.Tap(panel.accessCodeFields.fields[0]);
        game.Tap("Digits done");
        Assert.Equal(panel.handIndicator.Rect.Position, place);
    }

    /// <summary>At home, and where names or the phone are to be confirmed first.</summary>
    [Theory]
    [InlineData("20000001", "fr", "ar")]
    [InlineData("20000001", "ar", "fr")]
    [InlineData(ChildrenTests.Unchecked, "en", "ar")]
    [InlineData(ChildrenTests.Unconfirmed, "ar", "en")]
    public void TheParentsHomeSpeaksAnotherLanguageAsIfItHadAlways(string inParent, string inFrom, string inTo)
    {
        using var game = new GameSession(inParent: inParent, inLanguage: inFrom);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(1);
        var field = game.Host.Scenes.Additive.SelectMany(static scene => scene.GetAll<InputField>()).FirstOrDefault();
        field?.Value = "5";
        Speak(game, inTo);
        game.Picture($"language-home-{inTo}-{inParent}");
        if (field != null)
        {
            Assert.True(game.Host.Input.IsReachable(field));
            Assert.Equal("5", field.Value);
            field.Value = "";
        }
        var seen = Seen(game);
        Application.ReloadScene();
        game.Pass(2);
        game.Picture($"language-home-{inTo}-{inParent}-anew");
        Assert.Equal(Seen(game), seen);
    }

    /// <summary>The screens that stay when the language changes, by what is pressed on the way to them; "=" is typed, "#" the code that came.</summary>
    static readonly string[] atSignIn =
        ["=20000001/>", "=20000001/>/Forgot password/Yes", "=27654321/>/#", "=27654321/>/#/More", "=27654321/>/#/More/Agree/Next", "=27654321/>/#/More/Agree/Next/Confirm", "Chat", "Chat/Contact us", "Settings"];
    static readonly string[] atHome =
    [
        "Account", "Account/Delete account", "Account/Change phone", "Account/Change phone/Forgot password/Yes", "Add a child", "Add a child/=Hedi/Save", "Edit", "Child",
        "Chat", "Chat/Contact us", "Settings", "Sign out", "Close"
    ];

    static List<string> Visit(GameSession inGame, string[] inWays, HashSet<Type> inMet)
    {
        var seen = new List<string>();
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
            inGame.Picture($"language-{way.Replace('/', '-')}-{inGame.Host.Settings.Get("language")}-{seen.Count}");
            seen.AddRange(Seen(inGame).Select(text => $"{way}: {text}"));
            Assert.Equal([], Meetings(inGame).Select(things => $"{way}: {things}"));
            inMet.UnionWith(Application.Panels.Select(static panel => panel.GetType()));
            var phone = Application.GetPanel<PhoneSectionPanel>();
            Control start = phone != null ? phone.phoneInputField.Field : Application.GetPanel<ParentHomePanel>()!.accountSettingsButton;
            for (var left = 8; left > 0 && !(inGame.Host.Input.IsReachable(start) && phone is not { IsOpen: false }); left--)
            {
                // Where something was typed, that is a question, too.
                if (inGame.Sees(Norvel.Ui.UiTexts.Get("LeaveUnsaved"))) inGame.Tap("Yes");
                else inGame.Press(Key.Escape);
                inGame.Pass(1);
            }
            phone?.phoneInputField.Text = "";
            Application.GetPanel<EnterCodeSectionPanel>()?.privacyPolicy.Set(false);
        }
        return seen;
    }

    /// <summary>Each screen was open in the old language. In the new one it looks as if it had never spoken otherwise.</summary>
    [Fact]
    public void NoScreenOfTheParentsKeepsAWordOfTheOldLanguage()
    {
        var met = new HashSet<Type>();
        void Compare(GameSession inGame, string[] inWays)
        {
            Visit(inGame, inWays, met);
            Speak(inGame, "ar");
            var seen = Visit(inGame, inWays, met);
            Application.ReloadScene();
            inGame.Pass(2);
            Assert.Equal(Visit(inGame, inWays, met), seen);
        }
        using (var game = SignInTests.AtSignIn("en")) Compare(game, atSignIn);
        using (var game = new GameSession(inParent: ChildrenTests.Family, inLanguage: "en"))
        {
            game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", ""), ("levelId", "5"));
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
            game.Pass(1);
            Compare(game, atHome);
        }
        // Whoever adds a screen there adds the way to it. Two more are compared above, and two begin anew.
        met.UnionWith([typeof(AccountVerificationPanel), typeof(StudentDataVerificationPanel), typeof(PlayerProfilePanel), typeof(SelectLevelView)]);
        Assert.Empty(typeof(FormPage).Assembly.GetTypes().Where(static type => !type.IsAbstract && type.IsAssignableTo(typeof(AppPanel)) && type.Namespace!.StartsWith("Norvel.Accounts", StringComparison.Ordinal)).Except(met));
    }

    /// <summary>What the back-end puts into words, where the language shows.</summary>
    static List<string> Names(PlayerModels inModels) =>
    [
        .. inModels.levels.Select(static level => level.name), .. inModels.availableCountries.Select(static country => country.name), .. inModels.notifications.Select(static message => message.body),
        .. (inModels.country.states ?? []).Select(static state => state.name)
    ];

    /// <summary>Everything on the screen but its words: what can be pressed, what is typed, what was refused, and how far each list is scrolled.</summary>
    static List<string> Held(GameSession inGame) => [.. inGame.Host.Scenes.Additive.Append(inGame.Host.Scenes.Active).SelectMany(static scene => scene.GetAll<Component>())
        .Where(static thing => thing is Control or ScrollView or RefusedNote && thing.Rect.Alpha > 0.01f && !IsHidden(thing))
        .Select(static thing => $"{thing.GetType().Name} {thing.Rect.ToWorld(thing.Rect.Center):0} {(thing as InputField)?.Value} {(thing as Control)?.State} {(thing as ScrollView)?.NormalizedPosition:0.00}")];

    /// <summary>Names come long after the language has changed, while somebody reads, types or chooses: they alone change.</summary>
    /// <param name="inParent">Nobody is at the sign-in; a child of the family at its hub.</param>
    /// <param name="inWay">What is pressed by then. "=" is typed, "#" the code that came, ">" the Enter key; "/" scrolls all lists at the end.</param>
    [Theory]
    [InlineData("", "Country", true)]
    [InlineData("", "=27654321,>,#,More,/", false)]
    [InlineData(ChildrenTests.Family, "/", true)]
    [InlineData(ChildrenTests.Family, "Account,State", true)]
    [InlineData(ChildrenTests.Family, "Add a child,=Hedi,Class", true)]
    [InlineData(ChildrenTests.Family, "Edit,Full name,=X,Save", true)]
    [InlineData(ChildrenTests.Unchecked, "All correct", true)]
    [InlineData("child", "My card", true)]
    [InlineData("child", "PlayerProfile,Full name,=X,Save", true)]
    [InlineData("child", "PlayerProfile,New school year,Classes,/", true)]
    [InlineData("child", "Messages,Row", true)]
    public void NamesThatComeLateChangeNothingElse(string inParent, string inWay, bool inHasNames)
    {
        using var game = inParent switch { "" => SignInTests.AtSignIn("ar"), "child" => HubGame.Open("ar"), _ => new GameSession(inParent, inLanguage: "ar") };
        if (game.Models.currentStudent == null && inParent.Length > 0)
        {
            foreach (var name in (string[])["Nour", "Sami", "Yara"]) game.Server.ElsewhereAs(inParent, HttpMethod.Post, "/v3/students", ("fullName", name), ("levelId", "3"), ("gender", "1"));
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
        }
        game.WaitFor(static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(), "what comes behind the screen");
        foreach (var path in (string[])["/v3/levels", "/v3/countries", "/v3/countries/*", "/v2/students/*/in-app-notifications"]) game.Server.Fault(path, "pass", inTimes: -1, inDelayMs: 600_000);
        game.Server.Fault("/v3/students/*", inStatus: 500, inTimes: -1, inMethod: "POST");
        var old = Names(game.Models);
        Speak(game, "en");
        foreach (var step in inWay.Split(','))
        {
            if (step == ">") game.Press(Key.Enter);
            else if (step == "#") game.Type(SignUpTests.CodeOnTelephone(game));
            else if (step == "/") foreach (var view in game.Host.Scenes.Additive.Append(game.Host.Scenes.Active).SelectMany(static scene => scene.GetAll<ScrollView>())) (view.HorizontalPosition, view.VerticalPosition) = (0.6f, 0.4f);
            else if (step[0] == '=') game.Type(step[1..]);
            else game.Tap(step);
            game.Pass(1.5f);
        }
        game.Picture($"late-{inParent}-{inWay.Replace('/', '-')}-before");
        var held = Held(game);
        Assert.Equal(inHasNames, game.Texts.Intersect(old).Any());
        game.Server.EndFaults();
        game.WaitFor(() => Names(game.Models)[0] != old[0] && Names(game.Models).Except(old).Count() > 3, "the names", 10);
        game.Pass(2);
        old = [.. old.Except(Names(game.Models))];
        game.Picture($"late-{inParent}-{inWay.Replace('/', '-')}-after");
        Assert.Empty(game.Texts.Intersect(old));
        Assert.Equal(held, Held(game));
    }
}
