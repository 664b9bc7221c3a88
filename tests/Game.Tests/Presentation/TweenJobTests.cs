using System.Numerics;
using Norvel.Engine;
using Norvel.Presentation.Tweens;

namespace Norvel.Tests;

public class TweenJobTests
{
    readonly GameHost host = new();

    Box Box() => host.Build(null, static b => b.Add<Box>("box").At(Anchor.Center));

    [Fact]
    public void AJobReportsItsProgressAndCanRewind()
    {
        var rect = Box().Rect;
        var heard = new List<string>();
        var job = rect.TweenAnchorPosition(new Vector2(100, 0), 1)
            .OnUpdate(data => heard.Add($"{data.normalizedTime:0.##} {data.timeRemaining:0.##}"))
            .OnRewind(() => heard.Add("turn"))
            .OnComplete(() => heard.Add("end"));
        // The animation begins at the position that the object has when Play is called.
        rect.AnchoredPosition = new Vector2(20, 5);
        job.Play(true);
        host.Step(0.5f);
        Assert.Equal(new Vector2(60, 2.5f), rect.AnchoredPosition);
        host.Step(0.75f);
        Assert.Equal(new Vector2(100, 0), rect.AnchoredPosition);
        host.Step(1);
        Assert.Equal(new Vector2(20, 5), rect.AnchoredPosition);
        host.Step(1);
        Assert.Equal(["0.5 0.5", "1.25 0", "turn", "1 0", "end"], heard);
    }

    [Fact]
    public void AFinishedJobServesTheNextAnimationAndOnlyOne()
    {
        var box = Box();
        var heard = new List<string>();
        ITweenJob? next = null;
        var first = box.Rect.TweenScale(new Vector2(2), 0.5f);
        first.OnComplete(() => next = box.Rect.TweenSize(new Vector2(50), 0.5f).OnComplete(() => heard.Add("second")).Play())
            .OnComplete(() => heard.Add("first")).Play();
        host.Step(0.5f);
        Assert.Same(first, next);
        Assert.Equal(["first"], heard);
        host.Step(0.5f);
        Assert.Equal(["first", "second"], heard);
        Assert.Equal(new Vector2(50), box.Rect.Size);
        // A reference that is kept after the animation has ended can't damage the pool.
        first.Kill();
        Assert.NotSame(box.Rect.TweenScale(Vector2.One, 1), box.Rect.TweenScale(Vector2.One, 1));
    }

    [Fact]
    public void AJobKilledByItsListenerLeavesTheNextOneAlone()
    {
        var box = Box();
        var job = box.Rect.TweenScale(new Vector2(2), 0.5f);
        var isEarly = false;
        job.OnUpdate(_ =>
        {
            job.Kill();
            box.Rect.TweenSize(new Vector2(10), 1).OnComplete(() => isEarly = true).Play();
        }).Play();
        host.Step(0.5f);
        Assert.False(isEarly);
        host.Step(0.5f);
        Assert.Equal(new Vector2(55), box.Rect.Size);
    }

    [Fact]
    public void NoCallbackRunsWhenTheTargetIsDestroyedOrPooled()
    {
        Box gone = Box(), pooled = Box(), stopped = Box();
        var child = host.Build(pooled.Object, static b => b.Add<CanvasGroup>("child"));
        var heard = new List<string>();
        gone.TweenOpacity(0, 1).OnComplete(() => heard.Add("gone")).Play();
        child.TweenOpacity(0, 1).OnComplete(() => heard.Add("pooled")).OnKill(() => heard.Add("pooled")).Play();
        stopped.TweenOpacity(0, 1).OnComplete(() => heard.Add("stopped")).OnKill(() => heard.Add("killed")).Play().Kill();
        host.Step(0.5f);
        gone.Object.Destroy();
        host.Tweens.KillTree(pooled.Object);
        host.Step(1);
        Assert.Equal(["killed"], heard);
        Assert.Equal((0.5f, 1f), (child.Alpha, stopped.GetAlpha()));
    }

    [Fact]
    public void APausedJobSurvivesTheEndOfOtherAnimations()
    {
        var rect = Box().Rect;
        var heard = new List<string>();
        var job = rect.TweenAnchorPosition(new Vector2(100, 0), 1).OnComplete(() => heard.Add("end")).Play();
        rect.MoveToY(100, 1);
        host.Step(0.25f);
        job.Pause();
        host.Tweens.Kill(rect);
        host.Step(5);
        Assert.Equal(25, rect.AnchoredPosition.X);
        job.Resume();
        job.SetDuration(0.5f);
        host.Step(0.125f);
        Assert.Equal(75, rect.AnchoredPosition.X);
        host.Step(0.125f);
        Assert.Equal((100, "end"), (rect.AnchoredPosition.X, Assert.Single(heard)));
    }

    [Fact]
    public void AnAnimationOfAnObjectStartsTheNextOne()
    {
        var (first, second) = (Box().Object.Add<TweenJob>(), Box().Object.Add<TweenJob>());
        foreach (var job in (TweenJob[])[first, second])
        {
            job.targetVector3 = new Vector3(2);
            job.SetupTween("Scale");
        }
        first.nextJob = second;
        var isNextPlaying = false;
        first.onComplete += () => isNextPlaying = second.IsPlaying;
        first.Play();
        host.Step(1);
        Assert.True(isNextPlaying);
        host.Step(1);
        Assert.Equal(new Vector2(2), second.Rect.Scale);
    }

    [Fact]
    public void AnAnimationWithoutDurationIsThereAtOnce()
    {
        var box = Box();
        box.Rect.TweenScale(new Vector3(3), 0).Play();
        host.Step(0);
        Assert.Equal(new Vector2(3), box.Rect.Scale);
    }

    [Fact]
    public void ASequenceGoesThereAndBackAndRepeats()
    {
        var box = Box();
        var heard = new List<string>();
        var sequence = TJSystem.Sequence(SequenceType.Iteration);
        foreach (var (x, name) in new[] { (10, "a"), (20, "b"), (30, "c") })
            sequence.Append(box.Rect.TweenAnchorPosition(new Vector2(x, 0), 1).OnPlay(() => heard.Add(name)));
        sequence.SetDuration(1.5f).Rewind().SetLoop(2).OnComplete(() => heard.Add("end")).Play();
        for (var i = 0; i < 5; i++) host.Step(0.5f);
        Assert.Equal(10, box.Rect.AnchoredPosition.X);
        for (var i = 0; i < 10; i++) host.Step(0.5f);
        Assert.Equal("a b c c b a a b c c b a end", string.Join(' ', heard));
        Assert.Equal(0, box.Rect.AnchoredPosition.X);

        var both = TJSystem.Sequence(SequenceType.Parallel).Append(box.Rect.TweenScale(new Vector2(3), 1)).Append(box.Rect.TweenSize(new Vector2(50), 0.5f))
            .OnUpdate(data => heard.Add($"{data.normalizedTime} {data.timeRemaining}")).OnComplete(() => heard.Add("both"));
        heard.Clear();
        both.Play();
        host.Step(0.5f);
        both.Pause();
        host.Step(5);
        both.Play();
        Assert.Equal((new Vector2(2), new Vector2(50)), (box.Rect.Scale, box.Rect.Size));
        host.Step(0.5f);
        Assert.Equal(["0.5 0.5", "1 0", "both"], heard);

        var isOver = false;
        TJSystem.Sequence(SequenceType.Iteration).SetLoop(0).OnComplete(() => isOver = true).Play();
        Assert.True(isOver);
    }
}
