using System.Diagnostics;
using System.Numerics;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>
/// Runs the whole program without a window, with its own back-end, from the intro on. Tests use it as a person does:
/// <code>
/// using var game = new GameSession(inParent: "20000001");
/// game.LeaveIntro();
/// game.WaitForScene(PlayerSceneName.ParentHome);
/// game.Tap("Adam Haddad");
/// </code>
/// </summary>
sealed class GameSession : IDisposable
{
    const float Frame = 1 / 60f;
    // Game time runs faster than real time: a frame waits 2 ms, or not at all in Pass. While a request is under way, a frame waits up to a second
    // for the response, so that a slow response on a busy computer costs little game time.
    static readonly TimeSpan FrameOnTheWall = TimeSpan.FromMilliseconds(2), LongestAnswer = TimeSpan.FromSeconds(1);

    readonly string folder = Directory.CreateTempSubdirectory("lumora-game-").FullName;
    readonly ManualResetEventSlim posted = new();
    readonly List<GameHost> killed = [];
    // The scenes that were opened since a test last waited for one. A loading screen may already have been replaced by the next scene.
    readonly List<string> passed = [];
    readonly ScriptedRun? script;
    readonly string[] computer;
    readonly TimeSpan deliveryTime;
    readonly bool ownsServer;
    AppSection section;
    string? fault;

    /// <param name="inParent">The phone number of a parent who is already signed in.</param>
    /// <param name="inServer">True to start the back-end at once; otherwise the test calls <c>Server.Start()</c>.</param>
    /// <param name="inLanguage">"ar", "fr" or "en".</param>
    /// <param name="inScript">The steps that the program takes by itself.</param>
    /// <param name="inComputer">Language and country that the computer is set to, such as "fr-TN".</param>
    /// <param name="inKnowsHub">True when the pupils have already seen the tour of the hub.</param>
    /// <param name="inBeside">
    /// Another session whose back-end this one shares, for tests with two devices. Static members such as <c>Application</c> belong to the
    /// session that stepped last.
    /// </param>
    /// <param name="inHurries">True to limit the time that a frame spends on loaded data, as a real window does.</param>
    public GameSession(string? inParent = null, bool inServer = true, string inLanguage = "fr", AppSection inSection = AppSection.Player, ScriptedRun? inScript = null,
        string inComputer = "", bool inKnowsHub = true, bool inHurries = false, GameSession? inBeside = null)
    {
        deliveryTime = inHurries ? TimeSpan.FromMilliseconds(8) : TimeSpan.MaxValue;
        ownsServer = inBeside == null;
        Server = inBeside?.Server ?? GameServer.InFolder(Directory.CreateDirectory(Path.Combine(folder, "server")).FullName);
        if (ownsServer) Server.TextMessage = (phone, code) => LumoraGame.TakeTextMessage(Host!, phone, code);
        if (ownsServer && inServer) Server.Start();
        section = inSection;
        script = inScript;
        computer = inComputer.Split('-');
        Host = Open();
        var keys = new PlayerPrefKeys();
        Host.Settings.Set(keys.languageSettingsKey, inLanguage);
        for (var pupil = 1; inKnowsHub && pupil < 40; pupil++) Host.Settings.Set($"tutorialSkip{1000 + pupil}", "[0]");
        if (inParent != null) Host.Settings.SetSecret(keys.accessToken, Server.SignIn(inParent));
        Begin();
    }

    GameHost Open()
    {
        var host = new GameHost(new HostOptions { DataFolder = Path.Combine(folder, "game"), DeliveryTime = deliveryTime });
        host.Main.OnPosted += posted.Set;
        host.Log.OnEntry += entry =>
        {
            Lines.Add($"{entry.Kind}: {entry.Text}");
            // A misspelled text id or a missing picture is only visible on the screen, where no test would notice it. Its log entry makes the
            // test fail.
            if (entry.Kind == LogKind.Exception || entry.Text.Contains("language text with id", StringComparison.Ordinal) || entry.Text.StartsWith("There is no picture", StringComparison.Ordinal)
                || entry.Text.StartsWith("glyphs.json has no", StringComparison.Ordinal)) fault ??= entry.Text + "\n" + entry.StackTrace;
        };
        host.Resize(1920, 1080);
        return host;
    }

    void Begin()
    {
        var settings = Host.Service<ProgramSettings>();
        settings.OpenedWith = Link;
        (settings.Language, settings.Country) = (computer[0], computer[^1]);
        settings.Script = script;
        LumoraGame.Start(Host, Server.Address, null, section);
        Step();
        Application.OnPlayerSceneChange += scene => passed.Add(scene.ToString());
    }

    /// <summary>Closes the program and starts it again on the same device.</summary>
    /// <param name="inIsKilled">True to kill the program, which then saves nothing more.</param>
    public void Restart(bool inIsKilled = false)
    {
        // Settings are written to the disk a moment after they were set. Tests don't kill the program within that moment.
        if (inIsKilled)
        {
            Host.Settings.Flush();
            killed.Add(Host);
        }
        else Host.Dispose();
        Host = Open();
        Begin();
    }

    /// <summary>Starts the pupils' program for a parent, on the same device and with the same back-end that the author used.</summary>
    public void RestartAsParent(string inPhone, string inLanguage)
    {
        var keys = new PlayerPrefKeys();
        Host.Settings.SetSecret(keys.accessToken, Server.SignIn(inPhone));
        Host.Settings.Set(keys.languageSettingsKey, inLanguage);
        section = AppSection.Player;
        Restart();
    }

    /// <summary>The address that is passed to the program at its next start.</summary>
    public string Link { get; set; } = "";
    public GameHost Host { get; private set; }
    public GameServer Server { get; }
    /// <summary>The log entries, each with its kind before the text.</summary>
    public List<string> Lines { get; } = [];
    /// <summary>
    /// True when the log contains this word or number by itself. Longer numbers, such as ports and seeds, may contain the same digits by chance.
    /// </summary>
    public bool Tells(string inWord) => Lines.Exists(line => Regex.IsMatch(line, $@"\b{Regex.Escape(inWord)}\b"));
    /// <summary>True for tests that cause errors on purpose.</summary>
    public bool ExpectsErrors { get; init; }
    public string Scene => Host.Scenes.Active.Name;
    public PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>Loads the pupil's counters from the back-end.</summary>
    public AchievementsModel Booked()
    {
        AchievementsModel? known = null;
        DataBaseManager.SendRequestGeneric<AchievementsModel>(DataBaseManager.CreateGetRequest(ApiList.GetAchievements(Models.currentStudent!.id)), reply => known = reply.data, null);
        WaitFor(() => known != null, "the back-end's counters");
        return known!;
    }

    public void Step() => Step(FrameOnTheWall);

    /// <param name="inPause">The real time to wait before the frame when no response is expected.</param>
    void Step(TimeSpan inPause)
    {
        posted.Wait(Host.Web.UnderWay > 0 && !Server.IsSlow ? LongestAnswer : inPause);
        posted.Reset();
        Host.Step(Frame);
        // The program goes on after an error in a callback, but the test must fail.
        if (fault != null && !ExpectsErrors) throw new InvalidOperationException($"An error in {Scene}: {fault}");
    }

    /// <summary>Waits for a state while game time stands still: animations don't move, but the back-end's responses arrive.</summary>
    public bool Becomes(Func<bool> inState) => SpinWait.SpinUntil(() =>
    {
        Host.Step(0);
        return inState();
    }, TimeSpan.FromSeconds(60));

    /// <summary>
    /// Raises the timeout of requests to ten minutes. The usual half a minute may pass by chance on a busy computer, and the program would give
    /// up a request that the test holds back.
    /// </summary>
    public static void NeverGiveUp() => Application.Parameters.database.requestTimeOut = 600;

    /// <summary>Lets game time pass as quickly as the computer can. What takes real time, such as a delayed response or a file, needs <see cref="WaitFor(Func{bool}, string, float)"/>.</summary>
    public void Pass(float inSeconds)
    {
        for (var left = inSeconds; left > 0; left -= Frame) Step(TimeSpan.Zero);
    }

    /// <param name="inSeconds">
    /// Seconds of game time before the test fails. The test also waits until no request has been open for ten real seconds, but at most for a minute,
    /// because the back-end works in real time. The program waits for up to a minute of game time before it repeats a message, which takes longer than
    /// a real minute on a busy computer.
    /// </param>
    public void WaitFor(Func<bool> inCondition, string inWhat, float inSeconds = 120) => WaitFor(inCondition, () => inWhat, inSeconds);

    void WaitFor(Func<bool> inCondition, Func<string> inWhat, float inSeconds)
    {
        var (start, lastRequest) = (Stopwatch.GetTimestamp(), Stopwatch.GetTimestamp());
        for (var left = inSeconds; left > 0 || Stopwatch.GetElapsedTime(lastRequest).TotalSeconds < 10 && Stopwatch.GetElapsedTime(start).TotalSeconds < 60; left -= Frame)
        {
            if (inCondition()) return;
            var isAsking = Host.Web.UnderWay > 0;
            Step();
            if (isAsking) lastRequest = Stopwatch.GetTimestamp();
        }
        // The response may have arrived in the last frame.
        if (inCondition()) return;
        Picture("failed");
        throw new InvalidOperationException($"Waited {inSeconds} s for {inWhat()} in {Scene}. The log ends:\n{string.Join('\n', Lines.TakeLast(25))}");
    }

    public void WaitForScene(PlayerSceneName inScene, float inSeconds = 120) => WaitForScene(inScene.ToString(), inSeconds);
    public void WaitForScene(string inScene, float inSeconds = 120)
    {
        WaitFor(() => Scene == inScene || inScene.EndsWith("Loading", StringComparison.Ordinal) && passed.Contains(inScene), "the scene " + inScene, inSeconds);
        passed.Clear();
    }

    /// <summary>Waits for the subjects of the pupil's year and their pictures, which are loaded while the hub is already open.</summary>
    public List<SubjectModel> WaitForSubjects()
    {
        WaitFor(static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(AddressableScenesList.SubjectMenuSelection), "the subjects");
        return Models.selectedLevel!.Subjects;
    }

    /// <summary>Skips the intro once the next scene is loaded. After a restart the intro may end by itself.</summary>
    public void LeaveIntro()
    {
        WaitForScene(PlayerSceneName.Intro);
        WaitFor(static () => Application.GetPanel<Shell.Intro.IntroPanel>() is not { CanSkip: false }, "the scene behind the intro");
        Application.GetPanel<Shell.Intro.IntroPanel>()?.OnIntroComplete();
        WaitFor(() => Scene != nameof(PlayerSceneName.Intro), "the end of the intro");
    }

    /// <summary>Opens a scene directly, without the screens that lead there.</summary>
    public void Open(PlayerSceneName inScene)
    {
        passed.Clear();
        Application.LoadPlayerSceneAnyway(inScene);
        // The scene may be open already and is then loaded again.
        WaitFor(() => passed.Contains(inScene.ToString()), "the scene " + inScene);
        passed.Clear();
    }

    IEnumerable<Component> All =>
        new[] { Host.Scenes.Active, Host.Scenes.Permanent }.Concat(Host.Scenes.Additive).SelectMany(static s => s.GetAll<Component>());

    static bool IsShown(Component inThing)
    {
        if (!inThing.Object.ActiveInTree || inThing.Rect.Alpha < 0.01f) return false;
        for (var o = inThing.Object; o != null; o = o.Parent)
            if (o.Get<Canvas>() is { Enabled: false }) return false;
        return true;
    }

    /// <summary>Returns the visible object of this name, or null.</summary>
    public SceneObject? Find(string inName) => All.FirstOrDefault(c => c.Name == inName && IsShown(c))?.Object;

    /// <summary>True when a visible text contains these words.</summary>
    public bool Sees(string inWords) => Texts.Exists(text => text.Contains(WithPlainBlanks(inWords), StringComparison.Ordinal));

    /// <summary>All visible texts, with ordinary spaces in place of non-breaking ones.</summary>
    public List<string> Texts => [.. All.OfType<Text>().Where(static t => IsShown(t) && t.Value.Length > 0).Select(static t => WithPlainBlanks(t.Value))];

    static string WithPlainBlanks(string inText) => inText.Replace('\u00A0', ' ');

    /// <summary>Taps the middle of a named object as soon as the object is visible and not covered. In a list, scrolls to it first.</summary>
    /// <param name="inTimes">More than one for impatient users: the later taps hit whatever is at that point by then.</param>
    /// <param name="inApart">Seconds from one tap to the next.</param>
    public void Tap(string inName, int inTimes = 1, float inApart = 0) => Tap(inName, () => Find(inName), inTimes, inApart);

    /// <summary>Taps a component whose name several others share.</summary>
    public void Tap(Component inThing) => Tap(inThing.Name, () => inThing.Object, 1, 0);

    void Tap(string inName, Func<SceneObject?> inFind, int inTimes, float inApart)
    {
        var point = Reach(inName, inFind);
        for (; inTimes > 0; inTimes--)
        {
            Post(InputKind.PointerDown, point);
            Post(InputKind.PointerUp, point);
            if (inTimes > 1) Pass(inApart);
        }
    }

    /// <summary>Returns the middle of an object once a tap there would hit the object.</summary>
    Vector2 Reach(string inName, Func<SceneObject?> inFind)
    {
        var point = Vector2.Zero;
        WaitFor(() =>
        {
            if (inFind()?.Rect is not { } rect) return false;
            if (IsHit()) return true;
            // Scrolls the object into view, as a mouse wheel would.
            rect.Object.GetUpwards<ScrollView>()?.Reveal(rect);
            return IsHit();

            bool IsHit() => Host.Input.Takes(point = Middle(rect)) && Host.Display.Hit(point)?.Object.IsWithin(rect.Object) == true;
        }, () => $"a chance to touch \"{inName}\" (now on top: {(inFind() is { Rect: var r } ? Host.Display.Hit(Middle(r))?.Name ?? "nothing" : "not shown; what can be pressed is " + string.Join(", ", All.OfType<Control>().Where(IsShown).Select(static control => control.Name).Distinct()))})", 10);
        return point;
    }

    /// <summary>Drags a named object onto another one.</summary>
    public void Drag(string inName, string inTarget)
    {
        WaitFor(() => Find(inName) != null && Find(inTarget) != null, $"\"{inName}\" and \"{inTarget}\"", 10);
        Drag(Middle(Find(inName)!.Rect), Middle(Find(inTarget)!.Rect));
    }

    public void Drag(Component inThing, Component inTarget) => Drag(Middle(inThing.Rect), Middle(inTarget.Rect));

    /// <summary>Drags a piece to a place, once no other piece moves above it.</summary>
    public void Carry(Component inPiece, Component inPlace) => Drag(Reach(inPiece.Name, () => inPiece.Object), Middle(inPlace.Rect));

    static Vector2 Middle(RectTransform inThing) => inThing.ToWorld(inThing.Center);

    void Drag(Vector2 from, Vector2 to)
    {
        Post(InputKind.PointerDown, from);
        for (var part = 0.1f; part <= 1.01f; part += 0.1f) Post(InputKind.PointerMove, Vector2.Lerp(from, to, part));
        Post(InputKind.PointerUp, to);
    }

    void Post(InputKind inKind, Vector2 inPoint)
    {
        var scale = Host.Display.PixelsPerUnit;
        Host.Post(new InputEvent(inKind) { X = inPoint.X * scale, Y = Host.Display.PixelSize.Height - inPoint.Y * scale });
        Step();
    }

    /// <summary>Types into the focused control.</summary>
    public void Type(string inText)
    {
        foreach (var character in inText)
        {
            Host.Post(new InputEvent(InputKind.Text) { Text = character.ToString() });
            Step();
        }
    }

    public void Press(Key inKey, KeyMods inMods = default)
    {
        Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey, Mods = inMods });
        Host.Post(new InputEvent(InputKind.KeyUp) { Key = inKey });
        Step();
    }

    public void Picture(string inName) => Sheet.Keep(Host, inName);

    public void Dispose()
    {
        Host.Dispose();
        foreach (var host in killed) host.Dispose();
        if (ownsServer) Server.Dispose();
        posted.Dispose();
        // Background work of the program, such as unpacking files, may use the folder for another moment.
        SpinWait.SpinUntil(IsFolderGone, TimeSpan.FromSeconds(10));
    }

    bool IsFolderGone()
    {
        try { Directory.Delete(folder, recursive: true); }
        catch (DirectoryNotFoundException) { return !Directory.Exists(folder); }
        catch (IOException) { return false; }
        return true;
    }
}
