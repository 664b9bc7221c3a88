using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Pupil.Counters;

/// <summary>A counter that collected rewards fly to. It grows for a moment when the first one arrives.</summary>
public sealed class MainReward : TJBehaviour
{
    Image mainIcon = null!;

    public RewardTypes RewardType { get; private set; }
    public RectTransform RectTransform => Rect;
    public Vector2 IconPosition => mainIcon.Rect.Position;

    public static MainReward Of(Counter inCounter, RewardTypes inType) => inCounter.Object.Add(new MainReward { mainIcon = inCounter.Picture, RewardType = inType });

    public void TweenAnimation()
    {
        Host.Tweens.Kill(Rect);
        Rect.Scale = Vector2.One;
        Host.Tweens.Sequence(Rect).Append(Rect.ScaleTo(new Vector2(1.1f, 1.25f), 0.5f)).Append(Rect.ScaleTo(1, 0.1f));
    }

    public override void ReleaseReferences() { }
}
