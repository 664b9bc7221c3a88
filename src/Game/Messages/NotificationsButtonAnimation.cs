using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages;

/// <summary>A button that says how much news waits behind it. The number beats for a while when there is more.</summary>
public sealed class NotificationsButtonAnimation : SceneBehaviour
{
    const int Beats = 5;

    readonly Vector2 tweenValue = new(1.25f);
    Badge notificationBubble = null!;

    public float tweenDuration = 0.5f;
    public Button button = null!;

    /// <summary>Gives any button a number of its own.</summary>
    public static NotificationsButtonAnimation Of(Button inButton, Action inOnClick)
    {
        inButton.OnClick += inOnClick;
        return inButton.Object.Add(new NotificationsButtonAnimation { button = inButton, notificationBubble = inButton.Badge() });
    }

    /// <summary>The program speaks another language.</summary>
    public void Arrange() => notificationBubble.Arrange();

    public void SetNotifications(int inAmount)
    {
        var isMore = inAmount > notificationBubble.Count;
        notificationBubble.Count = Math.Max(0, inAmount);
        if (inAmount < 1) StopAnimation();
        else if (isMore) AnimateNotification();
    }

    // Only a few beats: without an end they would keep every screen from coming to rest.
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
