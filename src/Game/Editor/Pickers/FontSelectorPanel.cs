/*
 * Lets an author pick a font for a control that implements IFontReceiver. Build lays out the list
 * and the two samples, and OpenDialog stores the receiver, fills the list if it is empty and marks
 * the receiver's present font. Selecting an entry only changes the font of the samples; submitting
 * one passes its name to the receiver and closes the dialog. OpenDialog must run before a
 * submission, because it sets the receiver.
 */
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>The dialog with the fonts that a question can have, and with a sample text in Arabic and in French.</summary>
public sealed class FontSelectorPanel : StaffDialog
{
    const float Width = 1400, Height = 780, Top = 102, ListWidth = 600;

    readonly List<SelectableFontItem> items = [];
    ScrollView fontScrollView = null!;
    Text arabicDisplayedText = null!, frenchDisplayedText = null!;
    IFontReceiver? receiver;

    public static FontSelectorPanel Build(Builder inScene)
    {
        const float Inset = 44, Rule = 352;
        var panel = inScene.StaffDialog<FontSelectorPanel>("Fonts", "Choose a font", Width, Height);
        panel.Cross(() => panel.ClosePanel());
        var inside = panel.Card.Inside();
        panel.fontScrollView = inside.StaffColumn("List", 20, 13).At(Anchor.UpperLeft, Edge, -Top).Size(ListWidth + 20, Height - Top - Edge);
        // The column ends at Edge + 620 and this box starts at Edge + 632, which leaves 12 between
        // them.
        var sample = inside.Box("Sample", StaffLook.Page.WithAlpha(150), StaffLook.PanelCorner).Fill(Edge + ListWidth + 32, Top, Edge, Edge).Inside();
        panel.arabicDisplayedText = Sample("Arabic", "يَقْرَأُ سامي قِصَّةً\nقَبْلَ النَّوْمِ.", TextAnchor.MiddleRight).Edge(Anchor.Top, Rule, Inset, Inset);
        sample.Box("Rule", StaffLook.Frame).Edge(Anchor.Top, 2, Inset, Inset, Rule);
        panel.frenchDisplayedText = Sample("French", "Le soir, Sami lit\nune belle histoire.", TextAnchor.MiddleLeft).Fill(Inset, Rule, Inset, 0);
        return panel;

        Text Sample(string inName, string inText, TextAnchor inAnchor) => sample.Text(inName, inText, 46, 500, Look.Ink, inAnchor);
    }

    /// <summary>Opens the dialog. The present font of the receiver is chosen at first.</summary>
    public void OpenDialog(IFontReceiver inReceiver)
    {
        receiver = inReceiver;
        // The entries are kept for later openings, so a font added to the system meanwhile is not
        // listed until ReleaseReferences has emptied the list.
        if (items.Count == 0) Fill();
        Unselect();
        // If no entry has this name, nothing is selected and the samples keep the font they had.
        if (items.Find(item => item.FontName == inReceiver.GetCurrentFont) is { } present) SetSelected(present);
        OpenFrom(inReceiver as Component);
    }

    void Fill()
    {
        var (system, colors) = (Need<FontSystem>(), Need<EditorColorSystem>().Map[EditorColorGroups.AudioItem]);
        // The empty name comes first and stands for no font, so three fonts give four entries.
        foreach (var name in system.fonts.Select(static font => font.name).Prepend(""))
        {
            var item = Host.Build(fontScrollView.Content.Object, inside => SelectableFontItem.Build(inside, name, system.GetFontByName(name), colors));
            item.OnSelect += _ => SetSelected(item);
            item.OnSubmit += () => SubmitFont(item);
            items.Add(item);
        }
    }

    void Unselect() => items.ForEach(static item => item.Unselect());

    void SetSelected(SelectableFontItem inItem)
    {
        Unselect();
        inItem.Select();
        // Only the font is replaced, so size and colour stay. It comes from the entry's own label,
        // which needs no second lookup by name.
        foreach (var text in (Text[])[arabicDisplayedText, frenchDisplayedText]) text.Style = text.Style with { Font = inItem.LabelText.Style.Font };
    }

    void SubmitFont(SelectableFontItem inItem)
    {
        receiver!.SubmitFont(inItem.FontName);
        ClosePanel();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        receiver = null;
        items.Clear();
    }
}
