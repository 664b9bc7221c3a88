using Norvel.Accounts;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pet.Choice;
using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Tests;

public class ChildrenTests
{
    internal const string Family = "20000001", Unconfirmed = "20000002", Unchecked = "20000003";

    static GameSession AtHome(string inParent = Family, string inLanguage = "en")
    {
        var game = new GameSession(inParent: inParent, inLanguage: inLanguage);
        StartTests.Stub(game, PlayerSceneName.MainApp);
        GoHome(game);
        return game;
    }

    static void GoHome(GameSession inGame)
    {
        inGame.LeaveIntro();
        inGame.WaitForScene(PlayerSceneName.ParentHome);
        inGame.Pass(1);
    }

    static void Choose(GameSession inGame, string inList, string inEntry)
    {
        inGame.Tap(inList);
        inGame.Tap(inGame.Find(inList)!.Get<CustomDropDown>()!.Items.Find(item => item.Label == inEntry)!);
    }

    static List<UserModel> Children(GameSession inGame) => inGame.Models.parentChildren!;

    static void Restart(GameSession inGame)
    {
        inGame.Restart();
        GoHome(inGame);
    }

    [Theory]
    [InlineData("en", "Noor \"Nour\" O’Neil <b>& Cie</b> {0} von und zu Hohenstein-Mayer")]
    [InlineData("ar", "نور الهدى بنت عبد الرحمان بن محمد الطاهر الحداد الأندلسي القرطبي")]
    public void AChildBornOnALeapDayIsAddedUnderItsWholeName(string inLanguage, string inName)
    {
        using var game = AtHome(inLanguage: inLanguage);
        game.Tap("Add a child");
        game.Pass(0.5f);
        game.Tap("Full name");
        game.Type(inName[..1]);
        game.Tap("School");
        var (advice, next) = (game.Find("Advice")!.Rect, game.Find("PupilGender")!.Rect);
        Assert.True(advice.ToWorld(advice.Min).Y >= next.ToWorld(next.Max).Y);
        game.Tap("Full name");
        game.Press(Key.End);
        game.Type(inName[1..]);
        // Escape closes the list, not the form.
        game.Tap("Day");
        game.Press(Key.Escape);
        game.Pass(0.5f);
        game.Tap("Girl");
        // Without a year the birthday is incomplete.
        var birthday = Application.GetPanel<AddStudentPanel>()!.profileFieldsManager.birthdayHolder;
        Choose(game, "Month", inLanguage == "ar" ? "ديسمبر" : "December");
        Assert.Equal("", birthday.Date);
        Assert.True(game.Sees(UiTexts.Get("BirthdayMissing")[..^3]));
        // 2021 has no February 29. The chosen day comes back with a leap year.
        Choose(game, "Day", "29");
        Choose(game, "Month", inLanguage == "ar" ? "فيفري" : "February");
        Choose(game, "Year", "2021");
        Assert.Equal("", birthday.Date);
        Choose(game, "Year", "2020");
        Assert.Equal("2020-02-29", birthday.Date);
        // The form doesn't suggest a class, because the class can only go up later.
        Assert.True(game.Sees(UiTexts.Get("PupilClassChoose")) && !game.Find("Save")!.Get<Button>()!.IsInteractable);
        Choose(game, "Class", game.Models.levels.Find(static level => level.id == 3)!.name);
        game.Picture("add-child-" + inLanguage);
        game.Tap("Save");
        game.WaitFor(() => game.Find("Same year") != null, "the sister in that year");
        game.Pass(0.5f);
        game.Picture("add-child-same-year-" + inLanguage);
        game.Tap("Add another");
        game.WaitFor(() => Children(game).Count == 3, "the child");
        game.Pass(1);
        game.Picture("parent-home-three-" + inLanguage);
        Assert.True(game.Sees(inName));

        Restart(game);
        Assert.Equal((inName, "2020-02-29", 3, Gender.Female), (Children(game)[2].fullName, Children(game)[2].birthDate, Children(game)[2].levelId, Children(game)[2].Gender));
        Assert.True(game.Sees(inName));
    }

    /// <summary>The child was created, but the response was lost. A retry minutes later creates no second child, but real twins remain two.</summary>
    [Fact]
    public void ALostAnswerMakesNoTwin()
    {
        using var game = AtHome();
        void Fill(string inName)
        {
            game.Tap("Add a child");
            game.Pass(0.5f);
            game.Tap("Full name");
            game.Type(inName);
            Choose(game, "Class", "Year 5");
            game.Tap("Save");
        }
        void Add(string inName)
        {
            Fill(inName);
            // Some users press every button twice.
            game.Tap("Add another", inTimes: 2, inApart: 0.3f);
        }
        void AddUnheard(string inName)
        {
            Fill(inName);
            game.WaitFor(() => game.Find("Add another") != null, "the children in that year");
            game.Server.Fault("/v3/students", "lose", inMethod: "POST", inTimes: 3);
            game.Tap("Add another", inTimes: 2, inApart: 0.3f);
            game.WaitFor(() => game.Sees("Lumora has not confirmed this"), "the reason");
        }
        AddUnheard("Hedi");
        game.Pass(0.5f);
        game.Picture("add-child-refused");
        game.Server.PassTime(TimeSpan.FromMinutes(2));
        game.Tap("Full name");
        game.Type(" Ali");
        Choose(game, "Class", "Year 3");
        game.Tap("Boy");
        game.Tap("Save");
        game.Tap("Add another");
        game.WaitFor(() => game.Find("Hedi Ali") != null, "the child");
        game.Pass(0.5f);
        game.Server.Fault("/v3/students", "pass", inMethod: "POST", inDelayMs: 60000);
        Add("Hela");
        game.WaitFor(() => game.Sees("One moment"), "a word about the slow answer");
        game.Server.EndFaults();
        game.WaitFor(() => Children(game).Count == 4, "the twin");
        game.Pass(0.5f);
        // A parent who leaves the form after the lost response finds the new child in the list.
        AddUnheard("Hiba");
        game.Tap("Back");
        game.Tap("Yes");
        game.WaitFor(() => game.Models.parentChildren!.Count == 5, "the child that was made");
        game.Pass(0.5f);
        // Hoda is created, but the response is lost and the list of children can't be loaded. Hana, who is added next, must not replace her.
        AddUnheard("Hoda");
        game.Server.Fault("/v3/students", inStatus: 500, inMethod: "GET");
        game.Tap("Back");
        game.Tap("Yes");
        game.Pass(1);
        game.Open(PlayerSceneName.MainApp);
        game.Open(PlayerSceneName.ParentHome);
        game.Pass(1);
        // Before Hana is added, the program lists the children in the same school year, among them Hoda, whose creation was never confirmed.
        Fill("Hana");
        game.WaitFor(() => game.Find("Same year")?.GetAll<Text>().Any(static text => text.Value == "Hoda") == true, "the child that nobody had heard of");
        game.Tap("Add another", inTimes: 2, inApart: 0.3f);
        game.WaitFor(() => game.Find("Hana") != null, "the last child");
        // The second press must not open the child whose card has appeared under the pointer.
        game.Pass(1);
        Assert.Equal(nameof(PlayerSceneName.ParentHome), game.Scene);

        Restart(game);
        // No birthday was entered, and a gender only for the first child.
        Assert.Equal([("Hedi Ali", "", Gender.Male), ("Hela", "", Gender.None), ("Hiba", "", Gender.None), ("Hoda", "", Gender.None), ("Hana", "", Gender.None)],
            Children(game).Skip(2).Select(static child => (child.fullName, child.birthDate, child.Gender)));
        Assert.Equal(3, Children(game)[2].levelId);
    }

    /// <summary>The parent adds a child that already exists: Lina, who is in year 3.</summary>
    [Fact]
    public void AChildThatIsThereIsShownWhateverYearIsChosen()
    {
        using var game = AtHome();
        game.Tap("Add a child");
        game.Pass(0.5f);
        game.Type(" lina   haddad ");
        Choose(game, "Class", "Year 5");
        game.Tap("Save");
        game.WaitFor(() => game.Find("Same year")?.GetAll<Text>().Any(static text => text.Value == "Lina Haddad") == true, "the child that is there");
        Assert.True(game.Sees("You already have a child in Year 3"));
        game.Pass(0.5f);
        game.Press(Key.Escape);
        // Another child of the same name is added in another year.
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", "Lina Haddad"), ("levelId", "5"));
        game.Tap("Save");
        game.WaitFor(() => game.Sees("Is this the same child?"), "both children");
        game.Pass(0.5f);
        game.Picture("add-child-same-name");
    }

    [Fact]
    public void AChangeThatWasNotSavedStaysInTheForm()
    {
        using var game = AtHome();
        game.Tap(game.Find("Lina Haddad")!.Get<StudentAccountCard>()!.editButton);
        game.Pass(0.5f);
        // Data that the form doesn't show are kept, too.
        Assert.Equal(Children(game)[1].ToJson(), Application.GetPanel<EditStudentDataPanel>()!.profileFieldsManager.GetData().ToJson());
        game.Tap("Full name");
        game.Press(Key.End);
        game.Type("-Rami");
        game.Server.Fault("/v3/students/*", inStatus: 500, inMethod: "POST");
        game.Tap("Save");
        game.WaitFor(() => game.Sees("Not saved yet"), "the reason");
        game.Pass(0.5f);
        game.Picture("edit-child-refused");
        game.Tap("Save");
        game.WaitFor(() => game.Find("Lina Haddad-Rami") != null, "the new name");
        game.Pass(0.5f);
        // The back-end saves the change, but its response is lost. A retry does no harm.
        game.Tap(game.Find("Adam Haddad")!.Get<StudentAccountCard>()!.editButton);
        game.Pass(0.5f);
        game.Tap("Full name");
        game.Press(Key.End);
        game.Type("-Rami");
        game.Server.Fault("/v3/students/*", "lose", inMethod: "POST", inTimes: 3);
        game.Tap("Save");
        game.WaitFor(() => game.Sees("Lumora has not confirmed this"), "the reason");
        game.Tap("Save");
        game.WaitFor(() => game.Find("Adam Haddad-Rami") != null, "the stored name");

        Restart(game);
        var lina = Children(game)[1];
        Assert.Equal(("Lina Haddad-Rami", "2018-11-20", "Jasmine School", 2), (lina.fullName, lina.birthDate, lina.school, lina.avatarId));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(6)]
    public void TheRowIsFullWithAnyNumberOfChildren(int inChildren)
    {
        using var game = new GameSession(inParent: Family, inLanguage: inChildren == 2 ? "ar" : inChildren == 6 ? "fr" : "en");
        game.Server.Elsewhere(HttpMethod.Delete, "/v3/students/1003", ("password", "1234"));
        if (inChildren == 0) game.Server.Elsewhere(HttpMethod.Delete, "/v3/students/1002", ("password", "1234"));
        for (var i = 1; i < inChildren; i++) game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", i == 1 ? "" : "Abderrahmane " + i), ("levelId", "3"));
        GoHome(game);
        if (inChildren == 0)
        {
            Assert.True(game.Find("Add child") != null);
            game.Press(Key.Escape);
            game.Pass(0.5f);
            Assert.True(game.Sees("Welcome to Lumora"));
        }
        game.Picture("parent-home-" + inChildren);
        var row = Application.GetPanel<StudentListPanel>()!.studentsHolder;
        Assert.Equal(inChildren, row.Object.Children.Count - 1);
        if (inChildren is 1 or 2) Assert.Equal(1680, row.Object.Children.Sum(static card => card.Rect.Width) + 32 * inChildren);
        if (inChildren < 6) return;
        // A seventh child is scrolled into view.
        game.Tap("Add a child");
        game.Pass(0.5f);
        game.Type("Zohra");
        Choose(game, "Class", game.Models.levels.Find(static level => level.id == 5)!.name);
        game.Tap("Save");
        game.Tap("Add another");
        game.WaitFor(() => game.Find("Zohra") != null, "the last one");
        game.Pass(1);
        game.Picture("parent-home-7");
        var card = game.Find("Zohra")!.Rect;
        Assert.InRange(card.Position.X, card.Width / 2, 1920 - card.Width / 2);
    }

    /// <summary>Before the home opens, the parent confirms names and genders. A child without a name has to get one.</summary>
    [Fact]
    public void ChildrenAreConfirmedOnce()
    {
        using var game = AtHome(Unchecked);
        game.Tap("All correct");
        game.Pass(1);
        game.Picture("check-children-missing");
        var cards = game.Host.Scenes.Additive.SelectMany(static scene => scene.GetAll<StudentDataVerificationCard>()).ToList();
        game.Tap(cards[1].nameField.InputField);
        game.Type("مي");
        game.Server.Fault($"/v3/students/{Children(game)[1].id}", inStatus: 500, inMethod: "POST");
        game.Tap("All correct");
        game.WaitFor(() => game.Sees("Not saved yet"), "the reason");
        game.Pass(0.5f);
        game.Picture("check-children-refused");
        // The parent changes the name of the child that was already saved.
        game.WaitFor(() => cards.Exists(static card => card.isUpdated), "the other child");
        var saved = cards.FindIndex(static card => card.isUpdated);
        game.Tap(cards[saved].nameField.InputField);
        game.Type("Nour");
        string[] names = ["Omar Trabelsi", "مي"];
        names[saved] = "Nour";
        game.Server.Fault("/v3/auth/verify-students", "pass", inDelayMs: 60_000);
        game.Tap("All correct");
        game.WaitFor(() => names.All(name => game.Find(name) != null) && game.Server.HasFaulted, "the home");
        game.Pass(1);
        game.Picture("check-children-done");
        // The home can be used before the back-end responds to "verify-students".
        Assert.True(Application.Interactive);
        game.Server.EndFaults();
        game.WaitFor(() => game.Lines.Exists(static line => line.Contains("Students verified", StringComparison.Ordinal)), "the back-end's word");

        Restart(game);
        Assert.Equal(names, Children(game).Select(static child => child.fullName));
        Assert.False(game.Models.parentUser!.fixStudents);
    }

    /// <summary>
    /// The response for the first child must not unlock all cards: the response for the second would clear what was typed on its card since.
    /// </summary>
    [Fact]
    public void NoCardCanBeChangedBeforeAllAreSaved()
    {
        using var game = AtHome(Unchecked);
        game.Tap(Application.GetPanel<StudentDataVerificationPanel>()!.Object.GetAll<StudentDataVerificationCard>().ElementAt(1).nameField.InputField);
        game.Type("Mia");
        game.Server.Fault($"/v3/students/{Children(game)[1].id}", "pass", inDelayMs: 60_000, inMethod: "POST");
        game.Tap("All correct");
        game.WaitFor(() => game.Server.HasFaulted, "the second child");
        game.Pass(1);
        Assert.True(game.Sees("One moment"));
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("Mia") != null, "the home");
    }

    /// <summary>One child was deleted on another device. The name that the parent types for the other one is saved all the same.</summary>
    [Fact]
    public void TheOtherChildrenAreConfirmedWhenOneWasDeleted()
    {
        using var game = AtHome(Unchecked);
        game.Tap(Application.GetPanel<StudentDataVerificationPanel>()!.Object.GetAll<StudentDataVerificationCard>().ElementAt(1).nameField.InputField);
        game.Type("Mia");
        var gone = Children(game)[0];
        game.Server.Delete(gone.id);
        game.Tap("All correct");
        game.Tap("Ok");
        game.WaitFor(() => game.Find("Mia") != null, "the home");
        game.Pass(1);
        Assert.True(game.Find(gone.fullName) == null);
        game.WaitFor(() => game.Lines.Exists(static line => line.Contains("Students verified", StringComparison.Ordinal)), "the back-end's word");
        Restart(game);
        Assert.Equal("Mia", Assert.Single(Children(game)).fullName);
    }

    /// <summary>The form shows the picture that the child will have after saving, whether the child chose it or began with it.</summary>
    [Fact]
    public void TheFormShowsThePictureThatTheChildWillHave()
    {
        using var game = new GameSession(inParent: Unchecked, inLanguage: "en");
        foreach (var (gender, avatar) in new[] { (0, 0), (0, 1), (1, 1), (1, 2), (2, 1), (2, 2), (2, 7) })
            game.Server.ElsewhereAs(Unchecked, HttpMethod.Post, "/v3/students", ("fullName", $"Nour {gender} {avatar}"), ("levelId", "3"), ("gender", $"{gender}"), ("avatarId", $"{avatar}"));
        GoHome(game);
        var cards = Application.GetPanel<StudentDataVerificationPanel>()!.Object.GetAll<StudentDataVerificationCard>().ToList();
        game.Tap(cards[1].nameField.InputField);
        game.Type("Mia");
        for (var i = 0; i < cards.Count; i++) Assert.Equal(Children(game)[i].Portrait(), cards[i].avatar.Picture);
        foreach (var card in cards) game.Tap(card.genderButtons.First(static button => button.mainButton.IsInteractable));
        var shown = cards.ConvertAll(static card => card.avatar.Picture);
        game.Tap("All correct");
        game.WaitFor(static () => Application.GetPanel<StudentDataVerificationPanel>() is { IsOpen: false }, "the home");
        Assert.Equal(shown, Children(game).Select(static child => child.Portrait()));
    }

    [Fact]
    public void LongNamesFitIntoTheCardsThatParentsCheck()
    {
        using var game = new GameSession(inParent: Unchecked, inLanguage: "ar");
        for (var i = 0; i < 2; i++)
            game.Server.ElsewhereAs(Unchecked, HttpMethod.Post, "/v3/students", ("fullName", "Marie-Antoinette de la Tour d’Auvergne-Lauraguais du Val"), ("levelId", "3"));
        GoHome(game);
        var panel = Application.GetPanel<StudentDataVerificationPanel>()!;
        var cards = panel.Object.GetAll<StudentDataVerificationCard>().ToList();
        var name = cards[3].nameField.PlaceHolder!;
        Assert.True(name.Layout.Width <= name.Rect.Width && name.Layout.Height <= name.Rect.Height);
        game.Tap(cards[0].nameField.InputField);
        game.Type("a");
        game.Tap("All correct");
        game.Pass(1);
        game.Picture("check-children-long");
        Assert.True(game.Host.Keyboard.IsReachable(cards[0].nameField.InputField));
    }

    [Fact]
    public void AParentConfirmsThePhoneOrSignsOut()
    {
        using var game = AtHome(Unconfirmed);
        game.WaitFor(static () => Application.GetPanel<AccountVerificationPanel>() is { IsOpen: true }, "the question for the code");
        // A parent who types at once fills the first box.
        game.Tap("Key 5");
        Assert.Equal("5", Application.GetPanel<AccountVerificationPanel>()!.verificationInput.Value);
        // A code is sent at the sign-in, but this parent was already signed in. Changing the number sends none either.
        Assert.True(game.Sees("four digits will come to +216 20 000 002"));
        game.Tap("Account");
        game.Tap("Change phone");
        game.WaitFor(() => game.Find("New number") != null, "the form");
        game.Pass(0.5f);
        // The number is pasted with the prefix of its country.
        foreach (var copied in new[] { "00216 21 456 789", "+216 21 456 789" })
        {
            game.Press(Key.A, KeyMods.Control);
            game.Press(Key.Delete);
            game.Host.WriteClipboard(copied);
            game.Press(Key.V, KeyMods.Control);
            Assert.Equal("21 456 789", game.Find("New number")!.Get<InputField>()!.Value);
        }
        game.Press(Key.Enter);
        game.Type("1234");
        game.Pass(0.3f);
        game.Tap("Box");
        game.Tap(game.Find("Phone number")!.Find("Save")!.Get<Button>()!);
        game.WaitFor(() => game.Find("Phone number") == null, "the account");
        game.Tap("Back");
        game.WaitFor(() => game.Sees("four digits will come to +216 21 456 789"), "what to do");
        game.Pass(0.5f);
        game.Picture("confirm-phone-new");
        game.Tap("New code");
        var code = SignUpTests.CodeOnTelephone(game);
        game.Pass(1);
        Assert.True(game.Sees("We sent four digits to +216 21 456 789"));
        game.Tap("Digit 0");
        game.Type(code == "1111" ? "2222" : "1111");
        game.Tap("Confirm phone number");
        game.WaitFor(() => game.Sees("These digits don’t match"), "the refusal");
        game.Picture("confirm-phone-wrong");
        game.Tap("Sign out");
        game.Tap("No");
        game.Pass(0.5f);
        game.Tap("Digit 0");
        game.Type(code);
        game.Press(Key.Enter);
        game.WaitFor(static () => Application.GetPanel<AccountVerificationPanel>() is { IsOpen: false }, "the home");
        Restart(game);
        Assert.True(game.Find("Confirm phone") == null && game.Models.parentUser!.verified);
    }

    /// <summary>The back-end sends no more codes to this phone within the hour, and the last code has expired.</summary>
    [Fact]
    public void TheParentIsToldWhenNoCodeWasSent()
    {
        using var game = SignInTests.AtSignIn();
        for (var i = 0; i < 3; i++) game.Server.ElsewhereAs(Unconfirmed, HttpMethod.Post, "/v3/auth/parent-verify/resend");
        game.Server.PassTime(TimeSpan.FromMinutes(11));
        SignInTests.EnterPhone(game, Unconfirmed);
        game.Type("1234");
        game.Press(Key.Enter);
        game.WaitFor(static () => Application.GetPanel<AccountVerificationPanel>() is { IsOpen: true }, "the question for the code");
        game.Pass(0.5f);
        Assert.True(game.Sees("Demandez un nouveau code"));
    }

    /// <summary>The first child of a family that has just signed up has no name yet.</summary>
    [Fact]
    public void AChildWithoutANameIsAskedForIt()
    {
        using var game = new GameSession(inParent: Family, inLanguage: "ar");
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students", ("fullName", ""), ("levelId", "5"));
        StartTests.Stub(game, PlayerSceneName.MainApp);
        GoHome(game);
        // A parent who tries to add this child again finds it in the list.
        game.Tap("Add a child");
        game.Pass(0.5f);
        game.Tap("Full name");
        game.Type("نور");
        Choose(game, "Class", "السنة الخامسة");
        game.Press(Key.Enter);
        game.Tap("Save");
        game.WaitFor(() => game.Find("Same year") != null, "the children in that year");
        game.Tap(game.Find("Same year")!.Find("Child")!.Get<StudentAccountCard>()!);
        // The child skips the question for its name and goes on to choose a pet.
        game.Tap("Later");
        game.WaitFor(static () => Application.GetPanel<TumboSelectorPanel>() is { IsOpen: true }, "the choice of a pet");
        Assert.Null(game.Find("Name of the child"));

        Restart(game);
        game.Tap("Child");
        game.Pass(1);
        game.Type("نور رامي");
        game.Picture("name-of-child");
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("نور رامي") != null && game.Find("Name of the child") == null, "the name on the card");

        Restart(game);
        Assert.Equal((3, "نور رامي"), (Children(game).Count, Children(game)[2].fullName));
    }
}
