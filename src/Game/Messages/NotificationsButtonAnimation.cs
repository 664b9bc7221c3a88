using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages;

/// <summary>A button with the number of unread messages. The number pulses for a while when it grows.</summary>
public sealed class NotificationsButtonAnimation : SceneBehaviour
{
    const int Beats = 5;

    readonly Vector2 tweenValue = new(1.25f);
    Badge notificationBubble = null!;

    public float tweenDuration = 0.5f;
    public Button button = null!;

    /// <summary>Adds a number to any button.</summary>
    public static NotificationsButtonAnimation Of(Button inButton, Action inOnClick)
    {
        inButton.OnClick += inOnClick;
        return inButton.Object.Add(new NotificationsButtonAnimation { button = inButton, notificationBubble = inButton.Badge() });
    }

    public void SetNotifications(int inAmount)
    {
        var isMore = inAmount > notificationBubble.Count;
        notificationBubble.Count = Math.Max(0, inAmount);
        if (inAmount < 1) StopAnimation();
        else if (isMore) AnimateNotification();
    }

    // The number of pulses is limited, because an endless animation would keep every screen redrawing.
    void AnimateNotification()
    {
        StopAnimation();
        notificationBubble.Rect.ScaleTo(tweenValue, tweenDuration).Loop(2 * Beats, true);
    }

    void StopAnimation()
    {
        Host.Tweens.Kill(notificationBubble.Rect);
        notificationBubble.Rect.Scale = Vector2.One;
    }

    public override void ReleaseReferences() { }
}
