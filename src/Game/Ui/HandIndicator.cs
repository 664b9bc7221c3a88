using System.Numerics;
using Norvel.App;

namespace Norvel.Ui;

/// <summary>A position on the screen that the hand moves to, with callbacks for the start of the movement and for the tap at its end.</summary>
public struct HandPosition(Vector2 inPosition, Action? onComplete = null, Action? onStart = null)
{
    public Vector2 position = inPosition;

    public event Action? OnReach = onComplete;
    public event Action? OnBegin = onStart;

    public readonly void OnStart() => OnBegin?.Invoke();
    public readonly void OnComplete() => OnReach?.Invoke();
}

/// <summary>A hand that points at something: it moves back and forth beside an object, or shows along a path how a task is done.</summary>
public sealed partial class HandIndicator : SceneBehaviour
{
    Tween? handTween;
    TweenSequence? handAnimationSequence;
    Func<List<HandPosition>>? places;
    Vector2 origin;
    bool isAnimating;

    /// <summary>The moving part. Its pivot is the fingertip.</summary>
    public RectTransform hand = null!;
    public float distance = 20, animationSpeed = 0.5f, movementDuration = 1.35f, scaleDuration = 0.25f, scaleFactor = 0.8f;
    public EaseType animationEase = EaseType.SineEaseInOut;

    public float MovementDuration { get => movementDuration; set => movementDuration = value; }
    public RectTransform RectTransform => Rect;

    public void Initialize(bool setActiveTrue) => Object.Active = setActiveTrue;

    public void AnimateHand() => Bob(Vector2.UnitY);
    public void AnimateHandHorizontally(bool isRight) => Bob(isRight ? Vector2.UnitX : -Vector2.UnitX);

    void Bob(Vector2 inDirection)
    {
        if (isAnimating) return;
        ResetHandPosition();
        handTween = hand.MoveTo(inDirection * distance, animationSpeed).Ease(animationEase).Loop(-1, true).OnStart(() =>
        {
            isAnimating = true;
            Object.Active = true;
        });
    }

    /// <summary>
    /// Moves the hand along positions that are calculated again when the window changes its size, because the objects there may not move together.
    /// </summary>
    public void MoveTo(Func<List<HandPosition>> inPlaces)
    {
        StopAnimation(true);
        places = inPlaces;
        MoveTo(places(), true);
    }

    protected override void OnEnabled() => Host.Display.OnResized += BeginAnew;
    protected override void OnDisabled() => Host.Display.OnResized -= BeginAnew;

    // Waits until all objects are in their new positions.
    void BeginAnew()
    {
        CancelCall(nameof(BeginAnew));
        CallLater(nameof(BeginAnew), () =>
        {
            if (places != null) MoveTo(places);
        }, 0.1f);
    }

    /// <summary>Moves the hand from position to position and taps at each, again and again until it is stopped.</summary>
    public void MoveTo(List<HandPosition> positions, bool clickAfterEachPosition)
    {
        origin = Rect.Position;
        Walk(positions, clickAfterEachPosition);
    }

    void Walk(List<HandPosition> positions, bool clickAfterEachPosition)
    {
        if (positions.Count == 0) return;
        Object.Active = true;
        var path = handAnimationSequence = Host.Tweens.Sequence(this);
        foreach (var place in positions)
        {
            path.Append(MoveHand(place.position).OnStart(place.OnStart));
            path.Append(ScaleHand(scaleFactor, clickAfterEachPosition ? place.OnComplete : null));
        }
        path.OnComplete(() =>
        {
            if (handAnimationSequence == path) Walk(positions, true);
        });
    }

    Vector2 Drift => Rect.Position - origin;

    public Tween MoveHand(Vector2 position, Action? onComplete = null)
    {
        // When the window changes its size, the hand moves with the object that it belongs to.
        var move = Host.Tweens.To(hand, () => hand.Position - Drift, value => hand.Position = value + Drift, position, movementDuration).Ease(EaseType.SineEaseInOut);
        return onComplete == null ? move : move.OnComplete(onComplete);
    }

    public Tween ScaleHand(float factor, Action? onComplete = null) => hand.ScaleTo(factor, scaleDuration).OnComplete(() =>
    {
        hand.Scale = Vector2.One;
        onComplete?.Invoke();
    });

    /// <param name="killAnimationOnly">Whether only the animation stops, and the hand stays visible where it is.</param>
    public void StopAnimation(bool killAnimationOnly)
    {
        isAnimating = false;
        places = null;
        handTween?.Kill();
        handTween = null;
        var path = handAnimationSequence;
        handAnimationSequence = null;
        path?.Kill();
        Host.Tweens.Kill(hand);
        hand.Scale = Vector2.One;
        if (killAnimationOnly) return;
        hand.Position = Host.Display.ScreenSize / 2;
        Object.Active = false;
    }

    public void ResetHandPosition() => hand.AnchoredPosition = Vector2.Zero;

    public override void ReleaseReferences()
    {
        handTween?.Kill();
        handAnimationSequence?.Kill();
        handTween = null;
        handAnimationSequence = null;
        places = null;
    }
}
