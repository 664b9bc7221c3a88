using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Norvel.Bench;

static class MainThread
{
    const int OwnProcessorTime = 3;

    struct Time
    {
        public nint Seconds, Nanoseconds;
    }

    /// <summary>Milliseconds of processor time that this thread has had; elsewhere than on Linux those that passed.</summary>
    public static double Worked
    {
        get
        {
            if (!OperatingSystem.IsLinux() || GetTime(OwnProcessorTime, out var time) != 0) return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
            return time.Seconds * 1e3 + time.Nanoseconds / 1e6;
        }
    }

    [DllImport("libc", EntryPoint = "clock_gettime")]
    static extern int GetTime(int inClock, out Time outTime);
}
