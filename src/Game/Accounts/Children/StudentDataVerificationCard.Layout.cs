using Norvel.Pupil;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

partial class StudentDataVerificationCard
{
    const float Edge = 28, Plate = 132, Column = 192, Line = 614;

    Box plate = null!;
    Text saved = null!, advice = null!;
    Image savedTick = null!;

    public static StudentDataVerificationCard Build(Builder inParent)
    {
        var ground = inParent.Card("Child", 36, inFloats: true).Size(844, 324);
        var card = ground.Object.Add<StudentDataVerificationCard>();
        var inside = ground.Inside();
        card.plate = inside.Box("Plate", Look.LagoonPale, 28).Size(Plate, Plate).Untouchable();
        card.avatar = card.plate.Inside().Image("Avatar").Size(100, 100).Untouchable();
        card.userLevel = inside.Text("Level", "", 28, 600, Look.InkSoft);
        card.userLevel.Overflow = TextOverflow.Shrink;
        card.nameField = inside.FormField("Name", inMinLength: 2);
        // The stored name is shown as a placeholder. The parent has to check it, so all of it must be visible.
        (card.nameField.PlaceHolder!.Wrap, card.nameField.PlaceHolder.Overflow) = (true, TextOverflow.Shrink);
        card.genderButtons = [GenderButton.Build(inside, "Girl", Gender.Female), GenderButton.Build(inside, "Boy", Gender.Male)];
        card.saveButton = inside.Push("Save", "", Look.Adult, Look.Small);
        card.saved = inside.Text("Saved", "", 28, 700, Look.LeafLip);
        card.savedTick = card.saved.Inside().Image("Tick", inParent.Host.Pictures.Glyph("check", Look.LeafLip)).Untouchable();
        card.advice = inside.Text("Advice", "", 28, 600, Look.CoralLip);
        card.advice.Overflow = TextOverflow.Shrink;
        return card;
    }

    void Arrange()
    {
        var reading = Reading.Program;
        userLevel.Value = data.Year();
        plate.At(reading, Anchor.UpperLeft, Edge, -Edge);
        userLevel.At(reading, Anchor.UpperLeft, Edge, -Edge - Plate - 8).Size(Plate, 44);
        nameField.dress.Reading = reading;
        nameField.At(reading, Anchor.UpperLeft, Column, -Edge).Size(Line, 88);
        for (var i = 0; i < 2; i++) genderButtons[i].At(reading, Anchor.UpperLeft, Column + i * (Line + 16) / 2, -Edge - 104).Size((Line - 16) / 2, 88);
        saveButton.Dress().Label!.Value = UiTexts.Get("ButtonSave");
        saveButton.At(reading, Anchor.UpperRight, -38, -236).Size(180, 64);
        saved.Value = UiTexts.Get("SavedToast");
        saved.At(reading, Anchor.UpperRight, -38, -236).Size(saved.PreferredWidth + 4, 64);
        savedTick.At(reading, Anchor.Left, -44).Size(34, 34);
        advice.Value = UiTexts.Get("PupilNameMissing");
        advice.Anchor = reading.Start;
        advice.At(reading, Anchor.UpperLeft, Column, -236).Size(Line - 200, 64);
    }

    /// <summary>Shows the save button only while there is something to save.</summary>
    void ShowChange()
    {
        var isChanged = IsValid(false);
        isUpdated &= !isChanged;
        saveButton.Object.Active = isChanged;
        saved.Object.Active = isUpdated;
        ShowAdvice();
    }

    void ShowAdvice() => advice.Object.Active = nameField.dress.State == EntryState.Wrong;
}
