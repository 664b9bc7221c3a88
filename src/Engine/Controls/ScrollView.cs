using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Shows a part of a larger content, which is scrolled by dragging or with the mouse wheel. The object also needs a <see cref="ClipArea"/>, which
/// hides the content outside the view. A content smaller than the view is aligned by its pivot.
/// </summary>
public class ScrollView : Component, IDragged, IScrolled, IPointerDown
{
    const float WheelStep = 120, Slowest = 12, AlmostThere = 24;
    // Rates per second: how fast a scrolling content slows down, and how fast it returns to its edge.
    const float Friction = 2, Return = 14;
    // How far the content can be dragged beyond its edge, as a fraction of the view's size.
    const float Softness = 0.3f;
    // The length of the drag over which the content catches up with the pointer.
    const float CatchUp = 80;

    readonly record struct Placing(Vector2 Position, Vector2 Content, Vector2 Window);

    RectTransform? content;
    Placing seen;
    Vector2 velocity, pointerAtStart, positionAtStart, lastPosition;
    bool isGliding;
    // The distance that the pointer had to move before the drag began.
    float delay;

    public event Action? OnDragStarted;
    /// <summary>Raised with the new <see cref="NormalizedPosition"/> when the content has moved, or content or view were resized.</summary>
    public event Action<Vector2>? OnScrolled;

    public RectTransform Content
    {
        get => content ?? throw new InvalidOperationException($"The scroll view {Name} has no content");
        set => content = value;
    }

    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public bool Inertia { get; set; } = true;
    /// <summary>Whether the content can be dragged beyond its edge, to which it then returns.</summary>
    public bool SoftEdges { get; set; } = true;
    public ScrollBar? HorizontalBar { get; set; }
    public ScrollBar? VerticalBar { get; set; }
    public bool IsDragged { get; private set; }

    /// <summary>The scrolling speed in units per second.</summary>
    public Vector2 Velocity
    {
        get => velocity;
        set { velocity = value; isGliding = value != Vector2.Zero; }
    }

    /// <summary>The scroll position: 0 is left and bottom, 1 is right and top.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(HorizontalPosition, VerticalPosition);
        set
        {
            Put(0, value.X);
            Put(1, value.Y);
            Tell();
        }
    }

    public float HorizontalPosition { get => PositionOf(0); set { Put(0, value); Tell(); } }
    public float VerticalPosition { get => PositionOf(1); set { Put(1, value); Tell(); } }

    /// <summary>True when the lower end of the content is visible, or less than a line of it is missing.</summary>
    public bool ShowsEnd => Rect.Min.Y - ContentStart(1) < AlmostThere;

    internal Vector2 ContentSize => Content.Size * Content.Scale;
    float ContentStart(int inAxis) => Content.LocalPosition[inAxis] + Content.Min[inAxis] * Content.Scale[inAxis];

    /// <summary>The length of the content that doesn't fit into the view.</summary>
    float Hidden(int inAxis) => ContentSize[inAxis] - Rect.Size[inAxis];

    /// <summary>The visible fraction of the content, at most 1.</summary>
    internal float Seen(int inAxis) => Hidden(inAxis) > 0.5f ? Rect.Size[inAxis] / ContentSize[inAxis] : 1;

    float PositionOf(int inAxis)
    {
        var hidden = Hidden(inAxis);
        return hidden > 0.5f ? (Rect.Min[inAxis] - ContentStart(inAxis)) / hidden : Content.Pivot[inAxis];
    }

    void Put(int inAxis, float inPosition)
    {
        if (!float.IsFinite(inPosition)) return;
        var hidden = Hidden(inAxis);
        var start = hidden > 0.5f ? Rect.Min[inAxis] - hidden * inPosition : Rest(inAxis);
        velocity[inAxis] = 0;
        Shift(inAxis, start - ContentStart(inAxis));
    }

    float Rest(int inAxis) => Rect.Min[inAxis] - Hidden(inAxis) * Content.Pivot[inAxis];

    void Shift(int inAxis, float inWay)
    {
        // A smaller change can't be seen. Made in every frame, it would keep the window from sleeping.
        if (MathF.Abs(inWay) < 0.01f) return;
        var position = Content.AnchoredPosition;
        position[inAxis] += inWay;
        Content.AnchoredPosition = position;
    }

    /// <summary>Returns the distance that brings the content back to its edge; 0 if it needn't move.</summary>
    float WayBack(int inAxis)
    {
        var start = ContentStart(inAxis);
        var hidden = Hidden(inAxis);
        if (hidden <= 0.5f) return Rest(inAxis) - start;
        var last = Rect.Min[inAxis];
        return start > last ? last - start : start < last - hidden ? last - hidden - start : 0;
    }

    bool Moves(int inAxis) => inAxis == 0 ? Horizontal : Vertical;

    public void OnPointerDown(PointerEvent inEvent) => Velocity = Vector2.Zero;

    public float DragDistance(PointerEvent inEvent) => inEvent.DragDistanceWithButtons(Horizontal && Hidden(0) > 0.5f || Vertical && Hidden(1) > 0.5f);

    public virtual void OnDragBegin(PointerEvent inEvent)
    {
        IsDragged = true;
        Velocity = Vector2.Zero;
        delay = DragDistance(inEvent);
        pointerAtStart = Rect.ToLocal(inEvent.PressPosition);
        positionAtStart = lastPosition = Content.AnchoredPosition;
        OnDragStarted?.Invoke();
    }

    public virtual void OnDrag(PointerEvent inEvent)
    {
        var way = (Rect.ToLocal(inEvent.Position) - pointerAtStart) * Following(Vector2.Distance(inEvent.Position, inEvent.PressPosition));
        for (var axis = 0; axis < 2; axis++)
        {
            if (!Moves(axis)) continue;
            Shift(axis, positionAtStart[axis] + way[axis] - Content.AnchoredPosition[axis]);
            var back = WayBack(axis);
            if (back == 0) continue;
            var reach = Rect.Size[axis] * Softness;
            // The further the content is dragged beyond its edge, the less it follows.
            Shift(axis, SoftEdges && reach > 0 ? back - back / (1 + MathF.Abs(back) / reach) : back);
        }
        Tell();
    }

    /// <summary>Returns the part of the pointer's way that the content follows: it starts at 0, so that nothing jumps when the drag begins.</summary>
    float Following(float inDistance) => inDistance <= delay ? 0 : MathF.Min(1, (1 - delay / inDistance) * (1 + delay / CatchUp));

    public virtual void OnDragEnd(PointerEvent inEvent)
    {
        IsDragged = false;
        if (!Inertia) velocity = Vector2.Zero;
        isGliding = true;
    }

    public void OnScroll(Vector2 inSteps)
    {
        if (!Vertical && inSteps.X == 0) inSteps = new Vector2(-inSteps.Y, 0);
        Velocity = Vector2.Zero;
        if (Horizontal) Shift(0, -inSteps.X * WheelStep);
        if (Vertical) Shift(1, -inSteps.Y * WheelStep);
        StayInside();
    }

    /// <summary>Moves the content back to its edges at once. Call this when its size has changed.</summary>
    public void StayInside()
    {
        for (var axis = 0; axis < 2; axis++) Shift(axis, WayBack(axis));
        Tell();
    }

    /// <summary>Returns the scroll views whose content includes this component, from the innermost outwards.</summary>
    internal static IEnumerable<ScrollView> Around(Component inThing)
    {
        // A canvas with an order of its own isn't clipped by the scroll views around it.
        for (var o = inThing.Object; o != null; o = o.Get<Canvas>()?.Order == null ? o.Parent : null)
            if (o.Get<ScrollView>() is { Enabled: true, content: { } inside } view && inThing.Object.IsWithin(inside.Object)) yield return view;
    }

    /// <summary>Scrolls just far enough to make the whole rectangle visible.</summary>
    public void Reveal(RectTransform inThing, float inMargin = 16)
    {
        for (var axis = 0; axis < 2; axis++)
        {
            if (!Moves(axis)) continue;
            var low = Rect.ToLocal(inThing.ToWorld(inThing.Min))[axis] - inMargin - Rect.Min[axis];
            var high = Rect.ToLocal(inThing.ToWorld(inThing.Max))[axis] + inMargin - Rect.Max[axis];
            if (high > 0) Shift(axis, -high);
            else if (low < 0) Shift(axis, -low);
            Shift(axis, WayBack(axis));
        }
        Tell();
    }

    protected internal override void OnEnabled()
    {
        if (content != null) Tell();
    }

    protected internal override void OnDisabled()
    {
        IsDragged = isGliding = false;
        velocity = Vector2.Zero;
    }

    protected internal override void OnLateUpdate()
    {
        if (content == null) return;
        var time = Host.Clock.UnscaledDelta;
        if (IsDragged)
        {
            if (time > 0) velocity = Vector2.Lerp(velocity, (Content.AnchoredPosition - lastPosition) / time, Math.Min(1, time * 15));
            lastPosition = Content.AnchoredPosition;
        }
        else
        {
            var isDone = true;
            for (var axis = 0; axis < 2; axis++) isDone &= Settle(axis, time);
            if (isDone) isGliding = false;
        }
        Tell();
    }

    /// <returns>True when the content has come to rest.</returns>
    bool Settle(int inAxis, float inTime)
    {
        if (velocity[inAxis] != 0) Shift(inAxis, velocity[inAxis] * inTime);
        var back = WayBack(inAxis);
        if (back == 0)
        {
            velocity[inAxis] *= MathF.Exp(-Friction * inTime);
            if (MathF.Abs(velocity[inAxis]) < Slowest) velocity[inAxis] = 0;
            return velocity[inAxis] == 0;
        }
        velocity[inAxis] *= MathF.Exp(-Return * inTime);
        // Only a content that the user has dragged glides back. After a change of its size it is moved back at once.
        var isNear = !isGliding || !SoftEdges || MathF.Abs(back) < 0.5f;
        Shift(inAxis, isNear ? back : back * (1 - MathF.Exp(-Return * inTime)));
        if (isNear) velocity[inAxis] = 0;
        return isNear;
    }

    void Tell()
    {
        var now = new Placing(Content.LocalPosition, ContentSize, Rect.Size);
        if (now == seen) return;
        seen = now;
        HorizontalBar?.Show(Seen(0), HorizontalPosition);
        VerticalBar?.Show(Seen(1), VerticalPosition);
        OnScrolled?.Invoke(NormalizedPosition);
        Host.Input.Scrolled();
    }
}
