namespace Norvel.Engine;

/// <summary>
/// Runs tweens and callbacks one after the other or at the same time, and can repeat them as a whole. It starts by itself like any other tween.
/// </summary>
public sealed class TweenSequence : Tween
{
    readonly record struct Item(float Start, Tween? Tween, Action? Call);

    readonly List<Item> items = [];
    float lastStart, position = -1;

    internal TweenSequence() => Ease(EaseType.Linear);

    /// <summary>Adds a tween that starts after everything that was added so far.</summary>
    public TweenSequence Append(Tween inTween) => Insert(Length, inTween);
    /// <summary>Adds a tween that starts together with the one that was added last.</summary>
    public TweenSequence Join(Tween inTween) => Insert(lastStart, inTween);

    public TweenSequence Interval(float inSeconds)
    {
        lastStart = Length;
        Length += inSeconds;
        return this;
    }

    public TweenSequence Call(Action inCall)
    {
        Put(new Item(lastStart = Length, null, inCall));
        return this;
    }

    TweenSequence Insert(float inStart, Tween inTween)
    {
        if (!float.IsFinite(inTween.WholeLength)) throw new ArgumentException("A tween that repeats for ever cannot be part of a sequence: nothing could follow it");
        inTween.InSequence = true;
        lastStart = inStart;
        Length = MathF.Max(Length, inStart + inTween.WholeLength);
        Put(new Item(inStart, inTween, null));
        return this;
    }

    void Put(Item inItem)
    {
        var index = items.Count;
        while (index > 0 && items[index - 1].Start > inItem.Start) index--;
        items.Insert(index, inItem);
    }

    protected override void Show(float inPart)
    {
        var now = inPart * Length;
        var before = position;
        position = now;
        if (now >= before)
        {
            for (var i = 0; i < items.Count && items[i].Start <= now && IsRunning; i++)
            {
                var (start, tween, call) = items[i];
                if (call != null && start > before) Host.Guard(call);
                // A tween that ended in an earlier step is skipped, because other code may have changed its value since.
                if (tween != null && start + tween.WholeLength >= before && tween.IsRunning) tween.SeekForward(now - start);
            }
            return;
        }
        for (var i = items.Count - 1; i >= 0 && IsRunning; i--)
        {
            var (start, tween, call) = items[i];
            if (start > before) continue;
            if (call != null && start >= now && start < before) Host.Guard(call);
            if (tween != null && start + tween.WholeLength >= now && tween.IsRunning) tween.Seek(now - start);
        }
    }

    protected override void Restart()
    {
        for (var i = items.Count - 1; i >= 0; i--) items[i].Tween?.Rewind();
        position = -1;
    }
}
