using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Pickers;

/// <summary>
/// Lets authors choose one thing out of a library, by group or by name, page by page. Only the answer to the latest question
/// counts, and none once the dialog is closed.
/// </summary>
public abstract class LibraryPicker<TRecord, TPage> : AppSystem, IAssignable where TRecord : AppModel where TPage : LibraryPage<TRecord>
{
    readonly List<CategoryButton> categories = [];
    TPage? responseData;
    List<TRecord> records = [];
    TRecord? held;
    string filter = "";
    int turn, confirmed;

    /// <summary>The one chosen last. It stays so when the picker opens again, and can be handed over once more where it is seen.</summary>
    protected TRecord? Selected { get; set; }
    /// <summary>The number of what the receiver has now.</summary>
    protected int Used { get; private set; }

    protected abstract LibraryDialog Dialog { get; }
    /// <summary>What stands in place of a page without entries.</summary>
    protected abstract (string title, string text) Nothing(bool inIsSearch);
    protected abstract string FailureText { get; }

    protected abstract string CategoryAddress(int inCategory);
    protected abstract string SearchAddress(string inText);
    /// <summary>Is added to the addresses of further pages, which come without what the first page was asked for.</summary>
    protected virtual string Filter(string inText) => inText.Length == 0 ? "" : "&key=" + Uri.EscapeDataString(inText);
    protected virtual void Show(TPage inPage) { }
    protected abstract void Submit(TRecord inRecord);
    protected virtual void Closed() { }

    public virtual void Assign()
    {
        var dialog = Dialog;
        dialog.Search.Field.OnSubmitted += _ =>
        {
            Search();
            // The next try follows at once.
            dialog.Search.Field.Focus();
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

    /// <param name="inReceiver">With it the dialog goes.</param>
    /// <param name="inHeld">The record of what the receiver has now, if the chapter knows it: it is shown first.</param>
    protected void Open(Component? inReceiver, int inUsed, TRecord? inHeld, int inCategory)
    {
        (Used, held) = (inUsed, inHeld);
        confirmed++;
        Dialog.OpenFrom(inReceiver, Dialog.Search.Field.Focus);
        Prepare(() => OpenCategory(inCategory));
    }

    /// <summary>For groups that have to be asked for.</summary>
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

    /// <summary>Without words the open group is shown again.</summary>
    public void Search()
    {
        var text = Dialog.Search.Field.Value;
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

    /// <summary>What fails can be tried again.</summary>
    protected void Ask<T>(string inAddress, Func<string, T> inRead, Action<T> inThen)
    {
        var mine = ++turn;
        Dialog.ShowBusy();
        // Typing goes on meanwhile.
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

    /// <summary>For what has to arrive before it can be handed over. What is chosen after it, or for something else, counts in its place.</summary>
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
