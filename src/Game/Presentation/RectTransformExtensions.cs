using System.Numerics;

namespace Norvel.Presentation;

/// <summary>Sets anchors by name and the edges of stretched rectangles, and orders children.</summary>
public static class RectTransformExtensions
{
    static Vector2? Point(FreeAnchorsTypes inType) => inType switch
    {
        FreeAnchorsTypes.MiddleCenter => new Vector2(0.5f, 0.5f),
        FreeAnchorsTypes.TopCenter => new Vector2(0.5f, 1),
        FreeAnchorsTypes.BottomCenter => new Vector2(0.5f, 0),
        FreeAnchorsTypes.MiddleLeft => new Vector2(0, 0.5f),
        FreeAnchorsTypes.TopLeft => new Vector2(0, 1),
        FreeAnchorsTypes.TopRight => new Vector2(1, 1),
        FreeAnchorsTypes.BottomLeft => new Vector2(0, 0),
        FreeAnchorsTypes.BottomRight => new Vector2(1, 0),
        FreeAnchorsTypes.MiddleRight => new Vector2(1, 0.5f),
        _ => null,
    };

    /// <summary>Returns the same point on the opposite side, left or right.</summary>
    public static FreeAnchorsTypes Mirrored(this FreeAnchorsTypes inType) => inType switch
    {
        FreeAnchorsTypes.MiddleLeft => FreeAnchorsTypes.MiddleRight,
        FreeAnchorsTypes.MiddleRight => FreeAnchorsTypes.MiddleLeft,
        FreeAnchorsTypes.TopLeft => FreeAnchorsTypes.TopRight,
        FreeAnchorsTypes.TopRight => FreeAnchorsTypes.TopLeft,
        FreeAnchorsTypes.BottomLeft => FreeAnchorsTypes.BottomRight,
        FreeAnchorsTypes.BottomRight => FreeAnchorsTypes.BottomLeft,
        _ => inType,
    };

    /// <summary>The anchored position and the size stay the same, so the rectangle moves.</summary>
    public static void SetAnchorsByType(this RectTransform inRect, FreeAnchorsTypes inType)
    {
        if (Point(inType) is { } point) inRect.AnchorMin = inRect.AnchorMax = point;
    }

    public static void SetAnchorsAndPivotByType(this RectTransform inRect, FreeAnchorsTypes inType)
    {
        if (Point(inType) is { } point) inRect.AnchorMin = inRect.AnchorMax = inRect.Pivot = point;
    }

    public static FreeAnchorsTypes GetFreeAnchorsType(this RectTransform inRect)
    {
        foreach (var type in Enum.GetValues<FreeAnchorsTypes>())
            if (Point(type) is { } point && Vector2.DistanceSquared(inRect.AnchorMin, point) < 1e-10f && Vector2.DistanceSquared(inRect.AnchorMax, point) < 1e-10f)
                return type;
        return FreeAnchorsTypes.Undefined;
    }

    /// <summary>Stretches the object and all its parents to the size of the screen. For what a permanent system shows.</summary>
    public static void CoverScreen(this SceneObject inObject)
    {
        for (var above = inObject; above != null; above = above.Parent) above.Rect.StretchToParent();
    }

    public static void StretchToParent(this RectTransform inRect) => Stretch(inRect, Vector2.Zero, Vector2.One, new Vector2(0.5f));
    /// <summary>Stretches the rectangle along the upper edge, with a height of 0. The caller then sets the height, which grows downwards.</summary>
    public static void StretchToTop(this RectTransform inRect) => Stretch(inRect, new Vector2(0, 1), Vector2.One, new Vector2(0, 1));
    public static void StretchToDown(this RectTransform inRect) => Stretch(inRect, Vector2.Zero, new Vector2(1, 0), new Vector2(0.5f));
    public static void StretchToLeft(this RectTransform inRect) => Stretch(inRect, Vector2.Zero, new Vector2(0, 1), new Vector2(0.5f));
    public static void StretchToRight(this RectTransform inRect) => Stretch(inRect, new Vector2(1, 0), Vector2.One, new Vector2(0.5f));

    static void Stretch(RectTransform inRect, Vector2 inMin, Vector2 inMax, Vector2 inPivot)
    {
        inRect.Pivot = inPivot;
        inRect.AnchorMin = inMin;
        inRect.AnchorMax = inMax;
        inRect.AnchoredPosition = inRect.SizeDelta = Vector2.Zero;
    }

    /// <summary>Enlarges a layout of 1920 x 1080 until it covers the screen, whatever the screen's aspect ratio is.</summary>
    public static void EnvelopeParent(this RectTransform inRect)
    {
        const float Design = 16 / 9f;
        var screen = inRect.Object.Host.Display.ScreenSize;
        var shape = screen.X / screen.Y;
        inRect.Size = new Vector2(1920, 1080) * (shape > Design ? shape / Design : Design / shape);
    }

    // The distances of a stretched rectangle from the edges of its parent.
    public static float GetLeft(this RectTransform inRect) => inRect.OffsetMin.X;
    public static float GetRight(this RectTransform inRect) => -inRect.OffsetMax.X;
    public static void SetLeft(this RectTransform inRect, float inLeft) => inRect.OffsetMin = inRect.OffsetMin with { X = inLeft };
    public static void SetRight(this RectTransform inRect, float inRight) => inRect.OffsetMax = inRect.OffsetMax with { X = -inRight };
    public static void SetTop(this RectTransform inRect, float inTop) => inRect.OffsetMax = inRect.OffsetMax with { Y = -inTop };
    public static void SetBottom(this RectTransform inRect, float inBottom) => inRect.OffsetMin = inRect.OffsetMin with { Y = inBottom };
    public static void SetAnchorX(this RectTransform inRect, float inX) => inRect.AnchoredPosition = inRect.AnchoredPosition with { X = inX };
    public static void SetAnchorY(this RectTransform inRect, float inY) => inRect.AnchoredPosition = inRect.AnchoredPosition with { Y = inY };

    /// <summary>Changes the pivot without moving the rectangle on the screen.</summary>
    public static void SetPivot(this RectTransform inRect, Vector2 inPivot)
    {
        var place = inRect.LocalPosition - Shift(inRect, inRect.Pivot - inPivot);
        inRect.Pivot = inPivot;
        inRect.LocalPosition = place;
    }

    public static void SetAnchorMax(this RectTransform inRect, Vector2 inAnchor)
    {
        var shift = Shift(inRect, inRect.AnchorMax - inAnchor);
        inRect.AnchorMax = inAnchor;
        inRect.LocalPosition -= shift;
    }

    public static void SetAnchorMin(this RectTransform inRect, Vector2 inAnchor)
    {
        var shift = Shift(inRect, inRect.AnchorMin - inAnchor);
        inRect.AnchorMin = inAnchor;
        inRect.LocalPosition -= shift;
    }

    static Vector2 Shift(RectTransform inRect, Vector2 inPart) =>
        Vector2.Transform(inPart * inRect.Size * inRect.Scale, Matrix3x2.CreateRotation(inRect.Angle * MathF.PI / 180));

    /// <summary>Returns the sum of the children's widths and that of their heights.</summary>
    public static Vector2 GetChildrenDimension(this RectTransform inRect)
    {
        var sum = Vector2.Zero;
        foreach (var child in inRect.Object.Children) sum += child.Rect.SizeDelta;
        return sum;
    }

    /// <summary>Returns the anchored position that moves the second rectangle's pivot onto that of the first.</summary>
    public static Vector2 SwitchToRectTransform(this RectTransform inFrom, RectTransform inTo) => inTo.AnchoredPosition + inTo.ToLocal(inFrom.Position);

    /// <summary>Returns all direct children, including inactive ones.</summary>
    public static List<RectTransform> GetChildren(this RectTransform inRect) => [.. inRect.Object.Children.Select(static child => child.Rect)];

    public static void ReverseSiblingIndexes(this RectTransform inRect)
    {
        foreach (var child in inRect.Object.Children) child.SiblingIndex = 0;
    }

    public static void ShuffleSiblingIndexes(this RectTransform inRect)
    {
        var children = inRect.Object.Children.ToArray();
        inRect.Object.Host.Random.Shuffle(children);
        for (var i = 0; i < children.Length; i++) children[i].SiblingIndex = i;
    }
}
