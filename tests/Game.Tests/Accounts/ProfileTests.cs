using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Figure;
using Norvel.Pet.Choice;
using Norvel.Pupil;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Tests;

public class ProfileTests
{
    static void Visit(GameSession inGame)
    {
        inGame.Tap("PlayerProfile");
        inGame.WaitForScene(PlayerSceneName.PlayerProfile);
        inGame.Pass(1);
    }

    static void Return(GameSession inGame, int inChild = 0)
    {
        inGame.Restart();
        inGame.LeaveIntro();
        inGame.WaitForScene(PlayerSceneName.ParentHome);
        inGame.Tap(inGame.Models.parentChildren![inChild].fullName);
        inGame.WaitForScene(PlayerSceneName.MainApp);
    }

    static void Choose(GameSession inGame, string inList, int inEntry)
    {
        inGame.Tap(inList);
        inGame.Tap(inGame.Find(inList)!.Get<CustomDropDown>()!.Items.Single(item => item.Id == inEntry));
    }

    static void Scroll(GameSession inGame, string inView)
    {
        var rect = inGame.Find(inView)!.Rect;
        var point = rect.ToWorld(rect.Center) * inGame.Host.Display.PixelsPerUnit;
        for (var i = 0; i < 10; i++)
        {
            inGame.Host.Post(new InputEvent(InputKind.Wheel) { X = point.X, Y = inGame.Host.Display.PixelSize.Height - point.Y, WheelY = -1 });
            inGame.Step();
        }
        inGame.Pass(0.5f);
    }

    static void Write(GameSession inGame, string inField, string inText)
    {
        inGame.Tap(inField);
        inGame.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.A, Mods = KeyMods.Control });
        inGame.Step();
        inGame.Type(inText);
    }

    [Theory]
    [InlineData("en", "Noor \"Nour\" O’Neil <b>& Cie</b> {0} von und zu Hohenstein-Mayer")]
    [InlineData("ar", "نور الهدى بنت عبد الرحمان بن محمد الطاهر الحداد الأندلسي القرطبي")]
    public void WhatAPupilSaysAboutItselfIsKeptAsItWasTyped(string inLanguage, string inName)
    {
        using var game = HubGame.Open(inLanguage);
        Visit(game);
        game.Picture("profile-" + inLanguage);
        Write(game, "Full name", inName);
        Write(game, "School", "L’école \"des Oliviers\"");
        // The Escape key closes only the open list, not the form with the typed words.
        game.Tap("Day");
        game.Press(Key.Escape);
        Choose(game, "Year", 2020);
        Choose(game, "Month", 2);
        Choose(game, "Day", 28);
        // After an entry was chosen with the keyboard, the list keeps the focus and is marked as focused.
        game.Tap("Day");
        game.Press(Key.Down);
        game.Press(Key.Enter);
        Assert.True(game.Host.Keyboard.Focused is Button { Name: "Main" } day && day.State.HasFlag(ControlState.Focused));
        game.Pass(0.5f);
        game.Picture("profile-keys-" + inLanguage);
        game.Tap("School");
        game.Press(Key.Tab);
        game.Press(Key.Enter);
        game.Picture("profile-changed-" + inLanguage);
        // The option --log sets this.
        Application.Parameters.debuggingType = DebugType.All;
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.fullName == inName, "the new name");
        foreach (var value in new[] { inName, "Oliviers", "2020-02-29" }) Assert.DoesNotContain(game.Lines, line => line.Contains(value, StringComparison.Ordinal));
        game.Pass(0.5f);
        game.Picture("profile-saved-" + inLanguage);
        Return(game);
        Assert.True(game.Sees(inName));
        var pupil = game.Models.currentStudent!;
        Assert.Equal((inName, "L’école \"des Oliviers\"", "2020-02-29", Gender.Female), (pupil.fullName, pupil.school, pupil.birthDate, pupil.Gender));
    }

    [Theory]
    [InlineData("status", 500)]
    [InlineData("lose", 0)]
    public void WhatWasNotSavedStaysOnTheForm(string inFault, int inStatus)
    {
        using var game = HubGame.Open("fr");
        Visit(game);
        Write(game, "Full name", "Adam le Grand");
        Choose(game, "Day", 9);
        game.Server.Fault("/v3/students/*", inFault, inStatus, inMethod: "POST", inTimes: inStatus == 0 ? 3 : 1);
        // When only the response was lost, the message doesn't say that the form was not saved.
        var reason = inFault == "lose" ? "Lumora n’a pas confirmé" : "Pas encore enregistré";
        game.Press(Key.Tab);
        game.Tap("Save");
        game.WaitFor(() => game.Sees(reason), "the reason");
        game.Picture("profile-refused");
        Assert.True(game.Sees("Adam le Grand") && game.Sees("Réessayer"));
        Assert.Equal("Adam Haddad", game.Models.currentStudent!.fullName);
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.fullName == "Adam le Grand", "the new name");
        Assert.False(game.Sees(reason));
        Return(game);
        Assert.EndsWith("-09", game.Models.currentStudent!.birthDate, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("Save")]
    [InlineData("Change class")]
    public void AChildDeletedOnAnotherDeviceGoesBackToTheOthers(string inButton)
    {
        using var game = HubGame.Open("en", 1);
        Visit(game);
        if (inButton == "Save") Write(game, "School", "Another one");
        else
        {
            game.Tap("New school year");
            CareTests.ChooseYear(game);
            game.Tap("Digit 0");
            game.Type("1234");
            game.Tap("Box");
        }
        game.Server.Delete(game.Models.currentStudent!.id);
        game.Tap(inButton);
        game.WaitFor(() => game.Sees("no longer in your account"), "the reason");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Single(game.Models.parentChildren!);
    }

    [Fact]
    public void ALateAnswerLeavesTheNextChildAlone()
    {
        using var game = HubGame.Open("fr");
        Visit(game);
        var (first, other) = (game.Models.parentChildren![0], game.Models.parentChildren[1]);
        var before = (other.id, other.fullName, other.birthDate, other.avatarId);
        Write(game, "Full name", "Adam Premier");
        game.Server.Fault("/v3/students/*", "pass", inDelayMs: 60000, inMethod: "POST");
        game.Tap("Save");
        // Opens the hub of the other child, as a notification does when the parent agrees.
        game.Models.Enter(other);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Server.EndFaults();
        game.WaitFor(() => game.Models.parentChildren![0].fullName == "Adam Premier", "the late answer");
        game.Pass(0.5f);
        var now = game.Models.currentStudent!;
        Assert.Equal(before, (now.id, now.fullName, now.birthDate, now.avatarId));
        Assert.Equal(first.id, game.Models.parentChildren![0].id);
    }

    /// <summary>The first child of a new family has no name, gender or birthday yet.</summary>
    [Fact]
    public void ANewChildIsAskedForItsMissingData()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "ar");
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students/1002", ("fullName", ""), ("gender", "0"), ("school", ""), ("birthDate", ""), ("avatarId", "0"));
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Models.Enter(game.Models.parentChildren![0]);
        game.Open(PlayerSceneName.MainLoading);
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Pass(1);
        game.Picture("profile-nobody-hub");
        Visit(game);
        game.Picture("profile-nobody");
        // Each field that the hub asks for has a badge until it is filled in.
        string Asked() => string.Join(' ', ((string[])["Full name", "Boy", "Year"]).Where(field => game.Find(field)!.Find("Badge") is { Active: true }));
        Assert.Equal("Full name Boy Year", Asked());
        Write(game, "Full name", "ن");
        game.Press(Key.Tab);
        game.Picture("profile-nobody-short");
        Assert.True(game.Sees("ينقصنا اسمك"));
        Assert.False(game.Find("Save")!.Get<Button>()!.IsInteractable);
        Write(game, "Full name", "نور");
        game.Tap("Girl");
        Assert.Equal("Year", Asked());
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.fullName == "نور", "the name");
        Return(game);
        // No birthday was entered.
        Assert.Equal(("نور", "", 2), (game.Models.currentStudent!.fullName, game.Models.currentStudent.birthDate, game.Models.currentStudent.avatarId));
    }

    /// <summary>Many children know the day and month of their birthday, but not the year.</summary>
    [Fact]
    public void ABirthdayWithoutItsYearStaysOnTheFormAndSaysSo()
    {
        using var game = HubGame.Open("fr");
        game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{game.Models.currentStudent!.id}", ("birthDate", ""));
        Return(game);
        Visit(game);
        Choose(game, "Day", 9);
        Choose(game, "Month", 3);
        game.Pass(0.3f);
        game.Picture("profile-no-year");
        var wanted = string.Format(null, UiTexts.Get("BirthdayMissing"), "Année");
        Assert.True(game.Sees(wanted));
        var colours = ((string[])["Day", "Month", "Year"]).Select(list => game.Find(list)!.Get<CustomDropDown>()!.mainButton.label.Color);
        Assert.Equal([Look.Ink, Look.Ink, Look.InkSoft], colours);
        Write(game, "School", "École Alya");
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.school == "École Alya", "the school");
        game.Pass(0.5f);
        Assert.True(game.Sees("mars") && game.Sees(wanted));
        Choose(game, "Year", 2018);
        Assert.False(game.Sees(wanted));
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.birthDate == "2018-03-09", "the birthday");
        game.Tap("No birthday");
        Assert.Equal("Day", ((Control)game.Host.Keyboard.Focused!).Object.Parent!.Name);
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.birthDate == "", "no birthday");
    }

    [Fact]
    public void AnOlderPupilKeepsTheYearOfItsBirth()
    {
        using var game = new GameSession(inParent: "20000001", inLanguage: "en");
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students/1002", ("fullName", "Adam Haddad"), ("gender", "1"), ("school", ""), ("birthDate", "2004-05-17"), ("avatarId", "1"));
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Adam Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
        Visit(game);
        Assert.True(game.Sees("2004"));
        Choose(game, "Day", 18);
        // The school was changed on another device meanwhile.
        game.Server.Elsewhere(HttpMethod.Post, "/v3/students/1002", ("school", "École Alya"));
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.birthDate == "2004-05-18", "the other day");
        Assert.Equal("École Alya", game.Models.currentStudent!.school);
    }

    [Theory]
    [InlineData("fr")]
    [InlineData("ar")]
    public void APictureIsChosenAndSavedAtOnce(string inLanguage)
    {
        using var game = HubGame.Open(inLanguage);
        Visit(game);
        // Meanwhile the parent corrects the name on another device.
        game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{game.Models.currentStudent!.id}", ("fullName", "Adam Rami"));
        game.Tap("Change picture");
        game.Pass(0.5f);
        game.Picture("avatars-" + inLanguage);
        var avatars = game.Models.avatarIconHolder.Icons;
        var (open, locked) = (avatars.First(static icon => icon.isUnlocked && icon.id > 2), avatars.First(static icon => !icon.isUnlocked));
        game.Tap("Avatar " + open.id);
        Scroll(game, "Avatars");
        game.Tap("Avatar " + locked.id);
        game.Pass(0.5f);
        game.Picture("avatars-chosen-" + inLanguage);
        game.Tap("That's me");
        game.WaitFor(() => game.Models.currentStudent!.avatarId == open.id, "the new picture");
        game.Pass(1);
        game.Picture("profile-picture-" + inLanguage);
        Return(game);
        Assert.Equal((open.id, "Adam Rami"), (game.Models.currentStudent!.avatarId, game.Models.currentStudent.fullName));
    }

    [Fact]
    public void AfterTheProfileWasSavedTheFamilySeesThePetThatWasChosenSince()
    {
        using var game = HubGame.Open();
        Visit(game);
        Write(game, "School", "Les Oliviers");
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.school == "Les Oliviers", "the new school");
        game.Open(PlayerSceneName.MainApp);
        Application.GetSystem<TumboSelectorSystem>()!.LoadRenderer(game.Models.currentStudent!);
        game.Tap("Left");
        game.Pass(0.5f);
        game.Tap("Choose");
        game.WaitFor(() => game.Find("Pets") == null, "the new pet");
        game.Open(PlayerSceneName.ParentHome);
        game.Pass(1);
        game.Picture("home-new-pet");
        Assert.Equal(2, game.Host.Scenes.Active.GetAll<StudentAccountCard>().First().Object.GetAll<TumboFigure>().Single().Variant);
    }

    [Fact]
    public void APictureCanBeChosenOnceItIsEarned()
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.EarnElsewhere(1002, inSeconds: 7300);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        bool CanBeDinosaur(int inChild)
        {
            game.Models.Enter(game.Models.parentChildren![inChild]);
            game.Open(PlayerSceneName.MainLoading);
            game.WaitForScene(PlayerSceneName.MainApp);
            Visit(game);
            game.Tap("Change picture");
            game.Pass(0.5f);
            Scroll(game, "Avatars");
            return game.Find("Avatar 19")!.Get<Button>()!.IsInteractable;
        }
        Assert.True(CanBeDinosaur(0));
        Assert.False(CanBeDinosaur(1));
    }

    /// <summary>
    /// A pupil who opens the profile from the card in the corner doesn't wait for the pictures. The list shows them once they are loaded.
    /// </summary>
    [Fact]
    public void PicturesThatComeLateCanBeChosenAndOneThatWasRefusedIsTriedAgain()
    {
        using var game = new GameSession(inParent: "20000001");
        game.Server.Fault("/v2/icons/avatars/*", "pass", inDelayMs: 3000);
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Tap("Adam Haddad");
        game.WaitForScene(PlayerSceneName.MainApp);
        game.Tap("My card");
        game.Tap("My profile");
        game.WaitForScene(PlayerSceneName.PlayerProfile);
        game.Tap("Change picture");
        game.Pass(0.3f);
        game.Picture("avatars-late");
        game.Tap("Avatar 5");
        game.Server.Fault("/v3/students/*", inStatus: 500, inMethod: "POST");
        game.Tap("That's me");
        game.WaitFor(() => game.Sees("Pas encore enregistré"), "the reason");
        game.Pass(0.5f);
        game.Picture("avatar-refused");
        game.Tap("Save");
        game.WaitFor(() => game.Models.currentStudent!.avatarId == 5, "the new picture");
    }

    [Fact]
    public void TheClassAndTheDeletionNeedTheParentsPassword()
    {
        using var game = HubGame.Open("en", 1);
        Visit(game);
        game.Tap("New school year", 2);
        game.Pass(1);
        game.Picture("profile-next-year");
        game.Tap("Digit 0");
        game.Type("1234");
        game.Tap("Show digits");
        game.Press(Key.Escape);
        game.Pass(1);
        // The password is empty and hidden again, because the child may be the next one to open the form.
        game.Tap("New school year", 2);
        game.Pass(1);
        var password = game.Find("Password")!.Get<CodeRow>()!;
        Assert.Equal(("", true), (password.Value, password.IsHidden));
        game.Press(Key.Escape);
        game.Pass(1);
        game.Tap("Delete profile");
        game.Pass(1);
        game.Picture("profile-delete");
        game.Tap("Digit 0");
        game.Type("1234");
        game.Tap("Box");
        // The back-end deletes the child, but its response gets lost.
        game.Server.Fault("/v3/students/*", "lose", inMethod: "DELETE");
        game.Tap("Delete it");
        game.Tap("Yes");
        game.Tap("Ok");
        game.WaitForScene(PlayerSceneName.ParentHome);
        Assert.Single(game.Models.parentChildren!);
    }

    [Fact]
    public void NothingBeneathADialogCanBePressedWhileItComes()
    {
        using var game = HubGame.Open("en");
        Visit(game);
        var beneath = game.Find("Delete profile")!.Get<Button>()!;
        game.Tap("New school year");
        game.WaitFor(() => game.Find("Digit 0") != null, "the dialog");
        game.Pass(0.1f);
        Assert.False(game.Host.Keyboard.IsReachable(beneath));
        game.Press(Key.Tab);
        game.Pass(0.5f);
        game.Press(Key.Escape);
        game.Pass(0.5f);
        game.Press(Key.Tab);
        Assert.True(beneath.HasFocus);
    }

    [Fact]
    public void WhereNoClassFollowsParentsAreToldSo()
    {
        using var game = HubGame.Open("en");
        Visit(game);
        game.Tap("New school year");
        game.Pass(0.5f);
        Assert.True(game.Sees("Lumora has no lessons for the next school year.") && game.Sees(UiTexts.Get("PupilClassChoose")));
        game.Tap("Classes");
        game.Tap(game.Find("Classes")!.Get<CustomDropDown>()!.Items[^1].mainButton);
        game.Pass(0.5f);
        game.Picture("class-of-today");
        Assert.True(game.Sees("This is the current school year. Please choose another one."));
    }
}
