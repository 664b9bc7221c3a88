using System.Diagnostics;
using System.Numerics;
using Norvel.Engine;
using Norvel.Tests;
using SkiaSharp;

namespace Norvel.Bench;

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
        return Until(inIsThere);
    }

    /// <summary>Turns the wheel over a thing in every frame, as long as told.</summary>
    public double Scroll(Component inThing, float inTurn, Func<bool> inIsOver) => Until(() =>
    {
        if (inIsOver()) return true;
        Post(InputKind.Wheel, inThing.Rect.ToWorld(inThing.Rect.Center), inTurn);
        return false;
    }).longestFrame;

    (double time, double longestFrame) Until(Func<bool> inIsThere)
    {
        var start = Stopwatch.GetTimestamp();
        double last = -Frame, longest = 0;
        while (true)
        {
            var begun = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            Host.Step((float)(begun - last) / 1000);
            last = begun;
            var now = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            longest = Math.Max(longest, now - begun);
            if (inIsThere()) return (now, longest);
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
