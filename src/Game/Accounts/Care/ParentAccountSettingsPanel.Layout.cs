/*
 * Builds the form with the parent's account in code and keeps its labels in step with the entries.
 * Build places the fields in two columns and three rows, with the phone plate and the delete
 * button below, and stores the parts that the rest of the class uses. It attaches no handlers:
 * Initialize does that, and DisplayParentData then fills in the values. When an entry changes,
 * ShowAdvice rewrites labels and badges.
 */
using Norvel.Accounts.Children;
using Norvel.Ui;
using Norvel.Ui.Fields;
using SkiaSharp;

namespace Norvel.Accounts.Care;

partial class ParentAccountSettingsPanel
{
    /// <summary>
    /// The rows start at 34, 194 and 354, and a fourth would start at 514, so PhoneTop leaves room
    /// for three. Build also passes PhoneTop to Begin, so a new value affects more than the plate.
    /// </summary>
    const float Gap = 24, Column = (Inner - Gap) / 2, Row = 160, First = 34, PhoneTop = 522;

    Text nameLabel = null!, mailLabel = null!, addressLabel = null!, phone = null!;
    Box phonePlate = null!;
    Badge nameMissing = null!, stateMissing = null!, genderMissing = null!;

    public static ParentAccountSettingsPanel Build(Builder inScene)
    {
        var panel = Begin<ParentAccountSettingsPanel>(inScene, "Account", 10, 904, PhoneTop, 660);
        var (inside, reading) = (panel.Card.Inside(), Reading.Program);
        // Unless told otherwise, a part lies Label below the top of its row: column 1, row 2 gives
        // x = Edge + Column + Gap and y = -354 - Label. Say passes 0, which puts the label above
        // its field.
        T Put<T>(T inThing, int inColumn, int inRow, float inDown = Label) where T : Component =>
            inThing.At(reading, Anchor.UpperLeft, Edge + inColumn * (Column + Gap), -First - inRow * Row - inDown);
        Text Say(string inTextId, int inColumn, int inRow) => Put(inside.FieldLabel(inTextId, UiTexts.Get(inTextId)).Width(Column), inColumn, inRow, 0);
        panel.nameLabel = Say("AccountFullName", 0, 0);
        panel.mailLabel = Say("AccountEmail", 1, 0);
        panel.addressLabel = Say("AccountAddress", 0, 1);
        Say("AccountState", 1, 1);
        Say("AccountGender", 0, 2);
        panel.nameField = Put(inside.FormField("Full name", inMinLength: 2).Size(Column, Field), 0, 0);
        panel.mailField = Put(inside.FormField("Mail").Size(Column, Field), 1, 0);
        panel.mailField.dress.Reading = default;
        panel.addressField = Put(inside.FormField("Address", inMinLength: 2).Size(Column, Field), 0, 1);
        panel.statesDropDown = Put(inside.DropDown("State").Size(Column, Field), 1, 1);
        // The order matters, because the badge for a missing gender is taken from index 1, the
        // button in the second column.
        panel.genderButtons =
        [
            Put(GenderButton.Build(inside, "Mother", Gender.Female, "AccountMother", "woman-medium").Size(Column, Field), 0, 2),
            Put(GenderButton.Build(inside, "Father", Gender.Male, "AccountFather", "man-medium").Size(Column, Field), 1, 2)
        ];
        (panel.nameMissing, panel.stateMissing, panel.genderMissing) = (panel.nameField.Badge(), panel.statesDropDown.Badge(), panel.genderButtons[1].Badge());
        panel.phonePlate = inside.Box("Phone", Look.Sand, 24).At(Anchor.Top, 0, -PhoneTop).Size(Inner, 112);
        var plate = panel.phonePlate.Inside();
        plate.Text("Label", UiTexts.Get("AccountPhone"), 28, 600, Look.InkSoft, reading.Start).Size(440, 40).At(reading, Anchor.UpperLeft, 28, -14);
        panel.phone = plate.Text("Number", "", 36, 800, Look.Ink, reading.Start).Size(440, 48).At(reading, Anchor.UpperLeft, 28, -52);
        panel.changePhone = plate.Push("Change phone", UiTexts.Get("AccountChangePhone"), Look.White, new ButtonSize(76, 24, 7, 32));
        Fit(panel.changePhone, "pen", 400).At(reading, Anchor.Right, -20);
        var plain = new ButtonLook(SKColors.Transparent, SKColors.Transparent, Look.CoralLip);
        panel.deleteAccount = inside.Push("Delete account", UiTexts.Get("AccountDelete"), plain, new ButtonSize(72, 20, 0, 32));
        Fit(panel.deleteAccount, "trash", 420).At(reading, Anchor.LowerLeft, Edge - 24, 24);
        return panel;
    }

    /// <summary>Makes a button as wide as its glyph and text need.</summary>
    static Button Fit(Button inButton, string inGlyph, float inMost)
    {
        // The cap wins over the text: with inMost at 400, a label of 200 gives a width of 308, but
        // one of 350 gets 400 instead of 458.
        var dress = inButton.Dress();
        inButton.Width(MathF.Min(dress.Label!.PreferredWidth + 108, inMost));
        dress.ShowGlyph(inGlyph, inSize: 36);
        return inButton;
    }

    /// <summary>Shows above each field what is wrong with it, and marks the empty fields that the parent's home asks for.</summary>
    void ShowAdvice()
    {
        // Relies on the state that Judge has set before. While the parent types, Judge first
        // resets an incomplete field, so the advice waits until the field is finished.
        static void Speak(Text inLabel, StylizedInputField inField, string inTextId, string inAdviceId)
        {
            var isWrong = inField.dress.State == EntryState.Wrong;
            inLabel.Value = UiTexts.Get(isWrong ? inAdviceId : inTextId);
            inLabel.Color = isWrong ? Look.CoralLip : Look.Ink;
        }
        Speak(nameLabel, nameField, "AccountFullName", "AccountTooShort");
        Speak(mailLabel, mailField, "AccountEmail", "AccountEmailWrong");
        Speak(addressLabel, addressField, "AccountAddress", "AccountTooShort");
        // The badges go by what is missing, not by a wrong state. A missing region or gender
        // doesn't block saving: UpdateData then keeps the stored value.
        nameMissing.Warn(nameField.IsEmpty);
        stateMissing.Warn(statesDropDown.SelectedItem == null);
        genderMissing.Warn(selectedGender == null);
    }

    /// <summary>Shows why the form wasn't saved, in place of the phone number, until the form changes.</summary>
    public override void ShowRefusal(string inTextId)
    {
        // An empty id brings the plate back. The button that changes the number lies in the plate
        // too.
        base.ShowRefusal(inTextId);
        phonePlate.Object.Active = inTextId.Length == 0;
    }
}
