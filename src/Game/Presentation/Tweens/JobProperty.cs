using System.Numerics;
using SkiaSharp;

namespace Norvel.Presentation.Tweens;

/// <summary>The property that a job changes, as up to four numbers.</summary>
readonly record struct JobProperty(Func<Vector4> Read, Action<Vector4> Write)
{
    /// <param name="inKind">
    /// For a <see cref="RectTransform"/>, positions are those of its layout. For a <see cref="SceneObject"/>, they are those in the world.
    /// </param>
    public static JobProperty Of(object inTarget, Type inKind, JObType inJob) => (inTarget, inJob) switch
    {
        (RectTransform rect, JObType.Scale) => new(() => new(rect.Scale, 0, 0), to => rect.Scale = Pair(to)),
        (RectTransform rect, JObType.Size) => new(() => new(rect.SizeDelta, 0, 0), to => rect.SizeDelta = Pair(to)),
        (RectTransform rect, JObType.LocalPosition) => new(() => new(rect.LocalPosition, 0, 0), to => rect.LocalPosition = Pair(to)),
        (RectTransform rect, JObType.Position) when inKind == typeof(SceneObject) => new(() => new(rect.Position, 0, 0), to => rect.Position = Pair(to)),
        (RectTransform rect, JObType.Position) => new(() => new(rect.AnchoredPosition, 0, 0), to => rect.AnchoredPosition = Pair(to)),
        // Angles are treated as plain numbers, so an animation from 350 to 10 turns the long way back.
        (RectTransform rect, JObType.LocalRotation) => new(() => new(rect.Angles, 0), to => rect.Angles = to.AsVector3()),
        (RectTransform rect, JObType.Rotation) when inKind == typeof(SceneObject) => new(() => new(rect.WorldAngles, 0), to => rect.WorldAngles = to.AsVector3()),
        // This animates only the tilt, so the rotation in the plane becomes 0.
        (RectTransform rect, JObType.Rotation) => new(() => new(rect.WorldAngles with { Z = 0 }, 0), to => rect.WorldAngles = to.AsVector3()),
        (CanvasGroup group, JObType.Opacity) => new(() => new(group.Alpha), to => group.Alpha = to.X),
        (Graphic graphic, JObType.Opacity) => new(() => new(graphic.GetAlpha()), to => graphic.SetAlpha(to.X)),
        (Graphic graphic, JObType.Color) => new(() => Numbers(graphic.Color), to => graphic.Color = Color(to)),
        (Image image, JObType.FillAmount) => new(() => new(image.Amount), to => image.Amount = to.X),
        _ => throw new NotSupportedException($"unsupported type {inKind.FullName} !! It has no {inJob} to animate"),
    };

    static Vector2 Pair(Vector4 inValue) => new(inValue.X, inValue.Y);

    /// <summary>Returns red, green, blue and alpha, from 0 to 1.</summary>
    public static Vector4 Numbers(SKColor inColor) => new Vector4(inColor.Red, inColor.Green, inColor.Blue, inColor.Alpha) / 255;

    static SKColor Color(Vector4 inValue)
    {
        var parts = Vector4.Round(Vector4.Clamp(inValue, Vector4.Zero, Vector4.One) * 255);
        return new SKColor((byte)parts.X, (byte)parts.Y, (byte)parts.Z, (byte)parts.W);
    }
}
