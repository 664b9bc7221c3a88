using System.Collections.Concurrent;
using System.Diagnostics;
using Norvel.Engine;
using static SDL.SDL3;

namespace Norvel.Tests;

/// <summary>Clicks in a real window, on a virtual screen with a window manager.</summary>
// Runs without other tests, because it sets an environment variable that native libraries read.
[CollectionDefinition(DisableParallelization = true)]
[Collection(typeof(WindowTests))]
public sealed class WindowTests : IDisposable
{
    sealed class Target : Component, IPointerClick
    {
        public Action<string> Heard = null!;
        public void OnPointerClick(PointerEvent inEvent) => Heard("click");
    }

    readonly List<Process> started = [];
    readonly BlockingCollection<string> heard = [];
    string display = "";
    GameHost? host;
    Task? window;

    Process Start(string inProgram, params string[] inArguments)
    {
        var start = new ProcessStartInfo(inProgram, inArguments) { RedirectStandardOutput = true, RedirectStandardError = true };
        start.Environment["DISPLAY"] = display;
        started.Add(Process.Start(start)!);
        return started[^1];
    }

    bool Succeeds(string inCommand)
    {
        var words = inCommand.Split(' ');
        var process = Start(words[0], words[1..]);
        return process.WaitForExit(MainThread.Patience) && process.ExitCode == 0;
    }

    void Do(string inCommand) => Assert.True(Succeeds(inCommand), inCommand);

    string Next() => heard.TryTake(out var what, MainThread.Patience) ? what : "nothing";

    /// <summary>X11 reports each click twice: at once, and again when the window manager has let it pass. Here the window manager stops for a moment.</summary>
    [Fact]
    public async Task AClickCountsOnceHoweverLateTheWindowManagerIs()
    {
        foreach (var program in (string[])["Xvfb", "openbox", "xdotool"])
            Assert.SkipUnless(Environment.GetEnvironmentVariable("PATH")!.Split(':').Any(folder => File.Exists(Path.Combine(folder, program))), $"{program} isn't installed");
        display = ":" + await Start("Xvfb", "-displayfd", "1", "-screen", "0", "1280x720x24", "-noreset", "-nolisten", "tcp").StandardOutput.ReadLineAsync();
        var manager = Start("openbox").Id;
        Assert.True(SpinWait.SpinUntil(() => Succeeds("xdotool get_num_desktops"), MainThread.Patience), "openbox didn't start");
        SDL_setenv_unsafe("DISPLAY", display, 1);
        Environment.SetEnvironmentVariable("WAYLAND_DISPLAY", null);
        window = Task.Factory.StartNew(Show, TaskCreationOptions.LongRunning);
        _ = window.ContinueWith(ended => heard.Add($"closed {ended.Exception}"), TaskScheduler.Default);
        Assert.Equal("shown", Next());

        foreach (var (inFront, width) in (ReadOnlySpan<(string, int)>)[("Target", 500), ("Other", 600)])
        {
            Do($"xdotool search --sync --onlyvisible --name {inFront} windowactivate --sync");
            Do($"kill -STOP {manager}");
            Do("xdotool search --onlyvisible --name Target mousemove --window %1 300 200 click 1");
            // The click that brings the window to the front waits for the window manager.
            if (inFront == "Target") Assert.Equal("click", Next());
            // Two clicks within 10 ms count as one in any case.
            Do("xdotool sleep 0.1");
            Do($"kill -CONT {manager}");
            if (inFront == "Other") Assert.Equal("click", Next());
            // The window manager changes the size only after it has let the click pass.
            Do($"xdotool search --onlyvisible --name Target windowsize {width} 300");
            Assert.True(SpinWait.SpinUntil(() => host!.Display.PixelSize.Width == width, MainThread.Patience), "the size stayed");
            host!.Main.Post(() => heard.Add("resized"));
            Assert.Equal("resized", Next());
        }
    }

    void Show()
    {
        host = new GameHost();
        host.Build(null, static b => b.Add<Box>("Target").Fill()).Object.Add<Target>().Heard = heard.Add;
        SdlWindow.Run(host, new WindowOptions("Target")
        {
            Width = 400, Height = 300,
            Shown = () =>
            {
                unsafe { SDL_CreateWindow("Other", 100, 100, 0); }
                heard.Add("shown");
            }
        });
        host.Dispose();
    }

    public void Dispose()
    {
        // The window is closed before its screen: without a screen, X11 would end this process.
        host?.Main.Post(host.Close);
        if (window != null) Task.WaitAny(window);
        foreach (var process in started)
        {
            process.Kill();
            process.Dispose();
        }
    }
}
