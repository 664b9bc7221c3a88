using System.Numerics;

namespace Norvel.Engine;

/// <summary>The nine points of a parent's rectangle at which a child can be placed.</summary>
public enum Anchor { UpperLeft, Top, UpperRight, Left, Center, Right, LowerLeft, Bottom, LowerRight }

/// <summary>
/// Creates scene objects. A layout method gets a builder and adds the objects that it needs; the methods of <see cref="Layout"/> place and size them.
/// </summary>
public readonly struct Builder
{
    readonly Scene? scene;

    internal Builder(GameHost inHost, SceneObject? inObject, Scene? inScene)
    {
        Host = inHost;
        Object = inObject;
        scene = inScene;
    }

    public GameHost Host { get; }
    /// <summary>The parent of the new objects; null at the top of a scene.</summary>
    public SceneObject? Object { get; }

    public SceneObject Child(string inName)
    {
        var child = new SceneObject(Host, inName);
        if (scene != null) child.AttachToScene(scene);
        else child.SetParent(Object);
        return child;
    }

    /// <summary>
    /// Builds an object of several parts. None of the parts becomes active before all of them exist, even when the screen is already running.
    /// </summary>
    public T Whole<T>(Func<Builder, T> inLayout) where T : Component => Object == null ? inLayout(this) : Host.Build(Object, inLayout);

    /// <summary>Creates an object with one component.</summary>
    public T Add<T>(string inName) where T : Component, new() => Child(inName).Add<T>();
}

/// <summary>Extension methods that place and size components, in canvas units. Each returns the component that it was called on.</summary>
public static class Layout
{
    static Vector2 Point(Anchor inAnchor) => new((int)inAnchor % 3 * 0.5f, 1 - (int)inAnchor / 3 * 0.5f);

    /// <summary>A builder that adds children to this object.</summary>
    public static Builder Inside(this Component inThing) => new(inThing.Host, inThing.Object, null);
    public static Builder Inside(this SceneObject inObject) => new(inObject.Host, inObject, null);

    /// <summary>
    /// Places the component at a point of its parent, edge to edge: at Bottom with y 120 its lower edge lies 120 above the parent's
    /// lower edge. The pivot stays in the middle, so that the component is scaled and rotated around its centre.
    /// </summary>
    public static T At<T>(this T inThing, Anchor inAnchor, float inX = 0, float inY = 0) where T : Component
    {
        var rect = inThing.Rect;
        var point = Point(inAnchor);
        rect.AnchorMin = rect.AnchorMax = point;
        rect.AnchoredPosition = new Vector2(inX, inY) + (rect.Pivot - point) * rect.SizeDelta;
        return inThing;
    }

    /// <summary>Sets the size. The edges that <see cref="At"/> aligned stay in place.</summary>
    public static T Size<T>(this T inThing, float inWidth, float inHeight) where T : Component
    {
        var rect = inThing.Rect;
        var size = new Vector2(inWidth, inHeight);
        if (rect.AnchorMin == rect.AnchorMax)
        {
            rect.AnchoredPosition += (rect.Pivot - rect.AnchorMin) * (size - rect.SizeDelta);
            rect.SizeDelta = size;
        }
        else rect.Size = size;
        return inThing;
    }

    public static T Width<T>(this T inThing, float inWidth) where T : Component => inThing.Size(inWidth, inThing.Rect.SizeDelta.Y);
    public static T Height<T>(this T inThing, float inHeight) where T : Component => inThing.Size(inThing.Rect.SizeDelta.X, inHeight);

    /// <summary>Fills the parent, less the given margins.</summary>
    public static T Fill<T>(this T inThing, float inLeft = 0, float inTop = 0, float inRight = 0, float inBottom = 0) where T : Component
    {
        var rect = inThing.Rect;
        rect.AnchorMin = Vector2.Zero;
        rect.AnchorMax = Vector2.One;
        rect.SizeDelta = new Vector2(-inLeft - inRight, -inTop - inBottom);
        rect.AnchoredPosition = new Vector2(inLeft, inBottom) + rect.SizeDelta * rect.Pivot;
        return inThing;
    }

    /// <summary>Stretches the component along one edge of the parent, less the given margins at both ends. A vertical edge starts at the bottom.</summary>
    public static T Edge<T>(this T inThing, Anchor inEdge, float inThickness, float inStart = 0, float inEnd = 0, float inDistance = 0) where T : Component
    {
        var rect = inThing.Rect;
        var point = Point(inEdge);
        var along = inEdge is Anchor.Top or Anchor.Bottom or Anchor.Center ? 0 : 1;
        var min = point; var max = point;
        min[along] = 0; max[along] = 1;
        rect.AnchorMin = min;
        rect.AnchorMax = max;
        var size = new Vector2(inThickness);
        size[along] = -inStart - inEnd;
        rect.SizeDelta = size;
        var offset = Vector2.Zero;
        offset[along] = inStart + size[along] * rect.Pivot[along];
        offset[1 - along] = (rect.Pivot[1 - along] - point[1 - along]) * inThickness + (point[1 - along] > 0.5f ? -inDistance : inDistance);
        rect.AnchoredPosition = offset;
        return inThing;
    }

    public static T Pivot<T>(this T inThing, float inX, float inY) where T : Component
    {
        var rect = inThing.Rect;
        var change = new Vector2(inX, inY) - rect.Pivot;
        rect.Pivot += change;
        rect.AnchoredPosition += change * rect.SizeDelta;
        return inThing;
    }

    public static T Scaled<T>(this T inThing, float inScale) where T : Component { inThing.Rect.Scale = new Vector2(inScale); return inThing; }
    public static T Turned<T>(this T inThing, float inDegrees) where T : Component { inThing.Rect.Angle = inDegrees; return inThing; }
    public static T Tagged<T>(this T inThing, string inTag) where T : Component { inThing.Object.Tag = inTag; return inThing; }
    /// <summary>Makes the object inactive, so that it isn't shown until it is activated.</summary>
    public static T Hidden<T>(this T inThing, bool inHidden = true) where T : Component { inThing.Object.Active = !inHidden; return inThing; }
    /// <summary>Lets taps pass through to the graphics beneath.</summary>
    public static T Untouchable<T>(this T inGraphic) where T : Graphic { inGraphic.Hittable = false; return inGraphic; }
    public static T With<T>(this T inThing, Action<T> inSetting) where T : Component { inSetting(inThing); return inThing; }
}
