using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

partial class CreateDataPanel
{
    const float Width = 586, Inner = Width - 2 * Edge, IndexWidth = 120, FieldsTop = 142, MoreTop = 250;

    StaffBusy busy = null!;

    public static CreateDataPanel Build(Builder inScene)
    {
        var panel = inScene.StaffDialog<CreateDataPanel>("Create", "", Width, 470);
        panel.closeButton = panel.Cross(panel.ClosePanelDialog);
        var inside = panel.Card.Inside();
        panel.titleField = inside.StaffEntry("Name").Size(Inner - IndexWidth - 16, StaffLook.Control).At(Anchor.UpperLeft, Edge, -FieldsTop).Labelled("Name").Field;
        panel.indexField = inside.StaffEntry("Position").Size(IndexWidth, StaffLook.Control).At(Anchor.UpperRight, -Edge, -FieldsTop).Labelled("Position").Field;
        panel.indexField.Content = InputContent.WholeNumber;
        panel.indexField.Limit = 6;

        var languages = inside.Box("Language", StaffLook.Page, StaffLook.Corner).At(Anchor.UpperLeft, Edge, -MoreTop).Size(Inner, StaffLook.Control).Labelled("Language");
        panel.languageHolder = languages.Object;
        panel.arabicToggle = Choice(languages.Inside(), "العربية", Anchor.Left);
        panel.francaisToggle = Choice(languages.Inside(), "Français", Anchor.Right);

        var types = inside.Group("Types").At(Anchor.UpperLeft, Edge, -MoreTop).Size(Inner, StaffLook.Control).Labelled("Chapter type");
        panel.chapterTypeHolder = types.Object;
        panel.submitButton = inside.StaffPush("Create it", "Create", StaffLook.Next, "plus").Size(Inner, 68).At(Anchor.Bottom, 0, Edge);
        panel.busy = inside.StaffBusy("Waiting").At(Anchor.LowerLeft, Edge, 102).Hidden();
        panel.chapterTypeDropDown = types.Inside().DropDown("Chapter type").At(Anchor.UpperLeft).Size(Inner, StaffLook.Control);
        return panel;
    }

    static Button Choice(Builder inInside, string inName, Anchor inSide) =>
        inInside.StaffPush(inName, inName).Size(Inner / 2 - 6, StaffLook.Control - 8).At(inSide, inSide == Anchor.Left ? 4 : -4);

    static void ShowChoice(Button inButton, bool inIsChosen)
    {
        var dress = inButton.Dress();
        dress.Colours = inIsChosen ? StaffLook.Chosen : StaffLook.Quiet;
        dress.Face.Border = 0;
        if (inIsChosen) dress.ShowGlyph("check", inSize: 28, inReading: new(FromRight: false));
        else dress.HideGlyph();
    }

    void Arrange()
    {
        var (level, subject) = (Models.selectedLevel?.name, Models.selectedSubject?.title);
        Title.Value = CreationType switch { CreationSectionType.Level => "New level", CreationSectionType.Subject => "New subject", _ => "New chapter" };
        Explain(CreationType == CreationSectionType.Level ? "" : "in " + level, CreationType == CreationSectionType.Chapter ? subject : "");
        Card.Size(Width, CreationType == CreationSectionType.Level ? 364 : 470);
    }
}
