using Norvel.App;

namespace Norvel.Ui;

/// <summary>A button that shows one of several entries, and opens the list of them. Its items come from the caller or from the scene's pool.</summary>
public partial class CustomDropDown : SceneBehaviour
{
    /// <summary>Raised when the user has chosen an entry from the list.</summary>
    public event Action<CustomDropDownItem>? OnSelectNewElement;
    /// <summary>Raised when the button has opened or closed the list.</summary>
    public event Action? OnSelectMainItem;

    public CustomDropDownItem mainButton = null!;
    public ScrollView scrollView = null!;
    /// <summary>The number of entries that are visible at once.</summary>
    public int numberOfVisibleItems;

    public CustomDropDownItem MainButton => mainButton;
    public List<CustomDropDownItem> Items { get; } = [];
    public CustomDropDownItem? SelectedItem { get; private set; }
    public RectTransform RectTransform => Rect;
    public bool IsExpanded { get; private set; }
    /// <summary>Whether a press on the button opens the list. By default, only if there is another entry to choose.</summary>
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

    /// <summary>Replaces the entries of the list, with items from the scene's pool.</summary>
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

    /// <param name="inChosen">The id of the chosen entry. If no entry has it, nothing is chosen, and the button shows the hint.</param>
    public void SetItems(IEnumerable<(int id, string label)> inEntries, int inChosen, string inHint)
    {
        SetItems(inEntries);
        if (Items.Find(item => item.Id == inChosen) is { } chosen) SelectItem(chosen, true, true);
        else ResetDropList(inHint);
    }

    void OnSelectItem(CustomDropDownItem inItem)
    {
        // Returns the focus to the button, so that the Tab key continues from there.
        Host.Keyboard.Focus(mainButton.mainButton, inItem.mainButton.State.HasFlag(ControlState.Focused));
        SelectItem(inItem, true, true);
        // Closing the list may clear a search. The list is then filled with new items, so the selected one is read again.
        OnSelectNewElement?.Invoke(SelectedItem!);
    }

    protected virtual void OnClickMainButton(CustomDropDownItem inMainButton)
    {
        if (!OpensOnClick) return;
        if (IsExpanded) CloseDropList();
        else OpenDropList();
        OnSelectMainItem?.Invoke();
    }

    /// <summary>Selects the item with this id, or the first item if none has it.</summary>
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

    /// <summary>Clears the choice, and shows a hint on the button.</summary>
    public void ResetDropList(string inPlaceHolder)
    {
        ClearChoice();
        if (string.IsNullOrEmpty(inPlaceHolder)) return;
        mainButton.BindData(0, inPlaceHolder);
        mainButton.label.Color = Look.InkSoft;
    }

    protected void ClearChoice()
    {
        SelectedItem?.Unselect();
        SelectedItem = null;
    }

    /// <summary>Removes the items from the list, but neither destroys them nor returns them to the pool.</summary>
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
            // A press outside closes the list, and the arrow keys move through its items.
            if (inIsExpanded) { Host.Input.OnPress += Pressed; Host.Keyboard.OnKey += KeyPressed; }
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
        Host.Keyboard.OnKey -= KeyPressed;
    }

    void Pressed(SceneObject? inHit)
    {
        if (inHit?.IsWithin(Object) != true) CloseDropList();
    }

    void Leave()
    {
        CloseDropList();
        Host.Keyboard.Focus(mainButton.mainButton, true);
    }

    void KeyPressed(InputEvent inEvent)
    {
        if (inEvent.Key is not (Key.Up or Key.Down) || Items.Count == 0) return;
        var at = Items.FindIndex(static item => item.mainButton.HasFocus);
        if (at < 0 && SelectedItem != null) at = Items.IndexOf(SelectedItem);
        var next = Items[Math.Clamp(at + (inEvent.Key == Key.Down ? 1 : -1), 0, Items.Count - 1)];
        Host.Keyboard.Focus(next.mainButton, true);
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
