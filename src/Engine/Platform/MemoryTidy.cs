using System.Runtime.InteropServices;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Gives back what the way into a scene took, once, as soon as the scene has settled. That takes about 10 ms.</summary>
sealed unsafe class MemoryTidy : IDisposable
{
    const double SettledSeconds = 1.5;
    const int MapThreshold = -3, LargeBlock = 1 << 20;

    readonly GameHost host;
    readonly delegate* unmanaged<nuint, int> trim;
    double now;

    public MemoryTidy(GameHost inHost)
    {
        host = inHost;
        host.Scenes.OnEntered += Plan;
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libc.so.6", out var library)) return;
        // The C library of most Linux systems keeps what was freed until it is asked. Images shall go back at once:
        // by itself it stops doing so after the first large one.
        if (NativeLibrary.TryGetExport(library, "mallopt", out var option)) _ = ((delegate* unmanaged<int, int, int>)option)(MapThreshold, LargeBlock);
        if (NativeLibrary.TryGetExport(library, "malloc_trim", out var function)) trim = (delegate* unmanaged<nuint, int>)function;
    }

    /// <summary>When it is due, on the window's clock.</summary>
    public double Due { get; private set; } = SettledSeconds;

    void Plan() => Due = now + SettledSeconds;

    public void Update(double inNow)
    {
        now = inNow;
        if (now < Due) return;
        Due = double.PositiveInfinity;
        host.Pictures.Tidy();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        // Pictures that nobody needs any more are freed there.
        GC.WaitForPendingFinalizers();
        // Smaller forms of images and blurred shapes, mostly of what isn't there any more.
        SKGraphics.PurgeResourceCache();
        if (trim != null) trim(0);
    }

    public void Dispose() => host.Scenes.OnEntered -= Plan;
}
