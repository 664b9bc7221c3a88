using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>
/// Draws with a graphics card. The picture is kept in a texture of its own: the window alternates
/// between two buffers, and each lacks what was drawn into the other.
/// </summary>
sealed unsafe class OpenGlScreen : Screen
{
    const uint Rgba8 = 0x8058, Renderer = 0x1F01;
    static readonly string[] SoftwareRenderers = ["llvmpipe", "softpipe", "swrast", "software", "swiftshader", "gdi generic", "basic render"];

    readonly SDL_GLContextState* context;
    readonly GRContext skia;
    GRBackendRenderTarget? target;
    SKSurface? picture, window;

    OpenGlScreen(SDL_Window* inWindow, SDL_GLContextState* inContext, GRContext inSkia) : base(inWindow)
    {
        context = inContext;
        skia = inSkia;
        // If the card waits for the display, that sets the frame rate. A limit of exactly 60
        // frames per second in addition would skip a frame now and then.
        FrameSeconds = SDL_GL_SetSwapInterval(1) ? 0.012 : 1 / 60.0;
    }

    public override double FrameSeconds { get; }

    public static OpenGlScreen? TryOpen(WindowOptions inOptions)
    {
        // Looking for a device first avoids loading a whole software renderer, which would only be rejected.
        if (OperatingSystem.IsLinux() && !HasCard) return null;

        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        var window = CreateWindow(inOptions, SDL_WindowFlags.SDL_WINDOW_OPENGL);
        if (window == null) return null;
        var context = SDL_GL_CreateContext(window);
        if (context != null && IsHardware() && Functions() is { } functions && GRContext.CreateGl(functions) is { } skia)
            return new OpenGlScreen(window, context, skia);

        if (context != null) SDL_GL_DestroyContext(context);
        SDL_DestroyWindow(window);
        return null;
    }

    /// <summary>Whether a Linux computer has a graphics card.</summary>
    public static bool HasCard => File.Exists("/dev/nvidiactl") || HasRenderNode();

    static bool HasRenderNode() => Directory.Exists("/dev/dri") && Directory.EnumerateFiles("/dev/dri", "renderD*").Any();

    // On Wayland, SkiaSharp doesn't find OpenGL by itself. On X11, it crashes with the functions that SDL finds.
    static GRGlInterface? Functions() =>
        SDL_GetCurrentVideoDriver() == "wayland" ? GRGlInterface.Create(static name => SDL_GL_GetProcAddress(name)) : GRGlInterface.Create();

    static bool IsHardware()
    {
        var getString = (delegate* unmanaged[Cdecl]<uint, nint>)SDL_GL_GetProcAddress("glGetString");
        var name = getString == null ? null : Marshal.PtrToStringUTF8(getString(Renderer));
        return name != null && !SoftwareRenderers.Any(software => name.Contains(software, StringComparison.OrdinalIgnoreCase));
    }

    public override void Resize(int inPixelWidth, int inPixelHeight)
    {
        Release();
        target = new GRBackendRenderTarget(inPixelWidth, inPixelHeight, 0, 8, new GRGlFramebufferInfo(0, Rgba8));
        window = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        picture = SKSurface.Create(skia, false, new SKImageInfo(inPixelWidth, inPixelHeight, SKColorType.Rgba8888, SKAlphaType.Premul));
    }

    public override void Draw(GameHost inHost)
    {
        if (picture == null) return;
        inHost.Draw(picture.Canvas);
        Repeat();
    }

    public override void Repeat()
    {
        if (window == null || picture == null) return;
        picture.Draw(window.Canvas, 0, 0, null);
        skia.Flush();
        SDL_GL_SwapWindow(Window);
    }

    void Release()
    {
        picture?.Dispose();
        window?.Dispose();
        target?.Dispose();
    }

    public override void Dispose()
    {
        Release();
        skia.Dispose();
        SDL_GL_DestroyContext(context);
        base.Dispose();
    }
}
