using Norvel.Accounts.SignIn;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Engine;
using Norvel.Pet.Choice;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Tests;

public class SignInTests
{
    const string Known = "20000001";

    internal static GameSession AtSignIn(string inLanguage = "fr", string inComputer = "", GameSession? inBeside = null)
    {
        var game = new GameSession(inLanguage: inLanguage, inComputer: inComputer, inBeside: inBeside);
        StartTests.Stub(game, PlayerSceneName.MainApp);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Pass(0.5f);
        return game;
    }

    internal static void EnterPhone(GameSession inGame, string inPhone = Known)
    {
        inGame.Type(inPhone);
        inGame.Press(Key.Enter);
        inGame.WaitFor(() => inGame.Find("Digits") != null, "the four digits");
        inGame.Pass(0.5f);
    }

    internal static void SignInAndOut(GameSession inGame)
    {
        EnterPhone(inGame);
        inGame.Type("1234");
        inGame.Press(Key.Enter);
        inGame.WaitForScene(PlayerSceneName.ParentHome);
        inGame.Tap("Sign out");
        inGame.Tap("Yes");
        inGame.WaitForScene(PlayerSceneName.Authentication);
    }

    [Fact]
    public void AFamilySignsInPressesAChildAndSignsOut()
    {
        using var game = AtSignIn();
        foreach (var digit in Known) game.Tap("Key " + digit);
        game.Tap("Next");
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
        game.Pass(0.5f);
        foreach (var digit in "1234") game.Tap("Key " + digit);
        game.Tap("Sign in");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Sees("Adam Haddad") && game.Sees("Lina Haddad"), "both children");
        string? Login(string inAddress) => game.Host.Web.Authorize!(inAddress);
        Assert.Equal(("Bearer " + DataBaseManager.GetToken(), null), (Login(game.Server.Address + "/resources/a"), Login("https://example.org/resources/a")));

        game.Restart();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);

        game.Restart();
        game.LeaveIntro();
        Assert.Equal("Authentication", game.Scene);
        Assert.False(game.Tells(Known) || game.Tells("1234"));
    }

    [Fact]
    public void TheCountryOfTheLastFamilyComesFirst()
    {
        using var game = AtSignIn("fr", "fr-FR");
        game.Tap("Country");
        game.Type("216");
        game.Press(Key.Enter);
        SignInAndOut(game);
        Assert.True(game.Sees("+216"));
    }

    /// <summary>A user who leaves the list of countries without choosing one keeps the country. Only a complete prefix chooses another.</summary>
    [Theory]
    [InlineData("999", "+33")]
    [InlineData("2", "+33")]
    [InlineData("44", "+44")]
    public void ASearchThatIsLeftChoosesNoCountryByItself(string inSearch, string inPrefix)
    {
        using var game = AtSignIn();
        var countries = Application.GetPanel<PhoneSectionPanel>()!.countriesDropDown;
        game.Tap("Country");
        game.Type("33");
        game.Press(Key.Enter);
        foreach (var way in new[] { "Escape", "beside" })
        {
            game.Tap("Country");
            game.Type(inSearch);
            if (way == "Escape") game.Press(Key.Escape);
            else game.Tap("Phone number");
            game.Pass(0.5f);
            Assert.Equal(inPrefix, countries.mainButton.Label);
        }
        Assert.True(countries.Items.Count > 10);
        // The next digits are typed into the phone number.
        game.Type(Known);
        Assert.Equal(Known, Application.GetPanel<PhoneSectionPanel>()!.phoneInputField.Text);
    }

    [Theory]
    [InlineData("de-DE", "Skip", "Phone number", "Germany Algeria Belgium Canada")]
    [InlineData("fr-FR", "Passer", "Numéro de téléphone", "France Algérie Allemagne Arabie saoudite")]
    [InlineData("ar-XX", "التخطّي", "رقم الهاتف", "تونس إسبانيا")]
    public void TheFirstStartSpeaksAsTheComputerDoes(string inComputer, string inSkip, string inLabel, string inFirstCountries)
    {
        using var game = new GameSession(inLanguage: "", inComputer: inComputer);
        Assert.True(game.Becomes(static () => Application.GetPanel<Shell.Intro.IntroPanel>() is { CanSkip: true }));
        game.Tap("ShowSkip");
        game.WaitFor(() => game.Sees(inSkip), "the way out of the intro");
        game.Pass(0.5f);
        game.Tap("Skip");
        game.WaitForScene(PlayerSceneName.Authentication);
        game.WaitFor(() => game.Sees(inLabel), "the sign-in");
        var countries = Application.GetPanel<PhoneSectionPanel>()!.countriesDropDown.Items.Select(static item => item.label.Value).ToList();
        Assert.StartsWith(inFirstCountries, string.Join(' ', countries), StringComparison.Ordinal);
        Assert.InRange(countries.Count, 12, 24);
        Assert.Single(game.Server.Requests(), static r => r.StartsWith("GET /v3/countries", StringComparison.Ordinal));
    }

    [Fact]
    public void ACountryIsChosenWithTheArrowKeys()
    {
        using var game = AtSignIn();
        game.Tap("Country");
        game.Press(Key.Down);
        game.Type("21");
        for (var i = 0; i < 2; i++) game.Press(Key.Down);
        var chosen = ((Component)game.Host.Keyboard.Focused!).Object.GetAll<Text>().Select(static text => text.Value).First(static text => text.StartsWith('+'));
        game.Press(Key.Enter);
        game.Pass(0.5f);
        Assert.Equal((chosen, ""), (Application.GetPanel<PhoneSectionPanel>()!.countriesDropDown.mainButton.Label, Application.GetPanel<PhoneSectionPanel>()!.phoneInputField.Text));
    }

    [Fact]
    public void OpeningTheCountriesMarksNoErrorAndTakesTheTyping()
    {
        using var game = AtSignIn();
        game.Type("2000");
        game.Tap("Country");
        game.Pass(0.5f);
        Assert.True(game.Sees("Numéro de téléphone"));
        game.Type("44");
        Assert.Equal("2000", Application.GetPanel<PhoneSectionPanel>()!.phoneInputField.Text);
        game.Press(Key.Enter);
        Assert.True(game.Sees("+44"));
        game.Type("0001");
        game.Press(Key.Enter);
        game.Tap("Yes");
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
        game.Pass(0.5f);
        game.Type("1234");
        // The digits aren't marked as right or wrong, because they have not been checked yet.
        Assert.All(Application.GetPanel<PasswordSectionPanel>()!.passwordField.fields, static field => Assert.Equal(EntryState.Plain, field.dress.State));
    }

    /// <summary>After the country's prefix a number has no leading 0, but many people type one.</summary>
    [Theory]
    [InlineData("612345678", "0612345678")]
    [InlineData("0612345678", "612345678")]
    [InlineData("33612345678", "33612345678")]
    [InlineData("33612345678", "0612345678")]
    [InlineData("0612345678", "33612345678")]
    [InlineData("330612345678", "0612345678")]
    public void AFamilyIsFoundHoweverItsNumberIsWritten(string inStored, string inTyped)
    {
        using var game = AtSignIn();
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent/update-phone", ("newPhone", inStored), ("password", "1234"), ("countryCode", "FR"));
        game.Tap("Country");
        game.Type("33");
        game.Press(Key.Enter);
        EnterPhone(game, inTyped);
        // A parent who has asked for a new password and then remembers the old one can type it at once.
        game.Tap("Forgot password");
        game.Tap("Yes");
        game.WaitFor(() => game.Find("New password") != null, "the question for the code");
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.Pass(0.5f);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    /// <summary>A parent who has asked for a new password notices that the number was wrong.</summary>
    [Fact]
    public void ANewPasswordIsForTheCorrectedNumber()
    {
        using var game = AtSignIn();
        AskForPassword("20000003");
        game.Press(Key.Escape);
        game.Pass(0.5f);
        game.Tap("Back");
        game.Pass(0.5f);
        game.Press(Key.Backspace);
        AskForPassword("1");
        Assert.Contains("20 000 001", game.Find("New password")!.Find("Text")!.Get<Engine.Text>()!.Value.Replace('\u00a0', ' '), StringComparison.Ordinal);

        void AskForPassword(string inDigits)
        {
            EnterPhone(game, inDigits);
            game.Tap("Forgot password");
            game.Tap("Yes");
            game.WaitFor(() => game.Find("New password") != null, "the question for the code");
            game.Pass(0.5f);
        }
    }

    /// <summary>A family in Morocco has the same digits as one in France.</summary>
    [Fact]
    public void TheSameDigitsInAnotherCountryAreAnotherFamily()
    {
        const string digits = "612345678";
        using var french = AtSignIn("fr", "fr-FR");
        french.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent/update-phone", ("newPhone", digits), ("password", "1234"), ("countryCode", "FR"));
        using (var moroccan = AtSignIn("fr", "ar-MA", french))
        {
            moroccan.Type(digits);
            moroccan.Press(Key.Enter);
            moroccan.WaitFor(() => moroccan.Sees("+33 6 12 34 56 78"), "the question whose number it is");
            moroccan.Pass(0.5f);
            moroccan.Picture("sign-in-elsewhere");
            moroccan.Tap("No");
            moroccan.WaitFor(static () => Application.GetPanel<EnterCodeSectionPanel>() is { IsOpen: true }, "the question for the code");
            moroccan.Pass(0.5f);
            moroccan.Type(Application.GetSystem<SignInSystem>()!.AccessCode);
            SignUpTests.GoOnToYears(moroccan);
            moroccan.Tap("Level");
            moroccan.WaitFor(static () => Application.GetPanel<TumboSelectorPanel>() is { IsOpen: true }, "the choice of a pet");
            Assert.Equal((digits, "MA"), (moroccan.Models.parentUser!.phone, moroccan.Models.availableCountries.Find(country => country.id == moroccan.Models.parentUser.countryId).countryCode));
        }
        french.Step();
        EnterPhone(french, digits);
        french.Type("1234");
        french.Press(Key.Enter);
        french.WaitForScene(PlayerSceneName.ParentHome);
        french.WaitFor(() => french.Sees("Adam Haddad"), "its children");
    }

    /// <summary>The number always appears with its country, so that the parent notices a wrong one.</summary>
    [Theory]
    [InlineData("en")]
    [InlineData("fr")]
    [InlineData("ar")]
    public void ANumberIsAlwaysReadWithItsCountry(string inLanguage)
    {
        const string digits = "0612345678";
        using var game = AtSignIn(inLanguage, "ar-MA");
        void SeesCountry(string inPlace, int inTimes = 1)
        {
            game.Pass(0.8f);
            game.Picture($"phone-{inPlace}-{inLanguage}");
            var shown = game.Texts.FindAll(static text => text.Contains("6 12 34 56 78", StringComparison.Ordinal));
            Assert.Equal(inTimes, shown.Count);
            Assert.All(shown, static text => Assert.Contains("+212 6 12 34 56 78", text, StringComparison.Ordinal));
        }
        game.Type(digits);
        game.Press(Key.Enter);
        SignUpTests.CodeOnTelephone(game);
        SeesCountry("sign-up", 2);
        game.Tap("Telephone");
        game.Tap("Back");
        game.Pass(0.5f);
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent/update-phone", ("newPhone", digits), ("password", "1234"), ("countryCode", "MA"));
        EnterPhone(game, "");
        SeesCountry("password");
        game.Type("9999");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Yes") != null, "the question about the number");
        SeesCountry("wrong", 2);
        game.Tap("Yes");
        game.Tap("Forgot password");
        game.Tap("Yes");
        var code = SignUpTests.CodeOnTelephone(game);
        game.WaitFor(() => game.Find("New password") != null, "the question for the code");
        SeesCountry("new-password", 3);
        game.Type(code);
        game.Tap("Save");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.WaitFor(() => game.Find("Account") != null, "the home");
        game.Pass(0.5f);
        game.Tap("Account");
        game.WaitFor(() => game.Find("Change phone") != null, "the account");
        SeesCountry("account");
        game.Tap("Change phone");
        game.WaitFor(() => game.Find("New number") != null, "the form");
        SeesCountry("change", 2);
    }

    /// <summary>A family can sign in, or choose a new password, although the computer is set to another country than its phone.</summary>
    [Theory]
    [InlineData("fr", false)]
    [InlineData("ar", true)]
    public void AFamilyGetsInThoughAnotherCountryWasChosen(string inLanguage, bool inHasForgotten)
    {
        using var game = AtSignIn(inLanguage, "fr-FR");
        game.Type(Known);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("+216 20 000 001"), "the question whose number it is");
        game.Pass(0.5f);
        game.Picture("sign-in-elsewhere-" + inLanguage);
        Assert.Null(game.Find("Telephone"));
        game.Tap("Yes");
        game.WaitFor(() => game.Find("Digits") != null, "the four digits");
        game.Pass(0.5f);
        if (inHasForgotten)
        {
            game.Tap("Forgot password");
            game.Tap("Yes");
            var code = SignUpTests.CodeOnTelephone(game);
            game.WaitFor(() => game.Find("New password") != null, "the question for the code");
            game.Pass(0.5f);
            game.Type(code);
            game.Tap("Save");
            game.Tap("Ok");
        }
        else
        {
            game.Type("1234");
            game.Press(Key.Enter);
        }
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    [Fact]
    public void EverythingCanBeDoneWithTheKeysAlone()
    {
        using var game = AtSignIn();
        game.Server.Fault("/v3/auth/check-phone", inStatus: 422);
        game.Type("29999999");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Ok") != null, "the message");
        game.Pass(0.5f);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Ok") == null, "the end of the message");
        game.Pass(0.5f);
        var phone = Application.GetPanel<PhoneSectionPanel>()!.phoneInputField;
        phone.Text = "";
        game.Type(Known + "12345678");
        Assert.Equal(14, phone.Text.Length);
        // The number is too long for this country and is refused.
        game.Press(Key.Enter);
        for (var i = 0; i < 6; i++) game.Press(Key.Backspace);
        EnterPhone(game, "");
    }

    [Theory]
    [InlineData("216")]
    [InlineData("0")]
    public void ATunisianNumberMayHaveItsPrefixOrAZeroBeforeIt(string inBefore)
    {
        using var game = AtSignIn();
        EnterPhone(game, inBefore + Known);
        Assert.Equal(Known, Application.GetPanel<PhoneSectionPanel>()!.phoneInputField.Text);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    /// <summary>The response is interrupted, or comes from a network that asks for a sign-in of its own first.</summary>
    [Theory]
    [InlineData("check-phone", "status", 200)]
    [InlineData("login", "half", 0)]
    public void AnAnswerThatNobodyUnderstandsIsAskedForAgain(string inPath, string inDo, int inStatus)
    {
        using var game = AtSignIn();
        game.Server.Fault("/v3/auth/" + inPath, inDo, inStatus);
        if (inPath == "login") EnterPhone(game);
        game.Type(inPath == "login" ? "1234" : Known);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Sees("Cela n’a pas marché"), "the reason");
        game.Tap("Ok");
        game.WaitFor(() => game.Host.Keyboard.Focused is InputField, "the caret");
        game.Press(Key.Enter);
        game.WaitFor(() => inPath == "login" ? game.Scene == "ParentHome" : game.Find("Digits") != null, "the next step");
    }

    [Theory]
    [InlineData("2000000", "", "8 chiffres", null)]
    [InlineData(Known, "4321", "Le numéro est-il juste", "Yes")]
    [InlineData(Known, "4321", "Le numéro est-il juste", "No")]
    [InlineData(Known, "4321", "Le numéro est-il juste", "Escape")]
    [InlineData(Known, "4321 4321 4321 4321 4321 1234", "Cinq mots de passe erronés", "Escape")]
    public void AWrongEntrySaysWhatToDoAndCanBeMended(string inPhone, string inPasswords, string inAdvice, string? inButton)
    {
        using var game = AtSignIn();
        game.Type(inPhone);
        if (inButton == null) game.Press(Key.Tab);
        else game.Press(Key.Enter);
        var refused = 0;
        foreach (var password in inPasswords.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // From the third refusal on, "Yes" leads to a new password.
            if (game.Find("Yes") != null) game.Tap(++refused <= 2 ? "Yes" : "No");
            game.WaitFor(() => game.Find("Digits") != null && game.Find("Yes") == null, "the four digits");
            game.Pass(0.5f);
            game.Type(password);
            game.Press(Key.Enter);
            game.WaitFor(() => game.Find("Yes") != null || game.Find("Ok") != null, "an answer");
        }
        game.WaitFor(() => game.Sees(inAdvice), inAdvice);
        if (inButton == null) return;
        if (inButton == "Escape") game.Press(Key.Escape);
        else game.Tap(inButton);
        game.WaitFor(() => game.Find(inButton) == null && game.Find("Yes") == null, "the end of the message");
        game.Pass(0.5f);
        Assert.IsType<InputField>(game.Host.Keyboard.Focused);
        // After the first wrong password, "No" leads back to the phone number. In the other cases the password can be typed again.
        Assert.Equal(inPasswords.Length > 4 || inPasswords.Length > 0 && inButton != "No", game.Find("Digits") != null);
    }
}
