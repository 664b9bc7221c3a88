using System.Collections;
using System.Numerics;
using Norvel.App;

namespace Norvel.Pupil.Counters;

/// <summary>Reward icons that pop up around a point of the screen and then fly to a counter, one after the other.</summary>
public sealed class RewardAnimation : Component
{
    readonly List<RewardObject> flying = [];

    public int rewardsNumber = 5, rewardsPerLine = 3;
    /// <summary>The distance from one icon to the next, as a fraction of the icon's size.</summary>
    public Vector2 offsetScale = new(0.7f, 0.7f);

    /// <summary>Must be added to the screen last, so that the icons fly above everything else.</summary>
    public static RewardAnimation Build(Builder inScreen) => inScreen.Add<RewardAnimation>("Flying").Size(0, 0);

    /// <summary>Lets icons fly from a point to their counters.</summary>
    /// <param name="inTypes">The types of reward. Each icon shows one of them, chosen at random.</param>
    /// <param name="inTarget">Returns the position of the counter for a type.</param>
    /// <param name="inLanded">Called once, when the first icon has arrived, with the type of that icon.</param>
    public void Fly(IReadOnlyList<RewardTypes> inTypes, Vector2 inFrom, Func<RewardTypes, Vector2> inTarget, Action<RewardTypes> inLanded)
    {
        var pool = SceneBehaviour.Need<PoolSystem>();
        var icons = new List<RewardObject>();
        for (var i = 0; i < rewardsNumber; i++)
        {
            var icon = pool.Spawn<RewardObject>(nameof(RewardObject), Object);
            var type = inTypes[Host.Whim.Next(inTypes.Count)];
            icon.Initialize(type, inTarget(type));
            icon.RectTransform.Scale = Vector2.Zero;
            icons.Add(icon);
        }
        flying.AddRange(icons);
        InitializeAnimation(icons, inFrom, (index, icon) =>
        {
            Land(icon);
            if (index == 0) inLanded(icon.RewardType);
        });
    }

    void Land(RewardObject inIcon)
    {
        flying.Remove(inIcon);
        Host.Tweens.KillTree(inIcon.Object);
        SceneBehaviour.Need<PoolSystem>().Despawn(inIcon.Object);
    }

    /// <summary>Removes all flying icons. Their callbacks aren't called any more.</summary>
    public void Clear()
    {
        StopAllRoutines();
        foreach (var icon in flying.ToArray()) Land(icon);
    }

    /// <param name="inArrived">Called when an icon has arrived, with its index in the list.</param>
    public void InitializeAnimation(List<RewardObject> inRewards, Vector2 inOrigin, Action<int, RewardObject> inArrived)
    {
        if (inRewards.Count > 0) StartRoutine(Play(inRewards, GetPositions(inOrigin, inRewards[0].RectTransform.SizeDelta * offsetScale), inArrived));
    }

    static IEnumerator Play(List<RewardObject> inRewards, List<Vector2> inPlaces, Action<int, RewardObject> inArrived)
    {
        var first = inRewards[0];
        for (var i = 0; i < inRewards.Count; i++)
        {
            inRewards[i].RectTransform.Position = inPlaces[i];
            inRewards[i].ShowUpAnimation();
            yield return Wait.Seconds(0.45f * first.scaleDuration);
        }
        for (var i = 0; i < inRewards.Count; i++)
        {
            var (index, reward) = (i, inRewards[i]);
            reward.MovementAnimation(() => inArrived(index, reward));
            yield return Wait.Seconds(0.2f * first.movementDuration);
        }
    }

    /// <summary>
    /// Returns the positions of the icons, in rows that begin one step above the origin. Every second row begins one step further to the left.
    /// </summary>
    internal List<Vector2> GetPositions(Vector2 inOrigin, Vector2 inStep)
    {
        var places = new List<Vector2>();
        for (var i = 0; i < rewardsNumber; i++)
        {
            var (row, column) = Math.DivRem(i, rewardsPerLine);
            places.Add(inOrigin + inStep * new Vector2(column - row % 2, 1 - row));
        }
        return places;
    }
}
