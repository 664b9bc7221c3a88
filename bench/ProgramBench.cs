using System.Diagnostics;
using System.Globalization;

namespace Norvel.Bench;

/// <summary>The published program in a real window, its own back-end included. Needs Xvfb, openbox and xdotool; files are warm.</summary>
static class ProgramBench
{
    const int Starts = 7;
    /// <summary>The button of the first child's card in the parent's home.</summary>
    const string FirstCard = "213 566";

    public static void Run(Report inReport)
    {
        var folder = Directory.CreateTempSubdirectory("lumora-bench-").FullName;
        Process? screen = null, manager = null;
        try
        {
            var program = Publish(Path.Combine(folder, "program"));
            screen = Begin("Xvfb", "-displayfd 1 -screen 0 1400x900x24 -nolisten tcp", redirect: true);
            Environment.SetEnvironmentVariable("DISPLAY", ":" + screen.StandardOutput.ReadLine());
            Environment.SetEnvironmentVariable("SDL_AUDIODRIVER", "dummy");
            manager = Begin("openbox", "");
            Measure(inReport, program, Path.Combine(folder, "data"));
        }
        catch (System.ComponentModel.Win32Exception error) { Console.WriteLine($"skipped: the program in a window ({error.Message})"); }
        finally
        {
            manager?.Kill();
            screen?.Kill();
            Directory.Delete(folder, true);
        }
    }

    static void Measure(Report inReport, string inProgram, string inData)
    {
        // The first start fills the database; signing in there leads the later ones to the parent's home.
        using (var first = new Session(inProgram, inData))
        {
            first.WaitFor("The intro may be left");
            first.Do("sleep 5 type 20000001");
            first.Do("key Return sleep 2 type 1234");
            first.Do("key Return");
            first.WaitFor("Load Scene");
            first.Do("sleep 3");
        }
        var pictures = new List<double>();
        var ready = new List<double>();
        for (var i = 0; i < Starts; i++)
        {
            using var session = new Session(inProgram, inData);
            ready.Add(session.WaitFor("The intro may be left"));
            pictures.Add(session.WaitFor("First picture"));
        }
        inReport.Add("process start to the first picture", Middle(pictures), "ms", 300);
        inReport.Add("process start until the intro may be left", Middle(ready), "ms", 1000);

        using var road = new Session(inProgram, inData);
        road.WaitFor("The intro may be left");
        road.Do("sleep 6");
        var scenes = road.Count("Load Scene");
        var pressed = road.Now;
        road.Do($"mousemove --window WINDOW {FirstCard} mousedown 1 sleep 0.05 mouseup 1");
        // The loading scene, then the hub.
        inReport.Add("from a pupil's card to the hub", road.WaitFor("Load Scene", scenes + 2) - pressed, "ms", 1000);
        inReport.Add("longest frame on the way (0: none above 50 ms)", road.LongestFrame, "ms", 100);
        road.Do("sleep 60");
        var (cpu, seconds) = (road.Cpu, road.Now);
        road.Do("sleep 10");
        inReport.Add("the hub with Tumbo idling, share of a core", (road.Cpu - cpu) * 100_000 / (road.Now - seconds), "%", 10);
        inReport.Add("the hub after a minute, memory", road.Memory, "MB", 200);
    }

    static double Middle(List<double> inTimes) => inTimes.Order().ElementAt(inTimes.Count / 2);

    static string Publish(string inFolder)
    {
        var root = new DirectoryInfo(AppContext.BaseDirectory);
        while (root != null && !File.Exists(Path.Combine(root.FullName, "Lumora.slnx"))) root = root.Parent;
        using var publish = Begin("dotnet", $"publish \"{root!.FullName}/src/Lumora\" -c Release -v q -o \"{inFolder}\"");
        publish.WaitForExit();
        return publish.ExitCode == 0 ? Path.Combine(inFolder, "Lumora") : throw new InvalidOperationException("The program could not be published");
    }

    static Process Begin(string inProgram, string inArguments, bool redirect = false) =>
        Process.Start(new ProcessStartInfo(inProgram, inArguments) { RedirectStandardOutput = redirect })!;

    /// <summary>One run of the program, with its log and a hand on its window.</summary>
    sealed class Session : IDisposable
    {
        readonly Process process;
        readonly List<(double time, string text)> lines = [];

        readonly TaskCompletionSource<TimeOnly> started = new();
        readonly TimeOnly start;

        public Session(string inProgram, string inData)
        {
            // The shell says when it gives way to the program: neither the fork of this process nor the system's
            // idea of a process's age, which drifts from the clock, gets into the times.
            process = Begin("sh", $"-c \"date -u +%H:%M:%S.%3N; exec '{inProgram}' --log --data '{inData}'\"", redirect: true);
            process.OutputDataReceived += (_, line) =>
            {
                if (line.Data?.Split(' ', 2) is not [var time, ..] words || !TimeOnly.TryParse(time, CultureInfo.InvariantCulture, out var at)) return;
                if (words is not [_, var text]) started.SetResult(at);
                else lock (lines) lines.Add(((at - started.Task.Result).TotalMilliseconds, text));
            };
            process.BeginOutputReadLine();
            start = started.Task.Result;
        }

        public double Now => (TimeOnly.FromDateTime(DateTime.UtcNow) - start).TotalMilliseconds;
        public double Memory { get { process.Refresh(); return process.WorkingSet64 / 1e6; } }
        public double Cpu { get { process.Refresh(); return process.TotalProcessorTime.TotalSeconds; } }

        (double time, string text)[] With(string inText)
        {
            lock (lines) return [.. lines.Where(l => l.text.Contains(inText, StringComparison.Ordinal))];
        }

        public int Count(string inText) => With(inText).Length;

        public double LongestFrame =>
            With("A frame took").Where(static l => l.time > 1000).Select(static l => double.Parse(l.text.Split(' ')[3], CultureInfo.InvariantCulture)).DefaultIfEmpty(0).Max();

        public double WaitFor(string inText, int inCount = 1)
        {
            for (var end = Now + 30_000; Now < end; Task.Delay(5).Wait())
                if (With(inText) is var found && found.Length >= inCount) return found[inCount - 1].time;
            throw new TimeoutException($"The program never said \"{inText}\"");
        }

        public void Do(string inCommands)
        {
            var find = Begin("xdotool", "search --sync --onlyvisible --name ^Lumora$", redirect: true);
            var window = find.StandardOutput.ReadToEnd().Trim().Split('\n')[^1];
            using var hand = Begin("xdotool", inCommands.Replace("WINDOW", window, StringComparison.Ordinal));
            hand.WaitForExit();
        }

        public void Dispose()
        {
            Begin("kill", process.Id.ToString(CultureInfo.InvariantCulture)).WaitForExit();
            process.WaitForExit();
            process.Dispose();
        }
    }
}
