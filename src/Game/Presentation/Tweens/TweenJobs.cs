/*
 * Adapters between tweened objects and the four-number vectors that a tween calculates with. Each
 * job keeps one target, which Bind sets by a type test, so an object of another type leaves the
 * target null. Serves names the properties that the job handles, Read packs the current value of
 * one into a Vector4, and Write unpacks a Vector4 into the same property. Read and Write use the
 * target without a null check, so they need a successful Bind first.
 */
using System.Numerics;
using SkiaSharp;

namespace Norvel.Presentation.Tweens;

/// <summary>Any placed object: world values, or local ones.</summary>
sealed class TransformJob : TweenJobBase
{
    RectTransform? rect;

    internal override object? Target => rect;
    protected override void Bind(object? inTarget) => rect = inTarget as RectTransform;

    /// <summary>
    /// The last arm of Read takes whatever the others don't name, so a type added here needs its
    /// own arm in Read and in Write, which silently ignores unknown types.
    /// </summary>
    protected override bool Serves(JObType inJob) =>
        inJob is JObType.Scale or JObType.Position or JObType.Rotation or JObType.LocalPosition or JObType.LocalRotation;

    protected override Vector4 Read(JObType inJob) => inJob switch
    {
        JObType.Scale => new Vector4(rect!.Scale, 1, 0),
        JObType.Position => new Vector4(rect!.Position, 0, 0),
        JObType.LocalPosition => new Vector4(rect!.LocalPosition, 0, 0),
        // Angles count as plain numbers from what the object reports: from 350 to 10 is a long way back.
        JObType.Rotation => new Vector4(rect!.WorldAngles, 0),
        _ => new Vector4(rect!.Angles, 0),
    };

    /// <summary>
    /// Only the parts that the property has are used: the 1 and 0 that Read adds to fill up a scale
    /// or position are dropped here.
    /// </summary>
    protected override void Write(JObType inJob, Vector4 inValue)
    {
        switch (inJob)
        {
            case JObType.Scale: rect!.Scale = new Vector2(inValue.X, inValue.Y); break;
            case JObType.Position: rect!.Position = new Vector2(inValue.X, inValue.Y); break;
            case JObType.LocalPosition: rect!.LocalPosition = new Vector2(inValue.X, inValue.Y); break;
            case JObType.Rotation: rect!.WorldAngles = new Vector3(inValue.X, inValue.Y, inValue.Z); break;
            case JObType.LocalRotation: rect!.Angles = new Vector3(inValue.X, inValue.Y, inValue.Z); break;
        }
    }
}

/// <summary>A rectangle of the user interface, by what its layout is made of.</summary>
sealed class RectTransformJob : TweenJobBase
{
    RectTransform? rect;

    internal override object? Target => rect;
    protected override void Bind(object? inTarget) => rect = inTarget as RectTransform;
    /// <summary>
    /// Position means the anchored position here, not the world position as in TransformJob, so the
    /// same number can lead to a different place.
    /// </summary>
    protected override bool Serves(JObType inJob) => inJob is JObType.Scale or JObType.Position or JObType.Rotation or JObType.Size;

    protected override Vector4 Read(JObType inJob) => inJob switch
    {
        JObType.Scale => new Vector4(rect!.Scale, 0, 0),
        JObType.Position => new Vector4(rect!.AnchoredPosition, 0, 0),
        JObType.Size => new Vector4(rect!.SizeDelta, 0, 0),
        _ => new Vector4(rect!.WorldAngles, 0),
    };

    protected override void Write(JObType inJob, Vector4 inValue)
    {
        var pair = new Vector2(inValue.X, inValue.Y);
        switch (inJob)
        {
            case JObType.Scale: rect!.Scale = pair; break;
            case JObType.Position: rect!.AnchoredPosition = pair; break;
            case JObType.Size: rect!.SizeDelta = pair; break;
            // A tilt has no turn in the plane.
            case JObType.Rotation: rect!.WorldAngles = new Vector3(pair, 0); break;
        }
    }
}

/// <summary>Colour and opacity of texts and images; how much of an image is shown.</summary>
sealed class GraphicsJob : TweenJobBase
{
    Graphic? graphic;

    internal override object? Target => graphic;
    protected override void Bind(object? inTarget) => graphic = inTarget as Graphic;
    /// <summary>
    /// The target's class isn't considered here: FillAmount needs an Image, and on another Graphic
    /// the casts in Read and Write throw.
    /// </summary>
    protected override bool Serves(JObType inJob) => inJob is JObType.Opacity or JObType.Color or JObType.FillAmount;

    protected override Vector4 Read(JObType inJob) => inJob switch
    {
        JObType.Opacity => new Vector4(graphic!.GetAlpha(), 0, 0, 0),
        JObType.FillAmount => new Vector4(((Image)graphic!).Amount, 0, 0, 0),
        _ => graphic!.Color.ToVector(),
    };

    protected override void Write(JObType inJob, Vector4 inValue)
    {
        switch (inJob)
        {
            case JObType.Opacity: graphic!.SetAlpha(inValue.X); break;
            case JObType.FillAmount: ((Image)graphic!).Amount = inValue.X; break;
            case JObType.Color: graphic!.Color = inValue.ToColor(); break;
        }
    }
}

/// <summary>
/// Fades a whole group through its one alpha value, which travels in X; the other three parts stay
/// 0 and are ignored on writing.
/// </summary>
sealed class CanvasGroupJob : TweenJobBase
{
    CanvasGroup? group;

    internal override object? Target => group;
    protected override void Bind(object? inTarget) => group = inTarget as CanvasGroup;
    protected override bool Serves(JObType inJob) => inJob is JObType.Opacity;
    protected override Vector4 Read(JObType inJob) => new(group!.Alpha, 0, 0, 0);
    protected override void Write(JObType inJob, Vector4 inValue) => group!.Alpha = inValue.X;
}

/// <summary>Colours as four numbers from 0 to 1.</summary>
static class ColorVectors
{
    /// <summary>
    /// The division applies to all four channels, alpha included: a byte of 51 becomes 0.2, and 255
    /// becomes 1.
    /// </summary>
    public static Vector4 ToVector(this SKColor inColor) => new Vector4(inColor.Red, inColor.Green, inColor.Blue, inColor.Alpha) / 255;

    public static SKColor ToColor(this Vector4 inValue)
    {
        // Eases such as BackEaseOut overshoot, so a part can leave the range: 1.1 is clamped to 1
        // and gives 255, where a bare cast to byte couldn't hold 280. Rounding keeps the cast from
        // cutting off the fraction: 0.5 gives 127.5 and then 128.
        static byte Channel(float inPart) => (byte)MathF.Round(Math.Clamp(inPart, 0, 1) * 255);
        return new SKColor(Channel(inValue.X), Channel(inValue.Y), Channel(inValue.Z), Channel(inValue.W));
    }
}
