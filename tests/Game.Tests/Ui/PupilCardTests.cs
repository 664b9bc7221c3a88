using Norvel.Accounts.Children;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Tests;

public class PupilCardTests
{
    static readonly string[] heads = ["boy-medium", "girl-medium", "woman-medium", "man-medium"];

    static UiApp Open(string inLanguage = "en")
    {
        var app = new UiApp(inLanguage, "ParentHome", static (_, scene) => scene.Box("Page", Look.Cream).Fill());
        app.Models.avatarIconHolder.Icons = [.. heads.Select((head, i) => new IconModel(i + 1) { sprite = app.Host.Pictures.Get(head) })];
        app.Models.levels.Add(new LevelModel(3) { name = inLanguage == "ar" ? "السنة الثالثة" : "Year 3" });
        return app;
    }

    static UserModel Child(int inId, Gender inGender, int inAvatar = 1) =>
        new(inId) { fullName = "Yasmine Rami", levelId = 3, Gender = inGender, avatarId = inAvatar, tumboId = inId, birthDate = "2018-03-14" };

    [Theory]
    [InlineData("en")]
    [InlineData("ar")]
    public void PupilCardsAreDrawn(string inLanguage)
    {
        using var app = Open(inLanguage);
        app.Models.currentStudent = Child(1, Gender.Female);
        var page = app.Find("Page");
        for (var i = 0; i < 4; i++)
        {
            var card = app.Host.Build(page, StudentAccountCard.Build).At(Anchor.UpperLeft, 60 + 430 * i, -40);
            card.Initialize();
            card.BindData(Child(i, Gender.Female, i + 1));
        }
        var check = app.Host.Build(page, StudentDataVerificationCard.Build).At(Anchor.UpperLeft, 60, -660);
        check.Initialize();
        check.BindData(Child(1, Gender.Female, 2));
        var wrong = app.Host.Build(page, StudentDataVerificationCard.Build).At(Anchor.UpperLeft, 960, -660);
        wrong.Initialize();
        wrong.BindData(Child(1, Gender.None));
        wrong.nameField.InputField.Value = "A";
        app.Pass(0.5f);
        app.Picture("cards-" + inLanguage);
        Assert.Empty(app.Problems);
    }

    /// <summary>The name may be in another script than the sentence, whose direction it must not change.</summary>
    [Theory]
    [InlineData("fr", "ProfileDeleteQuestion", "Salma", "Supprimer le profil de Salma ?")]
    [InlineData("fr", "ProfileDeleteQuestion", "Élias", "Supprimer le profil d’Élias ?")]
    [InlineData("fr", "ProfileDeleteQuestion", "أحمد", "Supprimer le profil de أحمد ?")]
    [InlineData("fr", "ProfileDeleteQuestion", "", "Supprimer le profil de cet enfant ?")]
    [InlineData("en", "PupilEditTitle", "أحمد", "أحمد’s details")]
    [InlineData("ar", "ProfileDeleteAgree", "Adam", "Adam من أطفالي، وأوافق.")]
    public void ASentenceSuitsTheNameInIt(string inLanguage, string inTextId, string inName, string inSentence)
    {
        using var app = Open(inLanguage);
        var sentence = new UserModel(1) { fullName = inName }.Sentence(inTextId);
        Assert.Equal(inSentence, sentence.Trim(ArabicText.FromLeft, ArabicText.FromRight));
        Assert.Equal(inLanguage == "ar", app.Host.Build(app.Find("Page"), page => page.Text("Sentence", sentence, 40, 600, Look.Ink)).Layout.RightToLeft);
    }

    [Fact]
    public void ConfirmingAChildChangesOnlyWhatTheParentChanged()
    {
        using var app = Open();
        var card = app.Host.Build(app.Find("Page"), StudentDataVerificationCard.Build);
        var sent = new List<UserModel>();
        var answers = true;
        card.Initialize();
        card.RequestStudentEdit = (_, typed, done) => { sent.Add(typed); if (answers) done(sent[^1]); };

        // No gender is chosen, so the stored one stays, and so does the picture.
        card.BindData(Child(7, Gender.None, 4));
        Assert.False(card.IsValid(false));
        app.Tap("Name");
        app.Type("  Yasmine R. ");
        app.Host.Keyboard.Focus(null);
        app.Tap("Save");
        var renamed = Child(7, Gender.None, 4);
        renamed.fullName = "Yasmine R.";
        Assert.Equal(renamed.ToJson(), sent[0].ToJson());
        Assert.True(card.isUpdated);

        // The back-end adapts the initial picture to the gender, because only the back-end knows whether the child has chosen another picture
        // meanwhile.
        card.BindData(Child(7, Gender.Male, 1));
        app.Tap("Girl");
        answers = false;
        card.SaveButtonClicked();
        Assert.Equal((Gender.Female, 1), (sent[1].Gender, sent[1].avatarId));
        Assert.False(card.isUpdated);
        card.BindData(Child(7, Gender.Male, 4));
        app.Tap("Girl");
        card.SaveButtonClicked();
        Assert.Equal(4, sent[2].avatarId);
        Assert.Equal("Yasmine Rami", sent[2].fullName);
    }

    [Theory]
    [InlineData("salma+lumora@gmail.com", true)]
    [InlineData("salma@x.fr", true)]
    [InlineData("1@163.com", true)]
    [InlineData("info@ecole.education", true)]
    [InlineData("lina_o'neil.rami@my-home.a1.co.uk", true)]
    [InlineData("salma.gmail.com", false)]
    [InlineData("salma@gmail", false)]
    [InlineData("salma@gmail,com", false)]
    [InlineData("salma@gmail..com", false)]
    [InlineData("salma@gmail.com.", false)]
    [InlineData("salma@gmail.c", false)]
    [InlineData("salma rami@gmail.com", false)]
    [InlineData("salma@@gmail.com", false)]
    public void MailAddressesAreChecked(string inAddress, bool inIsRight)
    {
        using var app = Open();
        var field = app.Host.Build(app.Find("Page"), static b => b.FormField("Mail"));
        field.Initialize(() => field.IsEmail(true));
        app.Tap("Mail");
        app.Type(" " + inAddress + " ");
        app.Key(Key.Enter);
        Assert.Equal((inIsRight, inAddress), (field.IsCorrect, field.GetString()));
        // A stored text that was not changed isn't checked.
        field.SetString("x");
        field.IsEmail(true);
        Assert.True(field.IsCorrect);
    }
}
