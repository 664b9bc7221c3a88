/*
 * Builds five hidden pictures once and reuses them for each flight. Fly starts one tween per
 * picture, each a little later than the one before, and Place turns the tween's progress into a
 * position and a scale. Clear ends a flight early and hides the pictures.
 */
using System.Numerics;

namespace Norvel.Ui;

/// <summary>A handful of coins or treats that fly in an arc, one after the other.</summary>
public sealed class FlyingRewards : Component
{
    const int Count = 5;
    const float FlySeconds = 0.6f, Apart = 0.08f;

    readonly List<Image> flying = [];

    /// <summary>Put it in last: they fly over everything.</summary>
    public static FlyingRewards Build(Builder inScreen)
    {
        var rewards = inScreen.Add<FlyingRewards>("Flying").Size(0, 0);
        for (var i = 0; i < Count; i++) rewards.flying.Add(rewards.Inside().Image("Reward").Size(80, 80).Untouchable().Hidden());
        return rewards;
    }

    /// <param name="inLanded">The first one is there.</param>
    public void Fly(Picture? inPicture, Vector2 inFrom, RectTransform inTo, Action inLanded)
    {
        for (var i = 0; i < flying.Count; i++)
        {
            var picture = flying[i];
            picture.Picture = inPicture;
            picture.Rect.Position = inFrom;
            picture.Object.Active = true;
            var isFirst = i == 0;
            // The target's position is read again at each step, so the pictures follow a target
            // that moves, while the start stays fixed. The last picture waits 4 * 0.08 = 0.32
            // seconds.
            Host.Tweens.To(picture, static () => 0, part => Place(picture.Rect, inFrom, inTo.Position, part), 1, FlySeconds)
                .Delay(i * Apart).Ease(EaseType.SineEaseInOut).OnComplete(() =>
                {
                    picture.Object.Active = false;
                    if (isFirst) inLanded();
                });
        }
    }

    // In an arc, growing smaller.
    static void Place(RectTransform inPicture, Vector2 inFrom, Vector2 inTo, float inPart)
    {
        // The added height is 0 at both ends and 160 halfway, as 4 * 0.5 * 0.5 = 1. The scale
        // falls from 1.1 to 0.6.
        inPicture.Position = Vector2.Lerp(inFrom, inTo, inPart) + new Vector2(0, 160 * 4 * inPart * (1 - inPart));
        inPicture.Scale = new Vector2(1.1f - 0.5f * inPart);
    }

    public void Clear()
    {
        foreach (var picture in flying)
        {
            Host.Tweens.Kill(picture);
            picture.Object.Active = false;
        }
    }
}
