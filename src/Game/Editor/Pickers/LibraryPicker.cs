using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Pickers;

/// <summary>
/// Lets authors choose a record from a library, by category or by name, page by page.
/// Only the response to the latest request counts, and only while the dialog is open.
/// </summary>
public abstract class LibraryPicker<TRecord, TPage> : AppSystem, IAssignable where TRecord : AppModel where TPage : LibraryPage<TRecord>
{
    readonly List<CategoryButton> categories = [];
    TPage? responseData;
    List<TRecord> records = [];
    TRecord? held;
    string filter = "";
    int turn, confirmed;

    /// <summary>
    /// The record chosen last. It is still chosen when the picker opens again, but can only be submitted from a page that contains it.
    /// </summary>
    protected TRecord? Selected { get; set; }
    /// <summary>The id of the record that the receiver has now.</summary>
    protected int Used { get; private set; }

    protected abstract LibraryDialog Dialog { get; }
    /// <summary>Returns the message for a page without entries.</summary>
    protected abstract (string title, string text) Nothing(bool inIsSearch);
    protected abstract string FailureText { get; }

    protected abstract string CategoryAddress(int inCategory);
    protected abstract string SearchAddress(string inText);
    /// <summary>Returns the filters to append to the address of a further page. If the address contains them already, that does no harm.</summary>
    protected virtual string Filter(string inText) => inText.Length == 0 ? "" : "&key=" + Uri.EscapeDataString(inText);
    /// <summary>The text to search for while the search line is empty. If there is none, a category is shown.</summary>
    protected virtual string Suggestion => "";
    protected virtual void Show(TPage inPage) { }
    protected abstract void Submit(TRecord inRecord);
    protected virtual void Closed() { }

    public virtual void Assign()
    {
        var dialog = Dialog;
        dialog.Search.Field.OnSubmitted += _ =>
        {
            Search();
            // The author can search for another word at once, which replaces this one.
            dialog.Search.Field.Focus();
            dialog.Search.Field.SelectAll();
        };
        dialog.OnTurn += Turn;
        dialog.OnSubmit += () =>
        {
            if (Selected != null) Submit(Selected);
        };
        dialog.OnClosed += () =>
        {
            records = [];
            Closed();
        };
    }

    protected void AddCategory(CategoryButton inButton)
    {
        inButton.OnSelect += _ => CategoryButtonClicked(inButton);
        categories.Add(inButton);
    }

    /// <param name="inReceiver">The control that gets the choice. The dialog closes together with it.</param>
    /// <param name="inHeld">The record that the receiver has now, if the chapter contains it. The list opens at this record.</param>
    protected void Open(Component? inReceiver, int inUsed, TRecord? inHeld, int inCategory)
    {
        (Used, held) = (inUsed, inHeld);
        confirmed++;
        Dialog.OpenFrom(inReceiver, Dialog.Search.Field.Focus);
        Prepare(() => OpenCategory(inCategory));
    }

    /// <summary>Called when the picker opens, before it shows a category. Overridden if the back-end must first send the categories.</summary>
    protected virtual void Prepare(Action inThen) => inThen();

    protected bool HasCategories => categories.Count > 0;

    void OpenCategory(int inCategory)
    {
        if ((categories.Find(button => button.Id == inCategory) ?? categories.FirstOrDefault()) is { } category) CategoryButtonClicked(category);
    }

    public void CategoryButtonClicked(CategoryButton inCategory)
    {
        Dialog.Search.Field.Value = "";
        Unselect();
        inCategory.Select();
        Begin(CategoryAddress(inCategory.Id), "");
    }

    /// <summary>
    /// Searches for the typed text, or else for the <see cref="Suggestion"/>. Without either, the open category is shown again, or after a search
    /// the first one.
    /// </summary>
    public void Search()
    {
        var text = Dialog.Search.Field.Value is { Length: > 0 } typed ? typed : Suggestion;
        if (text.Length == 0)
        {
            if ((categories.Find(static button => button.IsSelected) ?? categories.FirstOrDefault()) is { } category) CategoryButtonClicked(category);
            return;
        }
        held = null;
        Unselect();
        Begin(SearchAddress(text), text);
    }

    void Unselect() => categories.ForEach(static button => button.Unselect());

    void Begin(string inAddress, string inText)
    {
        filter = Filter(inText);
        // If the new list can't be loaded, no further page of the old one may be opened.
        responseData = null;
        Load(inAddress, inText.Length > 0);
    }

    void Turn(bool inIsNext)
    {
        if ((inIsNext ? responseData?.nextUrl : responseData?.previousUrl) is { Length: > 0 } address) Load(address + filter, filter.Contains("&key=", StringComparison.Ordinal));
    }

    void Load(string inAddress, bool inIsSearch) => Ask(inAddress, Json.Read<TPage>, page =>
    {
        responseData = page;
        Show(page);
        ShowRecords(inIsSearch);
    });

    /// <summary>Sends a request for data of the dialog. If it fails, the dialog offers a retry.</summary>
    protected void Ask<T>(string inAddress, Func<string, T> inRead, Action<T> inThen)
    {
        var mine = ++turn;
        Dialog.ShowBusy();
        // The last argument leaves the screen unlocked, so that the author can go on typing.
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest(inAddress), inRead, found =>
        {
            if (IsAwaited()) inThen(found);
        }, Fail, true);

        bool IsAwaited() => mine == turn && Dialog.IsOpen;

        void Fail(string inError)
        {
            Host.Log.Error("Error : " + inError);
            if (!IsAwaited()) return;
            Dialog.ShowFailure(FailureText, () => Ask(inAddress, inRead, inThen));
            ShowPage();
        }
    }

    void ShowRecords(bool inIsSearch)
    {
        records = responseData!.Records;
        var first = 0;
        if (held != null)
        {
            first = records.FindIndex(record => record.GetId() == Used);
            if (first < 0) records.Insert(first = 0, held);
        }
        held = null;
        if (records.Count > 0) Dialog.ShowEntries(records.Count, first, records.Exists(record => record.GetId() == Selected?.GetId()));
        else
        {
            var (title, text) = Nothing(inIsSearch);
            Dialog.ShowNothing(title, text);
        }
        ShowPage();
    }

    void ShowPage()
    {
        if (responseData is { } page) Dialog.ShowPage(page.Number, page.totalPages, page.previousUrl.Length > 0, page.nextUrl.Length > 0);
    }

    protected (TRecord record, EntryLook look) EntryAt(int inPlace)
    {
        var record = records[inPlace];
        var id = record.GetId();
        return (record, id == Used ? EntryLook.InUse : id == Selected?.GetId() ? EntryLook.Chosen : EntryLook.Free);
    }

    protected void Choose(TRecord inRecord)
    {
        Selected = inRecord;
        Dialog.ShowChoice();
    }

    /// <summary>
    /// Returns the callback for a choice whose file must be loaded before the receiver can
    /// get it. The callback does nothing if the author has chosen something else meanwhile.
    /// </summary>
    protected Action Confirmed(Action inHandOver)
    {
        var mine = ++confirmed;
        return () =>
        {
            if (mine != confirmed || !Dialog.IsOpen) return;
            inHandOver();
            Dialog.ClosePanel();
        };
    }

    public override void ReleaseReferences() => turn++;
}
