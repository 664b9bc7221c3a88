using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor;

/// <summary>The colours of a list entry in its three states: chosen, not chosen, and disabled.</summary>
public sealed record SelectableButtonData(SKColor selectedBg, SKColor selectedTxt, SKColor unselectedBg, SKColor unselectedTxt, SKColor disabledBg, SKColor disabledTxt)
{
    public static readonly SelectableButtonData Default = new(Look.LagoonPale, Look.LagoonLip, SKColors.Transparent, Look.Ink, StaffLook.Used, StaffLook.Off);
}

/// <summary>An entry of a list from which one is chosen. It reports a click; the list decides what that means.</summary>
public abstract class SelectableButton : SceneBehaviour
{
    SKColor ground;

    public event Action<SelectableButton>? OnSelect;

    public SelectableButtonData colors = SelectableButtonData.Default;
    public Button Button { get; protected set; } = null!;
    public Text LabelText { get; protected set; } = null!;
    public bool IsSelected { get; private set; }

    /// <summary>Called once, when the entry is created. Later it is reused for other records.</summary>
    protected void Initialize()
    {
        Button.OnClick += () => OnSelect?.Invoke(this);
        Button.OnStateChanged += _ => ShowGround();
        Unselect();
    }

    public virtual void Select() => Show(true, false, colors.selectedBg, colors.selectedTxt);
    public virtual void Unselect() => Show(false, true, colors.unselectedBg, colors.unselectedTxt);
    public virtual void Disable() => Show(false, false, colors.disabledBg, colors.disabledTxt);

    void Show(bool inIsSelected, bool inCanBeClicked, SKColor inGround, SKColor inText)
    {
        IsSelected = inIsSelected;
        ground = inGround;
        LabelText.Color = inText;
        Button.Interactable = inCanBeClicked;
        ShowGround();
    }

    void ShowGround() => Button.Get<Box>()!.Color = Button.State.HasFlag(ControlState.Hovered) ? StaffLook.Page : ground;

    public virtual void RemoveAllListeners() => OnSelect = null;
    public override void ReleaseReferences() => RemoveAllListeners();
}
