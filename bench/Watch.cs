using System.Diagnostics;
using System.Numerics;
using Norvel.Engine;
using Norvel.Tests;
using SkiaSharp;

namespace Norvel.Bench;

/// <summary>The dearest of some frames, in milliseconds: by the clock, and by what the main thread worked, which others on the machine hardly change.</summary>
readonly record struct Frames(double Longest, double Hardest)
{
    public static Frames Dearest(Frames inA, Frames inB) => new(Math.Max(inA.Longest, inB.Longest), Math.Max(inA.Hardest, inB.Hardest));
    public static Frames Cheapest(Frames inA, Frames inB) => new(Math.Min(inA.Longest, inB.Longest), Math.Min(inA.Hardest, inB.Hardest));
}

/// <summary>Plays on in real time and draws every frame, as a window does; tells how long somebody waits.</summary>
sealed class Watch : IDisposable
{
    const double Frame = 1000 / 36.0;

    readonly GameSession game;
    readonly SKBitmap picture = new(1280, 720, SKColorType.Bgra8888, SKAlphaType.Premul);
    readonly SKCanvas canvas;
    readonly ManualResetEventSlim posted = new();

    public Watch(GameSession inGame)
    {
        (game, Host) = (inGame, inGame.Host);
        canvas = new SKCanvas(picture);
        Host.Resize(picture.Width, picture.Height);
        Host.Presenter = () => Host.Draw(canvas);
        Host.Main.OnPosted += posted.Set;
    }

    GameHost Host { get; }

    /// <summary>From letting go of a thing until all is there. It must be in sight.</summary>
    public (double time, double longestFrame) Press(SceneObject inThing, Func<bool> inIsThere)
    {
        var place = inThing.Rect.ToWorld(inThing.Rect.Center);
        if (Host.Display.Hit(place)?.Object.IsWithin(inThing) != true) throw new InvalidOperationException($"{inThing.Name} can't be pressed");
        Post(InputKind.PointerMove, place);
        Post(InputKind.PointerDown, place);
        Host.Step((float)Frame / 1000);
        Post(InputKind.PointerUp, place);
        var (time, frames) = Until(inIsThere);
        return (time, frames.Longest);
    }

    /// <summary>Turns the wheel over a thing in every frame, as long as told.</summary>
    public Frames Scroll(Component inThing, float inTurn, Func<bool> inIsOver) => Until(() =>
    {
        if (inIsOver()) return true;
        Post(InputKind.Wheel, inThing.Rect.ToWorld(inThing.Rect.Center), inTurn);
        return false;
    }).frames;

    /// <summary>Takes a thing at its middle and moves it in equal steps, one in every frame.</summary>
    public Frames Drag(RectTransform inThing, Vector2 inWay, int inSteps)
    {
        var start = inThing.ToWorld(inThing.Center);
        Post(InputKind.PointerMove, start);
        Post(InputKind.PointerDown, start);
        var step = 0;
        return Until(() =>
        {
            if (step++ == inSteps) return true;
            Post(InputKind.PointerMove, start + inWay * step / inSteps);
            if (step == inSteps) Post(InputKind.PointerUp, start + inWay);
            return false;
        }).frames;
    }

    /// <summary>Until nothing changes any more on the screen.</summary>
    public double Rest() => Until(() => !Host.NeedsDraw).time;

    public void Pass(double inSeconds)
    {
        var start = Stopwatch.GetTimestamp();
        Until(() => Stopwatch.GetElapsedTime(start).TotalSeconds > inSeconds);
    }

    (double time, Frames frames) Until(Func<bool> inIsThere)
    {
        var start = Stopwatch.GetTimestamp();
        var last = -Frame;
        var frames = new Frames();
        while (true)
        {
            var begun = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            var worked = MainThread.Worked;
            Host.Step((float)(begun - last) / 1000);
            worked = MainThread.Worked - worked;
            last = begun;
            var now = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            frames = Frames.Dearest(frames, new(now - begun, worked));
            if (inIsThere()) return (now, frames);
            if (now > 20_000) throw new TimeoutException($"It never came. The log ends:\n{string.Join('\n', game.Lines.TakeLast(20))}");
            for (; now < begun + Frame; now = Stopwatch.GetElapsedTime(start).TotalMilliseconds)
            {
                if (!posted.Wait((int)Math.Ceiling(begun + Frame - now))) continue;
                posted.Reset();
                Host.Receive();
            }
        }
    }

    void Post(InputKind inKind, Vector2 inPoint, float inTurn = 0)
    {
        var scale = Host.Display.PixelsPerUnit;
        Host.Post(new InputEvent(inKind) { X = inPoint.X * scale, Y = Host.Display.PixelSize.Height - inPoint.Y * scale, WheelY = inTurn });
    }

    public void Dispose()
    {
        Host.Main.OnPosted -= posted.Set;
        Host.Presenter = null;
        canvas.Dispose();
        picture.Dispose();
        posted.Dispose();
    }
}
