using System.Numerics;
using Norvel.App;

namespace Norvel.Pupil.Counters;

/// <summary>A flying icon: it pops up where a reward was earned, then flies in an arc to its counter.</summary>
public sealed class RewardObject : SceneBehaviour
{
    const float Side = 84, HighestArc = 160;

    Image image = null!;
    Vector2 targetPosition;

    /// <summary>Seconds in which the icon grows when it appears, and seconds of its flight.</summary>
    public float scaleDuration = 0.15f, movementDuration = 0.6f;
    public float scaleFactor = 1.3f;
    public EaseType movementEase = EaseType.BackEaseIn;

    public RewardTypes RewardType { get; private set; }
    public RectTransform RectTransform => Rect;

    internal static RewardObject Build(Builder inInside)
    {
        var image = inInside.Image("Reward").Size(Side, Side).Untouchable();
        return image.Object.Add(new RewardObject { image = image });
    }

    public void Initialize(RewardTypes inType, Vector2 inTargetPosition)
    {
        (RewardType, targetPosition) = (inType, inTargetPosition);
        if (Application.Parameters.player.RewardsMap.TryGetValue(inType, out var icon)) image.Picture = icon;
    }

    public void ShowUpAnimation() => Host.Tweens.Sequence(this)
        .Append(Rect.ScaleTo(scaleFactor, scaleDuration)).Append(Rect.ScaleTo(1, scaleDuration + 0.1f)).Append(Rect.ScaleTo(scaleFactor, scaleDuration + 0.1f));

    public void MovementAnimation(Action inArrived)
    {
        Host.Tweens.Kill(this);
        var start = Rect.Position;
        // Counters are at the top of the screen. On a short flight, a high arc would lead beyond its edge.
        var arc = MathF.Min(HighestArc, 0.25f * Vector2.Distance(start, targetPosition));
        Rect.ScaleTo(1, movementDuration);
        Host.Tweens.To(this, static () => 0, part => Rect.Position = Vector2.Lerp(start, targetPosition, part) + new Vector2(0, 4 * arc * part * (1 - part)), 1, movementDuration)
            .Ease(movementEase).OnComplete(inArrived);
    }

    public override void ReleaseReferences() { }
}
