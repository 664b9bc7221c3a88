using SDL;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>A way from the host's picture to the window.</summary>
abstract unsafe class Screen : IDisposable
{
    protected Screen(SDL_Window* inWindow) => Window = inWindow;

    public SDL_Window* Window { get; }

    /// <summary>The least time from one picture to the next.</summary>
    public abstract double FrameSeconds { get; }

    /// <summary>Takes the window's picture anew; what it held is lost.</summary>
    public abstract void Resize(int inPixelWidth, int inPixelHeight);

    /// <summary>Lets the host draw what changed and brings that to the screen.</summary>
    public abstract void Draw(GameHost inHost);

    /// <summary>Shows the last picture again, after another window covered it.</summary>
    public abstract void Repeat();

    public virtual void Dispose() => SDL_DestroyWindow(Window);

    /// <summary>OpenGL is worth it on a graphics card only: in software it takes every core for the same picture.</summary>
    public static Screen Open(WindowOptions inOptions)
    {
        if (OpenGlScreen.TryOpen(inOptions) is { } screen) return screen;
        return new SurfaceScreen(CreateWindow(inOptions, 0));
    }

    protected static SDL_Window* CreateWindow(WindowOptions inOptions, SDL_WindowFlags inFlags)
    {
        var display = SDL_GetPrimaryDisplay();
        // 1 where the desktop itself enlarges its windows.
        var scale = Math.Max(1, SDL_GetDisplayContentScale(display));
        var (width, height) = ((int)(inOptions.Width * scale), (int)(inOptions.Height * scale));
        SDL_Rect room;
        if (SDL_GetDisplayUsableBounds(display, &room))
            (width, height) = (Math.Min(width, room.w), Math.Min(height, room.h));

        var window = SDL_CreateWindow(inOptions.Title, width, height,
            inFlags | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window != null) SDL_SetWindowMinimumSize(window, Math.Min(width, (int)(inOptions.LeastWidth * scale)), Math.Min(height, (int)(inOptions.LeastHeight * scale)));
        return window;
    }
}
