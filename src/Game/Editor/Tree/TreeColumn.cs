using Norvel.App;

namespace Norvel.Editor.Tree;

/// <summary>A column that shows records.</summary>
public interface IReceiverHolder<T>
{
    void BindData(List<T> inRecords);
}

/// <summary>One column of the content tree. The chosen entry fills the next column.</summary>
public abstract class TreeColumn<T> : SceneBehaviour, IEditorMenu, IReceiverHolder<T> where T : AppModel
{
    ButtonsHolder? holder;
    int previous = -1, turn;

    protected new static EditorModels Models => Application.GetEditorModel()!;
    protected static LoadingEditorDataSystem Loader => Need<LoadingEditorDataSystem>();

    public ButtonsHolder Holder => holder ??= Get<ButtonsHolder>()!;

    protected virtual bool HasPictures => true;
    protected virtual bool LeadsOn => true;
    protected virtual bool CanEdit => true;
    /// <summary>The text shown in place of an empty list.</summary>
    protected abstract string EmptyHint { get; }
    protected abstract string LabelOf(T inRecord);
    protected virtual Picture? PictureOf(T inRecord, int inPlace) => null;
    protected abstract void Open(T inRecord, MainButton inEntry);

    /// <param name="inPrevious">The id of the record that opens by itself when the column is filled for the first time; -1 for none.</param>
    public void Initialize(int inPrevious)
    {
        previous = inPrevious;
        turn++;
        Holder.Initialize(this);
    }

    public void Clear()
    {
        turn++;
        Holder.ClearHolder();
    }

    public void BindData(List<T> inRecords)
    {
        Clear();
        var wanted = previous;
        previous = -1;
        MainButton? open = null;
        var place = 0;
        foreach (var record in inRecords.OrderBy(static record => record.GetIndex()))
        {
            var entry = Holder.AttachButton(record, LabelOf(record), PictureOf(record, place++), HasPictures, LeadsOn, CanEdit ? Need<EditMainDataPanel>().OpenDialog : null);
            if (record.GetId() == wanted) open = entry;
        }
        Holder.Arrange();
        if (inRecords.Count == 0) Holder.ShowHint(EmptyHint);
        if (open == null) return;
        Holder.Reveal(open);
        Holder.SelectButton(open);
    }

    /// <summary>Shows the pictures, which may be loaded later than the names.</summary>
    public void ShowPictures()
    {
        var place = 0;
        foreach (var entry in Holder.Entries) entry.SetPicture(PictureOf(entry.GetModel<T>()!, place++));
    }

    public void Select(MainButton? inEntry)
    {
        if (inEntry?.GetModel<T>() is { } record) Open(record, inEntry);
    }

    /// <summary>Loads the records for this column. The response is ignored if the column was emptied or loaded again meanwhile.</summary>
    /// <param name="inLoad">Calls back with the records, or with null if the request failed.</param>
    public void Load(Action<Action<List<T>?>> inLoad, Action? inThen = null)
    {
        var mine = ++turn;
        Holder.ShowBusy();
        inLoad(records =>
        {
            if (mine != turn || !this.IsAlive()) return;
            if (records == null)
            {
                Holder.ShowFailure(() => Load(inLoad, inThen));
                return;
            }
            BindData(records);
            inThen?.Invoke();
        });
    }

    public override void ReleaseReferences() => holder = null;
}
