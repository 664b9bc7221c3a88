using Norvel.App;
using Norvel.Pupil;
using Norvel.Ui;
using Norvel.Ui.Fields;

namespace Norvel.Accounts.Children;

partial class ProfileFieldsManager
{
    public const float Width = 2 * Column + Gap, Height = 2 * Row + Label + Field;
    /// <summary>Each row leaves room below its field, for the text that says what is wrong with it.</summary>
    const float Column = 559, Gap = 32, Row = 182, Label = FieldVerbs.LabelHeight, Field = 88;

    /// <summary>The child's own form has a row more. Only its first row leaves room for such a text: the others have a mark or a text above the field.</summary>
    const float OwnRow = 164, OwnRoom = 28;

    readonly List<(Text text, string textId, bool isOptional, int column, int row)> labels = [];
    bool isOwn;
    Box levelGround = null!;
    Text userLevelText = null!;
    Badge? nameMissing, genderMissing, birthdayMissing;

    /// <param name="inChoosesLevel">Whether the school year can be chosen, as for a new child.</param>
    public static ProfileFieldsManager Build(Builder inInside, string inName, bool inChoosesLevel) => Build(inInside, inName, inChoosesLevel, false);

    /// <summary>Builds the form that the child itself fills in. The school year is in the last row, beside the message about a failed save.</summary>
    public static ProfileFieldsManager BuildOwn(Builder inInside, string inName) => Build(inInside, inName, false, true);

    static ProfileFieldsManager Build(Builder inInside, string inName, bool inChoosesLevel, bool inIsOwn)
    {
        var fields = inInside.Add<ProfileFieldsManager>(inName).Size(Width, inIsOwn ? OwnRoom + 3 * OwnRow + Label + Field : Height);
        fields.isOwn = inIsOwn;
        var inside = fields.Inside();
        void Say(string inTextId, int inColumn, int inRow, bool inIsOptional = false) => fields.labels.Add((inside.FieldLabel(inTextId).Width(Column), inTextId, inIsOptional, inColumn, inRow));
        Say(inIsOwn ? "ProfileName" : "AccountFullName", 0, 0);
        Say("PupilSchool", 1, 0, inChoosesLevel);
        Say(inIsOwn ? "ProfileIAm" : "PupilGender", 0, 1, inChoosesLevel);
        Say(inIsOwn ? "ProfileClass" : "PupilClass", inIsOwn ? 0 : 1, inIsOwn ? 3 : 1);
        Say(inIsOwn ? "ProfileBirthday" : "PupilBirthDate", 0, 2, inChoosesLevel);
        fields.fullName = inside.FormField("Full name", inMinLength: 2).Size(Column, Field);
        fields.schoolName = inside.FormField("School").Size(Column, Field);
        fields.availableGenders = [GenderButton.Build(inside, "Girl", Gender.Female), GenderButton.Build(inside, "Boy", Gender.Male)];
        foreach (var button in fields.availableGenders) button.Size(inIsOwn ? Column : (Column - 16) / 2, Field);
        if (inIsOwn) (fields.availableGenders[0].TextId, fields.availableGenders[1].TextId) = ("ProfileAGirl", "ProfileABoy");
        if (inChoosesLevel) fields.levelsDropDown = inside.DropDown("Class").Size(Column, Field);
        else
        {
            fields.levelGround = inside.Box("Class", Look.Sand, 24).Size(Column, inIsOwn ? 64 : Field).Untouchable();
            fields.userLevelText = fields.levelGround.Inside().Text("Name", "", 34, 600, Look.Ink).Fill(32, 0, 32, 0);
        }
        fields.birthdayHolder = BirthdayHolderManager.Build(inside, "Birthday");
        if (inIsOwn) (fields.nameMissing, fields.genderMissing, fields.birthdayMissing) = (fields.fullName.Badge(), fields.availableGenders[1].Badge(), fields.birthdayHolder.yearDropDown.Badge());
        return fields;
    }

    /// <summary>Updates texts and positions to the current language. What was typed and chosen stays.</summary>
    public void Arrange()
    {
        var reading = Reading.Program;
        float Down(int inRow) => !isOwn ? inRow * Row : inRow == 0 ? 0 : OwnRoom + inRow * OwnRow;
        T Put<T>(T inThing, int inColumn, int inRow, float inX = 0) where T : Component =>
            inThing.At(reading, Anchor.UpperLeft, inColumn * (Column + Gap) + inX, -Down(inRow) - Label);
        foreach (var (text, textId, isOptional, column, row) in labels)
        {
            text.Value = isOptional ? string.Format(null, UiTexts.Get("AddChildOptional"), UiTexts.Get(textId)) : UiTexts.Get(textId);
            text.Anchor = reading.Of(TextAnchor.UpperLeft);
            text.At(reading, Anchor.UpperLeft, column * (Column + Gap), -Down(row));
        }
        fullName.advice = UiTexts.Get(isOwn ? "ProfileNameMissing" : "PupilNameMissing");
        foreach (var field in (StylizedInputField[])[fullName, schoolName]) field.dress.Reading = reading;
        Put(fullName, 0, 0);
        Put(schoolName, 1, 0);
        for (var i = 0; i < availableGenders.Count; i++) Put(availableGenders[i], 0, 1, i * (isOwn ? Column + Gap : (Column + 16) / 2));
        Put(birthdayHolder, 0, 2).OnSetHolder();
        if (levelsDropDown != null) Put(levelsDropDown, 1, 1);
        else
        {
            if (isOwn) Put(levelGround, 0, 3);
            else Put(levelGround, 1, 1);
            userLevelText.Anchor = reading.Start;
        }
        BindLevel();
    }

    /// <summary>
    /// Marks an empty name, gender or birthday on the child's own form. While one is missing, the hub marks the button that leads to this form.
    /// A half-chosen birthday gets no mark: the text above it names what is missing.
    /// </summary>
    void ShowMissing()
    {
        nameMissing?.Warn(fullName.IsEmpty);
        genderMissing?.Warn(GetGender() == Gender.None);
        birthdayMissing?.Warn(GetBirthday().Length == 0 && !birthdayHolder.IsHalf);
    }

    static List<LevelModel> Levels => Application.GetPlayerModel()!.levels;
    static IEnumerable<(int, string)> Classes => Levels.Where(static level => !level.isDev).Select(static level => (level.id, level.name));

    /// <param name="inIsAnother">Whether another child is shown. Then no school year is preselected.</param>
    void BindLevel(bool inIsAnother = false)
    {
        if (levelsDropDown == null)
        {
            userLevelText.Value = child.Year();
            return;
        }
        var chosen = inIsAnother ? 0 : levelsDropDown.SelectedItem?.Id ?? 0;
        levelsDropDown.SetItems(Classes, chosen, UiTexts.Get("PupilClassChoose"));
        levelsDropDown.ChangeItemsLabelsAlignment(Reading.Program.FromRight);
    }
}
