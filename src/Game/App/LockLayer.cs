using SkiaSharp;

namespace Norvel.App;

/// <summary>Covers the whole scene while input is locked. It takes every tap and key that isn't meant for a message above it.</summary>
static class LockLayer
{
    public static Canvas Build(Builder inScene)
    {
        var cover = inScene.Add<Box>("Lock").Fill();
        cover.Color = SKColors.Transparent;
        var canvas = cover.Object.Add<Canvas>();
        canvas.Order = ScenePlan.LockOrder;
        canvas.Enabled = false;
        inScene.Host.Keyboard.Locked = static () => !Application.Interactive;
        return canvas;
    }
}
