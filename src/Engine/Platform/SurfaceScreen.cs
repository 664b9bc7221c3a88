/*
 * Renders in main memory: Skia draws straight into the pixels of the SDL window surface. Resize
 * binds the canvas to the current surface and has to succeed before Draw shows anything. Draw then
 * sends the changed rectangles to the window, while Repeat sends the whole surface.
 */
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>Draws without a graphics card, into the window's own pixels, and updates only the areas that have changed.</summary>
sealed unsafe class SurfaceScreen : Screen
{
    SKSurface? picture;

    public SurfaceScreen(SDL_Window* inWindow) : base(inWindow)
    {
        if (inWindow == null) throw new NoScreenException($"No window could be opened: {SDL_GetError()}.");
    }

    public override double FrameSeconds => 1 / 36.0;

    public override void Resize(int inPixelWidth, int inPixelHeight)
    {
        // The canvas points into the surface's memory, which SDL replaces when the window changes
        // size. If the lookup below throws, picture stays null and Draw does nothing.
        picture?.Dispose();
        picture = null;
        var surface = SDL_GetWindowSurface(Window);
        if (surface == null) throw new NoScreenException($"The window can't be drawn into: {SDL_GetError()}.");
        // SDL names packed formats from the high bits down, so on little-endian machines ABGR lies
        // in memory as R, G, B, A.
        var order = surface->format is SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888
            ? SKColorType.Rgba8888 : SKColorType.Bgra8888;
        picture = SKSurface.Create(new SKImageInfo(surface->w, surface->h, order, SKAlphaType.Opaque), surface->pixels, surface->pitch);
    }

    public override void Draw(GameHost inHost)
    {
        if (picture == null) return;
        var areas = inHost.DirtyAreas;
        var count = areas.Length;
        var changed = stackalloc SDL_Rect[count];
        for (var i = 0; i < count; i++) changed[i] = new SDL_Rect { x = areas[i].Left, y = areas[i].Top, w = areas[i].Width, h = areas[i].Height };
        inHost.Draw(picture.Canvas);
        SDL_UpdateWindowSurfaceRects(Window, changed, count);
    }

    public override void Repeat() => SDL_UpdateWindowSurface(Window);

    public override void Dispose()
    {
        picture?.Dispose();
        base.Dispose();
    }
}
