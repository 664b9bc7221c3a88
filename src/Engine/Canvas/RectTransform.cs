using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Position and size of a scene object in canvas units, with y pointing up. Derived values are computed when they are
/// read, so code may resize an object, change its parent and read the result within one call.
/// </summary>
public sealed class RectTransform : IMortal
{
    readonly SceneObject owner;
    Vector2 anchorMin = new(0.5f), anchorMax = new(0.5f), pivot = new(0.5f), anchoredPosition, sizeDelta = new(100), scale = Vector2.One;
    Vector3 angles;

    // All descendants of a dirty rectangle are dirty, too, so marking stops at the first dirty one.
    bool dirty = true;
    Vector2 size, localPosition, worldScale;
    Matrix3x2 world;
    float alpha;
    int version;

    internal RectTransform(SceneObject inOwner) => owner = inOwner;

    public SceneObject Object => owner;
    public bool IsDestroyed => owner.IsDestroyed;
    public RectTransform? Parent => owner.Parent?.Rect;

    public Vector2 AnchorMin { get => anchorMin; set => Set(ref anchorMin, value); }
    public Vector2 AnchorMax { get => anchorMax; set => Set(ref anchorMax, value); }
    public Vector2 Pivot { get => pivot; set => Set(ref pivot, value); }
    /// <summary>The vector from the anchor point in the parent to the pivot.</summary>
    public Vector2 AnchoredPosition { get => anchoredPosition; set => Set(ref anchoredPosition, value); }
    /// <summary>The size minus the distance between the anchors; the size itself when both anchors are the same point.</summary>
    public Vector2 SizeDelta { get => sizeDelta; set => Set(ref sizeDelta, value); }
    public Vector2 Scale { get => scale; set => Set(ref scale, value); }

    /// <summary>Degrees in [0, 360). Z turns counterclockwise. X and y tilt the object, so that it looks lower or narrower; 180 degrees mirror it.</summary>
    public Vector3 Angles
    {
        get => angles;
        set
        {
            value = new Vector3(Turn(value.X), Turn(value.Y), Turn(value.Z));
            if (angles == value) return;
            angles = value;
            MarkDirty();
        }
    }

    public float Angle { get => angles.Z; set => Angles = angles with { Z = value }; }

    static float Turn(float inDegrees)
    {
        var turned = inDegrees % 360;
        if (turned < 0) turned += 360;
        return turned >= 360 ? 0 : turned;
    }

    void Set(ref Vector2 inField, Vector2 inValue)
    {
        if (inField == inValue) return;
        inField = inValue;
        MarkDirty();
    }

    Vector2 ParentSize => Parent?.Size ?? owner.Host.Display.ScreenSize;
    Vector2 ParentPivot => Parent?.pivot ?? Vector2.Zero;

    public Vector2 Size
    {
        get { Refresh(); return size; }
        set => SizeDelta = value - (anchorMax - anchorMin) * ParentSize;
    }
    public float Width { get => Size.X; set => Size = new Vector2(value, Size.Y); }
    public float Height { get => Size.Y; set => Size = new Vector2(Size.X, value); }

    /// <summary>Lower left corner relative to the pivot.</summary>
    public Vector2 Min => -pivot * Size;
    public Vector2 Max => (Vector2.One - pivot) * Size;
    public Vector2 Center => (new Vector2(0.5f) - pivot) * Size;

    /// <summary>Lower left corner relative to the lower left anchor; writing it keeps the upper right corner.</summary>
    public Vector2 OffsetMin
    {
        get => anchoredPosition - sizeDelta * pivot;
        set
        {
            var change = value - OffsetMin;
            AnchoredPosition += change * (Vector2.One - pivot);
            SizeDelta -= change;
        }
    }

    /// <summary>Upper right corner relative to the upper right anchor; writing it keeps the lower left corner.</summary>
    public Vector2 OffsetMax
    {
        get => anchoredPosition + sizeDelta * (Vector2.One - pivot);
        set
        {
            var change = value - OffsetMax;
            AnchoredPosition += change * pivot;
            SizeDelta += change;
        }
    }

    /// <summary>The pivot relative to the parent's pivot.</summary>
    public Vector2 LocalPosition
    {
        get { Refresh(); return localPosition; }
        set => AnchoredPosition = value - AnchorPoint();
    }

    Vector2 AnchorPoint() => (anchorMin + (anchorMax - anchorMin) * pivot - ParentPivot) * ParentSize;

    /// <summary>The pivot's position on the logical screen, from the lower left corner.</summary>
    public Vector2 Position
    {
        get { Refresh(); return new Vector2(world.M31, world.M32); }
        set => LocalPosition = Parent is { } parent ? parent.ToLocal(value) : value;
    }

    public Vector3 WorldAngles
    {
        get
        {
            var sum = angles;
            for (var p = Parent; p != null; p = p.Parent) sum += p.angles;
            return new Vector3(Turn(sum.X), Turn(sum.Y), Turn(sum.Z));
        }
        set => Angles = value - (Parent?.WorldAngles ?? Vector3.Zero);
    }

    public Vector2 WorldScale { get { Refresh(); return worldScale; } }
    /// <summary>Changes whenever position, size or rotation may have changed.</summary>
    internal int Version { get { Refresh(); return version; } }
    /// <summary>Transforms points relative to the pivot into points of the logical screen.</summary>
    public Matrix3x2 World { get { Refresh(); return world; } }
    /// <summary>The opacities of all groups from this object upwards, multiplied.</summary>
    public float Alpha { get { Refresh(); return alpha; } }

    public Vector2 ToWorld(Vector2 inLocal) => Vector2.Transform(inLocal, World);

    /// <summary>Converts a point of the logical screen into one relative to the pivot. A rectangle that is scaled to 0 counts as unscaled.</summary>
    public Vector2 ToLocal(Vector2 inWorld) =>
        Matrix3x2.Invert(World, out var inverse) ? Vector2.Transform(inWorld, inverse) : inWorld - Position;

    public bool Contains(Vector2 inWorld)
    {
        if (!Matrix3x2.Invert(World, out var inverse)) return false;
        var point = Vector2.Transform(inWorld, inverse);
        return point.X >= Min.X && point.X <= Max.X && point.Y >= Min.Y && point.Y <= Max.Y;
    }

    /// <summary>
    /// Returns the point nearest to <paramref name="inLocal"/> around which an object of this size lies completely inside
    /// the rectangle, or the middle when the object is too large. Points are relative to the pivot.
    /// </summary>
    public Vector2 KeepInside(Vector2 inLocal, Vector2 inSize)
    {
        var free = Vector2.Max(Vector2.Zero, Size - inSize) / 2;
        return Center + Vector2.Clamp(inLocal - Center, -free, free);
    }

    void Refresh()
    {
        if (!dirty) return;
        var parent = Parent;
        parent?.Refresh();
        dirty = false;
        version++;
        size = sizeDelta + (anchorMax - anchorMin) * ParentSize;
        localPosition = AnchorPoint() + anchoredPosition;
        var drawn = scale * new Vector2(Cosine(angles.Y), Cosine(angles.X));
        var local = angles.Z == 0
            ? new Matrix3x2(drawn.X, 0, 0, drawn.Y, localPosition.X, localPosition.Y)
            : Matrix3x2.CreateScale(drawn) * Matrix3x2.CreateRotation(angles.Z * MathF.PI / 180) * Matrix3x2.CreateTranslation(localPosition);
        world = parent == null ? local : local * parent.world;
        worldScale = parent == null ? scale : scale * parent.worldScale;
        alpha = (parent?.alpha ?? 1) * (owner.Get<CanvasGroup>() is { Enabled: true } group ? group.Alpha : 1);
    }

    static float Cosine(float inDegrees) => inDegrees == 0 ? 1 : MathF.Cos(inDegrees * MathF.PI / 180);

    internal void MarkDirty()
    {
        RedrawOwn();
        if (dirty) return;
        dirty = true;
        foreach (var child in owner.ChildArray) child.Rect.MarkDirty();
    }

    /// <summary>Draws everything from this object downwards again. No position changes.</summary>
    internal void Redraw()
    {
        RedrawOwn();
        foreach (var child in owner.ChildArray) child.Rect.Redraw();
    }

    void RedrawOwn()
    {
        foreach (var component in owner.ComponentList)
            if (component is Graphic graphic) graphic.Redraw();
            else if (component is ClipArea) owner.Host.Display.RedrawAll();
    }

    internal readonly record struct Place(Vector2 Position, Vector3 Angles, Vector2 Scale);

    internal Place CapturePlace() => new(Position, WorldAngles, WorldScale);

    internal void RestorePlace(Place inPlace)
    {
        var above = Parent?.WorldScale ?? Vector2.One;
        Scale = new Vector2(above.X == 0 ? scale.X : inPlace.Scale.X / above.X, above.Y == 0 ? scale.Y : inPlace.Scale.Y / above.Y);
        WorldAngles = inPlace.Angles;
        Position = inPlace.Position;
    }
}
