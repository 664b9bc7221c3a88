/*
 * Fills one column of the editor tree with pooled entries and tells its menu which one is
 * selected. Initialize must come first, as it sets the menu that later calls report to.
 * AttachButton then adds entries, SelectButton moves the selection, and ClearHolder gives the
 * entries back to the pool. Busy, failure, hint and beginning messages share the one field note,
 * so showing one removes the one before.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

/// <summary>A column whose entries are shown by a <see cref="ButtonsHolder"/>.</summary>
public interface IEditorMenu
{
    /// <param name="inEntry">The chosen entry; null when the column is emptied.</param>
    void Select(MainButton? inEntry);
}

/// <summary>Shows the entries of one column, or a message in their place.</summary>
public sealed partial class ButtonsHolder : SceneBehaviour
{
    /// <summary>
    /// The entries in the column by the id of their model.
    /// </summary>
    readonly Dictionary<int, MainButton> buttons = [];
    IEditorMenu menu = null!;
    MainButton? selectedButton;
    Component? note;

    static PoolSystem Pool => Need<PoolSystem>();

    ColumnGroup Rows => view.Content.Object.Get<ColumnGroup>()!;
    public IEnumerable<MainButton> Entries => buttons.Values;

    public void Initialize(IEditorMenu inMenu)
    {
        menu = inMenu;
        ClearHolder();
    }

    public void ClearHolder()
    {
        ClearNote();
        // The menu hears null only if something was selected, so emptying a column without a
        // selection doesn't reach it.
        if (selectedButton != null)
        {
            selectedButton.Unselect();
            selectedButton = null;
            menu.Select(null);
        }
        foreach (var entry in buttons.Values)
        {
            // Entries are reset before they go back, because the pool may hand them out again for
            // another model.
            entry.ResetButton();
            Pool.Despawn(entry.Object);
        }
        buttons.Clear();
        // If the same entries come back in the same order, the layout would otherwise not notice that they were removed.
        Arrange();
        view.VerticalPosition = 1;
    }

    public void Arrange() => Rows.Layout();

    public MainButton AttachButton(AppModel inModel, string inLabel, Picture? inPicture, bool inHasPicture, bool inLeadsOn, Action<AppModel>? inEdit)
    {
        var entry = Pool.Spawn<MainButton>(nameof(MainButton), view.Content.Object);
        entry.BindData(inModel, inLabel, inHasPicture, inLeadsOn);
        entry.SetPicture(inPicture);
        // A pooled entry may still have the handlers of its last use. They must go before the new
        // ones are added, or one press would also act for the old column.
        entry.RemoveAllListeners();
        entry.OnSelect += chosen => SelectButton((MainButton)chosen);
        // inEdit may be null; adding null to a delegate changes nothing.
        entry.OnEdit += inEdit;
        buttons.TryAdd(inModel.GetId(), entry);
        return entry;
    }

    /// <summary>
    /// The old entry is unselected first, so choosing the selected entry again leaves it selected
    /// and tells the menu once more.
    /// </summary>
    public void SelectButton(MainButton inEntry)
    {
        selectedButton?.Unselect();
        selectedButton = inEntry;
        inEntry.Select();
        menu.Select(inEntry);
    }

    public void Reveal(MainButton inEntry)
    {
        // Entries may have been added since the last layout, and scrolling needs their final
        // positions.
        Arrange();
        view.Reveal(inEntry.Rect);
    }

    /// <summary>
    /// Also undoes what ShowBusy did to the list: its lowered top, the dimming and the lock. The
    /// other messages start with this, directly or through ClearHolder, so a column can't stay
    /// locked after loading.
    /// </summary>
    void ClearNote()
    {
        note?.Object.Destroy();
        note = null;
        view.Rect.OffsetMax = new(0, -ListTop);
        group.Alpha = 1;
        group.LetPress(true);
    }

    /// <summary>Shows that new entries are loading. Until they arrive, the present ones are dimmed and locked.</summary>
    public void ShowBusy()
    {
        ClearNote();
        note = this.Inside().StaffBusy("Busy").At(Anchor.UpperLeft, 28, -ListTop - 10);
        // Lowers the top of the list by the height of one entry, which makes room for the lamps
        // above the dimmed entries.
        view.Rect.OffsetMax = new(0, -ListTop - MainButton.Height);
        group.Alpha = 0.4f;
        group.LetPress(false);
    }

    public void ShowFailure(Action inTryAgain)
    {
        // After a failure the old entries are removed, which also ends the selection. A hint or
        // the beginning note leaves entries alone.
        ClearHolder();
        note = this.Inside().StaffNote(TumboState.Sad, "This list did not load", "The others can still be used.", "Try again", "retry", StaffLook.Outline, inTryAgain).At(Anchor.Top, 0, -170);
    }

    public void ShowHint(string inText)
    {
        ClearNote();
        note = this.Inside().Text("Hint", inText, StaffLook.CaptionSize, 500, Look.InkSoft, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, 28, -ListTop - 6).Size(380, 44);
    }

    public void ShowBeginning(Action inCreate)
    {
        ClearNote();
        note = this.Inside().StaffNote(TumboState.Asleep, "No level yet", "Begin with a school year. Its subjects and chapters follow.", "New level", "plus", StaffLook.Next, inCreate).At(Anchor.Top, 0, -170);
    }

    /// <summary>
    /// Only forgets the objects. Entries are not returned to the pool and the menu is not told,
    /// unlike in ClearHolder.
    /// </summary>
    public override void ReleaseReferences()
    {
        buttons.Clear();
        selectedButton = null;
        note = null;
    }
}
