/*
 * Lists the situations of the chapter, narrowed by filter buttons and a title search, and copies
 * the selected one into the form of SituationView. A press on a filter or a change of the search
 * text runs SearchSituation, which replaces found, drops the selection and shows a note if nothing
 * is left. The rows are recycled and read found and selected while they are bound, so a change of
 * either must be followed by a refill. Copying only fills the form, and saving stays with
 * SituationView.
 */
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Situations;

/// <summary>The dialog with all situations of the chapter. One of them can be copied into the open situation.</summary>
public sealed class SelectSituationDialogView : StaffDialog
{
    const float Width = 1300, Height = 900, SearchTop = 103, ListTop = 182, FootHeight = 68, BarRoom = 30;

    readonly Dictionary<string, (Func<SituationModel, bool> test, Button button)> filters = [];
    /// <summary>
    /// Holds keys of filters, so looking up an active name there can't fail.
    /// </summary>
    readonly HashSet<string> active = [];
    List<SituationModel> found = [];
    SituationModel? selected;
    RecyclingList situationScrollView = null!;
    InputDress searchInputField = null!;
    Button copySelectedBtn = null!;
    CanvasGroup? note;

    /// <summary>All different situations: those that several questions share are listed once.</summary>
    static List<SituationModel> All => [.. (Application.GetEditorModel()!.situationModels ?? []).DistinctBy(EditorSituationSystem.ValuesOf)];

    public static SelectSituationDialogView Build(Builder inScene)
    {
        var view = inScene.StaffDialog<SelectSituationDialogView>("Situations", "Situations of this chapter", Width, Height, 9);
        view.Cross(() => view.ClosePanel());
        var inside = view.Card.Inside();
        var end = Edge;
        view.AddFilter("With picture", static situation => situation.hasIcon, ref end);
        view.AddFilter("Maths", static situation => situation.isMathematical, ref end);
        view.AddFilter("With text", static situation => situation.hasText, ref end);
        view.searchInputField = inside.StaffSearch("Search situations", "Part of a title").Edge(Anchor.Top, StaffLook.Control, Edge, end, SearchTop);
        view.searchInputField.Field.OnChanged += _ => view.SearchSituation();
        // The bottom inset is 68 + 44 = 112. The copy button reaches up to 24 + 68 = 92, which
        // leaves 20 free below the list.
        var area = inside.Group("Area").Fill(Edge, ListTop, Edge - BarRoom, FootHeight + 44);
        view.situationScrollView = area.Inside().List("Situation entries", 12).Fill();
        view.situationScrollView.View.VerticalBar!.StaffBar(9);
        // A row gets its callbacks once, when it is built, but is bound again for each place that
        // it shows. The callbacks therefore receive the situation from the row and not from a
        // place in found.
        view.situationScrollView.Setup(SelectableSituationItem.Height, entry => SelectableSituationItem.Build(entry, view.SetSelected, situation => Need<SituationPreview>().Show(situation, view)),
            (item, place) => item.BindData(view.found[place], view.found[place] == view.selected));
        view.copySelectedBtn = inside.StaffPush("Copy into the question", "Copy into the question", StaffLook.Next, "copy").Height(FootHeight).At(Anchor.LowerRight, -Edge, 24);
        view.copySelectedBtn.OnClick += view.CopySelected;
        return view;
    }

    /// <summary>
    /// Adds a filter button to the left of the earlier ones. ioEnd is the distance from the right
    /// side that is already taken: a button 150 wide moves it on by 162. After the last filter,
    /// Build uses it as the right inset of the search field.
    /// </summary>
    void AddFilter(string inName, Func<SituationModel, bool> inTest, ref float ioEnd)
    {
        var button = Card.Inside().StaffPush(inName, inName, inGlyph: "check").At(Anchor.UpperRight, -ioEnd, -SearchTop);
        ioEnd += button.Rect.Width + 12;
        filters[inName] = (inTest, button);
        button.OnClick += () =>
        {
            // Remove returns false if the filter was off, and only then is it added, so one press
            // switches it over.
            if (!active.Remove(inName)) active.Add(inName);
            SearchSituation();
        };
    }

    /// <summary>
    /// The search text is emptied silently and the search is then run by hand, so the list is
    /// rebuilt even if the field was empty already. Filters stay as they were when the dialog was
    /// last open.
    /// </summary>
    public void OpenDialog()
    {
        searchInputField.Field.SetSilently("");
        SearchSituation();
        OpenFrom(Need<SituationView>(), searchInputField.Field.Focus);
    }

    /// <summary>Lists the situations that match every chosen filter and have the typed letters in their title.</summary>
    void SearchSituation()
    {
        foreach (var (name, (_, button)) in filters)
        {
            var dress = button.Dress();
            dress.Colours = active.Contains(name) ? StaffLook.Chosen : StaffLook.White;
            if (active.Contains(name)) dress.ShowGlyph("check", inSize: 30, inReading: new(FromRight: false));
            else dress.HideGlyph();
        }
        var text = SearchText.Plain(searchInputField.Field.Value);
        // Filters are joined by "and": with "Maths" and "With text" on, a situation needs both.
        // With no filter on, that test lets all situations through. A missing title is compared as
        // an empty one.
        found = All.FindAll(situation => active.All(name => filters[name].test(situation)) && SearchText.Plain(situation.title ?? "").Contains(text, StringComparison.Ordinal));
        // found must be replaced before the count is set, because the rows use their place as an
        // index into it.
        situationScrollView.Count = found.Count;
        situationScrollView.View.VerticalPosition = 1;
        SetSelected(null);
        ShowNote();
    }

    /// <summary>
    /// The order of the cases decides the advice. An empty chapter comes first, then active
    /// filters, so if a filter is on and letters are typed, the author is told to switch the filter
    /// off.
    /// </summary>
    void ShowNote()
    {
        note?.Object.Destroy();
        note = null;
        if (found.Count > 0) return;
        var (title, advice) = All.Count == 0 ? ("No situation in this chapter yet", "The first one is written by hand.")
            : active.Count > 0 ? ("No situation fits", "Switch a filter off to see the others.")
            : ("No title has these letters", "Try a shorter part of it.");
        note = Host.Build(situationScrollView.Object.Parent!, inside => inside.StaffNote(TumboState.Asleep, title, advice, "", "", StaffLook.Outline, null, 700)).Scaled(1.25f).At(Anchor.Center, 0, -60);
    }

    /// <summary>
    /// Rows compare their situation with selected only while they are bound, so the refill is what
    /// moves the highlight.
    /// </summary>
    void SetSelected(SituationModel? inSituation)
    {
        selected = inSituation;
        copySelectedBtn.Interactable = inSituation != null;
        situationScrollView.Refill();
    }

    void CopySelected()
    {
        // The choice is kept in a local variable, because the answer to the warning may come after
        // selected has changed. It can't be null here: the button is enabled only while something
        // is selected.
        var (target, chosen) = (Need<SituationView>(), selected!);
        if (target.HoldsSomething) Need<EditorPopupsSystem>().YesOrNoWarning("The copy replaces what is there. Copy it anyway?", Copy, null);
        else Copy();

        void Copy()
        {
            // The question may have been deleted while the warning was open.
            if (!IsOpen) return;
            target.SubmitSituation(chosen);
            ClosePanel();
        }
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        (selected, found, note) = (null, [], null);
    }
}
