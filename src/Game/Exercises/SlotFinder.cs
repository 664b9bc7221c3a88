using System.Numerics;

namespace Norvel.Exercises;

/// <summary>
/// Finds the slot where a held piece would land: of all areas tagged "Slot" that its trigger area touches, the nearest one. Slots that are scrolled
/// out of view are ignored.
/// </summary>
public sealed class SlotFinder : Component, ITriggered
{
    public const string SlotTag = "Slot";

    readonly List<TriggerArea> touched = [];
    TriggerArea area = null!;
    TriggerMover mover = null!;

    public Vector2 AreaSize { set => area.Size = value; }
    public SceneObject? Target { get; private set; }
    /// <summary>Raised when the target changes, with the previous and the new slot. Either can be null.</summary>
    public event Action<SceneObject?, SceneObject?>? OnTargetChanged;

    public static SlotFinder AddTo(SceneObject inPiece)
    {
        var finder = new SlotFinder { area = inPiece.Add<TriggerArea>(), mover = new TriggerMover { Enabled = false } };
        inPiece.Add(finder.mover);
        return inPiece.Add(finder);
    }

    public void Begin() => mover.Enabled = true;

    public void Seek()
    {
        if (!mover.Enabled) return;
        SceneObject? nearest = null;
        var distance = float.MaxValue;
        area.FindTouched(touched);
        foreach (var other in touched)
        {
            if (other.Tag != SlotTag || IsHidden(other.Rect)) continue;
            var way = Vector2.DistanceSquared(other.Rect.Position, Rect.Position);
            if (way >= distance) continue;
            (nearest, distance) = (other.Object, way);
        }
        Change(nearest);
    }

    /// <summary>Ends the search and returns the slot where the piece lands; null if there is none.</summary>
    public SceneObject? End()
    {
        Seek();
        var target = Target;
        Change(null);
        mover.Enabled = false;
        return target;
    }

    void Change(SceneObject? inTarget)
    {
        if (inTarget == Target) return;
        var before = Target;
        Target = inTarget;
        OnTargetChanged?.Invoke(before, inTarget);
    }

    internal static bool IsHidden(RectTransform inSlot)
    {
        for (var o = inSlot.Object.Parent; o != null; o = o.Parent)
            if (o.Get<ClipArea>() is { Enabled: true } && !o.Rect.Contains(inSlot.Position)) return true;
        return false;
    }

    public void OnTriggerEnter(TriggerArea inOther) => Seek();
    public void OnTriggerLeave(TriggerArea inOther) => Seek();

    public void Reset()
    {
        OnTargetChanged = null;
        Target = null;
        mover.Enabled = false;
    }
}
