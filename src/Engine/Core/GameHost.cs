using System.Diagnostics;
using System.Security.Cryptography;
using SkiaSharp;

namespace Norvel.Engine;

public sealed record HostOptions
{
    readonly string temporary = Path.Combine(Path.GetTempPath(), "lumora-" + Guid.NewGuid().ToString("n"));

    public HostOptions() => DataFolder = temporary;

    /// <summary>Where settings, caches and downloads live; without one a folder that goes with the host.</summary>
    public string DataFolder { get; init; }
    internal bool IsTemporary => DataFolder == temporary;
    /// <summary>How long the creation of new objects may take from one frame; the rest waits for the next. Tests take no limit, so that they depend on no clock but their own.</summary>
    public TimeSpan DeliveryTime { get; init; } = TimeSpan.MaxValue;
    internal bool HurriesFrames => DeliveryTime < TimeSpan.MaxValue;
    /// <summary>With the same one <see cref="GameHost.Random"/> decides in the same way again: the log says it, and LUMORA_SEED gives it back.</summary>
    public int Seed { get; } = int.TryParse(Environment.GetEnvironmentVariable("LUMORA_SEED"), out var given) ? given : RandomNumberGenerator.GetInt32(int.MaxValue);
    /// <summary>The local wall clock; without it a fixed day that runs with the frames.</summary>
    public Func<DateTime>? WallClock { get; init; }
}

/// <summary>
/// Runs the whole program, with or without a window. A new host is a new process:
/// what others call static state lives here.
/// </summary>
public sealed class GameHost : IDisposable
{
    [ThreadStatic] static GameHost? current;

    readonly Queue<InputEvent> events = new();
    readonly Dictionary<Type, object> services = [];
    // Made once: a new delegate in every frame would be waste.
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
        Sounds = new Sounds(Log);
        Tweens = new Tweens(this);
        var clipboard = "";
        ReadClipboard = () => clipboard;
        WriteClipboard = text => clipboard = text;
        Display.Resize(1280, 720);
    }

    /// <summary>The host that steps on this thread.</summary>
    public static GameHost Current => current ?? throw new InvalidOperationException("No host runs on this thread");
    public static bool HasCurrent => current != null;

    public HostOptions Options { get; }
    public Log Log { get; }
    public MainQueue Main { get; } = new();
    public Clock Clock { get; }
    /// <summary>Decides what people are asked, such as the order of answers.</summary>
    public Random Random { get; }
    /// <summary>Decides how things move. That is asked more or less often as the frames come, and must not mix up the other.</summary>
    public Random Whim { get; } = new();
    public Display Display { get; }
    public Scenes Scenes { get; }
    public Routines Routines { get; }
    public AssetCatalogue Assets { get; }
    public TriggerAreas Triggers { get; }
    public Input Input { get; }
    public Sounds Sounds { get; }
    public Tweens Tweens { get; }
    public SettingsStore Settings => settings ??= new SettingsStore(Options.DataFolder, Log);
    /// <summary>Tables of typed fields, read and written as files when somebody asks for it.</summary>
    public TableStore Tables => tables ??= new TableStore(Options.DataFolder, Log);
    /// <summary>Pictures and glyphs that lie beside the program.</summary>
    public PictureLibrary Pictures => pictures ??= new PictureLibrary(Path.Combine(AppContext.BaseDirectory, "assets"), Log);
    public Web Web => web ??= new Web(Main, Log);
    /// <summary>Picture sheets and clips that are fetched when needed.</summary>
    public RemoteCatalogue Remote => remote ??= new RemoteCatalogue(Options.DataFolder, Web, Pictures);
    internal Life Life { get; }

    /// <summary>Runs between the updates and the routines of a frame: animation drivers join here. The argument is the frame's length in seconds.</summary>
    public event Action<float>? OnAnimate;

    /// <summary>The system has told that its memory runs out.</summary>
    public event Action? OnLowMemory;
    public void TellLowMemory() => Raise(OnLowMemory);

    /// <summary>Replies, files and new objects have been delivered: in every frame, and between frames when something arrives.</summary>
    public event Action? OnDelivered;

    /// <summary>Draws the picture; set by the window.</summary>
    public Action? Presenter { get; set; }
    public bool CloseRequested { get; private set; }
    /// <summary>Asked when somebody closes the window. Who says no has something to finish, and calls <see cref="Close"/> later.</summary>
    public Func<bool>? MayClose { get; set; }
    /// <summary>Decoration then moves less often.</summary>
    public bool HasNoGraphicsCard { get; set; }

    /// <summary>Reads and writes the clipboard; the window connects the real one.</summary>
    public Func<string> ReadClipboard { get; set; }
    public Action<string> WriteClipboard { get; set; }
    public SKRectI? TextInputArea => Input.TextInputArea;

    /// <summary>How long the window may sleep when nothing arrives: nothing while things move, then a slow tick for timers.</summary>
    public double IdleSeconds
    {
        get
        {
            if (!Main.IsEmpty || events.Count > 0 || Scenes.HasDue || Life.HasStarts || Assets.HasPending || Input.IsPressed) return 0;
            if (Clock.Seconds - lastChange < 0.5) return 0;
            return Math.Min(Life.HasUpdates || Routines.Any || OnAnimate != null ? 0.1 : double.PositiveInfinity, Math.Min(Sounds.SecondsToNextEnd, Tweens.SecondsToNextStart));
        }
    }

    /// <summary>Something begins to move that can't be seen yet: its first frames follow closely.</summary>
    public void StayAwake() => lastChange = Clock.Seconds;

    /// <summary>One frame.</summary>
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
        Input.Follow();
        Life.RunStarts();
        if (NeedsDraw)
        {
            lastChange = Clock.Seconds;
            // A scene that took the frame's time to build is drawn in the next one, which follows at once: whoever presses or hears something waits less.
            if (Presenter != null && !(isChanging && Stopwatch.GetElapsedTime(start) / 2 > Options.DeliveryTime)) Guard(Presenter);
        }
        Routines.RunFrameEnd();
    }

    /// <summary>Takes what has arrived without waiting for the next frame: whoever asks one thing after the other would lose a frame each time.</summary>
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

    /// <summary>First-frame handlers and completion callbacks, again for what they created, until nothing is new or the frame has no time left.</summary>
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

    /// <summary>The window closes after this frame.</summary>
    public void Close() => CloseRequested = true;

    /// <summary>Builds objects whose tree goes live as a whole when the layout returns.</summary>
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

    /// <summary>State that belongs to the process as a whole: one instance of a type for each host.</summary>
    public T Service<T>() where T : class, new()
    {
        if (services.TryGetValue(typeof(T), out var service)) return (T)service;
        var created = new T();
        services[typeof(T)] = created;
        return created;
    }

    /// <summary>An exception in one callback ends that callback, not the frame.</summary>
    public void Guard<T>(Action<T> inCall, T inArgument)
    {
        try { inCall(inArgument); }
        catch (Exception error) { Log.Exception(error); }
    }

    /// <summary>One listener that fails doesn't keep the others from hearing.</summary>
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

    /// <summary>One listener that fails doesn't keep the others from hearing.</summary>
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
