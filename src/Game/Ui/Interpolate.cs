using System.Numerics;

namespace Norvel.Ui;

public enum Axis { Both = 0, Horizontal = 1, Vertical = 2 }

/// <summary>Places a rectangle on one axis, between its positions at time 0 and at time 1. Times outside this range place it beyond them.</summary>
public sealed class Interpolate : Component
{
    public Axis targetAxis = Axis.Horizontal;
    /// <summary>Whether the position follows <see cref="time"/> in every frame.</summary>
    public bool interpolate;
    /// <summary>The coordinates at time 0 and at time 1.</summary>
    public Vector2 range;
    public float time;
    public RectTransform RectTransform => Rect;

    public void SetRange(Vector2 inRange) => range = inRange;

    public void SetTime(float inTime)
    {
        time = inTime;
        Apply();
    }

    public static float Lerp(float a, float b, float t) => a + (b - a) * t;

    protected override void OnUpdate()
    {
        if (interpolate) Apply();
    }

    void Apply()
    {
        var place = Lerp(range.X, range.Y, time);
        if (targetAxis == Axis.Horizontal) Rect.AnchoredPosition = Rect.AnchoredPosition with { X = place };
        if (targetAxis == Axis.Vertical) Rect.AnchoredPosition = Rect.AnchoredPosition with { Y = place };
    }
}
