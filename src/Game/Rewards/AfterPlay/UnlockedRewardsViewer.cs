using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Ui;

namespace Norvel.Rewards.AfterPlay;

/// <summary>The treasures that are shown after an exercise: a banner, a row of treasures, and the counter that their rewards fly to.</summary>
public sealed class UnlockedRewardsViewer : TJBehaviour
{
    /// <summary>The number of treasures that are shown at once. Others appear when there is room.</summary>
    const int Shown = 3;

    readonly List<UnlockedRewardItem> rewardItems = [];
    bool isOpen;

    public Banner achievementsBanner = null!;
    public CustomGridLayout holder = null!;
    public RewardCoins rewardTarget = null!;
    public RewardAnimation rewardAnimation = null!;
    public EaseType tweenEase = EaseType.BackEaseOut;
    /// <summary>The length of the movements in seconds.</summary>
    public float tweenDuration = 0.4f;

    /// <summary>Raised when the first icon of a collected treasure has reached the counter.</summary>
    public event Action<UnlockedRewardItem>? OnCompletedCollection;

    /// <summary>The treasures, the newest one first.</summary>
    public IReadOnlyList<UnlockedRewardItem> RewardItems => rewardItems;
    public bool IsLastReward => rewardItems.Count < 2;

    static PoolSystem Pool => SceneBehaviour.Need<PoolSystem>();

    public UnlockedRewardItem AddChild(RewardModel inReward)
    {
        var item = Pool.Spawn<UnlockedRewardItem>(nameof(UnlockedRewardItem), holder.Object);
        item.BindData(inReward);
        item.Object.SiblingIndex = 0;
        rewardItems.Insert(0, item);
        return item;
    }

    public void UpdateLayout()
    {
        for (var i = 0; i < rewardItems.Count; i++) rewardItems[i].Object.Active = i < Shown;
        if (rewardItems.Count > 0) holder.UpdateLayout();
    }

    public void OpenViewer()
    {
        Host.Tweens.Kill(achievementsBanner.Rect);
        achievementsBanner.Rect.Scale = Vector2.Zero;
        achievementsBanner.Rect.ScaleTo(1, 0.8f).Ease(tweenEase);
        if (isOpen)
        {
            Slide();
            return;
        }
        isOpen = true;
        Rect.Scale = Vector2.Zero;
        Rect.ScaleTo(1, tweenDuration).Ease(tweenEase);
    }

    /// <summary>Lets the row of treasures slide in from the side where reading ends.</summary>
    public void Slide()
    {
        Host.Tweens.Kill(holder.Rect);
        holder.Rect.AnchoredPosition = holder.Rect.AnchoredPosition with { X = Reading.Program.Way * 550 };
        holder.Rect.MoveToX(0, tweenDuration);
    }

    /// <summary>Lets the counter show this type of reward.</summary>
    public void SetReward(RewardTypes inType) => rewardTarget.Initialize(inType);

    public void RewardsAnimation(UnlockedRewardItem inItem) =>
        rewardAnimation.Fly([inItem.Data.RewardType], inItem.AnimationStartPosition, _ => rewardTarget.Image.Rect.Position, _ =>
        {
            rewardTarget.RectTransform.ScaleTo(1.2f, 0.3f).Loop(2, true);
            rewardTarget.RefreshVisuals();
            OnCompletedCollection?.Invoke(inItem);
        });

    public void DisableAnimations() => rewardAnimation.Clear();

    public void HideReward(UnlockedRewardItem inCollectedReward)
    {
        if (!rewardItems.Remove(inCollectedReward)) return;
        inCollectedReward.RemoveEvents();
        inCollectedReward.AnimateButton(false);
        Pool.Despawn(inCollectedReward.Object);
        UpdateLayout();
    }

    public override void ReleaseReferences() => OnCompletedCollection = null;
}
