using Norvel.Presentation;
using SkiaSharp;

namespace Norvel.Ui;

/// <summary>An entry of a drop-down list, or the button that shows the chosen one.</summary>
public sealed partial class CustomDropDownItem : TJBehaviour
{
    bool isInitialised, isSelected;
    Reading reading;

    public event Action<CustomDropDownItem>? OnSelectItem;

    public Text label = null!, code = null!, detail = null!;
    public Image icon = null!, tick = null!;
    public Box background = null!;
    public Button mainButton = null!;
    public Image? dropArrow;

    public int Id { get; private set; }
    public string Label { get; private set; } = "";
    public Picture? Sprite { get; private set; }
    public RectTransform RectTransform => Rect;

    public void Initialize()
    {
        if (isInitialised) return;
        isInitialised = true;
        mainButton.OnToggle += () => OnSelectItem?.Invoke(this);
        mainButton.OnStateChanged += _ => Show();
        reading = Reading.Program;
        Arrange();
    }

    public void BindData(int inId, string inLabel, Picture? inSprite = null)
    {
        (Id, Label, Sprite) = (inId, inLabel, inSprite);
        label.Value = inLabel;
        icon.Picture = inSprite;
        Arrange();
    }

    /// <summary>Shows a country by a label, such as its phone prefix.</summary>
    public void BindCountryData(int inId, string inLabel, Picture? inSprite) => BindData(inId, inLabel, inSprite);

    /// <summary>Shows a country: two letters, name and prefix, or no name on the main button. Always arranged from the left, like digits.</summary>
    public void BindCountry(Country inCountry)
    {
        reading = default;
        code.Value = inCountry.countryCode;
        BindData(inCountry.id, inCountry.countryPhonePrefix);
        if (dropArrow != null) return;
        label.Value = inCountry.name;
        detail.Value = inCountry.countryPhonePrefix;
        Arrange();
    }

    /// <summary>Shows the chosen entry on the main button.</summary>
    internal void Show(CustomDropDownItem inChosen)
    {
        code.Value = inChosen.code.Value;
        if (code.Value.Length > 0) reading = default;
        BindData(inChosen.Id, inChosen.Label, inChosen.Sprite);
    }

    /// <param name="inStaysClickable">Whether the item can be pressed again after it was selected.</param>
    public void Select(bool inStaysClickable = false)
    {
        isSelected = true;
        mainButton.Interactable = inStaysClickable;
        Show();
    }

    public void Unselect()
    {
        isSelected = false;
        mainButton.Interactable = true;
        Show();
    }

    public void SetId(int inId) => Id = inId;
    public void ResetItem() => OnSelectItem = null;
    public float GetHeight() => Rect.Height;

    public void ChangeTextAlignment(bool isRtl)
    {
        reading = new(isRtl);
        Arrange();
    }

    void Show()
    {
        if (dropArrow != null) return;
        var isPointedAt = (mainButton.State & (ControlState.Hovered | ControlState.Focused)) != 0;
        background.Color = isSelected ? Look.LagoonPale : isPointedAt ? Look.Cream : SKColors.Transparent;
        tick.Object.Active = isSelected;
    }

    public override void ReleaseReferences() => OnSelectItem = null;
}
