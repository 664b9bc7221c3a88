/*
 * Checks tweens and easing curves without real time passing. The tween tests start animations on a
 * Box in a GameHost, advance it by seconds with Step or by frames with Frames, and then read the
 * box and the callbacks heard so far. Steps add up within a test, so changing one shifts what the
 * later assertions see. The curve tests call Easing directly and need no host.
 */
using System.Numerics;
using Norvel.Engine;

namespace Norvel.Tests;

public class TweenTests
{
    static Box Box(GameHost inHost, string inName = "box") => inHost.Build(null, b => b.Add<Box>(inName).At(Anchor.Center));

    [Fact]
    public void ASequenceRunsInOrderAndRepeatsFromWhereItBegan()
    {
        using var host = new GameHost();
        var box = Box(host);
        var heard = new List<string>();
        // One cycle lasts 1 second: the move ends at 0.5 with the turn beside its first half, the
        // interval ends at 0.75 and the way back at 1.
        host.Tweens.Sequence(box)
            .Append(box.Rect.MoveToX(100, 0.5f).Ease(EaseType.Linear).OnComplete(() => heard.Add($"moved {box.Rect.AnchoredPosition.X}")))
            .Join(box.Rect.TurnTo(450, 0.25f).Ease(EaseType.Linear))
            .Interval(0.25f)
            .Call(() => heard.Add("call"))
            .Append(box.Rect.MoveToX(0, 0.25f))
            .Loop(2).OnCycle(() => heard.Add("cycle")).OnComplete(() => heard.Add("end"));
        host.Step(0.25f);
        Assert.Equal(50, box.Rect.AnchoredPosition.X, 2);
        // The turn has reached 450 degrees, which Angle reports as 450 - 360 = 90.
        Assert.Equal(90, box.Rect.Angle, 2);
        host.Step(0.4f);
        Assert.Equal(["moved 100"], heard);
        // The time becomes 1.25. The 0.25 seconds beyond the first cycle are carried into the
        // second, so the box is halfway to 100 again.
        host.Step(0.6f);
        Assert.Equal(["moved 100", "call", "cycle"], heard);
        Assert.Equal(50, box.Rect.AnchoredPosition.X, 2);
        host.Step(1);
        Assert.Equal(["moved 100", "call", "cycle", "moved 100", "call", "cycle", "end"], heard);
        Assert.Equal(0, box.Rect.AnchoredPosition.X);
        Assert.False(host.Tweens.IsMoving(box));
    }

    [Fact]
    public void AnEndlessPulseComesBackAndStopsWhenAskedTo()
    {
        using var host = new GameHost();
        var box = Box(host);
        var cycles = 0;
        var pulse = box.Rect.ScaleTo(2, 0.5f).Delay(1).Ease(EaseType.Linear).Loop(-1, true).OnCycle(() => cycles++);
        host.Step(0.9f);
        // The delay of 1 second still runs, so the tween must take its start value from here:
        // halfway to 2 it is 1.5 + 0.5 / 2 = 1.75.
        box.Rect.Scale = new Vector2(1.5f);
        host.Step(0.35f);
        Assert.Equal(1.75f, box.Rect.Scale.X, 3);
        host.Step(0.5f);
        Assert.Equal(1.75f, box.Rect.Scale.X, 3);
        // The way out and the way back count as one cycle each, which makes 2 after one full
        // pulse.
        host.Step(0.25f);
        Assert.Equal((2, 1.5f), (cycles, box.Rect.Scale.X));
        // Completing the pulse here leaves it at 1.5, where a way back ends, and does not jump to
        // 2.
        host.Tweens.Kill(box.Rect, true);
        host.Step(0.2f);
        Assert.Equal((false, 1.5f), (pulse.IsRunning, box.Rect.Scale.X));
    }

    [Fact]
    public void AKilledTweenMayCompleteButNeverForADestroyedTarget()
    {
        using var host = new GameHost();
        Box stopped = Box(host), finished = Box(host), gone = Box(host), pooled = Box(host);
        var heard = new List<string>();
        foreach (var (box, name) in new[] { (stopped, "stopped"), (finished, "finished"), (gone, "gone"), (pooled, "pooled") })
            box.Rect.MoveToX(10, 1).OnComplete(() => heard.Add(name));
        host.Step(0.1f);
        host.Tweens.Kill(stopped.Rect);
        host.Tweens.Kill(finished.Rect, true);
        host.Tweens.KillTree(pooled.Object);
        gone.Object.Destroy();
        host.Step(2);
        Assert.Equal(["finished"], heard);
        Assert.Equal(10, finished.Rect.AnchoredPosition.X);
        // Killed without completing, the box stays where the first 0.1 seconds brought it.
        Assert.InRange(stopped.Rect.AnchoredPosition.X, 0.1f, 5);
    }

    sealed class Presser : Component
    {
        /// <summary>
        /// The tween begins inside the step of 5 seconds. If that step counted for it, the scale
        /// would be 2 before anyone saw it move.
        /// </summary>
        protected internal override void OnStart() => Rect.ScaleTo(2, 0.1f);
    }

    [Fact]
    public void AnAnimationBegunAfterALongSleepIsSeenFromItsStart()
    {
        using var host = new GameHost();
        var box = Box(host);
        box.Object.Add<Presser>();
        host.Step(5);
        Assert.Equal(1, box.Rect.Scale.X);
        host.Step(0.05f);
        Assert.InRange(box.Rect.Scale.X, 1.1f, 1.9f);
    }

    [Fact]
    public void RunningTweensAllocateNothing()
    {
        using var host = new GameHost();
        for (var i = 0; i < 20; i++)
        {
            var box = Box(host);
            host.Tweens.Sequence(box).Append(box.Rect.MoveToX(100, 0.3f)).Join(box.FadeTo(0, 0.2f)).Loop(-1, true);
        }
        host.Frames(100);
        // The runtime may allocate memory once for itself. What the frames allocate appears in every round, so the minimum counts.
        var taken = Enumerable.Range(0, 5).Min(_ =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            host.Frames(100);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        });
        // A single object of 24 bytes per frame would make 2400 bytes in 100 frames and fail.
        Assert.InRange(taken, 0, 1000);
    }

    [Fact]
    public void EveryCurveLeadsFromStartToEnd()
    {
        foreach (var type in Enum.GetValues<EaseType>())
        {
            var ease = Easing.GetEase(type);
            Assert.Equal(type.ToString(), ease.Method.Name);
            // The arguments are time, start, change and duration, so a curve leads from 5 to 5 +
            // 10 = 15. A duration of 0 must give the end exactly, without dividing by zero.
            Assert.True(MathF.Abs(ease(0, 5, 10, 2) - 5) < 1e-4f && MathF.Abs(ease(2, 5, 10, 2) - 15) < 1e-4f && ease(0, 5, 10, 0) == 15, $"{type}");
        }
        // A value outside the enum falls back to the straight line.
        Assert.Equal(0.3f, Easing.GetEase((EaseType)(-1))(0.3f, 0, 1, 1));
    }

    // The expected values were computed from the published equations, not with this code.
    [Theory]
    [InlineData(EaseType.QuadEaseIn, 0.0625f)]
    [InlineData(EaseType.CubicEaseOut, 0.578125f)]
    [InlineData(EaseType.QuadEaseOutIn, 0.375f)]
    [InlineData(EaseType.SineEaseInOut, 0.146447f)]
    [InlineData(EaseType.ExpoEaseOut, 0.823223f)]
    [InlineData(EaseType.CircEaseIn, 0.0317542f)]
    [InlineData(EaseType.BackEaseIn, -0.0641366f)]
    [InlineData(EaseType.BackEaseInOut, -0.0996818f)]
    [InlineData(EaseType.BounceEaseOut, 0.472656f)]
    [InlineData(EaseType.ElasticEaseOut, 0.911612f)]
    [InlineData(EaseType.ElasticEaseInOut, 0.0119697f)]
    public void CurvesHaveTheirPublishedShape(EaseType inType, float inAQuarter) => Assert.Equal(inAQuarter, Easing.Shape(inType, 0.25f), 4);
}
