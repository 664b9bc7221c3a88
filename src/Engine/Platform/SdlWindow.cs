using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>The program's only window. It passes input and time to the host, shows the host's picture, and sleeps while nothing happens.</summary>
public sealed unsafe class SdlWindow : IDisposable
{
    const double UnseenFrameSeconds = 0.25;
    /// <summary>From this number of seconds on, users notice that a frame took long. Such frames are logged.</summary>
    const double SlowFrame = 0.05;
    const SDL_WindowFlags Unseen = SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED;

    // The moments of the last press or release that X11 has reported, and of the last one that SDL has accepted
    static ulong reported, taken;

    readonly GameHost host;
    readonly Screen screen;
    readonly SdlAudio audio;
    readonly MemoryTidy memory;
    readonly Stopwatch clock = Stopwatch.StartNew();
    double lastFrame, nextFrame;
    SKSizeI size;
    SKRectI? textArea;
    IFocusable? focused;
    int wakeSent;
    ulong released;

    SdlWindow(GameHost inHost, Screen inScreen)
    {
        host = inHost;
        screen = inScreen;
        audio = new SdlAudio(inHost.Sounds);
        memory = new MemoryTidy(inHost);
        host.HasNoGraphicsCard = screen is SurfaceScreen;
        host.ReadClipboard = () => SDL_GetClipboardText() ?? "";
        host.WriteClipboard = text => SDL_SetClipboardText(text);
        host.KeyLetter = static () => LetterOf(SDL_Scancode.SDL_SCANCODE_F);
        host.HasKey = static letter => SDL_GetScancodeFromKey((SDL_Keycode)letter, null) != SDL_Scancode.SDL_SCANCODE_UNKNOWN;
        host.Presenter = () => screen.Draw(host);
        host.Main.OnPosted += Wake;
    }

    /// <summary>Shows the window. Returns when the host has asked to close it.</summary>
    /// <exception cref="NoScreenException">There is no screen to open a window on.</exception>
    public static void Run(GameHost inHost, WindowOptions inOptions)
    {
        var rehearsal = Task.Run(() => Rehearse(inHost, inOptions));
        try
        {
            SetHints();
            SDL_SetAppMetadata(inOptions.Title, null, inOptions.Title.ToLowerInvariant());
            if (!SDL_Init(SDL_InitFlags.SDL_INIT_VIDEO)) throw new NoScreenException($"There is no screen to open a window on ({SDL_GetError()}).{Hint}");
            var screen = Screen.Open(inOptions);
            rehearsal.Wait();
            using var window = new SdlWindow(inHost, screen);
            using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, window.CloseInstead);
            using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, window.CloseInstead);
            window.Run(inOptions);
        }
        finally
        {
            // When there is no screen, the caller disposes the host at once, so no other thread may be using it any more.
            Task.WaitAny(rehearsal);
            SDL_Quit();
        }
    }

    /// <summary>
    /// Builds and draws the first picture once while the window is being opened, which is mostly waiting.
    /// So the code and files that the picture needs are loaded by the time the window appears.
    /// </summary>
    static void Rehearse(GameHost inHost, WindowOptions inOptions)
    {
        inHost.Step(0);
        using var paper = SKSurface.Create(new SKImageInfo(inOptions.Width, inOptions.Height));
        inHost.Draw(paper.Canvas);
    }

    // SDL reports the same error for an absent screen and for a missing library.
    static string Hint => OperatingSystem.IsLinux() && !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY"))
        ? " Is that screen still there? A window also needs libxcursor1, libxi6 and libxrandr2: an administrator can install them." : "";

    /// <summary>
    /// True when SDL may use Wayland. It still uses X11 if the desktop's Wayland lacks something. Without libdecor, some desktops show no title bar.
    /// </summary>
    static bool MayUseWayland =>
        OpenGlScreen.HasCard && Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") != null && NativeLibrary.TryLoad("libdecor-0.so.0", out _);

    /// <summary>Makes SDL use Wayland only if there is no X11. Without a graphics card, drawing costs much less through X11.</summary>
    internal static void PreferX11() =>
        SDL_SetHint(SDL_HINT_VIDEO_DRIVER, Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") == null ? "x11"u8 : "x11,wayland"u8);

    static void SetHints()
    {
        if (OperatingSystem.IsLinux() && !MayUseWayland) PreferX11();
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
        // The click that brings the window to the front also presses what is under the pointer.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        // On a school PC, the program must not keep the screen lit while no pupil is playing.
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        if (OperatingSystem.IsLinux()) SDL_SetX11EventHook(&IsNew, 0);
    }

    /// <summary>
    /// SDL calls this for each event of X11, and ignores the event if the result is false. X11 reports each click twice: from the mouse at once, and from
    /// the shared pointer when the window manager has let the click pass. The second report is ignored if SDL has accepted the first one, which it
    /// doesn't do for the click that brings the window to the front.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool IsNew(nint inData, nint inEvent)
    {
        var report = (byte*)inEvent;
        // Only presses (4) and releases (5) that come from XInput2 (35)
        var kind = *(int*)(report + 36);
        if (*(int*)report != 35 || kind is not (4 or 5)) return true;
        var click = *(byte**)(report + 48);
        var (time, device, source, button) = (*(ulong*)(click + 40), *(int*)(click + 48), *(int*)(click + 52), *(int*)(click + 56));
        // Buttons above 3 are those of the wheel and those at the side.
        if (button > 3) return true;
        // The release may have the same time as the press, in milliseconds, but comes after it.
        var moment = 2 * time + (kind == 5 ? 1ul : 0);
        if (device != source && moment <= taken) return false;
        reported = moment;
        return true;
    }

    /// <summary>
    /// On a termination signal, closes the program as the window's close button does, so that the last texts are
    /// saved. The program closes after 5 seconds in any case, even if it is still asking about unsaved changes.
    /// </summary>
    void CloseInstead(PosixSignalContext inSignal)
    {
        inSignal.Cancel = true;
        Push(SDL_EventType.SDL_EVENT_QUIT);
        Task.Delay(TimeSpan.FromSeconds(5)).ContinueWith(_ => host.Main.Post(host.Close), TaskScheduler.Default);
    }

    void Run(WindowOptions inOptions)
    {
        FollowSize();
        SDL_ShowWindow(screen.Window);
        lastFrame = nextFrame = clock.Elapsed.TotalSeconds;
        host.Step(0);
        host.Log.Info("First picture");
        inOptions.Shown?.Invoke();
        audio.Connect();
        if (inOptions.Icon is { } icon) Task.Run(() => ShowIcon(icon));
        var self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&GoOn, GCHandle.ToIntPtr(self));
        while (!host.CloseRequested)
        {
            Receive();
            Frame();
        }
        SDL_RemoveEventWatch(&GoOn, GCHandle.ToIntPtr(self));
        self.Free();
    }

    void Frame()
    {
        var now = clock.Elapsed.TotalSeconds;
        // Waiting is never exact: a frame that came a little late doesn't delay the next one.
        nextFrame = Math.Max(nextFrame + FrameSeconds, now + FrameSeconds * 0.9);
        FollowSize();
        host.Step((float)(now - lastFrame));
        lastFrame = now;
        memory.Update(now);
        var took = clock.Elapsed.TotalSeconds - now;
        if (took > SlowFrame) host.Log.Info($"A frame took {took * 1000:0} ms");
        FollowTextField();
        audio.Update(IsSeen);
    }

    /// <summary>
    /// SDL calls this as soon as it has accepted an event. On Windows and macOS the system blocks this thread while the user moves or
    /// resizes the window, and only asks for pictures. Frames run from here meanwhile.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool GoOn(nint inWindow, SDL_Event* inEvent)
    {
        if (inEvent->Type is SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN or SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP) taken = reported;
        var isHeld = inEvent->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && inEvent->window.data1 != 0;
        if (isHeld && GCHandle.FromIntPtr(inWindow).Target is SdlWindow window && window.clock.Elapsed.TotalSeconds >= window.nextFrame) window.Frame();
        return true;
    }

    void ShowIcon(Picture inIcon)
    {
        const int side = 128;
        var scale = side / Math.Max(inIcon.Width, inIcon.Height);
        using var drawn = SKSurface.Create(new SKImageInfo(side, side, SKColorType.Bgra8888, SKAlphaType.Premul));
        inIcon.DrawOnce(drawn.Canvas, SKRect.Create((side - inIcon.Width * scale) / 2, (side - inIcon.Height * scale) / 2, inIcon.Width * scale, inIcon.Height * scale));
        var pixels = new SKBitmap(new SKImageInfo(side, side, SKColorType.Bgra8888, SKAlphaType.Unpremul));
        drawn.ReadPixels(pixels.Info, pixels.GetPixels(), pixels.RowBytes, 0, 0);
        host.Main.Post(() =>
        {
            var surface = SDL_CreateSurfaceFrom(side, side, SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888, pixels.GetPixels(), pixels.RowBytes);
            SDL_SetWindowIcon(screen.Window, surface);
            SDL_DestroySurface(surface);
            pixels.Dispose();
        });
    }

    bool IsSeen => (SDL_GetWindowFlags(screen.Window) & Unseen) == 0;

    // What the user drags moves smoothly even without a graphics card. Everything else may be slower, to save old computers work.
    double FrameSeconds => !IsSeen ? UnseenFrameSeconds : host.Input.IsPressed ? Math.Min(screen.FrameSeconds, 1 / 60.0) : screen.FrameSeconds;

    /// <summary>
    /// Waits until the next frame is due. Input that arrives meanwhile ends a long sleep, but doesn't make frames follow faster. For arrived data
    /// and a change of the scene, the next frame follows at once: loading consists of many such steps.
    /// </summary>
    void Receive()
    {
        var sleep = Math.Min(Math.Min(host.IdleSeconds, audio.IsAwake ? 1 : double.PositiveInfinity), memory.Due - lastFrame);
        SDL_Event received;
        while (true)
        {
            var left = Math.Max(nextFrame, lastFrame + sleep) - clock.Elapsed.TotalSeconds;
            if (left <= 0 || host.Scenes.HasDue) break;
            if (!SDL_WaitEventTimeout(&received, (int)Math.Ceiling(Math.Min(left, 60) * 1000))) continue;
            Handle(received);
            sleep = 0;
        }
        while (SDL_PollEvent(&received)) Handle(received);
    }

    void Handle(in SDL_Event inEvent)
    {
        switch (inEvent.Type)
        {
            case SDL_EventType.SDL_EVENT_USER:
                wakeSent = 0;
                host.Receive();
                nextFrame = 0;
                return;
            case SDL_EventType.SDL_EVENT_WINDOW_EXPOSED:
                // After a change of the size, the next frame draws everything. The old picture may be larger than the window's new buffer.
                if (size == WindowSize) screen.Repeat();
                return;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                // The size is reset even if the window has its old size again, because the surface that was drawn into no longer exists.
                size = default;
                return;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY:
                host.RaiseLowMemory();
                return;
            case SDL_EventType.SDL_EVENT_AUDIO_DEVICE_ADDED:
                audio.Connect();
                return;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when inEvent.key.key == SDL_Keycode.SDLK_F11 && !inEvent.key.repeat:
                SDL_SetWindowFullscreen(screen.Window, (SDL_GetWindowFlags(screen.Window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);
                return;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP:
                released = inEvent.button.timestamp;
                break;
            // No user presses again so soon. The cause is a worn mouse button.
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when inEvent.button.timestamp - released < 10 * SDL_NS_PER_MS:
                return;
        }
        if (SdlInput.Translate(inEvent, SDL_GetWindowPixelDensity(screen.Window)) is { } input) host.Post(input);
    }

    SKSizeI WindowSize
    {
        get
        {
            int width, height;
            return SDL_GetWindowSizeInPixels(screen.Window, &width, &height) ? new SKSizeI(width, height) : default;
        }
    }

    void FollowSize()
    {
        var now = WindowSize;
        if (now.Width < 1 || now.Height < 1 || size == now) return;
        size = now;
        screen.Resize(size.Width, size.Height);
        host.Resize(size.Width, size.Height);
    }

    /// <summary>Enables text input, with accents and suggestions, only while a field needs it, and places it beside that field.</summary>
    void FollowTextField()
    {
        // Otherwise an unfinished word or accent would continue in the next field.
        if (host.Keyboard.Focused != focused && textArea != null)
        {
            SDL_StopTextInput(screen.Window);
            textArea = null;
        }
        focused = host.Keyboard.Focused;
        if (host.Keyboard.TextInputArea == textArea) return;
        var wasActive = textArea != null;
        textArea = host.Keyboard.TextInputArea;
        if (textArea is { } area)
        {
            var density = SDL_GetWindowPixelDensity(screen.Window);
            var place = new SDL_Rect { x = (int)(area.Left / density), y = (int)(area.Top / density), w = (int)(area.Width / density), h = (int)(area.Height / density) };
            SDL_SetTextInputArea(screen.Window, &place, 0);
            if (!wasActive) SDL_StartTextInput(screen.Window);
        }
        else SDL_StopTextInput(screen.Window);
    }

    /// <summary>Returns the letter that a key writes with the present keyboard layout.</summary>
    static string LetterOf(SDL_Scancode inKey)
    {
        // The last argument must be false: otherwise SDL returns the Latin letter of the key, also for Arabic keyboards.
        var code = (uint)SDL_GetKeyFromScancode(inKey, SDL_Keymod.SDL_KMOD_NONE, false);
        return Rune.TryCreate(code, out var letter) && Rune.IsLetter(letter) ? letter.ToString() : "";
    }

    /// <summary>Wakes the window, from any thread. One event is enough for everything that was posted until then.</summary>
    void Wake()
    {
        if (Interlocked.Exchange(ref wakeSent, 1) == 0) Push(SDL_EventType.SDL_EVENT_USER);
    }

    static void Push(SDL_EventType inType)
    {
        var message = new SDL_Event { type = (uint)inType };
        SDL_PushEvent(&message);
    }

    public void Dispose()
    {
        host.Main.OnPosted -= Wake;
        host.Presenter = null;
        memory.Dispose();
        audio.Dispose();
        screen.Dispose();
    }
}
