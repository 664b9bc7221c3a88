/*
 * Shows the amount of one type of reward beside its picture. Initialize sets the type and draws
 * it; after that the number changes only when RefreshVisuals reads the player's achievements
 * again.
 */
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Rewards;

/// <summary>A counter that shows how much the pupil has of one type of reward.</summary>
public sealed class RewardCoins : TJBehaviour
{
    Counter counter = null!;
    RewardTypes currentRewardType;

    public RectTransform RectTransform => Rect;
    public Image Image => counter.Picture;

    internal static RewardCoins Build(Builder inInside, string inName)
    {
        var counter = inInside.Counter(inName, PlayerParameters.RewardPictures[RewardTypes.Coins]);
        return counter.Object.Add(new RewardCoins { counter = counter });
    }

    public void Initialize(RewardTypes inType)
    {
        currentRewardType = inType;
        // A type without a picture in the map keeps the one shown before.
        if (Application.Parameters.player.RewardsMap.TryGetValue(inType, out var icon)) counter.Picture.Picture = icon;
        RefreshVisuals();
    }

    public void RefreshVisuals()
    {
        // When the achievements are missing or have no count for this type, the last amount stays.
        if (Application.GetPlayerModel()?.achievements is { } owned) counter.Amount = owned.CountOf(currentRewardType) ?? counter.Amount;
    }

    public override void ReleaseReferences() { }
}
