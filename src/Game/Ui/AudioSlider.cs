/*
 * Wraps a slider with values from 0 to 1 and adds feedback to it. Build creates the control, and
 * Initialize must follow once to connect its events and set the direction. Value changes are
 * passed on through OnValueChange, while state changes go to Hold, which animates the knob and
 * asks PlayAudio for a sound.
 */
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>A slider for a volume. The knob grows while it is held, and a click is played when it is released.</summary>
public sealed class AudioSlider : SceneBehaviour
{
    [Flags]
    public enum SliderAudioFeedback { None = 0, Click = 1, Release = 2, Both = 3 }

    Tween? growing;
    bool isHeld;

    public event Action<float>? OnValueChange;

    public Slider mainSlider = null!;
    public RectTransform handle = null!;
    public float scaleModifier = 1.15f;
    public float duration = 0.12f;
    public EaseType ease = EaseType.SineEaseOut;
    public SliderAudioFeedback feedbackType = SliderAudioFeedback.Release;
    public AudioList audioClip = AudioList.NormalClick;

    public static AudioSlider Build(Builder inInside, string inName)
    {
        var slider = inInside.Knob(inName, 0, 1);
        return slider.Object.Add(new AudioSlider { mainSlider = slider, handle = slider.Handle! });
    }

    public void Initialize(bool isLTR)
    {
        mainSlider.OnChanged += value => OnValueChange?.Invoke(value);
        mainSlider.OnStateChanged += Hold;
        SetSlider(isLTR);
    }

    public void SetSlider(bool isLTR) => mainSlider.Direction = isLTR ? SliderDirection.LeftToRight : SliderDirection.RightToLeft;

    /// <summary>Shows a value without raising <see cref="OnValueChange"/>.</summary>
    public void StartSlider(float inValue) => mainSlider.SetSilently(inValue);

    void Hold(ControlState inState)
    {
        var isHeldNow = inState.HasFlag(ControlState.Pressed);
        // Other state changes, such as hovering, arrive here too. Only a change of the pressed
        // state may restart the animation and play a sound.
        if (isHeld == isHeldNow) return;
        isHeld = isHeldNow;
        growing?.Kill();
        // The target size is absolute, so a new animation can start from whatever size the stopped
        // one left.
        growing = handle.ScaleTo(isHeld ? scaleModifier : 1, duration).Ease(ease);
        PlayAudio(isHeld ? SliderAudioFeedback.Click : SliderAudioFeedback.Release);
    }

    public void PlayAudio(SliderAudioFeedback inFeedbackType)
    {
        // Plays only if the wanted feedback includes this moment: with Release (2), a call with
        // Click (1) stays silent, while Both (3) lets either through.
        if (feedbackType != SliderAudioFeedback.None && feedbackType.HasFlag(inFeedbackType)) UiSounds.Play(audioClip);
    }

    public override void ReleaseReferences() => OnValueChange = null;
}
