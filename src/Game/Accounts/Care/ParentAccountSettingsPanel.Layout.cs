using Norvel.Accounts.Children;
using Norvel.Ui;
using Norvel.Ui.Fields;
using SkiaSharp;

namespace Norvel.Accounts.Care;

partial class ParentAccountSettingsPanel
{
    const float Gap = 24, Column = (Inner - Gap) / 2, Row = 160, First = 34, PhoneTop = 522;

    Text nameLabel = null!, mailLabel = null!, addressLabel = null!, stateLabel = null!, genderLabel = null!, phoneLabel = null!, phone = null!;
    Box phonePlate = null!;
    Badge nameMissing = null!, stateMissing = null!, genderMissing = null!;

    public static ParentAccountSettingsPanel Build(Builder inScene)
    {
        var panel = Begin<ParentAccountSettingsPanel>(inScene, "Account", 10, 904, PhoneTop, 660);
        var inside = panel.Card.Inside();
        Text Label(string inName) => inside.FieldLabel(inName).Width(Column);
        (panel.nameLabel, panel.mailLabel, panel.addressLabel, panel.stateLabel, panel.genderLabel) =
            (Label("Name label"), Label("Mail label"), Label("Address label"), Label("State label"), Label("Gender label"));
        panel.nameField = inside.FormField("Full name", inMinLength: 2).Size(Column, Field);
        panel.mailField = inside.FormField("Mail").Size(Column, Field);
        panel.addressField = inside.FormField("Address", inMinLength: 2).Size(Column, Field);
        panel.statesDropDown = inside.DropDown("State").Size(Column, Field);
        panel.genderButtons = [GenderButton.Build(inside, "Mother", Gender.Female), GenderButton.Build(inside, "Father", Gender.Male)];
        (panel.genderButtons[0].TextId, panel.genderButtons[0].PictureName) = ("AccountMother", "woman-medium");
        (panel.genderButtons[1].TextId, panel.genderButtons[1].PictureName) = ("AccountFather", "man-medium");
        foreach (var button in panel.genderButtons) button.Size(Column, Field);
        (panel.nameMissing, panel.stateMissing, panel.genderMissing) = (panel.nameField.Badge(), panel.statesDropDown.Badge(), panel.genderButtons[1].Badge());
        panel.phonePlate = inside.Box("Phone", Look.Sand, 24).At(Anchor.Top, 0, -PhoneTop).Size(Inner, 112);
        panel.phoneLabel = panel.phonePlate.Inside().Text("Label", "", 28, 600, Look.InkSoft).Size(440, 40);
        panel.phone = panel.phonePlate.Inside().Text("Number", "", 36, 800, Look.Ink).Size(440, 48);
        panel.changePhone = panel.phonePlate.Inside().Push("Change phone", "", Look.White, new ButtonSize(76, 24, 7, 32));
        panel.deleteAccount = inside.Push("Delete account", "", new ButtonLook(SKColors.Transparent, SKColors.Transparent, Look.CoralLip), new ButtonSize(72, 20, 0, 32));
        return panel;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        var reading = Reading.Program;
        void Put(Text inLabel, Component inField, int inColumn, int inRow)
        {
            var (start, top) = (Edge + inColumn * (Column + Gap), -First - inRow * Row);
            inLabel.Anchor = reading.Of(TextAnchor.UpperLeft);
            inLabel.At(reading, Anchor.UpperLeft, start, top);
            inField.At(reading, Anchor.UpperLeft, start, top - Label);
        }
        Put(nameLabel, nameField, 0, 0);
        Put(mailLabel, mailField, 1, 0);
        Put(addressLabel, addressField, 0, 1);
        Put(stateLabel, statesDropDown, 1, 1);
        Put(genderLabel, genderButtons[0], 0, 2);
        genderButtons[1].At(reading, Anchor.UpperLeft, Edge + Column + Gap, -First - 2 * Row - Label);
        nameMissing.Arrange();
        stateMissing.Arrange();
        genderMissing.Arrange();
        nameField.dress.Reading = addressField.dress.Reading = reading;
        stateLabel.Value = UiTexts.Get("AccountState");
        genderLabel.Value = UiTexts.Get("AccountGender");
        phoneLabel.Value = UiTexts.Get("AccountPhone");
        phoneLabel.Anchor = phone.Anchor = reading.Start;
        phoneLabel.At(reading, Anchor.UpperLeft, 28, -14);
        phone.At(reading, Anchor.UpperLeft, 28, -52);
        SayOn(changePhone, "AccountChangePhone", "pen", 400);
        changePhone.At(reading, Anchor.Right, -20);
        SayOn(deleteAccount, "AccountDelete", "trash", 420);
        deleteAccount.At(reading, Anchor.LowerLeft, Edge - 24, 24);
        ShowAdvice();
    }

    static void SayOn(Button inButton, string inTextId, string inGlyph, float inMost)
    {
        var dress = inButton.Dress();
        dress.Label!.Value = UiTexts.Get(inTextId);
        inButton.Width(MathF.Min(dress.Label.PreferredWidth + 108, inMost));
        dress.ShowGlyph(inGlyph, inSize: 36);
    }

    /// <summary>Shows above each field what is wrong with it, and marks the empty fields that the parent's home asks for.</summary>
    void ShowAdvice()
    {
        static void Speak(Text inLabel, StylizedInputField inField, string inTextId, string inAdviceId)
        {
            var isWrong = inField.dress.State == EntryState.Wrong;
            inLabel.Value = UiTexts.Get(isWrong ? inAdviceId : inTextId);
            inLabel.Color = isWrong ? Look.CoralLip : Look.Ink;
        }
        Speak(nameLabel, nameField, "AccountFullName", "AccountTooShort");
        Speak(mailLabel, mailField, "AccountEmail", "AccountEmailWrong");
        Speak(addressLabel, addressField, "AccountAddress", "AccountTooShort");
        nameMissing.Warn(nameField.IsEmpty);
        stateMissing.Warn(statesDropDown.SelectedItem == null);
        genderMissing.Warn(selectedGender == null);
    }

    /// <summary>Shows why the form wasn't saved, in place of the phone number, until the form changes.</summary>
    public override void ShowRefusal(string inTextId)
    {
        base.ShowRefusal(inTextId);
        phonePlate.Object.Active = inTextId.Length == 0;
    }
}
