/*
 * Connects a slider and a toggle to one replaceable listener each, and writes the slider's value
 * into a text.
 */
using System.Globalization;
using Norvel.Engine;

namespace Norvel.Exercises.Settings;

/// <summary>A value of the layout with its slider. What it means is the panel's matter.</summary>
public sealed class SettingsSlider : Component
{
    /// <summary>
    /// Removes the current listener; null until ExternalInitialize has been called.
    /// </summary>
    Action? unbind;

    public Slider slider = null!;
    public Button? resetSliderBtn;
    internal Text number = null!;

    protected override void OnCreated()
    {
        slider.OnChanged += Show;
        // OnChanged reports only later changes, so the starting value is shown here.
        Show(slider.Value);
    }

    void Show(float inValue) => number.Value = inValue.ToString("0.#", CultureInfo.InvariantCulture);

    /// <summary>Takes the place of an earlier listener.</summary>
    public void ExternalInitialize(Action<float>? onValueChange)
    {
        // Must run before unbind is overwritten, or the earlier listener could no longer be
        // removed. Passing null only removes that listener.
        unbind?.Invoke();
        slider.OnChanged += onValueChange;
        unbind = () => slider.OnChanged -= onValueChange;
    }

    public void ExternalBtnInitialize(Action? onResetClicked)
    {
        if (resetSliderBtn == null) return;
        resetSliderBtn.ClearClicks();
        // The slider goes to its minimum before the callback runs, so the callback finds the new
        // value there.
        resetSliderBtn.OnClick += () =>
        {
            slider.Value = slider.Min;
            onResetClicked?.Invoke();
        };
    }

    public void SetValue(float inValue) => slider.Value = inValue;
}

public sealed class SettingsToggle : Component
{
    Action? unbind;

    public Toggle toggle = null!;

    public void ExternalInitialize(Action<bool>? onValueChange)
    {
        unbind?.Invoke();
        toggle.OnChanged += onValueChange;
        unbind = () => toggle.OnChanged -= onValueChange;
    }

    public void SetValue(bool inValue) => toggle.IsOn = inValue;
}
