/*
 * Drives a GameHost by hand and checks the order in which scenes, components, asset loads,
 * routines and delayed calls take effect. Each test creates its own host and disposes it at the
 * end, then moves it on with Frames, Pass or Step, since work that was asked for is carried out as
 * the host advances. Callbacks append to a list or raise a counter that belongs to the test. Most
 * checks compare the whole list, so a missing, extra or misplaced event fails them.
 */
using System.Collections;
using Norvel.Engine;

namespace Norvel.Tests;

public class SceneTests
{
    sealed class Probe : Component
    {
        /// <summary>
        /// Has to be set in the object initializer: OnCreated already writes to it, and without a
        /// list that would fail.
        /// </summary>
        public List<string> Heard = null!;
        public Action<Probe>? AtStart;
        protected internal override void OnCreated() => Heard.Add($"{Name} created");
        /// <summary>
        /// The line is written before AtStart runs, so a start is on record even if the callback
        /// throws.
        /// </summary>
        protected internal override void OnStart() { Heard.Add($"{Name} start"); AtStart?.Invoke(this); }
        protected internal override void OnUpdate() => Heard.Add($"{Name} update");
        protected internal override void OnDestroyed() => Heard.Add($"{Name} gone");
    }

    [Fact]
    public void ASceneChangeRunsInOrderAndPermanentObjectsStay()
    {
        using var host = new GameHost();
        var heard = new List<string>();
        // Returns the probe so that the caller can nest another one inside it or set AtStart.
        // Setting it that late still works, because OnStart runs after the whole scene has been
        // built.
        Probe Put(Builder b, string name) => b.Child(name).Add(new Probe { Heard = heard });
        host.Assets.AddScene("one", b =>
        {
            var parent = Put(b, "parent");
            Put(parent.Inside(), "child");
            Put(b, "kept").AtStart = static p => p.Object.SurviveSceneChanges();
        });
        host.Assets.AddScene("two", b => Put(b, "next"));
        host.Assets.LoadScene("one");
        host.Frames(2);
        Assert.Equal(["parent created", "child created", "kept created", "parent start", "child start", "kept start", "parent update", "child update", "kept update"], heard);
        heard.Clear();
        // The load does not complete within the call, so a handler that is attached afterwards
        // still hears it.
        host.Assets.LoadScene("two").Operation.OnCompleted += o => heard.Add($"loaded {o.Result!.Name}");
        host.Frames(2);
        // The old scene gets one more update before it goes. The probe named kept has no "gone"
        // line and is updated again beside the new one, and the load reports its end after the
        // start of the new objects but before their first update.
        Assert.Equal(["parent update", "child update", "kept update", "parent gone", "child gone", "next created", "next start", "loaded two", "kept update", "next update"], heard);
    }

    [Fact]
    public void AHeldSceneWaitsAndAFailedOneSaysWhy()
    {
        using var host = new GameHost();
        host.Assets.AddScene("held", static b => b.Child("root"));
        var load = host.Assets.LoadScene("held", true);
        host.Frames(3);
        // With true as the second argument the load becomes ready but does not take over, however
        // many frames pass, until Activate is called and another frame has run.
        Assert.True(load.IsReady);
        Assert.NotEqual("held", host.Scenes.Active.Name);
        load.Activate();
        host.Frames();
        Assert.Equal("held", host.Scenes.Active.Name);
        var missing = host.Assets.LoadScene("nowhere").Operation;
        host.Frames();
        Assert.Equal(AssetStatus.Failed, missing.Status);
        Assert.Contains("nowhere", missing.Error);
        host.Assets.AddScene("broken", static _ => throw new InvalidOperationException("half built"));
        var broken = host.Assets.LoadScene("broken").Operation;
        host.Frames(2);
        // An exception thrown by the scene's builder does not leave Frames. Its message becomes
        // the error of the operation.
        Assert.Equal((AssetStatus.Failed, "half built"), (broken.Status, broken.Error));
    }

    [Fact]
    public void SixtyTablesThatAreLoadedOneAfterTheOtherArriveInOneFrame()
    {
        using var host = new GameHost();
        host.Assets.AddTable("table", static () => "rows");
        var loaded = 0;
        // Each completion asks for the next table, and the 60th ends the chain because 60 < 60 is
        // false.
        void Next(AssetOperation<object> _) { if (++loaded < 60) host.Assets.LoadTable("table").OnCompleted += Next; }
        host.Assets.LoadTable("table").OnCompleted += Next;
        Assert.Equal(0, loaded);
        host.Frames();
        Assert.Equal(60, loaded);
    }

    [Fact]
    public void ARoutineStepsAtOnceAndCleansUpWhenItsObjectGoes()
    {
        using var host = new GameHost();
        var steps = new List<string>();
        IEnumerator Nested() { steps.Add("nested"); yield return null; }
        IEnumerator Work()
        {
            try
            {
                steps.Add("first");
                yield return Wait.Seconds(0.5f);
                steps.Add("half a second");
                yield return Nested();
                steps.Add("after nested");
                // This condition stays false, so the routine is still waiting when its object is
                // switched off. The line "clean" can therefore come only from the finally block,
                // run by stopping the routine.
                yield return Wait.Until(static () => false);
            }
            finally { steps.Add("clean"); }
        }
        var box = host.Build(null, static b => b.Add<Box>("host"));
        box.StartRoutine(Work());
        Assert.Equal(["first"], steps);
        // 0.4 s is short of the wait of 0.5 s. The next pass brings the sum to 0.6 s, which ends
        // the wait and leaves enough time for the nested routine.
        host.Pass(0.4f);
        Assert.Single(steps);
        host.Pass(0.2f);
        box.Object.Active = false;
        Assert.Equal(["first", "half a second", "nested", "after nested", "clean"], steps);
    }

    [Fact]
    public void RepeatedCallsDoNotDrift()
    {
        using var host = new GameHost();
        var times = new List<double>();
        var box = host.Build(null, static b => b.Add<Box>("host"));
        box.CallLater("tick", () => times.Add(host.Clock.Seconds), 0.1f, 0.25f);
        for (var i = 0; i < 70; i++) host.Step(0.033f);
        box.CancelCall("tick");
        Assert.Equal(9, times.Count);
        // Calls are due at 0.1, 0.35 and so on up to 2.1 s, and 70 steps make 2.31 s, so nine fit.
        // The last comes at step 64, at 2.112 s. If each delay were counted from the late step
        // before it, there would still be nine calls, but the last would come at 2.244 s.
        Assert.InRange(times[^1], 2.1, 2.14);
    }

    [Fact]
    public void AFailingCallbackIsLoggedAndTheOthersGoOn()
    {
        using var host = new GameHost();
        var errors = new List<LogEntry>();
        host.Log.OnEntry += errors.Add;
        var heard = new List<string>();
        host.Build(null, b => b.Child("bad").Add(new Probe { Heard = heard, AtStart = static _ => throw new InvalidOperationException("broken") }));
        host.Build(null, b => b.Child("good").Add(new Probe { Heard = heard }));
        host.Frames();
        // Exactly one entry is expected, so the fault is neither swallowed nor logged again.
        Assert.Contains("broken", Assert.Single(errors).Text);
        Assert.Contains("good update", heard);
    }
}
