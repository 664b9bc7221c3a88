/*
 * Shows a bubble whose dots swing in turn: Build leaves it hidden, MoveUpAnimationGroup shows it
 * and starts a looping tween per dot, and DisableAnimation ends them.
 */
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Messages.Chat;

/// <summary>Three dots that move while support is typing.</summary>
public sealed class ChatAnimationsBall : TJBehaviour, IChatLine
{
    const float MoveUpY = 10, TweenDuration = 0.5f;

    readonly List<Box> balls = [];

    public static ChatAnimationsBall Build(Builder inInside)
    {
        var bubble = inInside.Box("Typing", Look.Paper, 36).Size(176, 80).Untouchable().Hidden();
        var dots = bubble.Object.Add<ChatAnimationsBall>();
        for (var i = -1; i <= 1; i++) dots.balls.Add(bubble.Inside().Box("Dot", Look.Lagoon, 11).Size(22, 22).At(Anchor.Center, 44 * i).Untouchable());
        return dots;
    }

    public void MoveUpAnimationGroup()
    {
        // An active bubble is already moving; a second call would put further tweens on the same
        // dots.
        if (Object.Active) return;
        Object.Active = true;
        // The outer dots, 0 and 2, start towards 10 and the middle one towards -10.
        for (var i = 0; i < balls.Count; i++)
            balls[i].Rect.MoveToY(i % 2 == 0 ? MoveUpY : -MoveUpY, TweenDuration).Ease(EaseType.BackEaseInOut).Loop(inYoyo: true);
    }

    public void DisableAnimation()
    {
        foreach (var ball in balls)
        {
            // The tween must end before the reset, or it would move the dot away from 0 again.
            Host.Tweens.Kill(ball.Rect);
            ball.Rect.AnchoredPosition = ball.Rect.AnchoredPosition with { Y = 0 };
        }
        Object.Active = false;
    }

    public override void ReleaseReferences() { }
}
