using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.PopUps;
using Norvel.Rewards;

namespace Norvel.Tests;

public class LanguageTests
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
        .Select(static text => $"{text.Value} {text.Rect.ToWorld(text.Rect.Center):0}").Order()];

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
}
