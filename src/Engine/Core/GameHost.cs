using System.Collections.Concurrent;
using System.Diagnostics;
using System.Security.Cryptography;
using SkiaSharp;

namespace Norvel.Engine;

public sealed record HostOptions
{
    readonly string temporary = Path.Combine(Path.GetTempPath(), "lumora-" + Guid.NewGuid().ToString("n"));

    public HostOptions() => DataFolder = temporary;

    /// <summary>The folder for settings, caches and downloads. By default it is a temporary one, which is deleted with the host.</summary>
    public string DataFolder { get; init; }
    internal bool IsTemporary => DataFolder == temporary;
    /// <summary>
    /// How long a frame may spend on creating new objects; the rest waits for the next frame.
    /// By default there is no limit, so that the results of tests don't depend on real time.
    /// </summary>
    public TimeSpan DeliveryTime { get; init; } = TimeSpan.MaxValue;
    internal bool HurriesFrames => DeliveryTime < TimeSpan.MaxValue;
    /// <summary>
    /// The seed of <see cref="GameHost.Random"/>. It is written to the log, and a run with the same value in LUMORA_SEED makes the same decisions.
    /// </summary>
    public int Seed { get; init; } = int.TryParse(Environment.GetEnvironmentVariable("LUMORA_SEED"), out var given) ? given : RandomNumberGenerator.GetInt32(int.MaxValue);
    /// <summary>Returns the local wall time. Without it the wall clock starts on a fixed day and advances with the frames.</summary>
    public Func<DateTime>? WallClock { get; init; }
}

/// <summary>
/// Runs the whole program, with or without a window. A new host is like a new process: state
/// that other programs keep in static fields belongs to the host.
/// </summary>
public sealed class GameHost : IDisposable
{
    [ThreadStatic] static GameHost? current;

    readonly Queue<InputEvent> events = new();
    // Background threads read it, too.
    readonly ConcurrentDictionary<Type, object> services = [];
    // Created once, so that no frame allocates a new delegate.
    readonly Action<Exception> logFailure;
    int building;
    List<SceneObject>? built;
    double lastChange;
    SettingsStore? settings;
    TableStore? tables;
    Web? web;
    PictureLibrary? pictures;
    RemoteCatalogue? remote;

    public GameHost(HostOptions? inOptions = null)
    {
        Options = inOptions ?? new HostOptions();
        current = this;
        Log = new Log(Main);
        logFailure = Log.Exception;
        Random = new Random(Options.Seed);
        Clock = new Clock(Options.WallClock);
        Display = new Display(this);
        Scenes = new Scenes(this);
        Life = new Life(this);
        Routines = new Routines(this);
        Assets = new AssetCatalogue(this);
        Triggers = new TriggerAreas(this);
        Input = new Input(this);
        Keyboard = new Keyboard(this);
        Sounds = new Sounds(Log);
        Tweens = new Tweens(this);
        var clipboard = "";
        ReadClipboard = () => clipboard;
        WriteClipboard = text => clipboard = text;
        KeyLetter = static () => "";
        HasKey = static _ => true;
        Display.Resize(1280, 720);
    }

    /// <summary>The host that is running on this thread.</summary>
    public static GameHost Current => current ?? throw new InvalidOperationException("No host runs on this thread");
    public static bool HasCurrent => current != null;

    public HostOptions Options { get; }
    public Log Log { get; }
    public MainQueue Main { get; } = new();
    public Clock Clock { get; }
    /// <summary>Random numbers for what users are asked, such as the order of answers.</summary>
    public Random Random { get; }
    /// <summary>
    /// Random numbers for movements. How many are needed depends on the frame rate, so they must not be taken from <see cref="Random"/>.
    /// </summary>
    public Random Whim { get; } = new();
    public Display Display { get; }
    public Scenes Scenes { get; }
    public Routines Routines { get; }
    public AssetCatalogue Assets { get; }
    public TriggerAreas Triggers { get; }
    public Input Input { get; }
    public Keyboard Keyboard { get; }
    public Sounds Sounds { get; }
    public Tweens Tweens { get; }
    public SettingsStore Settings => settings ??= new SettingsStore(Options.DataFolder, Log);
    /// <summary>Databases of small tables. They are loaded from files and saved to them only when the caller asks for it.</summary>
    public TableStore Tables => tables ??= new TableStore(Options.DataFolder, Log);
    /// <summary>The pictures and glyphs that are installed with the program.</summary>
    public PictureLibrary Pictures => pictures ??= new PictureLibrary(Path.Combine(AppContext.BaseDirectory, "assets"), Log);
    public Web Web => web ??= new Web(Main, Log);
    /// <summary>Picture sheets and clips that are downloaded when they are needed.</summary>
    public RemoteCatalogue Remote => remote ??= new RemoteCatalogue(Options.DataFolder, Web, Pictures);
    internal Life Life { get; }

    /// <summary>Raised between the updates and the routines of a frame, to drive animations. The argument is <see cref="Clock.Delta"/>.</summary>
    public event Action<float>? OnAnimate;

    /// <summary>Raised when the operating system reports that memory is running out.</summary>
    public event Action? OnLowMemory;
    public void RaiseLowMemory() => Raise(OnLowMemory);

    /// <summary>Raised after responses, files and new objects were delivered: in every frame, and between frames when something has arrived.</summary>
    public event Action? OnDelivered;

    /// <summary>Draws the frame; set by the window.</summary>
    public Action? Presenter { get; set; }
    public bool CloseRequested { get; private set; }
    /// <summary>Called when the user closes the window. If it returns false, the window stays open; <see cref="Close"/> can close it later.</summary>
    public Func<bool>? MayClose { get; set; }
    /// <summary>True when there is no graphics card. Decorations are then animated less often.</summary>
    public bool HasNoGraphicsCard { get; set; }

    /// <summary>These two functions access the clipboard. The window replaces them with those of the operating system.</summary>
    public Func<string> ReadClipboard { get; set; }
    public Action<string> WriteClipboard { get; set; }
    /// <summary>Returns a letter that the computer's keyboard writes at the moment, or an empty text if that isn't known. Set by the window.</summary>
    public Func<string> KeyLetter { get; set; }
    /// <summary>Returns whether the computer's keyboard has a key for a letter. Set by the window.</summary>
    public Func<char, bool> HasKey { get; set; }

    /// <summary>
    /// How many seconds the window may sleep when no event arrives: 0 while something is changing, otherwise until the next update or timer.
    /// </summary>
    public double IdleSeconds
    {
        get
        {
            if (!Main.IsEmpty || events.Count > 0 || Scenes.HasDue || Life.HasStarts || Assets.HasPending || Input.IsPressed) return 0;
            if (Clock.Seconds - lastChange < 0.5) return 0;
            return Math.Min(Life.HasUpdates || Routines.Any || OnAnimate != null ? 0.1 : double.PositiveInfinity, Math.Min(Sounds.SecondsToNextEnd, Tweens.SecondsToNextStart));
        }
    }

    /// <summary>Keeps frames coming at the full rate for a moment.</summary>
    internal void StayAwake() => lastChange = Clock.Seconds;

    /// <summary>Runs one frame.</summary>
    public void Step(float inSeconds)
    {
        current = this;
        var start = Stopwatch.GetTimestamp();
        Clock.Advance(inSeconds);
        while (events.TryDequeue(out var input)) Input.Handle(input);
        Main.Drain(logFailure);
        Sounds.Advance(inSeconds);
        var isChanging = Scenes.RunDue();
        Deliver();
        Life.RunUpdates();
        Raise(OnAnimate, Clock.Delta);
        Routines.Run();
        Life.RunLates();
        Triggers.Update();
        Input.UpdateHover();
        Life.RunStarts();
        if (NeedsDraw)
        {
            lastChange = Clock.Seconds;
            // If a new scene took long to build, it is drawn in the next frame, which follows at once. So input and sound are delayed less.
            if (Presenter != null && !(isChanging && Stopwatch.GetElapsedTime(start) / 2 > Options.DeliveryTime)) Guard(Presenter);
        }
        Routines.RunFrameEnd();
    }

    /// <summary>
    /// Delivers what has arrived without waiting for the next frame. Otherwise a caller that
    /// sends one request after the other would lose a frame with each.
    /// </summary>
    public void Receive()
    {
        current = this;
        Main.Drain(logFailure);
        Deliver();
    }

    void Deliver()
    {
        DeliverNew();
        Raise(OnDelivered);
    }

    /// <summary>
    /// Calls the OnStart methods and completion callbacks that are due, then those of the
    /// objects that they created, until nothing is left or the frame's time is used up.
    /// </summary>
    void DeliverNew()
    {
        var start = Stopwatch.GetTimestamp();
        do
        {
            var started = Life.RunStarts();
            var delivered = Assets.Deliver();
            if (!started && !delivered) return;
        } while (Stopwatch.GetElapsedTime(start) < Options.DeliveryTime);
    }

    public void Post(InputEvent inEvent) => events.Enqueue(inEvent);
    public void Resize(int inPixelWidth, int inPixelHeight)
    {
        Display.Resize(inPixelWidth, inPixelHeight);
        Input.Resized();
    }
    public ReadOnlySpan<SKRectI> DirtyAreas => Display.DirtyAreas;
    public bool NeedsDraw => DirtyAreas.Length > 0;
    public void Draw(SKCanvas inCanvas) => Display.Draw(inCanvas);

    internal void AskToClose()
    {
        var may = true;
        if (MayClose is { } ask) Guard(() => may = ask());
        if (may) Close();
    }

    /// <summary>Closes the window after this frame.</summary>
    public void Close() => CloseRequested = true;

    /// <summary>Builds objects, which all become active together when the layout method returns.</summary>
    public T Build<T>(SceneObject? inParent, Func<Builder, T> inLayout) where T : Component
    {
        T? result = null;
        Building(() =>
        {
            var holder = new Builder(this, inParent, null);
            result = inLayout(holder);
        });
        return result!;
    }

    internal void Build(Scene inScene, Action<Builder> inLayout) => Building(() => inLayout(new Builder(this, null, inScene)));

    void Building(Action inWork)
    {
        var outer = built;
        var mine = built = [];
        building++;
        try { inWork(); }
        finally { building--; built = outer; }
        foreach (var top in mine)
            if (!top.IsDestroyed && !top.IsLive && (top.Parent == null || top.Parent.IsLive)) top.GoLive();
            else if (!top.IsLive) outer?.Add(top);
    }

    internal bool IsBuilding => building > 0;
    internal void Built(SceneObject inTop) => built?.Add(inTop);

    /// <summary>Returns the host's only instance of a type, for state that belongs to the whole process.</summary>
    public T Service<T>() where T : class, new() => (T)services.GetOrAdd(typeof(T), static _ => new T());

    /// <summary>Calls a function and logs its exception, so that a failing callback doesn't end the frame.</summary>
    public void Guard<T>(Action<T> inCall, T inArgument)
    {
        try { inCall(inArgument); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>Calls all listeners. An exception in one of them is logged and doesn't stop the others.</summary>
    public void Raise<T>(Action<T>? inListeners, T inArgument)
    {
        if (inListeners == null) return;
        foreach (var call in Delegate.EnumerateInvocationList(inListeners)) Guard(call, inArgument);
    }

    public void Guard(Action inCall)
    {
        try { inCall(); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>Calls all listeners. An exception in one of them is logged and doesn't stop the others.</summary>
    public void Raise(Action? inListeners)
    {
        if (inListeners == null) return;
        foreach (var call in Delegate.EnumerateInvocationList(inListeners)) Guard(call);
    }

    public void Dispose()
    {
        Close();
        foreach (var scene in Scenes.All)
            foreach (var root in scene.RootArray) root.Destroy();
        settings?.Flush();
        web?.Dispose();
        if (Options.IsTemporary && Directory.Exists(Options.DataFolder)) Directory.Delete(Options.DataFolder, recursive: true);
        if (current == this) current = null;
    }
}
