using System.Numerics;

namespace Norvel.Engine;

/// <summary>
/// Creates tweens and advances them once per frame, in the order of their creation. If two of them change the same value, the later one wins.
/// </summary>
public sealed class Tweens
{
    const float DecorationStep = 1 / 8f;

    readonly GameHost host;
    readonly List<Tween> running = [];

    internal Tweens(GameHost inHost) => host = inHost;

    public Tween To(object? inTarget, Func<float> inRead, Action<float> inWrite, float inTo, float inSeconds) =>
        Start(new ValueTween<float>(inRead, inWrite, _ => inTo, inSeconds, float.Lerp) { Target = inTarget });

    public Tween To(object? inTarget, Func<Vector2> inRead, Action<Vector2> inWrite, Vector2 inTo, float inSeconds) =>
        Start(new ValueTween<Vector2>(inRead, inWrite, _ => inTo, inSeconds, Vector2.Lerp) { Target = inTarget });

    public Tween To(object? inTarget, Func<Vector4> inRead, Action<Vector4> inWrite, Vector4 inTo, float inSeconds) =>
        Start(new ValueTween<Vector4>(inRead, inWrite, _ => inTo, inSeconds, Vector4.Lerp) { Target = inTarget });

    /// <summary>Changes a value by an amount, from what it is at the start.</summary>
    public Tween By(object? inTarget, Func<float> inRead, Action<float> inWrite, float inBy, float inSeconds) =>
        Start(new ValueTween<float>(inRead, inWrite, from => from + inBy, inSeconds, float.Lerp) { Target = inTarget });

    public TweenSequence Sequence(object? inTarget = null) => Start(new TweenSequence { Target = inTarget });

    /// <summary>Calls a function once after a delay. Unlike a routine, it also runs when its target was deactivated meanwhile.</summary>
    public Tween After(object? inTarget, float inSeconds, Action inCall) => Sequence(inTarget).Interval(inSeconds).OnComplete(inCall);

    T Start<T>(T inTween) where T : Tween
    {
        inTween.Host = host;
        inTween.MadeInFrame = host.Clock.Frame;
        running.Add(inTween);
        if (running.Count == 1) host.OnAnimate += Advance;
        return inTween;
    }

    void Advance(float inSeconds)
    {
        var count = running.Count;
        for (var i = 0; i < count; i++)
        {
            var tween = running[i];
            // A tween isn't advanced in its first frame: inSeconds passed before it was created, and can be many if the window has slept.
            if (!tween.IsRunning || tween.InSequence || tween.MadeInFrame == host.Clock.Frame) continue;
            if (tween.IsPaused) continue;
            tween.Saved += inSeconds;
            if (tween.IsDecoration && host.HasNoGraphicsCard && tween.Saved < DecorationStep) continue;
            var step = tween.Saved;
            tween.Saved = 0;
            try { tween.Advance(step); }
            catch (Exception error)
            {
                // The tween would fail again in every frame, so it ends here.
                tween.IsRunning = false;
                host.Log.Exception(error);
            }
        }
        running.RemoveAll(static t => !t.IsRunning || t.InSequence);
        if (running.Count == 0) host.OnAnimate -= Advance;
    }

    /// <summary>Calls <see cref="Tween.Kill"/> for all tweens of a target.</summary>
    public void Kill(object inTarget, bool inComplete = false)
    {
        for (var i = running.Count - 1; i >= 0; i--)
            if (i < running.Count && ReferenceEquals(running[i].Target, inTarget)) running[i].Kill(inComplete);
    }

    /// <summary>Stops all tweens of this object and those below it, without callbacks. For objects that return to a pool.</summary>
    public void KillTree(SceneObject inTop)
    {
        foreach (var tween in running)
            if (ObjectOf(tween.Target)?.IsWithin(inTop) == true) tween.Kill();
    }

    public bool IsMoving(object inTarget) => running.Exists(t => t.IsRunning && !t.InSequence && ReferenceEquals(t.Target, inTarget));

    static SceneObject? ObjectOf(object? inTarget) => inTarget switch
    {
        SceneObject target => target,
        RectTransform rect => rect.Object,
        Component component => component.Object,
        _ => null,
    };

    internal static bool IsGone(object? inTarget) => inTarget is IMortal { IsDestroyed: true };

    /// <summary>Seconds until the next delayed tween starts. The host sleeps no longer than that.</summary>
    internal float SecondsToNextStart
    {
        get
        {
            var least = float.PositiveInfinity;
            foreach (var tween in running) least = MathF.Min(least, tween.SecondsToStart);
            return least;
        }
    }
}
