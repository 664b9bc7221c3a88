/*
 * Computes eased values for animations from the time passed, without changing any state. GetEase
 * picks a function by the number of its type, and Shape calls that function with a start of 0 and
 * a change and duration of 1. Each public function turns time into progress, sends it through a
 * private curve, directly or by way of Mirrored, Halves or TurnedHalves, then scales by the change
 * and adds the start. Progress isn't limited to 0 to 1, so a caller that needs an exact end must
 * limit the time itself.
 */
namespace Norvel.Engine;

/// <summary>
/// The functions of <see cref="EaseType"/>. Each gets the time passed, the start value, the change and the
/// duration, and returns the present value: at the end, start + change. The four functions of a family, such as
/// Quad, are built from one curve; only ElasticEaseInOut and BackEaseInOut use a curve of their own.
/// </summary>
public static class Easing
{
    /// <summary>
    /// Only the ratio of t to d counts, so both need the same unit. Results may leave the range
    /// between b and b + c on the way, as the Back and Elastic curves do.
    /// </summary>
    public delegate float Function(float t, float b, float c, float d);

    /// <summary>
    /// The position is the number in EaseType, so both must change together. The order differs
    /// between families: Quad begins with EaseOut at 9, Quart with EaseIn at 21. An entry in the
    /// wrong place would silently select another curve.
    /// </summary>
    static readonly Function[] functions =
    [
        Linear, ExpoEaseInOut, ExpoEaseOut, ExpoEaseIn, ExpoEaseOutIn, CircEaseOut, CircEaseIn, CircEaseInOut, CircEaseOutIn,
        QuadEaseOut, QuadEaseIn, QuadEaseInOut, QuadEaseOutIn, SineEaseOut, SineEaseIn, SineEaseInOut, SineEaseOutIn, CubicEaseOut,
        CubicEaseIn, CubicEaseInOut, CubicEaseOutIn, QuartEaseIn, QuartEaseOut, QuartEaseInOut, QuartEaseOutIn, QuintEaseIn,
        QuintEaseOut, QuintEaseInOut, QuintEaseOutIn, ElasticEaseIn, ElasticEaseOut, ElasticEaseInOut, ElasticEaseOutIn,
        BounceEaseIn, BounceEaseOut, BounceEaseInOut, BounceEaseOutIn, BackEaseIn, BackEaseOut, BackEaseInOut, BackEaseOutIn,
    ];

    /// <summary>Returns the function of a type, or the linear one for a number without a member.</summary>
    public static Function GetEase(EaseType inType) => (uint)inType < (uint)functions.Length ? functions[(int)inType] : Linear;

    /// <summary>Applies the curve to a progress from 0 to 1.</summary>
    public static float Shape(EaseType inType, float inProgress) => GetEase(inType)(inProgress, 0, 1, 1);

    /// <summary>
    /// Time past the duration runs on: t = 3, b = 10, c = 4, d = 2 gives 16.
    /// </summary>
    public static float Linear(float t, float b, float c, float d) => b + c * Progress(t, d);

    public static float ExpoEaseIn(float t, float b, float c, float d) => b + c * Expo(Progress(t, d));
    public static float ExpoEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Expo, Progress(t, d));
    public static float ExpoEaseInOut(float t, float b, float c, float d) => b + c * Halves(Expo, Progress(t, d));
    public static float ExpoEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Expo, Progress(t, d));

    public static float CircEaseIn(float t, float b, float c, float d) => b + c * Circ(Progress(t, d));
    public static float CircEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Circ, Progress(t, d));
    public static float CircEaseInOut(float t, float b, float c, float d) => b + c * Halves(Circ, Progress(t, d));
    public static float CircEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Circ, Progress(t, d));

    public static float QuadEaseIn(float t, float b, float c, float d) => b + c * Quad(Progress(t, d));
    public static float QuadEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Quad, Progress(t, d));
    public static float QuadEaseInOut(float t, float b, float c, float d) => b + c * Halves(Quad, Progress(t, d));
    public static float QuadEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Quad, Progress(t, d));

    public static float SineEaseIn(float t, float b, float c, float d) => b + c * Sine(Progress(t, d));
    public static float SineEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Sine, Progress(t, d));
    public static float SineEaseInOut(float t, float b, float c, float d) => b + c * Halves(Sine, Progress(t, d));
    public static float SineEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Sine, Progress(t, d));

    public static float CubicEaseIn(float t, float b, float c, float d) => b + c * Cubic(Progress(t, d));
    public static float CubicEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Cubic, Progress(t, d));
    public static float CubicEaseInOut(float t, float b, float c, float d) => b + c * Halves(Cubic, Progress(t, d));
    public static float CubicEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Cubic, Progress(t, d));

    public static float QuartEaseIn(float t, float b, float c, float d) => b + c * Quart(Progress(t, d));
    public static float QuartEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Quart, Progress(t, d));
    public static float QuartEaseInOut(float t, float b, float c, float d) => b + c * Halves(Quart, Progress(t, d));
    public static float QuartEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Quart, Progress(t, d));

    public static float QuintEaseIn(float t, float b, float c, float d) => b + c * Quint(Progress(t, d));
    public static float QuintEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Quint, Progress(t, d));
    public static float QuintEaseInOut(float t, float b, float c, float d) => b + c * Halves(Quint, Progress(t, d));
    public static float QuintEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Quint, Progress(t, d));

    public static float ElasticEaseIn(float t, float b, float c, float d) => b + c * Elastic(Progress(t, d));
    public static float ElasticEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Elastic, Progress(t, d));
    /// <summary>
    /// Halves runs the curve twice as fast, so the longer period of 0.45 becomes 0.225 of the whole
    /// duration; 0.3 would become 0.15.
    /// </summary>
    public static float ElasticEaseInOut(float t, float b, float c, float d) => b + c * Halves(SlowElastic, Progress(t, d));
    public static float ElasticEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Elastic, Progress(t, d));

    public static float BounceEaseIn(float t, float b, float c, float d) => b + c * Bounce(Progress(t, d));
    /// <summary>
    /// Mirroring cancels the reversal in Bounce, which leaves the plain height of the ball at this
    /// progress.
    /// </summary>
    public static float BounceEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Bounce, Progress(t, d));
    public static float BounceEaseInOut(float t, float b, float c, float d) => b + c * Halves(Bounce, Progress(t, d));
    public static float BounceEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Bounce, Progress(t, d));

    public static float BackEaseIn(float t, float b, float c, float d) => b + c * Back(Progress(t, d));
    public static float BackEaseOut(float t, float b, float c, float d) => b + c * Mirrored(Back, Progress(t, d));
    /// <summary>
    /// Halves also halves the dip below the start. WideBack dips by about 0.2, so about 0.1
    /// remains, as in BackEaseIn.
    /// </summary>
    public static float BackEaseInOut(float t, float b, float c, float d) => b + c * Halves(WideBack, Progress(t, d));
    public static float BackEaseOutIn(float t, float b, float c, float d) => b + c * TurnedHalves(Back, Progress(t, d));

    // A change without a duration ends at once.
    static float Progress(float inTime, float inDuration) => inDuration > 0 ? inTime / inDuration : 1;

    /// <summary>
    /// Turns the curve by half a turn around its middle, so a slow start becomes a slow end: Quad
    /// at 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
    /// </summary>
    static float Mirrored(Func<float, float> inShape, float x) => 1 - inShape(1 - x);
    /// <summary>
    /// The curve, then its mirror image, each at half size. They meet at 0.5 only because every
    /// shape gives 1 at 1. Quad gives 0.125 at 0.25 and 0.875 at 0.75.
    /// </summary>
    static float Halves(Func<float, float> inShape, float x) => x < 0.5f ? inShape(2 * x) / 2 : 1 - inShape(2 - 2 * x) / 2;
    /// <summary>
    /// The mirror image comes first, so the movement is slow in the middle with Quad: 0.375 at 0.25
    /// and 0.625 at 0.75. The halves meet because every shape gives 0 at 0.
    /// </summary>
    static float TurnedHalves(Func<float, float> inShape, float x) => x < 0.5f ? Mirrored(inShape, 2 * x) / 2 : 0.5f + inShape(2 * x - 1) / 2;

    static float Quad(float x) => x * x;
    static float Cubic(float x) => x * x * x;
    static float Quart(float x) => x * x * x * x;
    static float Quint(float x) => x * x * x * x * x;
    static float Sine(float x) => 1 - MathF.Cos(x * MathF.PI / 2);
    /// <summary>
    /// The power alone would give 1/1024 at 0, so the start needs its own case.
    /// </summary>
    static float Expo(float x) => x <= 0 ? 0 : MathF.Pow(2, 10 * (x - 1));
    /// <summary>
    /// Max prevents the root of a negative number, which would be NaN, when progress passes 1. The
    /// result then stays 1.
    /// </summary>
    static float Circ(float x) => 1 - MathF.Sqrt(MathF.Max(0, 1 - x * x));
    static float Elastic(float x) => Swing(x, 0.3f);
    static float SlowElastic(float x) => Swing(x, 0.45f);
    /// <summary>
    /// The two factors differ by 1, so the curve ends at 1. It is negative up to about 0.63, with
    /// its lowest value of about -0.1 near 0.42.
    /// </summary>
    static float Back(float x) => x * x * (2.70158f * x - 1.70158f);
    static float WideBack(float x) => x * x * (3.5949095f * x - 2.5949095f);

    /// <summary>
    /// A sine wave whose swings grow towards the end. The shift by a quarter period makes the sine
    /// -1 at x = 1, so the curve arrives at 1. The ends are set directly, because the wave doesn't
    /// fade to exactly 0 at the start.
    /// </summary>
    static float Swing(float x, float inPeriod) =>
        x is <= 0 or >= 1 ? Math.Clamp(x, 0, 1) : -MathF.Pow(2, 10 * (x - 1)) * MathF.Sin((x - 1 - inPeriod / 4) * 2 * MathF.PI / inPeriod);

    static float Bounce(float x)
    {
        // The formula describes a ball that lands and bounces three times, each time lower. This curve is the same movement backwards.
        var t = 1 - x;
        // Each later arc is centred on the subtracted time and reaches 1 at both of its limits, so
        // the arcs join without a jump. Their depths are 0.25, 0.0625 and 0.015625, a quarter of
        // the one before.
        var height = t switch
        {
            < 1 / 2.75f => 7.5625f * t * t,
            < 2 / 2.75f => 7.5625f * (t - 1.5f / 2.75f) * (t - 1.5f / 2.75f) + 0.75f,
            < 2.5f / 2.75f => 7.5625f * (t - 2.25f / 2.75f) * (t - 2.25f / 2.75f) + 0.9375f,
            _ => 7.5625f * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f,
        };
        // For x = 0.5 the second arc gives a height of 0.765625, so the result is 0.234375.
        return 1 - height;
    }
}
