namespace Norvel.Figure;

public enum TumboState { Idle, Happy, Sad, Eating, RightAnswer, WrongAnswer, Asleep }

/// <summary>Tumbo's posture, in degrees and in units of his drawing. A hand above 0 is raised outwards; one below 0 covers the face.</summary>
readonly record struct TumboPose
{
    public TumboPose() { }

    public float LeftHand { get; init; } = 18;
    public float RightHand { get; init; } = 18;
    /// <summary>How far the hands are moved towards the middle.</summary>
    public float HandsIn { get; init; }
    public float Ears { get; init; }
    public float Legs { get; init; }
    public float Width { get; init; } = 1;
    public float Height { get; init; } = 1;
    public float Lean { get; init; }
    public float Lift { get; init; }
    public float Lamp { get; init; } = 0.75f;
    public float Mouth { get; init; } = 1;

    public static TumboPose Mix(in TumboPose inFrom, in TumboPose inTo, float inPart) => new()
    {
        LeftHand = float.Lerp(inFrom.LeftHand, inTo.LeftHand, inPart),
        RightHand = float.Lerp(inFrom.RightHand, inTo.RightHand, inPart),
        HandsIn = float.Lerp(inFrom.HandsIn, inTo.HandsIn, inPart),
        Ears = float.Lerp(inFrom.Ears, inTo.Ears, inPart),
        Legs = float.Lerp(inFrom.Legs, inTo.Legs, inPart),
        Width = float.Lerp(inFrom.Width, inTo.Width, inPart),
        Height = float.Lerp(inFrom.Height, inTo.Height, inPart),
        Lean = float.Lerp(inFrom.Lean, inTo.Lean, inPart),
        Lift = float.Lerp(inFrom.Lift, inTo.Lift, inPart),
        Lamp = float.Lerp(inFrom.Lamp, inTo.Lamp, inPart),
        Mouth = float.Lerp(inFrom.Mouth, inTo.Mouth, inPart),
    };
}

/// <summary>The face and the pose of a state, and how he moves from that pose.</summary>
/// <param name="Seconds">The length of one run in seconds: a breath, the hops, a jump, or a meal.</param>
sealed record TumboMood(string Eyes, string Mouth, float Seconds, TumboPose Pose, Func<TumboPose, float, TumboPose> Move)
{
    const float HopSeconds = 0.4f;

    static readonly Dictionary<TumboState, TumboMood> moods = new()
    {
        [TumboState.Idle] = new("eyes-open", "mouth-smile", 2.4f, new(), static (pose, time) => Breathe(pose, time, 2.4f)),
        [TumboState.Happy] = new("eyes-joy", "mouth-laugh", 2 * HopSeconds, new() { LeftHand = 70, RightHand = 70, Lamp = 0.9f },
            static (pose, time) => time < 2 * HopSeconds ? pose with { Lift = 20 * Arc(time / HopSeconds % 1) } : Breathe(pose, time - 2 * HopSeconds, 2.4f)),
        [TumboState.Sad] = new("eyes-sad", "mouth-frown", 3.6f, new() { LeftHand = 4, RightHand = 4, Ears = -12, Width = 1.03f, Height = 0.96f, Lamp = 0.12f },
            static (pose, time) => Breathe(pose, time, 3.6f)),
        [TumboState.Eating] = new("eyes-joy", "mouth-bite", 1.5f, new() { LeftHand = -112, RightHand = -112, HandsIn = 46, Lamp = 0.7f },
            static (pose, time) => pose with { Mouth = 1 - 0.3f * Wave(time * 4) }),
        [TumboState.RightAnswer] = new("eyes-wide", "mouth-laugh", 0.5f, new() { LeftHand = 142, RightHand = 142, Legs = 14, Width = 0.98f, Height = 1.03f, Lift = 40, Lamp = 1 },
            static (pose, time) => time < 0.5f ? pose with { Lift = 40 * Arc(time / 0.5f) } : Breathe(pose with { Lift = 0, Legs = 0, Width = 1, Height = 1 }, time - 0.5f, 2.4f)),
        [TumboState.WrongAnswer] = new("eyes-aside", "mouth-oops", 2, new() { LeftHand = 12, RightHand = -150, Lean = -5, Lamp = 0.4f },
            static (pose, time) => pose with { Lean = -5 * Math.Min(1, 2 * Arc(Math.Min(1, time / 2))) }),
        [TumboState.Asleep] = new("eyes-closed", "mouth-snore", 4, new() { LeftHand = 8, RightHand = 8, Width = 1.04f, Height = 0.94f, Lean = 4, Lamp = 0.2f },
            static (pose, time) => Breathe(pose, time, 4)),
    };

    public static TumboMood Get(TumboState inState) => moods[inState];

    static TumboPose Breathe(TumboPose inPose, float inTime, float inSeconds) => inPose with { Height = inPose.Height + 0.02f * Wave(inTime / inSeconds) };

    /// <summary>Returns a value that rises from 0 to 1 and falls back to 0 in every turn.</summary>
    static float Wave(float inTurns) => (1 - MathF.Cos(inTurns * MathF.Tau)) / 2;

    /// <summary>The height of a jump, from 0 up to 1 and back to 0.</summary>
    public static float Arc(float inPart) => 4 * inPart * (1 - inPart);
}
