namespace Norvel.Engine;

/// <summary>A button that is on or off. In a <see cref="ToggleGroup"/> only one toggle is on.</summary>
public class Toggle : Button
{
    bool isOn;
    ToggleGroup? group;

    public Toggle() => OnToggle += Flip;

    public event Action<bool>? OnChanged;
    /// <summary>Raised also after silent changes, for code that draws the toggle.</summary>
    public event Action<bool>? OnShown;

    public bool IsOn { get => isOn; set => Set(value, true); }

    public void SetSilently(bool inOn) => Set(inOn, false);

    public ToggleGroup? Group
    {
        get => group;
        set
        {
            group?.Members.Remove(this);
            group = value;
            group?.Members.Add(this);
        }
    }

    void Set(bool inOn, bool inTell)
    {
        if (isOn == inOn) return;
        isOn = inOn;
        if (inOn) group?.TurnOthersOff(this, inTell);
        OnShown?.Invoke(inOn);
        if (inTell) OnChanged?.Invoke(inOn);
    }

    void Flip()
    {
        // In a group, the only toggle that is on can't be turned off.
        if (isOn && group?.Members.Exists(other => other != this && other.IsOn) == false) return;
        IsOn = !isOn;
    }

    protected internal override void OnDestroyed() => group?.Members.Remove(this);
}

/// <summary>Turning on one of these toggles turns off the others. A toggle that is already on when it joins doesn't turn them off.</summary>
public sealed class ToggleGroup : Component
{
    internal List<Toggle> Members { get; } = [];

    public Toggle? Chosen => Members.Find(static t => t.IsOn);

    internal void TurnOthersOff(Toggle inChosen, bool inTell)
    {
        foreach (var other in Members.ToArray())
            if (other == inChosen) continue;
            else if (inTell) other.IsOn = false;
            else other.SetSilently(false);
    }
}
