using Norvel.App;

namespace Norvel.Ui;

/// <summary>A button that shows one of several entries and opens the list of them. Its owner lends it the items.</summary>
public partial class CustomDropDown : SceneBehaviour
{
    /// <summary>Another entry was chosen from the list.</summary>
    public event Action<CustomDropDownItem>? OnSelectNewElement;
    /// <summary>The list was opened or closed by its button.</summary>
    public event Action? OnSelectMainItem;

    public CustomDropDownItem mainButton = null!;
    public ScrollView scrollView = null!;
    /// <summary>How many entries the list shows at once.</summary>
    public int numberOfVisibleItems;

    public CustomDropDownItem MainButton => mainButton;
    public List<CustomDropDownItem> Items { get; } = [];
    public CustomDropDownItem? SelectedItem { get; private set; }
    public RectTransform RectTransform => Rect;
    public bool IsExpanded { get; private set; }
    /// <summary>Whether there is anything to choose.</summary>
    protected virtual bool OpensOnClick => Items.Count > (SelectedItem == null ? 0 : 1);

    public virtual void Initialize()
    {
        mainButton.Initialize();
        mainButton.OnSelectItem += OnClickMainButton;
        mainButton.ShowArrow();
        CloseDropList();
    }

    public void AddElement(CustomDropDownItem inItemToAdd)
    {
        Items.Add(inItemToAdd);
        inItemToAdd.OnSelectItem += OnSelectItem;
        inItemToAdd.Object.SetParent(scrollView.Content.Object);
        inItemToAdd.Rect.Scale = System.Numerics.Vector2.One;
    }

    /// <summary>Fills the list with items from the pool of the scene, in place of those it had.</summary>
    public void SetItems(IEnumerable<(int id, string label)> inEntries)
    {
        var pool = Need<PoolSystem>();
        foreach (var old in Items)
        {
            old.ResetItem();
            old.Unselect();
            pool.Despawn(old.Object);
        }
        ClearDropList();
        foreach (var (id, text) in inEntries)
        {
            var item = pool.Spawn<CustomDropDownItem>(nameof(CustomDropDownItem));
            item.Initialize();
            item.BindData(id, text);
            AddElement(item);
        }
        UpdateLayoutAndSize();
    }

    /// <param name="inChosen">Where there is no such entry, none is chosen, and the button shows the hint.</param>
    public void SetItems(IEnumerable<(int id, string label)> inEntries, int inChosen, string inHint)
    {
        SetItems(inEntries);
        if (Items.Find(item => item.Id == inChosen) is { } chosen) SelectItem(chosen, true, true);
        else ResetDropList(inHint);
    }

    void OnSelectItem(CustomDropDownItem inItem)
    {
        // Whoever works with the keys goes on from here.
        Host.Input.Focus(mainButton.mainButton, inItem.mainButton.State.HasFlag(ControlState.Focused));
        SelectItem(inItem, true, true);
        // The items of a search went with it.
        OnSelectNewElement?.Invoke(SelectedItem!);
    }

    protected virtual void OnClickMainButton(CustomDropDownItem inMainButton)
    {
        if (!OpensOnClick) return;
        if (IsExpanded) CloseDropList();
        else OpenDropList();
        OnSelectMainItem?.Invoke();
    }

    /// <summary>An id that no item has selects the first.</summary>
    public void SelectById(int id, bool closeList, bool skipDisableBtn)
    {
        if (GetItemById(id) is { } item) SelectItem(item, closeList, skipDisableBtn);
    }

    public void SelectByLabel(string inLabel)
    {
        if (Items.Count > 0) SelectItem(Items.Find(item => item.Label == inLabel) ?? Items[0], true, false);
    }

    public CustomDropDownItem? GetItemById(int id) => Items.Find(item => item.Id == id) ?? Items.FirstOrDefault();

    public void SelectItem(CustomDropDownItem inItem, bool closeList, bool skipDisableBtn)
    {
        SelectedItem?.Unselect();
        SelectedItem = inItem;
        inItem.Select(skipDisableBtn);
        mainButton.Show(inItem);
        mainButton.label.Color = Look.Ink;
        if (closeList) CloseDropList();
    }

    /// <summary>Nothing is chosen; the button shows a hint in its place.</summary>
    public void ResetDropList(string inPlaceHolder)
    {
        Forget();
        if (string.IsNullOrEmpty(inPlaceHolder)) return;
        mainButton.BindData(0, inPlaceHolder);
        mainButton.label.Color = Look.InkSoft;
    }

    protected void Forget()
    {
        SelectedItem?.Unselect();
        SelectedItem = null;
    }

    /// <summary>The items themselves go back to whoever lent them.</summary>
    public void ClearDropList()
    {
        Items.Clear();
        SelectedItem = null;
    }

    public void ChangeItemsLabelsAlignment(bool isRtl)
    {
        mainButton.ChangeTextAlignment(isRtl);
        foreach (var item in Items) item.ChangeTextAlignment(isRtl);
    }

    public void OpenDropList() => Expand(true);
    public void CloseDropList() => Expand(false);

    void Expand(bool inIsExpanded)
    {
        if (IsExpanded != inIsExpanded)
        {
            // A tap beside the list closes it.
            if (inIsExpanded) { Host.Input.OnPress += Pressed; Host.Input.OnKey += KeyPressed; }
            else Unsubscribe();
        }
        IsExpanded = inIsExpanded;
        mainButton.ShowExpanded(inIsExpanded);
        list.Object.Active = inIsExpanded;
        if (!inIsExpanded)
        {
            Closed();
            return;
        }
        PlaceList();
        if (SelectedItem is { } chosen) scrollView.Reveal(chosen.Rect);
    }

    protected virtual void Closed() { }

    void Unsubscribe()
    {
        Host.Input.OnPress -= Pressed;
        Host.Input.OnKey -= KeyPressed;
    }

    void Pressed(SceneObject? inHit)
    {
        if (inHit?.IsWithin(Object) != true) CloseDropList();
    }

    void Leave()
    {
        CloseDropList();
        Host.Input.Focus(mainButton.mainButton, true);
    }

    void KeyPressed(InputEvent inEvent)
    {
        if (inEvent.Key is not (Key.Up or Key.Down) || Items.Count == 0) return;
        var at = Items.FindIndex(static item => item.mainButton.HasFocus);
        if (at < 0 && SelectedItem != null) at = Items.IndexOf(SelectedItem);
        var next = Items[Math.Clamp(at + (inEvent.Key == Key.Down ? 1 : -1), 0, Items.Count - 1)];
        Host.Input.Focus(next.mainButton, true);
        scrollView.Reveal(next.Rect);
    }

    public override void ReleaseReferences()
    {
        Unsubscribe();
        OnSelectNewElement = null;
        OnSelectMainItem = null;
        Items.Clear();
        SelectedItem = null;
    }
}
