using System.Diagnostics;
using System.Globalization;

namespace Norvel.Bench;

/// <summary>
/// Measures the published program in a real window, together with its own back-end. Requires Xvfb, openbox and xdotool. The first start
/// isn't measured, so the program's files are in the disk cache.
/// </summary>
static class ProgramBench
{
    const int Walks = 3, FirstResults = 4, Results = 14, IdleSeconds = 8;
    /// <summary>Seconds after which a scene has finished loading and has freed the memory that it no longer needs.</summary>
    const double Settled = 2.5;

    // Positions in the window, in the format of xdotool.
    const string FirstCard = "568 566", Message = "640 503", Learn = "640 640", English = "236 530", Go = "640 608", RedUmbrella = "1060 290", FourthExercise = "523 640",
        Check = "640 650", Next = "640 685", Replay = "494 640";
    /// <summary>The positions of the right answers in the fourth exercise.</summary>
    static readonly string[] answers = ["500 500", "500 295"];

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
        // The first start fills the database, and its sign-in lets the later starts begin in the parent's home. The first visit to the chapter
        // downloads it, and shows the instructions for its exercises.
        using (var first = new Session(inProgram, inData))
        {
            first.WaitForScene("Authentication");
            first.Do("sleep 2 type 20000001");
            first.Do("key Return sleep 2 type 1234");
            first.Do("key Return");
            first.WaitForScene("ParentHome");
            first.Press(FirstCard, Settled, "MainApp");
            // A new pupil first gets a present and a welcome message. The welcome message leads to the subjects.
            first.Press(Message, 4);
            first.Press(Message, 3);
            first.Do("key Escape sleep 3");
            OpenChapter(first);
            first.Press(FourthExercise, 3);
            first.Press(Check, 1);
        }
        var starts = new List<(double picture, double ready, double home)>();
        var walks = new List<(double hub, double chapter, List<double> frames, double homeMemory, double hubMemory, double chapterMemory)>();
        while (walks.Count < Walks)
        {
            using var session = new Session(inProgram, inData);
            starts.Add((session.WaitFor("First picture"), session.WaitFor("The intro may be left"), session.WaitForScene("ParentHome")));
            var isLast = walks.Count == Walks - 1;
            walks.Add(Walk(session, isLast ? () => Idle(inReport, session) : null));
            if (isLast) Play(inReport, session);
        }
        inReport.Add("process start to the first picture", starts.Min(static s => s.picture), "ms", 300);
        inReport.Add("process start until the intro may be left", starts.Min(static s => s.ready), "ms", 1000);
        inReport.Add("process start to the parent's home, signed in, untouched", starts.Min(static s => s.home), "ms", 1400);
        inReport.Add("from a pupil's card to the hub", walks.Min(static w => w.hub), "ms", 300);
        inReport.Add("opening a chapter with 78 clips", walks.Min(static w => w.chapter), "ms", 300);
        // For each step the best of all walks counts: other processes on this machine mostly disturb only some of them.
        inReport.Add("longest frame from the start to there (0: none above 50 ms)",
            Enumerable.Range(0, walks[0].frames.Count).Max(step => walks.Min(w => w.frames[step])), "ms", 50);
        inReport.Add("memory in the parent's home", walks.Min(static w => w.homeMemory), "MB", 135);
        inReport.Add("memory in the hub", walks.Min(static w => w.hubMemory), "MB", 145);
        inReport.Add("memory in the chapter", walks.Min(static w => w.chapterMemory), "MB", 155);
        if (OperatingSystem.IsLinux())
            inReport.Add("the machine's load meanwhile (above 1: others took time from it)", double.Parse(File.ReadAllText("/proc/loadavg").Split(' ')[0], CultureInfo.InvariantCulture) / Environment.ProcessorCount, "x");
    }

    static void Idle(Report inReport, Session inSession)
    {
        inSession.Do($"sleep {IdleSeconds}");
        var (cpu, start) = (inSession.Cpu, inSession.Now);
        inSession.Do($"sleep {IdleSeconds}");
        inReport.Add("the hub with Tumbo idling, share of a core", (inSession.Cpu - cpu) * 100_000 / (inSession.Now - start), "%", 10);
        inReport.Add("the hub after that, memory", inSession.Memory, "MB", 145);
    }

    static void Play(Report inReport, Session inSession)
    {
        inSession.Press(FourthExercise, 3);
        var after = Enumerable.Range(1, Results).Select(result => PlayOnce(inSession, result is FirstResults or Results)).ToArray();
        inReport.Add("memory that each further result takes", (after[Results - 1] - after[FirstResults - 1]) / (Results - FirstResults), "MB", 0.5);
    }

    /// <summary>Goes from the parent's home to the hub and into the chapter, and returns what was measured on the way.</summary>
    static (double hub, double chapter, List<double> frames, double homeMemory, double hubMemory, double chapterMemory) Walk(Session inSession, Action? inHub)
    {
        inSession.Settle();
        var home = inSession.Memory;
        var toHub = inSession.Press(FirstCard, Settled, "MainApp");
        var hub = inSession.Memory;
        inHub?.Invoke();
        var toChapter = OpenChapter(inSession);
        return (toHub, toChapter, inSession.Frames, home, hub, inSession.Memory);
    }

    static double OpenChapter(Session inSession)
    {
        inSession.Press(Learn, 2);
        inSession.Press(English, 2);
        inSession.Press(Go, 3);
        inSession.Press(RedUmbrella, 2);
        var took = inSession.Press(Go, Settled, "InGame");
        // The positions above belong to the exercises of this chapter. If the course had another chapter here, the results would be wrong.
        inSession.WaitFor("OpenChapter ChapterName: The red umbrella");
        return took;
    }

    /// <summary>Answers the exercise until its result is shown, and starts it again.</summary>
    /// <returns>The memory in use at the result. With <c>inMeasures</c> it has had time to settle.</returns>
    static double PlayOnce(Session inSession, bool inMeasures)
    {
        foreach (var answer in answers)
        {
            inSession.Press(answer, 0.2);
            inSession.Press(Check, 3);
            inSession.Press(Next, 1.5);
        }
        if (inMeasures) inSession.Settle();
        var memory = inSession.Memory;
        inSession.Press(Replay, 1.5);
        return memory;
    }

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

    /// <summary>One run of the program, with its log and control over its window.</summary>
    sealed class Session : IDisposable
    {
        readonly Process process;
        readonly List<(double time, string text)> lines = [];

        readonly TaskCompletionSource<TimeOnly> started = new();
        readonly TimeOnly start;
        string? window;

        public Session(string inProgram, string inData)
        {
            // The shell prints the time and is then replaced by the program, so the start of the shell isn't measured. Process.StartTime isn't used,
            // because it drifts from the clock.
            process = Begin("sh", $"-c \"date -u +%H:%M:%S.%3N; exec '{inProgram}' --log --data '{inData}'\"", redirect: true);
            process.OutputDataReceived += (_, line) =>
            {
                if (line.Data?.Split(' ', 2) is not [var time, ..] words || !TimeOnly.TryParse(time, CultureInfo.InvariantCulture, out var at)) return;
                if (words is not [_, var text]) started.SetResult(at);
                else lock (lines) lines.Add(((at - started.Task.Result).TotalMilliseconds, text + '\n'));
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

        /// <summary>The longest frame of each step so far: first of the start, then after each press.</summary>
        public List<double> Frames { get; } = [];

        double LongestFrame(double inSince) => With("A frame took").Where(l => l.time > inSince)
            .Select(static l => double.Parse(l.text.Split(' ')[3], CultureInfo.InvariantCulture)).DefaultIfEmpty(0).Max();

        /// <summary>Presses a position in the window, then waits.</summary>
        /// <param name="inScene">The scene that the press opens. The method returns the milliseconds until this scene is open, or 0 without a scene.</param>
        public double Press(string inPlace, double inSeconds, string? inScene = null)
        {
            if (Frames.Count == 0) Frames.Add(LongestFrame(0));
            Do($"mousemove --window WINDOW {inPlace} mousedown 1 sleep 0.05");
            var pressed = Now;
            Do("mouseup 1");
            var took = inScene == null ? 0 : WaitForScene(inScene) - pressed;
            Do(string.Create(CultureInfo.InvariantCulture, $"sleep {inSeconds}"));
            Frames.Add(LongestFrame(pressed));
            return took;
        }

        public double WaitForScene(string inScene) => WaitFor($"OpenScene Scene_Name: {inScene}\n");

        public double WaitFor(string inText, int inCount = 1)
        {
            for (var end = Now + 30_000; Now < end; Task.Delay(5).Wait())
                if (With(inText) is var found && found.Length >= inCount) return found[inCount - 1].time;
            throw new TimeoutException($"The program never said \"{inText}\"");
        }

        public void Do(string inCommands)
        {
            window ??= FindWindow();
            using var hand = Begin("xdotool", inCommands.Replace("WINDOW", window, StringComparison.Ordinal));
            hand.WaitForExit();
        }

        public void Settle() => Do(string.Create(CultureInfo.InvariantCulture, $"sleep {Settled}"));

        static string FindWindow()
        {
            using var find = Begin("xdotool", "search --sync --onlyvisible --name ^Lumora$", redirect: true);
            return find.StandardOutput.ReadToEnd().Trim().Split('\n')[^1];
        }

        public void Dispose()
        {
            Begin("kill", process.Id.ToString(CultureInfo.InvariantCulture)).WaitForExit();
            process.WaitForExit();
            process.Dispose();
        }
    }
}
