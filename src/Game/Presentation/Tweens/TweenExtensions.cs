using System.Numerics;
using SkiaSharp;

namespace Norvel.Presentation.Tweens;

// The entry points for animations. The methods named Tween… return a job that doesn't run until Play is called.

public static class CanvasGroupExtensions
{
    public static ITweenJob TweenOpacity(this CanvasGroup inGroup, float alpha, float duration) =>
        TJSystem.Tween<CanvasGroup>(inGroup, JObType.Opacity, new Vector4(alpha, 0, 0, 0), duration);
}

public static class GraphicExtensions
{
    public static ITweenJob TweenOpacity(this Graphic inGraphic, float alpha, float duration) =>
        TJSystem.Tween<Graphic>(inGraphic, JObType.Opacity, new Vector4(alpha, 0, 0, 0), duration);

    public static ITweenJob TweenColor(this Graphic inGraphic, SKColor targetColor, float duration) =>
        TJSystem.Tween<Graphic>(inGraphic, JObType.Color, JobProperty.Numbers(targetColor), duration);

    public static float GetAlpha(this Graphic inGraphic) => inGraphic.Color.Alpha / 255f;

    /// <summary>Changes only the alpha value of the colour.</summary>
    public static void SetAlpha(this Graphic inGraphic, float alpha) =>
        inGraphic.Color = inGraphic.Color.WithAlpha((byte)MathF.Round(Math.Clamp(alpha, 0, 1) * 255));
}

public static class ImageExtensions
{
    public static ITweenJob TweenFillAmount(this Image inImage, float fillAmount, float duration) =>
        TJSystem.Tween<Graphic>(inImage, JObType.FillAmount, new Vector4(fillAmount, 0, 0, 0), duration);
}

/// <summary>Animations with two numbers use the positions and sizes of the layout.</summary>
public static class RectTransformExtensions
{
    public static ITweenJob TweenScale(this RectTransform inRect, Vector2 targetScale, float duration) => Tween(inRect, JObType.Scale, targetScale, duration);
    public static ITweenJob TweenAnchorPosition(this RectTransform inRect, Vector2 targetPosition, float duration) => Tween(inRect, JObType.Position, targetPosition, duration);
    /// <summary>Tilts the rectangle about the x and y axes. Its rotation in the plane becomes 0.</summary>
    public static ITweenJob TweenRotation(this RectTransform inRect, Vector2 targetRotation, float duration) => Tween(inRect, JObType.Rotation, targetRotation, duration);
    public static ITweenJob TweenSize(this RectTransform inRect, Vector2 targetSize, float duration) => Tween(inRect, JObType.Size, targetSize, duration);

    static ITweenJob Tween(RectTransform inRect, JObType inJob, Vector2 inTo, float inDuration) =>
        TJSystem.Tween<RectTransform>(inRect, inJob, new Vector4(inTo, 0, 0), inDuration);
}

/// <summary>Animations with three numbers use the object's position in the world or in its parent.</summary>
public static class TransformExtensions
{
    public static ITweenJob TweenScale(this RectTransform inTransform, Vector3 targetScale, float duration) => Tween(inTransform, JObType.Scale, targetScale, duration);
    public static ITweenJob TweenPosition(this RectTransform inTransform, Vector3 targetPosition, float duration) => Tween(inTransform, JObType.Position, targetPosition, duration);
    public static ITweenJob TweenRotation(this RectTransform inTransform, Vector3 targetRotation, float duration) => Tween(inTransform, JObType.Rotation, targetRotation, duration);
    public static ITweenJob TweenLocalPosition(this RectTransform inTransform, Vector3 targetPosition, float duration) => Tween(inTransform, JObType.LocalPosition, targetPosition, duration);
    public static ITweenJob TweenLocalRotation(this RectTransform inTransform, Vector3 targetRotation, float duration) => Tween(inTransform, JObType.LocalRotation, targetRotation, duration);

    static ITweenJob Tween(RectTransform inTransform, JObType inJob, Vector3 inTo, float inDuration) =>
        TJSystem.Tween<SceneObject>(inTransform, inJob, new Vector4(inTo, 0), inDuration);
}
