using System.Numerics;

namespace Norvel.Engine;

/// <summary>An area around the middle of its object that detects other areas. It rotates and scales with the object.</summary>
public sealed class TriggerArea : Component
{
    internal readonly Vector2[] Corners = new Vector2[4];
    int seen = -1;
    Vector2? size;
    Vector2 offset;

    /// <summary>The size in the object's own units; null for the whole rectangle.</summary>
    public Vector2? Size { get => size; set { size = value; seen = -1; } }
    public Vector2 Offset { get => offset; set { offset = value; seen = -1; } }
    public string Tag => Object.Tag;

    /// <summary>Fills the list with the areas that this one touches now.</summary>
    public void FindTouched(List<TriggerArea> outTouched) => Host.Triggers.FindTouched(this, outTouched);

    protected internal override void OnEnabled() => Host.Triggers.Add(this);
    protected internal override void OnDisabled() => Host.Triggers.Remove(this);

    /// <summary>Updates the corners. Returns true when they have moved.</summary>
    internal bool Refresh()
    {
        var version = Rect.Version;
        if (version == seen) return false;
        seen = version;
        var half = (size ?? Rect.Size) / 2;
        half = new Vector2(MathF.Abs(half.X), MathF.Abs(half.Y));
        var center = Rect.Center + offset;
        Corners[0] = Rect.ToWorld(center - half);
        Corners[1] = Rect.ToWorld(center + half * new Vector2(1, -1));
        Corners[2] = Rect.ToWorld(center + half);
        Corners[3] = Rect.ToWorld(center + half * new Vector2(-1, 1));
        return true;
    }
}

/// <summary>
/// Marks an object whose trigger area moves: areas are compared only if at least one of the two
/// moves. When the mover is removed, its touches end without notification.
/// </summary>
public sealed class TriggerMover : Component
{
    protected internal override void OnEnabled() => Host.Triggers.Add(this);
    protected internal override void OnDisabled() => Host.Triggers.Remove(this);
}

public interface ITriggered
{
    void OnTriggerEnter(TriggerArea inOther);
    void OnTriggerLeave(TriggerArea inOther);
}

/// <summary>Detects which areas touch. In each pass, listeners are notified of all ended touches before the new ones.</summary>
public sealed class TriggerAreas
{
    readonly GameHost host;
    readonly List<TriggerArea> areas = [];
    readonly List<TriggerMover> movers = [];
    readonly List<(TriggerArea a, TriggerArea b)> pairs = [], parted = [], met = [];
    bool changed, updating;

    internal TriggerAreas(GameHost inHost) => host = inHost;

    internal void Add(TriggerArea inArea) { areas.Add(inArea); changed = true; }
    internal void Add(TriggerMover inMover) { movers.Add(inMover); changed = true; }

    internal void Remove(TriggerArea inArea)
    {
        areas.Remove(inArea);
        foreach (var (a, b) in pairs.Where(p => p.a == inArea || p.b == inArea).ToArray()) End(a, b);
    }

    internal void Remove(TriggerMover inMover)
    {
        movers.Remove(inMover);
        pairs.RemoveAll(p => !IsMoving(p.a) && !IsMoving(p.b));
    }

    bool IsMoving(TriggerArea inArea) => movers.Exists(m => m.Object == inArea.Object);

    internal void FindTouched(TriggerArea inArea, List<TriggerArea> outTouched)
    {
        outTouched.Clear();
        foreach (var (a, b) in pairs)
            if (a == inArea) outTouched.Add(b);
            else if (b == inArea) outTouched.Add(a);
    }

    void End(TriggerArea inA, TriggerArea inB)
    {
        if (!pairs.Remove((inA, inB))) return;
        Tell(inA, inB, false);
        Tell(inB, inA, false);
    }

    void Tell(TriggerArea inTo, TriggerArea inOther, bool inEnter)
    {
        // The loop counts by index, because a listener may add or remove components.
        var components = inTo.Object.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ITriggered listener || components[i].IsDestroyed) continue;
            host.Guard(static told =>
            {
                if (told.inEnter) told.listener.OnTriggerEnter(told.inOther);
                else told.listener.OnTriggerLeave(told.inOther);
            }, (listener, inOther, inEnter));
        }
    }

    public void Update()
    {
        if (movers.Count == 0 || updating) return;
        var moved = changed;
        changed = false;
        foreach (var area in areas) moved |= area.Refresh();
        if (!moved) return;
        updating = true;
        parted.Clear();
        foreach (var (a, b) in pairs)
            if (!Touch(a, b)) parted.Add((a, b));
        foreach (var (a, b) in parted) End(a, b);
        met.Clear();
        foreach (var mover in movers)
        {
            if (mover.Get<TriggerArea>() is not { IsActiveAndEnabled: true } area) continue;
            foreach (var other in areas)
            {
                if (other.Object == area.Object || pairs.Contains((area, other)) || pairs.Contains((other, area))) continue;
                if (!met.Contains((other, area)) && Touch(area, other)) met.Add((area, other));
            }
        }
        pairs.AddRange(met);
        foreach (var (a, b) in met)
        {
            if (!pairs.Contains((a, b))) continue;
            Tell(a, b, true);
            if (pairs.Contains((a, b))) Tell(b, a, true);
        }
        updating = false;
    }

    /// <summary>Tests two rotated boxes by their separating axes. Boxes that only touch count, and a box without size is a point.</summary>
    static bool Touch(TriggerArea inA, TriggerArea inB) =>
        !Separates(inA.Corners, inA.Corners, inB.Corners) && !Separates(inB.Corners, inA.Corners, inB.Corners);

    static bool Separates(Vector2[] inAxes, Vector2[] inA, Vector2[] inB)
    {
        for (var i = 0; i < 2; i++)
        {
            var edge = inAxes[i + 1] - inAxes[i];
            var axis = edge == Vector2.Zero ? (i == 0 ? Vector2.UnitX : Vector2.UnitY) : Vector2.Normalize(edge);
            var (minA, maxA) = Span(inA, axis);
            var (minB, maxB) = Span(inB, axis);
            if (maxA < minB - 0.001f || maxB < minA - 0.001f) return true;
        }
        return false;
    }

    static (float min, float max) Span(Vector2[] inCorners, Vector2 inAxis)
    {
        float min = float.MaxValue, max = float.MinValue;
        foreach (var corner in inCorners)
        {
            var along = Vector2.Dot(corner, inAxis);
            min = MathF.Min(min, along);
            max = MathF.Max(max, along);
        }
        return (min, max);
    }
}
