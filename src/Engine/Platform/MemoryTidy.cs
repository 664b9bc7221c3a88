using System.Runtime.InteropServices;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>Releases the memory that loading a scene took, once, as soon as the scene has settled. This takes about 10 ms.</summary>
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
        // The C library of most Linux systems returns large freed blocks, such as images, to the system at once, and smaller ones when
        // malloc_trim is called. After the first large block it would raise the limit between them, unless the program sets that limit.
        if (NativeLibrary.TryGetExport(library, "mallopt", out var option)) _ = ((delegate* unmanaged<int, int, int>)option)(MapThreshold, LargeBlock);
        if (NativeLibrary.TryGetExport(library, "malloc_trim", out var function)) trim = (delegate* unmanaged<nuint, int>)function;
    }

    /// <summary>When the memory is to be released, in seconds of the window's clock.</summary>
    public double Due { get; private set; } = SettledSeconds;

    void Plan() => Due = now + SettledSeconds;

    public void Update(double inNow)
    {
        now = inNow;
        if (now < Due) return;
        Due = double.PositiveInfinity;
        host.Pictures.Tidy();
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        // The finalizers free pictures that are no longer referenced.
        GC.WaitForPendingFinalizers();
        // This cache holds scaled images and blurred shapes, most of which are no longer shown.
        SKGraphics.PurgeResourceCache();
        if (trim != null) trim(0);
    }

    public void Dispose() => host.Scenes.OnEntered -= Plan;
}
