using System.Numerics;

namespace Norvel.Engine;

public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>Sets a value between two limits. The user presses or drags anywhere on the track, which is the slider's own rectangle.</summary>
public class Slider : Control, IDragged
{
    const int StepsByKey = 20;

    float min, max = 1, value, grip;
    bool wholeSteps;
    SliderDirection direction;
    RectTransform? fill, handle;

    /// <summary>Raised only when the value has changed, after it was limited to the range.</summary>
    public event Action<float>? OnChanged;

    public float Min { get => min; set { min = value; Set(this.value, true); } }
    public float Max { get => max; set { max = value; Set(this.value, true); } }
    public bool WholeSteps { get => wholeSteps; set { wholeSteps = value; Set(this.value, true); } }
    public float Value { get => value; set => Set(value, true); }
    public void SetSilently(float inValue) => Set(inValue, false);

    public SliderDirection Direction { get => direction; set { direction = value; Place(); } }
    /// <summary>The value at which the fill begins, for ranges with a neutral value in the middle. By default it is the start of the track.</summary>
    public float? Origin { get; set { field = value; Place(); } }
    /// <summary>Is stretched from <see cref="Origin"/> to the value.</summary>
    public RectTransform? Fill { get => fill; set { fill = value; Place(); } }
    /// <summary>Is moved to the value's position on the track.</summary>
    public RectTransform? Handle { get => handle; set { handle = value; Place(); } }

    /// <summary>The value as a fraction of the range, from 0 to 1.</summary>
    public float Part => PartOf(value);
    float PartOf(float inValue) => max > min ? Math.Clamp((inValue - min) / (max - min), 0, 1) : 0;

    int Along => direction is SliderDirection.LeftToRight or SliderDirection.RightToLeft ? 0 : 1;
    bool IsReversed => direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    void Set(float inValue, bool inTell)
    {
        if (float.IsNaN(inValue)) return;
        if (wholeSteps) inValue = MathF.Round(inValue);
        inValue = Math.Max(min, Math.Min(max, inValue));
        if (value == inValue) { Place(); return; }
        value = inValue;
        Place();
        if (inTell) OnChanged?.Invoke(value);
    }

    void Place()
    {
        var part = IsReversed ? 1 - Part : Part;
        var start = PartOf(Origin ?? min);
        if (IsReversed) start = 1 - start;
        if (fill != null) Stretch(fill, MathF.Min(start, part), MathF.Max(start, part));
        if (handle != null) Stretch(handle, part, part);
    }

    void Stretch(RectTransform inRect, float inFrom, float inTo)
    {
        Vector2 from = inRect.AnchorMin, to = inRect.AnchorMax;
        from[Along] = inFrom;
        to[Along] = inTo;
        inRect.AnchorMin = from;
        inRect.AnchorMax = to;
    }

    float PartAt(Vector2 inPoint)
    {
        var length = Rect.Size[Along];
        if (length <= 0) return Part;
        var part = (Rect.ToLocal(inPoint)[Along] - Rect.Min[Along]) / length;
        return IsReversed ? 1 - part : part;
    }

    public override void OnPointerDown(PointerEvent inEvent)
    {
        base.OnPointerDown(inEvent);
        if (inEvent.Button != PointerButton.Primary || !IsInteractable) return;
        // A press on the handle changes the value only once the pointer moves. A press elsewhere moves the handle to the pointer.
        grip = handle != null && handle.Contains(inEvent.Position) ? Part - PartAt(inEvent.Position) : 0;
        if (grip == 0) OnDrag(inEvent);
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (IsInteractable) Value = min + (PartAt(inEvent.Position) + grip) * (max - min);
    }

    public override bool OnKey(InputEvent inEvent)
    {
        var step = wholeSteps ? 1 : (max - min) / StepsByKey;
        var forwards = inEvent.Key switch
        {
            Key.Right => direction != SliderDirection.RightToLeft,
            Key.Left => direction == SliderDirection.RightToLeft,
            Key.Up => direction != SliderDirection.TopToBottom,
            Key.Down => direction == SliderDirection.TopToBottom,
            _ => (bool?)null,
        };
        if (forwards is { } isForwards) Value += isForwards ? step : -step;
        else if (inEvent.Key == Key.Home) Value = min;
        else if (inEvent.Key == Key.End) Value = max;
        else return false;
        return true;
    }
}
