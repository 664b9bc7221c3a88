/*
 * Turns user actions into input events for a GameHost. Posting only queues an event, and the host
 * deals with it in the next Step, so Tap, Press and Type step a frame themselves, while Post
 * leaves that to the caller.
 */
using System.Numerics;
using Norvel.Engine;

namespace Norvel.Tests;

/// <summary>Lets a test act as a user: moves the pointer in canvas units, presses keys and lets time pass.</summary>
static class Drive
{
    public static void Frames(this GameHost inHost, int inCount = 1)
    {
        for (var i = 0; i < inCount; i++) inHost.Step(1 / 60f);
    }

    /// <summary>
    /// Rounds up to whole frames, so at least this much time passes: 0.12 seconds become 8 frames,
    /// and 0 seconds none.
    /// </summary>
    public static void Pass(this GameHost inHost, float inSeconds) => inHost.Frames((int)MathF.Ceiling(inSeconds * 60));

    /// <summary>
    /// Converts canvas units, counted from below, to pixels counted from above. At one pixel per
    /// unit and a height of 1080, y = 350 becomes 730.
    /// </summary>
    static InputEvent Pointer(GameHost inHost, InputKind inKind, Vector2 inPoint)
    {
        var scale = inHost.Display.PixelsPerUnit;
        return new InputEvent(inKind) { X = inPoint.X * scale, Y = inHost.Display.PixelSize.Height - inPoint.Y * scale };
    }

    public static void Post(this GameHost inHost, InputKind inKind, Vector2 inPoint) => inHost.Post(Pointer(inHost, inKind, inPoint));

    public static void Tap(this GameHost inHost, RectTransform inRect)
    {
        // The point is fixed before the press, so the release happens there even if the press
        // moves the control.
        var point = inRect.ToWorld(inRect.Center);
        inHost.Post(InputKind.PointerDown, point);
        inHost.Frames();
        inHost.Post(InputKind.PointerUp, point);
        inHost.Frames();
    }

    public static void Press(this GameHost inHost, Key inKey, KeyMods inMods = KeyMods.None)
    {
        inHost.Post(new InputEvent(InputKind.KeyDown) { Key = inKey, Mods = inMods });
        inHost.Frames();
    }

    public static void Type(this GameHost inHost, string inText)
    {
        inHost.Post(new InputEvent(InputKind.Text) { Text = inText });
        inHost.Frames();
    }
}
