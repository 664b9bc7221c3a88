using Norvel.App;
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

    bool isOwn;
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
        var (inside, reading) = (fields.Inside(), Reading.Program);
        T Put<T>(T inThing, int inColumn, int inRow, float inX = 0, float inDown = Label) where T : Component =>
            inThing.At(reading, Anchor.UpperLeft, inColumn * (Column + Gap) + inX, -inDown - (!inIsOwn ? inRow * Row : inRow == 0 ? 0 : OwnRoom + inRow * OwnRow));
        void Say(string inTextId, int inColumn, int inRow, bool inIsOptional = false)
        {
            var text = inIsOptional ? string.Format(null, UiTexts.Get("AddChildOptional"), UiTexts.Get(inTextId)) : UiTexts.Get(inTextId);
            Put(inside.FieldLabel(inTextId, text).Width(Column), inColumn, inRow, inDown: 0);
        }
        var (levelColumn, levelRow) = inIsOwn ? (0, 3) : (1, 1);
        Say("AccountFullName", 0, 0);
        Say("PupilSchool", 1, 0, inChoosesLevel);
        Say(inIsOwn ? "ProfileIAm" : "PupilGender", 0, 1, inChoosesLevel);
        Say(inIsOwn ? "ProfileClass" : inChoosesLevel ? "PupilClassNew" : "PupilClassKept", levelColumn, levelRow);
        Say(inIsOwn ? "ProfileBirthday" : "PupilBirthDate", 0, 2, inChoosesLevel);
        fields.fullName = Put(inside.FormField("Full name", inMinLength: 2).Size(Column, Field), 0, 0);
        fields.fullName.advice = UiTexts.Get(inIsOwn ? "ProfileNameMissing" : "PupilNameMissing");
        fields.schoolName = Put(inside.FormField("School").Size(Column, Field), 1, 0);
        var genderWidth = inIsOwn ? Column : (Column - 16) / 2;
        fields.availableGenders =
        [
            Put(GenderButton.Build(inside, "Girl", Gender.Female, inIsOwn ? "ProfileAGirl" : "PupilGirl").Size(genderWidth, Field), 0, 1),
            Put(GenderButton.Build(inside, "Boy", Gender.Male, inIsOwn ? "ProfileABoy" : "PupilBoy").Size(genderWidth, Field), 0, 1, genderWidth + (inIsOwn ? Gap : 16))
        ];
        if (inChoosesLevel) fields.levelsDropDown = Put(inside.DropDown("Class").Size(Column, Field), levelColumn, levelRow);
        else
        {
            var ground = Put(inside.Box("Class", Look.Sand, 24).Size(Column, inIsOwn ? 64 : Field).Untouchable(), levelColumn, levelRow);
            fields.userLevelText = ground.Inside().Text("Name", "", 34, 600, Look.Ink, reading.Start).Fill(32, 0, 32, 0);
        }
        fields.birthdayHolder = Put(BirthdayHolderManager.Build(inside, "Birthday"), 0, 2);
        if (inIsOwn) (fields.nameMissing, fields.genderMissing, fields.birthdayMissing) = (fields.fullName.Badge(), fields.availableGenders[1].Badge(), fields.birthdayHolder.yearDropDown.Badge());
        return fields;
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

    static IEnumerable<(int, string)> Classes => Application.GetPlayerModel()!.levels.Where(static level => !level.isDev).Select(static level => (level.id, level.name));
}
