using Norvel.App;

namespace Norvel.Ui.Fields;

/// <summary>A button with an eye beside a password. It is blue while the password is visible.</summary>
public sealed class HideShowButton : SceneBehaviour
{
    static readonly ButtonLook open = new(Look.LagoonPale, Look.LagoonPaleLip, Look.LagoonLip);

    public event Action? OnCLick;

    public Button btn = null!;
    public bool startHidden = true;

    public bool IsHidden { get; private set; } = true;

    public static HideShowButton Build(Builder inInside, string inName)
    {
        var button = inInside.Tool(inName, "eye").Framed();
        return button.Object.Add(new HideShowButton { btn = button });
    }

    /// <summary>Lets the button show and hide the digits of a code.</summary>
    public void Initialize(CodeRow inCode)
    {
        Initialize();
        OnCLick += () => inCode.IsHidden = IsHidden;
    }

    public void Initialize()
    {
        RemoveEvents();
        btn.ClearClicks();
        btn.OnToggle += OnClickButton;
        Show(startHidden);
    }

    public void OnClickButton()
    {
        Show(!IsHidden);
        OnCLick?.Invoke();
    }

    public void Hide()
    {
        if (!IsHidden) OnClickButton();
    }

    void Show(bool inIsHidden)
    {
        IsHidden = inIsHidden;
        btn.Dress().Colours = inIsHidden ? Look.White : open;
    }

    public void RemoveEvents() => OnCLick = null;
    public override void ReleaseReferences() => RemoveEvents();
}
