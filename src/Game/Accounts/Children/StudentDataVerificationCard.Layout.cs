/*
 * Lays out the card of one child and decides which of its save button, saved mark and advice can
 * be seen. Build creates the controls and fills the card's fields, so it must come before
 * Initialize and BindData. After that, binding, a gender choice, a change of the name and a
 * finished save all end in ShowChange, which compares the entries with the stored child through
 * IsValid.
 */
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

partial class StudentDataVerificationCard
{
    /// <summary>
    /// Column + Line is 806, which leaves 38 of the card's 844 free at the far side, as beside the
    /// save button.
    /// </summary>
    const float Edge = 28, Plate = 132, Column = 192, Line = 614;

    Text saved = null!, advice = null!;

    public static StudentDataVerificationCard Build(Builder inParent)
    {
        var ground = inParent.Card("Child", 36, inFloats: true).Size(844, 324);
        var card = ground.Object.Add<StudentDataVerificationCard>();
        var (inside, reading) = (ground.Inside(), Reading.Program);
        var plate = inside.Box("Plate", Look.LagoonPale, 28).Size(Plate, Plate).At(reading, Anchor.UpperLeft, Edge, -Edge).Untouchable();
        card.avatar = plate.Inside().Image("Avatar").Size(100, 100).Untouchable();
        card.userLevel = inside.Text("Level", "", 28, 600, Look.InkSoft).At(reading, Anchor.UpperLeft, Edge, -Edge - Plate - 8).Size(Plate, 44);
        card.userLevel.Overflow = TextOverflow.Shrink;
        card.nameField = inside.FormField("Name", inMinLength: 2).At(reading, Anchor.UpperLeft, Column, -Edge).Size(Line, 88);
        // The stored name is shown as a placeholder. The parent has to check it, so all of it must be visible.
        (card.nameField.PlaceHolder!.Wrap, card.nameField.PlaceHolder.Overflow) = (true, TextOverflow.Shrink);
        card.genderButtons = [GenderButton.Build(inside, "Girl", Gender.Female, "PupilGirl"), GenderButton.Build(inside, "Boy", Gender.Male, "PupilBoy")];
        // Both buttons together are as wide as the name field: each takes (614 - 16) / 2 = 299,
        // and the second starts 315 after the first.
        for (var i = 0; i < 2; i++) card.genderButtons[i].At(reading, Anchor.UpperLeft, Column + i * (Line + 16) / 2, -Edge - 104).Size((Line - 16) / 2, 88);
        card.saveButton = inside.Push("Save", UiTexts.Get("ButtonSave"), Look.Adult, Look.Small).At(reading, Anchor.UpperRight, -38, -236).Size(180, 64);
        card.saved = inside.Text("Saved", UiTexts.Get("SavedToast"), 28, 700, Look.LeafLip).At(reading, Anchor.UpperRight, -38, -236);
        // The text is hardly wider than its words, so that the tick, placed off its left edge,
        // stands close to them whatever their length.
        card.saved.Size(card.saved.PreferredWidth + 4, 64);
        card.saved.Inside().Image("Tick", inParent.Host.Pictures.Glyph("check", Look.LeafLip)).At(reading, Anchor.Left, -44).Size(34, 34).Untouchable();
        card.advice = inside.Text("Advice", UiTexts.Get("PupilNameMissing"), 28, 600, Look.CoralLip, reading.Start).At(reading, Anchor.UpperLeft, Column, -236).Size(Line - 200, 64);
        card.advice.Overflow = TextOverflow.Shrink;
        return card;
    }

    /// <summary>Shows the save button only while there is something to save.</summary>
    void ShowChange()
    {
        var isChanged = IsValid(false);
        // A new change ends the saved state. Going back to the stored values doesn't restore it,
        // so SaveNext of the panel will send this card again.
        isUpdated &= !isChanged;
        saveButton.Object.Active = isChanged;
        saved.Object.Active = isUpdated;
        ShowAdvice();
    }

    void ShowAdvice() => advice.Object.Active = nameField.dress.State == EntryState.Wrong;
}
