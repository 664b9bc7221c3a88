/*
 * Lays out the form that the level, subject and chapter dialogs share. Build creates the controls
 * and stores them in the panel's fields, but gives only the close button its action; Initialize
 * adds the other handlers later. A form calls AddChapterTypes for the drop-down, which Initialize
 * and Lists rely on.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

partial class TreeDialog
{
    protected const float Width = 640, Inner = Width - 2 * Edge, MoreTop = 250;
    const float IndexWidth = 120, FieldsTop = 142;

    StaffBusy busy = null!;

    /// <summary>
    /// Builds the form, with name and position at the top and one button at the bottom. Further controls begin at <see cref="MoreTop"/>.
    /// </summary>
    protected static T Build<T>(Builder inScene, string inName, float inHeight, string inSubmitName, string inSubmit, string inGlyph) where T : TreeDialog, new()
    {
        var panel = inScene.StaffDialog<T>(inName, "", Width, inHeight);
        panel.closeButton = panel.Cross(panel.ClosePanelDialog);
        var inside = panel.Card.Inside();
        // The two fields share one row: the name leaves room for the position and a gap of 16
        // between them.
        panel.titleField = inside.StaffEntry("Name").Size(Inner - IndexWidth - 16, StaffLook.Control).At(Anchor.UpperLeft, Edge, -FieldsTop).Labelled("Name").Field;
        panel.indexField = inside.StaffEntry("Position").Size(IndexWidth, StaffLook.Control).At(Anchor.UpperRight, -Edge, -FieldsTop).Labelled("Position").Field;
        panel.indexField.Content = InputContent.WholeNumber;
        // Six digits fit in an int. A number that overflows would be read by Index as 0.
        panel.indexField.Limit = 6;

        // This box itself starts at MoreTop, so controls placed there overlap it unless
        // languageHolder is inactive.
        var languages = inside.Box("Language", StaffLook.Page, StaffLook.Corner).At(Anchor.UpperLeft, Edge, -MoreTop).Size(Inner, StaffLook.Control).Labelled("Language of the lessons");
        panel.languageHolder = languages.Object;
        panel.arabicToggle = Choice(languages.Inside(), "العربية", Anchor.Left);
        panel.francaisToggle = Choice(languages.Inside(), "Français", Anchor.Center);
        panel.englishToggle = Choice(languages.Inside(), "English", Anchor.Right);

        panel.submitButton = inside.StaffPush(inSubmitName, inSubmit, StaffLook.Next, inGlyph).Size(Inner, 68).At(Anchor.Bottom, 0, Edge);
        // Hidden until ShowWaiting activates it.
        panel.busy = inside.StaffBusy("Waiting").At(Anchor.LowerLeft, Edge, 102).Hidden();
        return panel;
    }

    /// <summary>
    /// Needed before Initialize, which uses the drop-down unconditionally. The list stays empty
    /// until InitializeChapterTypeList fills it.
    /// </summary>
    protected void AddChapterTypes(float inTop)
    {
        var types = Card.Inside().Group("Types").At(Anchor.UpperLeft, Edge, -inTop).Size(Inner, StaffLook.Control).Labelled("Chapter type");
        chapterTypeHolder = types.Object;
        chapterTypeDropDown = types.Inside().DropDown("Chapter type").At(Anchor.UpperLeft).Size(Inner, StaffLook.Control);
    }

    /// <summary>
    /// Three buttons of a third less 6, with the outer ones moved in by 4, leave gaps of 5 between
    /// them.
    /// </summary>
    static Button Choice(Builder inInside, string inName, Anchor inSide) =>
        inInside.StaffPush(inName, inName).Size(Inner / 3 - 6, StaffLook.Control - 8).At(inSide, inSide == Anchor.Left ? 4 : inSide == Anchor.Right ? -4 : 0);
}
