using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Some users press every button twice. The second press must not reach what the first one has uncovered.</summary>
public class DoubleClickTests
{
    [Theory]
    [InlineData("Close card", PlayerSceneName.MainApp, "My card")]
    [InlineData("Back", PlayerSceneName.MainApp, "Contest")]
    [InlineData("Back", PlayerSceneName.MainApp, "Achievements")]
    [InlineData("Back", PlayerSceneName.MainApp, "PlayerProfile")]
    [InlineData("Back", PlayerSceneName.Tumbo, "PlayerProfile", "To Tumbo", "Shop")]
    [InlineData("Back", PlayerSceneName.SubjectChapterSelection, "Learn", "Français", "Go")]
    public void ADoubleClickLeavesOnlyOneScreen(string inButton, PlayerSceneName inTo, params string[] inWay)
    {
        using var game = HubGame.Open("en");
        game.Host.Settings.Set(game.Models.playerPrefKeys.tumboShopTutorialKey, "1");
        foreach (var apart in new[] { 0.28f, 0.45f })
        {
            game.Pass(1.5f);
            foreach (var step in inWay)
            {
                game.Tap(step);
                game.Pass(2.5f);
            }
            game.Tap(inButton, 2, apart);
            game.Pass(2);
            Assert.Equal(inTo.ToString(), game.Scene);
            Assert.False(game.Sees("Who else is playing?") || game.Sees("My messages"));
            if (inTo != PlayerSceneName.MainApp) game.Open(PlayerSceneName.MainApp);
        }
    }

    [Theory]
    [InlineData(0.12f, true)]
    [InlineData(0.45f, true)]
    [InlineData(0.6f, false)]
    public void ADoubleClickOpensOrTicksOnlyOnce(float inApart, bool inStays)
    {
        using var game = SignInTests.AtSignIn("fr");
        game.Tap("Country", 2, inApart);
        game.Pass(0.6f);
        Assert.Equal(inStays, game.Find("Country")!.Get<CustomDropDown>()!.IsExpanded);
        if (inStays) game.Press(Key.Escape);
        SignUpTests.AskForCode(game);
        var panel = Application.GetPanel<EnterCodeSectionPanel>()!;
        game.Type("1234");
        foreach (var part in new[] { "Box", "Sentence" })
        {
            game.Pass(0.6f);
            panel.privacyPolicy.Set(false);
            game.Tap(part, 2, inApart);
            Assert.Equal(inStays, panel.privacyPolicy.IsAgreed);
        }
    }

    /// <summary>After the last digit, the rest of the form appears where the keys were. A second press there must not tick the agreement.</summary>
    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void ADoubleClickOnTheLastDigitDoesNotTickTheAgreement(string inLanguage)
    {
        using var game = SignInTests.AtSignIn(inLanguage);
        SignUpTests.AskForCode(game);
        var panel = Application.GetPanel<EnterCodeSectionPanel>()!;
        foreach (var last in "0123456789")
        {
            panel.accessCodeFields.Clear();
            panel.TypeCode();
            game.Type("123");
            game.Tap("Key " + last, 2, 0.3f);
            game.Pass(0.5f);
            Assert.True(panel.accessCodeFields.IsComplete && game.Find("Privacy") != null, "the rest of the form");
            Assert.False(panel.privacyPolicy.IsAgreed || Application.Panels.OfType<PolicyDialog>().Any(static policy => policy.IsOpen), "the key " + last);
        }
    }

    [Theory]
    [InlineData(true, "Continue")]
    [InlineData(false, "TryAgain")]
    [InlineData(true, "Continue", true)]
    public void ADoubleClickDoesNotSkipTheFeedbackOnAnAnswer(bool isRight, string inNext, bool inByKey = false)
    {
        using var play = new PlaySession();
        play.Open(323);
        play.Game.Tap("Exercise1");
        play.Give(isRight);
        play.Game.Pass(1);
        for (var i = 0; inByKey && i < 2; i++)
        {
            play.Game.Press(Key.Enter);
            play.Game.Pass(0.45f);
        }
        if (!inByKey) play.Game.Tap("Validate", 2, 0.45f);
        play.Game.Pass(2);
        play.Game.Tap(inNext);
        play.Game.WaitFor(() => play.Game.Find("AnswersTransition") == null, "the end of the feedback");
    }

    /// <summary>A press that comes too early for the last step is ignored, and the next press still counts.</summary>
    [Fact]
    public void ADoubleClickSkipsNoStepOfTheTour()
    {
        using var game = HubGame.WithNewChild(inKnowsHub: false);
        game.EnterNewChild();
        while (game.Find("Understood") == null)
        {
            game.Pass(1);
            game.Tap("Next", 2, 0.3f);
        }
        Assert.NotNull(game.Find("Guide"));
        game.Tap("Understood");
        game.WaitFor(() => game.Find("Guide") == null, "the end of the tour", 1);
    }
}
