using Norvel.Accounts.SignIn;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Engine;
using Norvel.Pet.Choice;

namespace Norvel.Tests;

public class SignUpTests
{
    const string New = "27654321", Known = "20000001";

    /// <summary>Returns the code from the last text message.</summary>
    internal static string CodeOnTelephone(GameSession inGame)
    {
        inGame.WaitFor(() => inGame.Find("Telephone") != null, "a text message");
        return inGame.Find("Telephone")!.Find("Code")!.Get<Text>()!.Value;
    }

    internal static void AskForCode(GameSession inGame)
    {
        inGame.Type(New);
        inGame.Press(Key.Enter);
        inGame.WaitFor(static () => Application.GetPanel<EnterCodeSectionPanel>() is { IsOpen: true }, "the question for the code");
        inGame.Pass(0.5f);
    }

    static void GoToYears(GameSession inGame)
    {
        inGame.Type(CodeOnTelephone(inGame));
        GoOnToYears(inGame);
    }

    internal static void GoOnToYears(GameSession inGame)
    {
        inGame.WaitFor(() => inGame.Find("Next") != null, "the rest of the form");
        if (!inGame.Find("Next")!.Get<Button>()!.IsInteractable) inGame.Tap("Box");
        inGame.Press(Key.Enter);
        inGame.Pass(0.8f);
        inGame.Picture("sign-up-password");
        inGame.Press(Key.Enter);
        inGame.WaitFor(() => inGame.Find("Level") != null, "the years");
        inGame.Pass(0.5f);
        inGame.Picture("sign-up-years");
    }

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void ANewFamilySignsUpAndItsFirstChildIsInTheHub(string inLanguage)
    {
        using var game = SignInTests.AtSignIn(inLanguage);
        AskForCode(game);
        var code = CodeOnTelephone(game);
        game.Picture("sign-up-code-" + inLanguage);
        Assert.True(game.Sees(inLanguage == "en" ? "on this screen" : "أسفل الشاشة"));
        game.Type(code == "1111" ? "2222" : "1111");
        game.Pass(0.3f);
        game.Models.remoteConfig!.privacyText = "Responsible: Salma Haddad";
        game.Tap("More");
        game.Pass(0.5f);
        game.Picture("sign-up-policy-" + inLanguage);
        Assert.True(game.Sees("Responsible: Salma Haddad"));
        game.Tap("Agree");
        game.Tap("Next");
        game.Pass(0.5f);
        game.Picture("sign-up-wrong-" + inLanguage);
        // The keys don't cover the button that requests another code.
        game.Tap("Digit 0");
        game.Picture("sign-up-wrong-keys-" + inLanguage);
        var panel = Application.GetPanel<EnterCodeSectionPanel>()!;
        var (keys, another) = (panel.virtualKeyboardDialog, panel.getAccessCodeButton.button.Rect);
        Assert.True(keys.Object.ActiveInTree && keys.Rect.ToWorld(keys.Rect.Max).Y < another.ToWorld(another.Min).Y);
        // New digits replace the old ones, beginning with the first.
        game.Type(code);
        game.Tap("Next");
        game.Pass(0.8f);
        game.Tap("Confirm");
        game.WaitFor(() => game.Find("Level") != null, "the years");
        game.Pass(0.5f);
        game.Picture("sign-up-years-" + inLanguage);
        game.Tap("Level");
        game.WaitFor(static () => Application.GetPanel<TumboSelectorPanel>() is { IsOpen: true }, "the choice of a pet");
        game.WaitFor(() => game.Find("Telephone") == null, "the end of the message");
        game.Pass(1);
        game.Tap("Choose");
        game.WaitForScene(PlayerSceneName.MainApp, 60);
        var child = game.Models.currentStudent!;

        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal([child.id], game.Models.parentChildren!.Select(static student => student.id));
        Assert.Equal(New, game.Models.parentUser!.phone);
    }

    /// <summary>If a common back-end can't send codes by text message, parents call its administrator, who reads them out.</summary>
    [Theory]
    [InlineData(null, "Ask your school for the code of")]
    [InlineData("/a/program/that/is/missing", "We sent four digits to")]
    public void ParentsAskTheirSchoolForTheCodeOfACommonBackEnd(string? inSms, string inFirst)
    {
        using var game = SignInTests.AtSignIn("en");
        game.Server.Stop();
        game.Server.Start(inIsCommon: true, inHasControls: false, inSms);
        AskForCode(game);
        Assert.True(game.Sees(inFirst));
        game.WaitFor(() => game.Server.WithholdsCode(New), "the failure");
        // Another code can be requested as often as the parent likes, and the program never shows the one that it doesn't know.
        game.Pass(70);
        game.Tap("New code");
        game.WaitFor(() => game.Sees("Ask your school for the code of"), "the school's part");
        game.Pass(1);
        Assert.Null(game.Find("Code to read"));
        var code = game.Server.ReadOutCode(New);
        game.Type(code == "1111" ? "2222" : "1111");
        game.Tap("Box");
        game.Tap("Next");
        game.WaitFor(() => game.Sees("These digits don’t match"), "the refusal");
        game.Type(code);
        GoOnToYears(game);
        game.Tap("Level");
        game.WaitFor(static () => Application.GetPanel<TumboSelectorPanel>() is { IsOpen: true }, "the choice of a pet");
    }

    [Fact]
    public void TheSchoolAlsoHasTheCodeForAForgottenPassword()
    {
        using var game = SignInTests.AtSignIn("en");
        game.Server.Stop();
        game.Server.Start(inIsCommon: true, inHasControls: false);
        SignInTests.EnterPhone(game, Known);
        game.Tap("Forgot password");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Ask your school for the code of"), "the question for the code");
        game.Pass(0.5f);
        game.Type(game.Server.ReadOutCode(Known));
        game.Tap("Save");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    [Fact]
    public void NumberAndCodeAreKeptAfterGoingBackOrRestarting()
    {
        using var game = SignInTests.AtSignIn();
        AskForCode(game);
        var code = CodeOnTelephone(game);
        game.Press(Key.Escape);
        game.Pass(0.5f);
        // The keys on the screen and the computer's keyboard type into the number, not into the code, which is hidden now.
        game.Tap("Key 3");
        game.Press(Key.Backspace);
        Assert.Equal(New, Application.GetPanel<PhoneSectionPanel>()!.phoneInputField.Text);

        game.Restart(inIsKilled: true);
        game.LeaveIntro();
        game.Pass(0.5f);
        AskForCode(game);
        Assert.Equal(code, CodeOnTelephone(game));
    }

    /// <summary>
    /// The keys stay open while single digits are corrected, and close when the user is done, so that the rest of the form is visible.
    /// </summary>
    [Theory]
    [InlineData("ar", "Digits done")]
    [InlineData("fr", "Sign-in picture")]
    [InlineData("en", null)]
    public void ADigitOfTheCodeCanBeCorrected(string inLanguage, string? inPressed)
    {
        using var game = SignInTests.AtSignIn(inLanguage);
        AskForCode(game);
        var code = CodeOnTelephone(game);
        var digits = Application.GetPanel<EnterCodeSectionPanel>()!.accessCodeFields;
        game.Type(code == "1111" ? "2222" : "1111");
        for (var place = 0; place < 4; place++)
        {
            game.Tap(digits.fields[place]);
            game.Tap("Key " + code[place]);
            if (place == 3) break;
            game.Pass(0.5f);
            game.Picture("sign-up-correct-" + inLanguage);
            Assert.Null(game.Find("Next"));
            if (inPressed != null) game.Tap(inPressed);
            else game.Press(Key.Enter);
            Assert.NotNull(game.Find("Next"));
        }
        Assert.Equal(code, digits.Value);
        GoOnToYears(game);
    }

    /// <summary>The year is chosen a quarter of an hour later, when the code has expired: a new code is sent, and the number is kept.</summary>
    [Fact]
    public void ACodeThatGrewOldIsReplaced()
    {
        using var game = SignInTests.AtSignIn();
        AskForCode(game);
        GoToYears(game);
        game.Server.PassTime(TimeSpan.FromMinutes(15));
        game.Tap("Level");
        game.WaitFor(() => game.Sees("Nous vous en avons envoyé un nouveau"), "the reason");
        Assert.True(Application.GetPanel<EnterCodeSectionPanel>() is { IsOpen: true, accessCodeFields.Value: "" });
        game.Pass(0.5f);
        game.Picture("sign-up-old-code");
        game.Tap("Ok");
        game.Pass(0.5f);
        GoToYears(game);
        game.Tap("Level");
        game.WaitFor(static () => Application.GetPanel<TumboSelectorPanel>() is { IsOpen: true }, "the choice of a pet");
    }

    /// <summary>While the year is chosen, the number gets an account on another device.</summary>
    [Fact]
    public void ANumberThatHasAnAccountMeanwhileSignsIn()
    {
        using var game = SignInTests.AtSignIn();
        AskForCode(game);
        GoToYears(game);
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent/update-phone", ("newPhone", New), ("password", "1234"), ("countryCode", "TN"));
        game.Tap("Level");
        game.WaitFor(() => game.Sees("Ce numéro a déjà un compte"), "the reason");
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    [Fact]
    public void TheLastCodeIsShownWhenNoMoreAreSent()
    {
        using var game = SignInTests.AtSignIn();
        AskForCode(game);
        for (var sent = 1; sent <= 3; sent++)
        {
            var code = CodeOnTelephone(game);
            game.WaitFor(() => game.Find("New code")?.Get<Button>()!.IsInteractable == true, "another code", 60);
            Assert.Null(game.Find("Clock"));
            // Digits that were typed for the old code are removed with it.
            game.Type("12");
            game.Tap("New code");
            game.WaitFor(() => CodeOnTelephone(game) != code && !game.Find("New code")!.Get<Button>()!.IsInteractable, "its message");
        }
        game.WaitFor(() => game.Find("Code to read") != null, "the code on the screen", 90);
        game.Pass(1);
        game.Picture("sign-up-no-more");
        game.Tap("Confirm");
        // When the user has closed the message with the code and types nothing, a hand shows how to open it again.
        game.Pass(19);
        Assert.Null(game.Find("Hand"));
        game.WaitFor(() => game.Find("Hand") != null, "the hand", 3);
        game.Pass(0.5f);
        game.Picture("sign-up-hand");
        game.Tap("New code");
        game.WaitFor(() => game.Find("Code to read") != null, "the code once more");
        game.Pass(1);
        Assert.Null(game.Find("Hand"));
        game.Tap("Confirm");
        game.Pass(1);
        GoToYears(game);

        // By then the last code has expired, and no other will be sent: the message neither promises a new code nor shows the old one.
        game.Server.PassTime(TimeSpan.FromMinutes(11));
        void Hear(string inButton)
        {
            game.Tap(inButton);
            game.WaitFor(() => game.Find("Ok") != null || game.Find("Code to read") != null, "a word about it");
            game.Pass(0.5f);
            Assert.True(game.Sees("Patientez une heure") && game.Find("Code to read") == null);
            game.Tap("Ok");
            game.Pass(0.5f);
        }
        game.Press(Key.Escape);
        game.Pass(0.5f);
        Hear("New code");
        game.Tap(Application.GetPanel<EnterCodeSectionPanel>()!.submitAccessCodeButton);
        game.Pass(1);
        game.Tap("Confirm");
        Hear("Level");
        Hear("Next");
    }

    /// <summary>The phone has a newer code than this device knows of: the response was lost, or another device requested the code.</summary>
    [Theory]
    [InlineData("lose")]
    [InlineData("half")]
    [InlineData("elsewhere")]
    public void TheCodeOnTheTelephoneIsTheRightOne(string inWay)
    {
        using var game = SignInTests.AtSignIn("en");
        AskForCode(game);
        var old = CodeOnTelephone(game);
        if (inWay == "elsewhere") game.Server.Read($"{game.Server.Address}/v3/auth/check-phone?phone={New}&countryCode=TN");
        else
        {
            game.WaitFor(() => game.Find("New code")!.Get<Button>()!.IsInteractable, "another code", 60);
            game.Server.Fault("/v3/auth/check-phone", inWay, inMethod: "GET");
            game.Tap("New code");
            game.Tap("Ok");
        }
        game.WaitFor(() => CodeOnTelephone(game) != old, "its message");
        game.Pass(0.5f);
        GoToYears(game);
    }

    /// <summary>The responses to three more requests for a code are lost, so this device doesn't know how many codes were sent.</summary>
    [Fact]
    public void TheLastCodeIsShownEvenIfAllAnswersWereLost()
    {
        using var game = SignInTests.AtSignIn("en");
        AskForCode(game);
        game.WaitFor(() => game.Find("New code")!.Get<Button>()!.IsInteractable, "another code", 60);
        game.Server.Fault("/v3/auth/check-phone", "lose", inTimes: 3, inMethod: "GET");
        for (var sent = 1; sent <= 3; sent++)
        {
            game.Tap("New code");
            game.Tap("Ok");
        }
        game.Tap("New code");
        game.WaitFor(() => game.Find("Code to read") != null, "the last code", 5);
    }

    [Fact]
    public void AForgottenPasswordGivesWayToANewOne()
    {
        using var game = SignInTests.AtSignIn("en");
        SignInTests.EnterPhone(game, Known);
        for (var tries = 0; tries < 3; tries++)
        {
            game.Type("9999");
            game.Tap("Sign in");
            game.WaitFor(() => game.Find("Yes") != null, "the refusal");
            game.Pass(0.5f);
            // After the third refusal, "Yes" leads to a new password.
            game.Tap("Yes");
            game.Pass(0.5f);
        }
        // The code is sent, but the response to the request gets lost.
        game.Server.Fault("/v3/auth/password-reset/create", "lose");
        game.Tap("Yes");
        game.Tap("Ok");
        game.WaitFor(() => game.Find("New password") != null, "the question for the code");
        var code = CodeOnTelephone(game);
        game.Pass(0.5f);
        game.Type(code == "1111" ? "2222" : "1111");
        game.Tap("Save");
        game.WaitFor(() => game.Sees("These digits don’t match. Look at the message again, or ask for a new code."), "the refusal");
        game.Picture("new-password-wrong");
        game.Type(code);
        game.Picture("new-password");
        game.Tap("Save");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
    }
}
