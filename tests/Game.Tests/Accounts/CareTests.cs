using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Messages.Notifications;
using Norvel.PopUps;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Tests;

public class CareTests
{
    const string Parent = "20000001", Password = "1234";

    static void Agree(GameSession inGame, string inPassword = Password)
    {
        inGame.Type(inPassword);
        inGame.Pass(0.3f);
        inGame.Tap("Box");
    }

    internal static void ChooseYear(GameSession inGame, int inYear = 5)
    {
        inGame.Tap("Classes");
        inGame.Tap(inGame.Find("Classes")!.Get<CustomDropDown>()!.Items.First(item => item.Id == inYear).mainButton);
    }

    static void ComeBack(GameSession inGame)
    {
        inGame.Restart();
        inGame.LeaveIntro();
    }

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void AChildMovesToTheNextYearWithTheParentsPassword(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage, 1);
        var child = game.Models.currentStudent!;
        game.Pass(2);
        game.Picture("next-year-hub-" + inLanguage);
        game.Tap("Ready");
        game.Pass(0.5f);
        ChooseYear(game);
        game.Tap("Digit 0");
        game.Pass(0.5f);
        game.Picture("next-year-keys-" + inLanguage);
        // The keys stand in one row, so that they don't cover the form.
        Assert.Single(game.Host.Scenes.Active.GetAll<Norvel.Ui.Keyboard.Key>().GroupBy(static key => key.Rect.Position.Y));
        Agree(game, "9999");
        game.Tap("Change class");
        game.WaitFor(() => game.Sees(inLanguage == "en" ? "This is not your password." : "كلمة السر غير صحيحة."), "the refusal");
        game.Picture("next-year-refused-" + inLanguage);
        game.Tap("Digit 0");
        game.Type(Password);
        // The back-end changes the school year, but its response gets lost.
        if (inLanguage == "ar") game.Server.Fault("/v3/students/*/update-level", "lose");
        game.Tap("Change class");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(1);
        Assert.Null(game.Find("Ready"));

        ComeBack(game);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal(child.levelId + 2, game.Models.parentChildren!.Find(known => known.id == child.id)!.levelId);
    }

    /// <summary>A child who repeats a year stays in it, and the hub doesn't ask again until the next summer.</summary>
    [Fact]
    public void AChildMayStayInItsYear()
    {
        using var game = HubGame.Open("en", 1);
        var child = game.Models.currentStudent!;
        game.Tap("Ready");
        game.Pass(0.5f);
        Agree(game);
        // The parent hasn't chosen a year yet.
        Assert.False(game.Find("Change class")!.Get<Button>()!.IsInteractable);
        ChooseYear(game, child.levelId);
        game.Picture("next-year-same");
        game.Tap("Change class");
        game.WaitForScene(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(1);
        Assert.Null(game.Find("Ready"));
        Assert.Equal(child.levelId, game.Models.currentStudent!.levelId);
    }

    /// <summary>
    /// After five wrong passwords the parent has to choose a new one. The question about the next school year stays open meanwhile.
    /// </summary>
    [Fact]
    public void TooManyWrongPasswordsLeadToANewOne()
    {
        using var game = HubGame.Open("fr", 1);
        // The phone number was changed on another device meanwhile, and the code is sent to the new one.
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent/update-phone", ("newPhone", "21456789"), ("password", Password), ("countryCode", "TN"));
        game.Tap("Ready");
        game.Pass(0.5f);
        ChooseYear(game);
        Agree(game, "9999");
        for (var tries = 0; tries < 6; tries++)
        {
            game.Tap("Change class");
            game.Pass(0.3f);
        }
        game.WaitFor(() => game.Find("Other password") != null, "the way out");
        game.Picture("next-year-too-many");
        game.Tap("Other password");
        game.Tap("Yes");
        var code = SignUpTests.CodeOnTelephone(game);
        game.WaitFor(() => game.Find("New password") != null, "the question for the code");
        game.Pass(0.5f);
        game.Type(code);
        game.Tap("Save");
        game.Tap("Ok");
        game.WaitFor(() => game.Find("New password") == null, "the question about the year");
        game.Pass(0.5f);
        game.Type(code);
        game.Tap("Change class");
        game.WaitFor(() => game.Find("Ok") != null, "the change");
    }

    [Fact]
    public void NothingIsLeftOfADeletedChild()
    {
        using var game = HubGame.Open("en");
        var child = game.Models.currentStudent!;
        game.Pass(35);
        Assert.Contains(PlayerPrefKeys.Of(child.id), game.Host.Settings.Has);
        Application.Need<AddressableObjectsSystem>().GetAsset(AddressableObjectsList.DeleteProfilDialog, static asset => ((DeleteAccountDialog)asset).Initialize(false), Application.GetPanel<Shell.Hub.HomePanel>()!.Object);
        game.Pass(1);
        Agree(game);
        game.Picture("delete-child");
        game.Tap("Delete it");
        game.Pass(0.5f);
        game.Picture("delete-child-question");
        game.Tap("Yes");
        game.Pass(0.5f);
        game.Picture("delete-child-done");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Pass(35);
        Assert.DoesNotContain(game.Models.parentChildren!, known => known.id == child.id);
        Assert.DoesNotContain(PlayerPrefKeys.Of(child.id), game.Host.Settings.Has);

        ComeBack(game);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.DoesNotContain(game.Models.parentChildren!, known => known.id == child.id);
    }

    static GameSession AtAccount(string inLanguage)
    {
        var game = new GameSession(inParent: Parent, inLanguage: inLanguage);
        game.LeaveIntro();
        game.Tap("Account");
        game.WaitFor(() => game.Find("Change phone") != null, "the account");
        game.Pass(0.5f);
        return game;
    }

    /// <summary>The family has moved to another country and changed its phone number on another device.</summary>
    [Fact]
    public void TheAccountOpensAsItIsStoredNow()
    {
        using var game = AtAccount("en");
        game.Tap("Back");
        game.Pass(0.5f);
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent/update-phone", ("newPhone", "612345678"), ("password", Password), ("countryCode", "FR"));
        game.Tap("Account");
        game.WaitFor(() => game.Sees(PhoneInputField.Group("612345678")), "the new number");
        var regions = game.Models.availableCountries.Find(static country => country.countryCode == "FR").states;
        var list = Application.Need<ParentAccountSettingsPanel>().statesDropDown;
        Assert.Equal(regions.Select(static region => region.id), list.Items.Select(static region => region.Id));
        // The parent has not chosen a region of that country yet.
        Assert.Null(list.SelectedItem);
        game.Tap("State");
        game.Pass(0.5f);
        game.Picture("account-regions");
        game.Tap(list.Items[^1]);
        game.Tap("Save");
        game.WaitFor(() => game.Find("Change phone") == null, "the home");
        game.Pass(1);
        Assert.Equal((regions[^1].id, false), (game.Models.parentUser!.stateId, game.Sees("!")));
    }

    /// <summary>
    /// A parent who enters only a name is stored without gender and region. The home asks for both until any device has stored them.
    /// </summary>
    [Fact]
    public void OnlyWhatTheParentHasSaidIsStored()
    {
        using var game = AtAccount("en");
        game.Tap("Back");
        game.Pass(0.5f);
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent", ("fullName", ""), ("gender", "0"));
        game.Tap("Account");
        game.Pass(1);
        game.Picture("account-new");
        Assert.False(game.Find("Save")!.Get<Button>()!.IsInteractable);
        Fill(game, "Full name", "Karim Ben Ali");
        // The back-end saves the account, but its response gets lost.
        game.Server.Fault("/v3/auth/parent", "lose", inMethod: "POST");
        game.Tap("Save");
        game.WaitFor(() => game.Find("Change phone") == null, "the home");
        game.Pass(1);
        Assert.True(game.Sees("!"));
        Assert.Equal(("Karim Ben Ali", 0, 0), (game.Models.parentUser!.fullName, game.Models.parentUser.gender, game.Models.parentUser.stateId));
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent", ("gender", "1"), ("stateId", "2"));
        game.Tap("Account");
        game.Pass(1);
        game.Tap("Back");
        game.Pass(0.5f);
        Assert.False(game.Sees("!"));
    }

    static void Fill(GameSession inGame, string inField, string inText)
    {
        inGame.Tap(inField);
        var field = inGame.Find(inField)!.Get<InputField>()!;
        field.Caret = field.Value.Length;
        for (var left = field.Value.Length; left > 0; left--) inGame.Press(Key.Backspace);
        inGame.Type(inText);
    }

    /// <summary>The back-end has saved the form, though its responses were lost: the parent must not read that saving failed.</summary>
    [Theory]
    [InlineData("Account", "/v3/auth/parent")]
    [InlineData("Phone number", "/v3/auth/parent/update-phone")]
    [InlineData("Edit child", "/v3/students/*")]
    [InlineData("Add child", "/v3/students")]
    [InlineData("Profile", "/v3/students/*")]
    [InlineData("School year", "/v3/students/*/update-level")]
    public void AStoredFormIsNotReportedAsUnsaved(string inForm, string inPath)
    {
        using var game = inForm is "Profile" or "School year" ? HubGame.Open("en", 1) : new GameSession(inParent: Parent, inLanguage: "en");
        if (inForm is not ("Profile" or "School year")) game.LeaveIntro();
        Open(game, inForm);
        Enter(game, inForm);
        game.Server.Fault(inPath, "lose", inMethod: "POST", inTimes: 2);
        var save = FormOf(inForm).Object.GetAll<Button>().First(static button => button.Name is "Save" or "Change class");
        Assert.True(save.IsInteractable);
        game.Tap(save);
        if (inForm == "Add child") game.Tap("Add another");
        game.WaitFor(() =>
        {
            Assert.Null(game.Find("Refused"));
            return inForm == "Profile" ? game.Models.currentStudent!.school == "New School" : inForm == "School year" ? game.Find("Ok") != null : !((AppPanel)FormOf(inForm)).IsOpen;
        }, "the end of the form");
    }

    /// <summary>The back-end has saved the form, but the response was lost, and then the connection.</summary>
    [Theory]
    [InlineData("Account", "/v3/auth/parent")]
    [InlineData("Edit child", "/v3/students/*")]
    public void AFormThatMayBeStoredIsNotReportedAsUnsaved(string inForm, string inPath)
    {
        using var game = new GameSession(inParent: Parent, inLanguage: "en");
        game.LeaveIntro();
        Open(game, inForm);
        Enter(game, inForm);
        game.Server.Fault(inPath, "lose", inMethod: "POST");
        FormOf(inForm).Object.GetAll<Button>().First(static button => button.Name == "Save").Click();
        Assert.True(SpinWait.SpinUntil(() => game.Server.HasFaulted, TimeSpan.FromMinutes(1)));
        game.Server.Stop();
        game.WaitFor(() => game.Find("Refused") != null, "a word on the form");
        Assert.True(game.Sees("Lumora has not confirmed this. Please try again."));
    }

    /// <summary>
    /// While a form is being saved, it can't be changed, because newly typed words would be lost. That also holds when the first response
    /// gets lost.
    /// </summary>
    [Theory]
    [InlineData("Account", "/v3/auth/parent")]
    [InlineData("Phone number", "/v3/auth/parent/update-phone")]
    [InlineData("School year", "/v3/students/*/update-level")]
    [InlineData("Add child", "/v3/students")]
    public void AFormIsHeldUntilItIsSaved(string inForm, string inPath)
    {
        using var game = inForm == "School year" ? HubGame.Open("en", 1) : new GameSession(inParent: Parent, inLanguage: "en");
        // Deletes the only other child in the chosen year, so that the form doesn't ask about it.
        if (inForm == "Add child") game.Server.Delete(1003);
        if (inForm != "School year") game.LeaveIntro();
        Open(game, inForm);
        Enter(game, inForm);
        game.Server.Fault(inPath, "lose", inMethod: "POST");
        game.Server.Fault(inPath, "pass", inMethod: "POST", inDelayMs: 60_000);
        game.Tap(FormOf(inForm).Object.GetAll<Button>().First(static button => button.Name is "Save" or "Change class"));
        game.WaitFor(() => game.Server.HasFaulted, "the last request");
        game.Pass(1);
        Assert.True(game.Sees("One moment"));
        game.Server.EndFaults();
        game.WaitFor(() => inForm == "School year" ? game.Find("Ok") != null : !((AppPanel)FormOf(inForm)).IsOpen, "the end of the form");
        Assert.True(Application.Interactive);
    }

    /// <summary>
    /// If the form were sent once the connection is back, its old words would replace newer ones, or be stored although the parent has left the
    /// form.
    /// </summary>
    [Theory]
    [InlineData("Account")]
    [InlineData("Edit child")]
    [InlineData("Add child")]
    public void WithoutAConnectionAFormSaysThatNothingIsSaved(string inForm)
    {
        using var game = new GameSession(inParent: Parent, inLanguage: "en");
        game.LeaveIntro();
        Open(game, inForm);
        Enter(game, inForm);
        game.Server.Stop();
        // Presses the button directly, because the message about the connection may already cover it.
        FormOf(inForm).Object.GetAll<Button>().First(static button => button.Name == "Save").Click();
        game.WaitFor(() => game.Find("Refused") != null, "a word on the form");
        game.Server.Start();
        game.WaitFor(static () => Application.GetSystem<Norvel.Server.InternetCheckSystem>() is { Status: Norvel.Server.ConnectionStatus.Connected }, "the connection");
        game.Pass(2);
        Assert.True(FormOf(inForm) is IForm { IsOpen: true, IsUnsaved: true });
        Assert.DoesNotContain(game.Server.Requests(), static request => request.StartsWith("POST /v3/auth/parent", StringComparison.Ordinal) || request.StartsWith("POST /v3/students", StringComparison.Ordinal));
    }

    [Fact]
    public void SavingWithoutAConnectionShowsThatTheProgramIsWaiting()
    {
        using var game = new GameSession(inParent: Parent, inLanguage: "en");
        game.LeaveIntro();
        Open(game, "Account");
        Enter(game, "Account");
        game.Server.Stop();
        using var door = game.Server.Silence();
        game.WaitFor(static () => Application.GetSystem<Norvel.Server.InternetCheckSystem>() is { Status: Norvel.Server.ConnectionStatus.NoConnection }, "the loss");
        game.Pass(1);
        game.Tap("Retry");
        game.Tap("Save");
        game.Pass(1.5f);
        Assert.True(game.Sees("One moment"));
    }

    static SceneBehaviour FormOf(string inForm) => inForm switch
    {
        "Account" => Application.Need<ParentAccountSettingsPanel>(),
        "Phone number" => Application.Need<UpdateParentPhonePanel>(),
        "Edit child" => Application.Need<EditStudentDataPanel>(),
        "Add child" => Application.Need<AddStudentPanel>(),
        "Profile" => Application.Need<Norvel.Accounts.Profile.PlayerProfilePanel>(),
        _ => GameHost.Current.Scenes.Active.GetAll<GraduationDialog>().First(),
    };

    /// <summary>
    /// A user who leaves a form or closes the program is asked once before typed words are lost, and not at all when there are none.
    /// </summary>
    [Theory]
    [InlineData("Account", "ar")]
    [InlineData("Phone number", "en")]
    [InlineData("Edit child", "fr")]
    [InlineData("Add child", "ar")]
    [InlineData("Profile", "fr")]
    public void LeavingAFormAsksBeforeTypedWordsAreLost(string inForm, string inLanguage)
    {
        using var game = inForm == "Profile" ? HubGame.Open(inLanguage, 1) : new GameSession(inParent: Parent, inLanguage: inLanguage);
        if (inForm != "Profile") game.LeaveIntro();
        Open(game, inForm);
        Leave();
        Assert.Null(game.Find("Yes"));

        Open(game, inForm);
        Enter(game, inForm);
        var typist = game.Host.Keyboard.Focused;
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Pass(0.5f);
        game.Picture($"leave-{inForm}-{inLanguage}");
        // A user who closes the question with a key stays on the form and goes on typing.
        game.Press(inLanguage == "fr" ? Key.Enter : Key.Escape);
        game.Pass(1);
        Assert.True(((IForm)FormOf(inForm)).IsUnsaved && game.Find("Yes") == null);
        if (typist is InputField)
        {
            Assert.Equal(typist, game.Host.Keyboard.Focused);
            game.Type("s");
        }

        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        Assert.False(game.Host.CloseRequested);
        game.Pass(0.5f);
        // The key answers the question and doesn't reach the field below it.
        game.Press(Key.Enter);
        game.Pass(1);
        Assert.True(((IForm)FormOf(inForm)).IsUnsaved && IsOpen() && game.Find("Yes") == null);
        // The child's profile has other buttons that leave it, too.
        if (inForm == "Profile") game.Tap("To MainApp");
        else Leave();
        game.Tap("Yes");
        game.Pass(1);
        Assert.False(IsOpen());
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.Step();
        Assert.True(game.Host.CloseRequested);

        bool IsOpen() => inForm == "Profile" ? game.Scene == nameof(PlayerSceneName.PlayerProfile) : ((AppPanel)FormOf(inForm)).IsOpen;

        void Leave()
        {
            game.Press(Key.Escape);
            game.Pass(1);
        }
    }

    [Fact]
    public void AWrongPasswordDoesNotRepeatTheQuestionAboutLostWords()
    {
        using var game = HubGame.Open("en", 1);
        Open(game, "Profile");
        Enter(game, "Profile");
        game.Tap("New school year");
        game.Pass(0.5f);
        ChooseYear(game);
        Agree(game, "9999");
        game.Tap("Change class");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("This is not your password."), "the refusal");
        game.Tap("Digit 0");
        game.Type(Password);
        game.Pass(0.3f);
        game.Tap("Change class");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.MainLoading);
    }

    /// <summary>The session may end while the question is open.</summary>
    [Fact]
    public void AQuestionThatClosedWithItsSceneCanOpenInTheNext()
    {
        using var game = HubGame.Open("en", 1);
        Open(game, "Profile");
        Enter(game, "Profile");
        Close();
        game.Open(PlayerSceneName.ParentHome);
        Open(game, "Account");
        Enter(game, "Account");
        Close();

        void Close()
        {
            game.Host.Post(new InputEvent(InputKind.CloseRequested));
            game.WaitFor(() => game.Host.CloseRequested || game.Find("Yes") != null, "the question");
            Assert.False(game.Host.CloseRequested);
            game.Pass(0.5f);
        }
    }

    /// <summary>Each of these actions leaves the form, so the program asks first. After "No" the user can repeat the action, and is asked again.</summary>
    [Theory]
    [InlineData("Profile", "New school year", "fr")]
    [InlineData("Profile", "Message of the pupil", "en")]
    [InlineData("Profile", "Message to the device", "ar")]
    [InlineData("Check", "Sign out", "fr")]
    [InlineData("Check", "Close", "ar")]
    public void EveryWayOutOfAFormAsksBeforeWordsAreLost(string inForm, string inWay, string inLanguage)
    {
        using var game = inForm == "Profile" ? HubGame.Open(inLanguage, 1) : new GameSession(inParent: ChildrenTests.Unchecked, inLanguage: inLanguage);
        if (inForm == "Profile")
        {
            Open(game, inForm);
            Enter(game, inForm);
        }
        else
        {
            game.LeaveIntro();
            game.WaitForScene(PlayerSceneName.ParentHome);
            game.Pass(1);
            game.Tap("Name");
            game.Type("s");
        }
        var form = Application.Panels.OfType<IForm>().Single(static form => form.IsOpen);
        switch (inWay)
        {
            case "New school year":
                game.Tap(inWay);
                game.Pass(0.5f);
                ChooseYear(game);
                Agree(game);
                break;
            case "Message of the pupil":
                InAppNotificationPanel.Open();
                game.Pass(1);
                game.Tap(game.Host.Scenes.Additive.SelectMany(static scene => scene.GetAll<NotificationButton>()).First(static row => row.Model!.ActionType == NotificationAction.Navigation).Get<Button>()!);
                game.Pass(1);
                break;
        }
        var scene = game.Scene;
        Go();
        game.Picture($"leave-by-{inWay}");
        game.Tap("No");
        game.Pass(1);
        Assert.True(form is { IsOpen: true, IsUnsaved: true } && game.Find("Yes") == null && !game.Host.CloseRequested);
        Go();
        game.Tap("Yes");
        if (inWay == "New school year") game.Tap("Ok");
        game.WaitFor(() => game.Host.CloseRequested || game.Scene != scene, "the way out");

        void Go()
        {
            if (inWay == "Message to the device") MessageTests.Accept(game, game.Models.parentChildren![0].id, "5");
            else game.Tap(inWay switch { "New school year" => "Change class", "Message of the pupil" => "Action", _ => inWay });
            game.WaitFor(() => game.Sees(UiTexts.Get("LeaveUnsaved")) || game.Sees(UiTexts.Get("LeaveUnsavedToo")), "the question");
            game.Pass(0.5f);
        }
    }

    /// <summary>
    /// The second press of the window's close button always closes the program, even when the question isn't answered. Typing the stored value
    /// again is no change.
    /// </summary>
    [Fact]
    public void ASecondPressClosesTheWindowDespiteTheQuestion()
    {
        using var game = new GameSession(inParent: Parent, inLanguage: "en");
        game.LeaveIntro();
        Open(game, "Edit child");
        Fill(game, "School", "Jasmine Schoo");
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Tap("No");
        game.Pass(1);
        game.Type("l ");
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.True(game.Find("Yes") == null && !Application.Need<EditStudentDataPanel>().IsOpen);
        Open(game, "Account");
        Enter(game, "Account");
        for (var times = 0; times < 2; times++)
        {
            Assert.False(game.Host.CloseRequested);
            game.Host.Post(new InputEvent(InputKind.CloseRequested));
            game.Pass(0.3f);
        }
        Assert.True(game.Host.CloseRequested);
    }

    /// <summary>
    /// The settings file also contains results that still have to be sent to the back-end. When the disk is full, closing the window would lose them.
    /// </summary>
    [Fact]
    public void ClosingTheWindowAsksAboutDataThatAFullDiskCouldNotStore()
    {
        using var game = new GameSession(inParent: Parent, inLanguage: "en");
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Host.Settings.Flush();
        Directory.CreateDirectory(Path.Combine(game.Host.Options.DataFolder, "settings.json.new"));
        game.Host.Settings.Set("Result", "3 stars");
        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        game.WaitFor(() => game.Sees(UiTexts.Get("LeaveUnsaved")), "the question");
        Assert.False(game.Host.CloseRequested);
        game.Tap("Yes");
        game.WaitFor(() => game.Host.CloseRequested, "the window's end");
    }

    internal static void Open(GameSession inGame, string inForm)
    {
        if (inForm is "Profile" or "School year")
        {
            inGame.WaitForScene(PlayerSceneName.MainApp);
            inGame.Pass(0.5f);
            inGame.Tap(inForm == "Profile" ? "PlayerProfile" : "Ready");
            if (inForm == "Profile") inGame.WaitForScene(PlayerSceneName.PlayerProfile);
        }
        else
        {
            inGame.WaitForScene(PlayerSceneName.ParentHome);
            inGame.Pass(1);
            if (inForm == "Add child") inGame.Tap("Add a child");
            else if (inForm == "Edit child") inGame.Tap(inGame.Find("Lina Haddad")!.Get<StudentAccountCard>()!.editButton);
            else if (inGame.Find("Change phone") == null) inGame.Tap("Account");
            if (inForm == "Phone number") inGame.Tap("Change phone");
        }
        inGame.Pass(1);
    }

    /// <summary>Changes a field of the form, so that it can be saved.</summary>
    internal static void Enter(GameSession inGame, string inForm)
    {
        switch (inForm)
        {
            case "Account": Fill(inGame, "Address", "12, rue des Jasmins"); break;
            case "Profile" or "Edit child": Fill(inGame, "School", "New School"); break;
            case "School year":
                ChooseYear(inGame);
                Agree(inGame);
                break;
            case "Phone number":
                inGame.Type("21456789");
                inGame.Press(Key.Tab);
                Agree(inGame);
                break;
            case "Add child":
                inGame.Type("Nour");
                inGame.Tap("Class");
                inGame.Tap(inGame.Find("Class")!.Get<Norvel.Ui.CustomDropDown>()!.Items[0]);
                break;
        }
        inGame.Pass(0.3f);
    }

    [Theory]
    [InlineData("en", "Salma \"Sal\" O’Rami-Ben Abdallah de la Montagne Bleue et du Lac")]
    [InlineData("ar", "سلمى رامي")]
    public void TheAccountKeepsWhatTheParentTypes(string inLanguage, string inName)
    {
        using var game = AtAccount(inLanguage);
        game.Picture("account-" + inLanguage);
        Assert.Equal(inLanguage == "en", game.Models.country.states.Exists(static region => region.name.Any(char.IsAsciiLetter)));
        Fill(game, "Full name", inName);
        Fill(game, "Mail", "salma@");
        game.Press(Key.Tab);
        game.Pass(0.3f);
        game.Picture("account-mail-" + inLanguage);
        Assert.False(game.Find("Save")!.Get<Button>()!.IsInteractable);
        Fill(game, "Mail", "salma@mail.com");
        game.Server.Elsewhere(HttpMethod.Post, "/v3/auth/parent", ("address", "12, rue des Jasmins"));
        game.Server.Fault("/v3/auth/parent", "status", 500);
        game.Tap("Save");
        game.WaitFor(() => game.Find("Refused") != null, "the refusal");
        game.Pass(0.3f);
        game.Picture("account-refused-" + inLanguage);
        game.Tap("Save");
        game.WaitFor(() => game.Find("Change phone") == null, "the home");
        ComeBack(game);
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Equal((inName, "salma@mail.com", "12, rue des Jasmins"), (game.Models.parentUser!.fullName, game.Models.parentUser.email, game.Models.parentUser.address));
        // The form shows the stored values, so there is nothing to save yet.
        game.Tap("Account");
        game.WaitFor(() => game.Find("Change phone") != null, "the account");
        Assert.False(game.Find("Save")!.Get<Button>()!.IsInteractable);
        // Removing the mail address is a change, too.
        Fill(game, "Mail", "");
        game.Tap("Save");
        game.WaitFor(() => game.Find("Change phone") == null, "the home");
        game.Pass(1);
        Assert.Equal((inName, ""), (game.Models.parentUser.fullName, game.Models.parentUser.email));
    }

    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void ANewPhoneNumberCanBeUsedToSignIn(string inLanguage)
    {
        using var game = AtAccount(inLanguage);
        game.Tap("Change phone");
        game.WaitFor(() => game.Find("New number") != null, "the form");
        game.Pass(0.5f);
        game.Type("20000002");
        // Moves to the next field.
        game.Press(inLanguage == "ar" ? Key.Enter : Key.Tab);
        game.Type(Password);
        game.Pass(0.3f);
        game.Tap("Box");
        game.Picture("phone-" + inLanguage);
        game.Tap(game.Find("Phone number")!.Find("Save")!.Get<Button>()!);
        game.Pass(0.5f);
        // The new number belongs to another family.
        game.Picture("phone-taken-" + inLanguage);
        Fill(game, "New number", "21456789");
        if (inLanguage == "ar") game.Server.Fault("/v3/auth/parent/update-phone", "lose");
        game.Tap(game.Find("Phone number")!.Find("Save")!.Get<Button>()!);
        game.WaitFor(() => game.Find("Phone number") == null, "the account");
        game.Pass(0.5f);
        game.Picture("phone-changed-" + inLanguage);
        Assert.True(game.Sees("21 456 789"));
        game.Tap("Back");
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        SignInTests.EnterPhone(game, "21456789");
        game.Type(Password);
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
    }

    /// <summary>On a common back-end, classmates may know the digits. So the parent needs a new password, and the code of the new number.</summary>
    [Fact]
    public void ANewNumberHasToAnswerFirst()
    {
        const string Form = "Phone number", New = "21456780", Code = "Ask your school for the code of";
        using var game = AtAccount("en");
        game.Server.Stop();
        game.Server.Start(inIsCommon: true, inHasControls: false);
        Open(game, Form);
        Enter(game, Form);
        var submit = Application.Need<UpdateParentPhonePanel>().submit;
        game.Tap(submit);
        game.WaitFor(() => game.Sees("Others may know these digits"), "the refusal");
        game.Tap("Other password");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees(Code), "the question for the code");
        game.Pass(0.5f);
        var password = game.Server.ReadOutCode(Parent);
        game.Type(password);
        game.Press(Key.Enter);
        game.Tap("Ok");
        game.Pass(0.5f);
        game.Type(password);
        game.Tap(submit);
        game.WaitFor(() => game.Sees(Code), "the question for the number's code");

        // The accepted password counts for that number only.
        Fill(game, "New number", New);
        Assert.True(game.Sees("Your password") && !game.Sees(Code) && !submit.IsInteractable);
        game.Press(Key.Tab);
        game.Type(password);
        game.Tap(submit);
        game.WaitFor(() => game.Sees(Code), "the question for the code of the other number");
        var code = game.Server.ReadOutCode(New);
        game.Type(code == "1111" ? "2222" : "1111");
        game.Tap(submit);
        game.WaitFor(() => game.Sees("These digits don’t match"), "the wrong code");
        Assert.Equal(Parent, game.Models.parentUser!.phone);
        game.Type(code);
        game.Tap(submit);
        game.WaitFor(() => game.Find(Form) == null, "the account");
        Assert.Equal(New, game.Models.parentUser.phone);
    }

    /// <summary>The account has the new number, but the response comes too late.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AParentWhoStopsWaitingSeesThePhoneNumberThatIsStored(bool inGoesBack)
    {
        const string Form = "Phone number";
        using var game = AtAccount("en");
        GameSession.NeverGiveUp();
        Open(game, Form);
        Enter(game, Form);
        game.Server.Fault("/v3/auth/parent/update-phone", "late", inMethod: "POST", inDelayMs: 60_000);
        game.Server.Fault("/v3/auth/parent", "pass", inMethod: "GET", inTimes: -1, inDelayMs: 60_000);
        game.Tap(FormOf(Form).Object.GetAll<Button>().First(static button => button.Name == "Save"));
        game.Tap("Give up");
        game.WaitFor(() => game.Sees("Lumora has not confirmed this. Please try again."), "a word on the form");
        if (inGoesBack)
        {
            game.Press(Key.Escape);
            game.Tap("Yes");
        }
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.parentUser!.phone == "21456789", "what is stored");
        game.WaitFor(() => !((AppPanel)FormOf(Form)).IsOpen, "the end of the form");
        Assert.True(game.Sees("21 456 789"));
    }

    /// <summary>
    /// The message about a wrong or refused number disappears when the parent chooses another country. When the form is opened again, it shows the
    /// account's own country.
    /// </summary>
    [Fact]
    public void ANewNumberIsJudgedWithItsCountry()
    {
        const string Taken = "wrong or taken", Length = "8 digits, please";
        using var game = AtAccount("en");
        void Open()
        {
            game.Tap("Change phone");
            game.WaitFor(() => game.Find("New number") != null, "the form");
            game.Pass(0.5f);
            Assert.Equal("+216", Application.Need<UpdateParentPhonePanel>().countriesDropDown.mainButton.Label);
        }
        void ChooseFrance()
        {
            game.Tap("Country");
            game.Type("33");
            game.Press(Key.Enter);
        }
        Open();
        game.Type("612345678");
        Assert.True(game.Sees(Length));
        ChooseFrance();
        Assert.False(game.Sees(Length));
        game.Press(Key.Escape);
        game.Tap("Yes");
        game.Pass(1);
        Open();
        game.Type("20000002");
        game.Press(Key.Enter);
        Agree(game);
        var save = game.Find("Phone number")!.Find("Save")!.Get<Button>()!;
        game.Tap(save);
        game.WaitFor(() => game.Sees(Taken), "the refusal");
        game.Tap("New number");
        game.Press(Key.Tab);
        Assert.True(game.Sees(Taken) && !save.IsInteractable);
        game.Picture("phone-refused");
        ChooseFrance();
        Assert.True(!game.Sees(Taken) && save.IsInteractable);
        // If the account has the wrong country, the parent can change only the country and keep the digits.
        Application.Need<UpdateParentPhonePanel>().phoneField.Text = game.Models.parentUser!.phone;
        Assert.True(save.IsInteractable);
    }

    /// <summary>
    /// Responses may be lost: first the one to the deletion, then the one to the request that checks whether the account still exists.
    /// </summary>
    [Theory]
    [InlineData("en", 0)]
    [InlineData("fr", 1)]
    [InlineData("ar", 2)]
    public void NothingIsLeftOfADeletedAccount(string inLanguage, int inLostAnswers)
    {
        using var game = AtAccount(inLanguage);
        List<string> childrens = [.. game.Models.parentChildren!.SelectMany(static child => PlayerPrefKeys.Of(child.id))];
        Assert.Contains(childrens, game.Host.Settings.Has);
        game.Tap("Delete account");
        game.WaitFor(() => game.Find("Delete it") != null, "the question");
        game.Pass(0.5f);
        Agree(game);
        game.Picture("delete-account-" + inLanguage);
        if (inLostAnswers > 0) game.Server.Fault("/v2/users", "lose");
        if (inLostAnswers > 1) game.Server.Fault("/v3/auth/parent", "lose");
        game.Tap("Delete it");
        game.Tap("Yes");
        game.WaitFor(() => game.Find("Ok") != null, "the end of the account");
        game.Pass(0.5f);
        game.Picture("delete-account-done-" + inLanguage);
        // Without a response, the back-end may have refused the token only because of a new password.
        Assert.True(game.Sees(UiTexts.Get(inLostAnswers > 0 ? "AccountDeleteUnconfirmed" : "AccountDeleted").Split('\n')[1]));
        // The program is closed while the message is open.
        ComeBack(game);
        Assert.Equal(nameof(PlayerSceneName.Authentication), game.Scene);
        Assert.DoesNotContain([new PlayerPrefKeys().accessToken, .. childrens], game.Host.Settings.Has);
    }

    /// <summary>After the parent has chosen a new password on another device, buttons that need the back-end lead to the sign-in.</summary>
    [Theory]
    [InlineData("Save")]
    [InlineData("Change class")]
    [InlineData("For parents")]
    public void WhoWasSignedOutElsewhereSignsInAgain(string inButton)
    {
        using var game = HubGame.Open("en", 1);
        // Waits for the last request that the hub sends by itself: its refusal would lead to the sign-in before the button does.
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.Contains("/v2/icons/prizes", StringComparison.Ordinal)), "the hub's pictures");
        if (inButton == "For parents") game.Tap("My card");
        else if (inButton == "Change class")
        {
            game.Tap("Ready");
            game.Pass(0.5f);
            ChooseYear(game);
            Agree(game);
        }
        else
        {
            game.Tap("PlayerProfile");
            game.WaitForScene(PlayerSceneName.PlayerProfile);
            Fill(game, "School", "Another one");
            game.Press(Key.Tab);
        }
        // Waits until nothing is loading: a refused request would lead to the sign-in before the button is pressed.
        game.WaitFor(() => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(), "all data");
        game.Pass(0.5f);
        game.Server.ChoosePassword(Parent);
        game.Tap(inButton);
        game.WaitForScene(PlayerSceneName.Authentication);
        game.WaitFor(() => game.Sees("You are no longer signed in"), "the reason");
        // The message mentions lost changes only when a form has some. The password that was typed for the new school year doesn't count.
        Assert.Equal(inButton == "Save", game.Sees("Your changes aren’t saved."));
        game.Pass(0.5f);
        game.Picture("signed-out-" + inButton);
        game.Tap("Ok");
        ComeBack(game);
        Assert.Equal(nameof(PlayerSceneName.Authentication), game.Scene);
    }

    [Fact]
    public void APupilPlaysOnAndLosesNothingWhenTheSessionHasEnded()
    {
        using var play = new PlaySession("en");
        var game = play.Game;
        play.Open(321);
        var password = game.Server.ChoosePassword(Parent);
        play.Solve();
        game.Tap("Collect");
        game.Pass(1);
        game.Tap("Continue");
        game.Pass(2);
        Assert.Equal(nameof(PlayerSceneName.InGame), game.Scene);
        game.Tap("Leave");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Tap("Ok");
        game.Pass(0.5f);
        SignInTests.EnterPhone(game);
        game.Type(password);
        game.Press(Key.Enter);
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Lina Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
        play.Open(321);
        Assert.Equal(3, play.Score(1).stars);
    }
}
