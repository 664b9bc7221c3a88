using SDL;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>Shows the host's picture in a window. Each derived class does so by another graphics interface.</summary>
abstract unsafe class Screen : IDisposable
{
    /// <summary>How much of the free desktop a new window takes, in its width or its height.</summary>
    const float RoomShare = 0.88f;

    protected Screen(SDL_Window* inWindow) => Window = inWindow;

    public SDL_Window* Window { get; }

    /// <summary>The minimum time from one frame to the next.</summary>
    public abstract double FrameSeconds { get; }

    /// <summary>Creates the window's picture at a new size. Its previous content is lost.</summary>
    public abstract void Resize(int inPixelWidth, int inPixelHeight);

    /// <summary>Lets the host draw what has changed, and shows that in the window.</summary>
    public abstract void Draw(GameHost inHost);

    /// <summary>Shows the last picture again, after another window has covered it.</summary>
    public abstract void Repeat();

    public virtual void Dispose() => SDL_DestroyWindow(Window);

    /// <summary>Opens a window. OpenGL is used only with a graphics card: in software it would keep every core busy for the same picture.</summary>
    public static Screen Open(WindowOptions inOptions)
    {
        if (OpenGlScreen.TryOpen(inOptions) is { } screen) return screen;
        if (SDL_GetCurrentVideoDriver() == "wayland")
        {
            // There is a graphics card, but OpenGL doesn't use it, as in some virtual machines.
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
            SdlWindow.PreferX11();
            SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        }
        return new SurfaceScreen(CreateWindow(inOptions, 0));
    }

    protected static SDL_Window* CreateWindow(WindowOptions inOptions, SDL_WindowFlags inFlags)
    {
        var display = SDL_GetPrimaryDisplay();
        // The scale is 1 where the desktop itself enlarges its windows.
        var scale = Math.Max(1, SDL_GetDisplayContentScale(display));
        var (width, height) = ((int)(inOptions.Width * scale), (int)(inOptions.Height * scale));
        SDL_Rect room;
        if (SDL_GetDisplayUsableBounds(display, &room))
        {
            if (inOptions.GrowsWithScreen)
            {
                var growth = Math.Max(1, RoomShare * Math.Min((float)room.w / width, (float)room.h / height));
                (width, height) = ((int)(width * growth), (int)(height * growth));
            }
            (width, height) = (Math.Min(width, room.w), Math.Min(height, room.h));
        }

        var window = SDL_CreateWindow(inOptions.Title, width, height,
            inFlags | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY);
        if (window != null) SDL_SetWindowMinimumSize(window, Math.Min(width, (int)(inOptions.LeastWidth * scale)), Math.Min(height, (int)(inOptions.LeastHeight * scale)));
        return window;
    }
}
