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
/// The whole program without a window, with a back-end of its own, from the intro on. Use it like a person:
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
    // Game time runs ahead of the clock on the wall. While an answer is due it stands still: on a busy computer that takes long.
    static readonly TimeSpan FrameOnTheWall = TimeSpan.FromMilliseconds(2), LongestAnswer = TimeSpan.FromSeconds(1);

    readonly string folder = Directory.CreateTempSubdirectory("lumora-game-").FullName;
    readonly ManualResetEventSlim posted = new();
    readonly List<GameHost> killed = [];
    // Since a scene was last waited for. A loading screen may have given way to the next one already.
    readonly List<string> passed = [];
    readonly ScriptedRun? script;
    readonly string[] computer;
    readonly TimeSpan deliveryTime;
    readonly bool ownsServer;
    AppSection section;
    string? fault;

    /// <param name="inParent">The phone of a parent who is signed in already.</param>
    /// <param name="inServer">Whether the back-end is there from the start; else call <c>Server.Start()</c>.</param>
    /// <param name="inLanguage">"ar", "fr" or "en".</param>
    /// <param name="inScript">What the program does by itself.</param>
    /// <param name="inComputer">Language and country that the computer is set to, such as "fr-TN".</param>
    /// <param name="inKnowsHub">Nobody is shown around the hub.</param>
    /// <param name="inBeside">Another one, whose back-end this one uses, too: two people at work. What looks static belongs to the one that stepped last.</param>
    /// <param name="inHurries">Frames don't wait for what takes long, as in a window.</param>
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
            // A misspelled text id shows on the screen, where no test would look, and so does a picture that nobody built.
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
    /// <param name="inIsKilled">The program ends where it stands and saves nothing more.</param>
    public void Restart(bool inIsKilled = false)
    {
        // What was stored is on the disk a moment later, and nobody pulls the plug within that moment.
        if (inIsKilled)
        {
            Host.Settings.Flush();
            killed.Add(Host);
        }
        else Host.Dispose();
        Host = Open();
        Begin();
    }

    /// <summary>A parent starts the pupils' program on the device on which somebody wrote, with the same back-end.</summary>
    public void RestartAsParent(string inPhone, string inLanguage)
    {
        var keys = new PlayerPrefKeys();
        Host.Settings.SetSecret(keys.accessToken, Server.SignIn(inPhone));
        Host.Settings.Set(keys.languageSettingsKey, inLanguage);
        section = AppSection.Player;
        Restart();
    }

    /// <summary>The address that the next start is given.</summary>
    public string Link { get; set; } = "";
    public GameHost Host { get; private set; }
    public GameServer Server { get; }
    /// <summary>The log, with the kind of each entry before it.</summary>
    public List<string> Lines { get; } = [];
    /// <summary>Whether the log holds this by itself. Within longer numbers, such as ports and seeds, any digits come up now and then.</summary>
    public bool Tells(string inWord) => Lines.Exists(line => Regex.IsMatch(line, $@"\b{Regex.Escape(inWord)}\b"));
    /// <summary>For tests that break something on purpose.</summary>
    public bool ExpectsErrors { get; init; }
    public string Scene => Host.Scenes.Active.Name;
    public PlayerModels Models => Application.GetPlayerModel()!;

    /// <summary>The pupil's counters as the back-end has them.</summary>
    public AchievementsModel Booked()
    {
        AchievementsModel? known = null;
        DataBaseManager.SendRequestGeneric<AchievementsModel>(DataBaseManager.CreateGetRequest(ApiList.GetAchievements(Models.currentStudent!.id)), reply => known = reply.data, null);
        WaitFor(() => known != null, "the back-end's counters");
        return known!;
    }

    public void Step()
    {
        posted.Wait(Host.Web.UnderWay > 0 && !Server.IsSlow ? LongestAnswer : FrameOnTheWall);
        posted.Reset();
        Host.Step(Frame);
        // The program goes on after an error in one callback; a test must not.
        if (fault != null && !ExpectsErrors) throw new InvalidOperationException($"An error in {Scene}: {fault}");
    }

    /// <summary>Waits while time stands still: no show comes to its end, but the back-end answers all the same.</summary>
    public bool Becomes(Func<bool> inState) => SpinWait.SpinUntil(() =>
    {
        Host.Step(0);
        return inState();
    }, TimeSpan.FromSeconds(60));

    /// <summary>
    /// Whoever waits for an answer that never comes waits for good. Otherwise the program gives it up after half a minute, and how long a screen
    /// has waited says nothing on a busy computer.
    /// </summary>
    public static void NeverGiveUp() => Application.Parameters.database.requestTimeOut = 600;

    /// <summary>Lets game time pass.</summary>
    public void Pass(float inSeconds)
    {
        for (var left = inSeconds; left > 0; left -= Frame) Step();
    }

    /// <param name="inSeconds">Of game time. The back-end answers in real time, so a busy computer gets some more.</param>
    public void WaitFor(Func<bool> inCondition, string inWhat, float inSeconds = 30) => WaitFor(inCondition, () => inWhat, inSeconds);

    void WaitFor(Func<bool> inCondition, Func<string> inWhat, float inSeconds, float inPatience = 60)
    {
        var start = Stopwatch.GetTimestamp();
        for (var left = inSeconds; left > 0 || Stopwatch.GetElapsedTime(start).TotalSeconds < inPatience; left -= Frame)
        {
            if (inCondition()) return;
            Step();
        }
        Picture("failed");
        throw new InvalidOperationException($"Waited {inSeconds} s for {inWhat()} in {Scene}. The log ends:\n{string.Join('\n', Lines.TakeLast(25))}");
    }

    public void WaitForScene(PlayerSceneName inScene, float inSeconds = 30) => WaitForScene(inScene.ToString(), inSeconds);
    public void WaitForScene(string inScene, float inSeconds = 30)
    {
        WaitFor(() => Scene == inScene || inScene.EndsWith("Loading", StringComparison.Ordinal) && passed.Contains(inScene), "the scene " + inScene, inSeconds);
        passed.Clear();
    }

    /// <summary>The subjects of the pupil's year, with their pictures: they come behind the open hub.</summary>
    public List<SubjectModel> WaitForSubjects()
    {
        WaitFor(static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(AddressableScenesList.SubjectMenuSelection), "the subjects");
        return Models.selectedLevel!.Subjects;
    }

    /// <summary>Skips the intro once the next scene stands ready behind it. After a restart it ends there by itself.</summary>
    public void LeaveIntro()
    {
        WaitForScene(PlayerSceneName.Intro);
        WaitFor(static () => Application.GetPanel<Shell.Intro.IntroPanel>() is not { CanSkip: false }, "the scene behind the intro");
        Application.GetPanel<Shell.Intro.IntroPanel>()?.OnIntroComplete();
        WaitFor(() => Scene != nameof(PlayerSceneName.Intro), "the end of the intro");
    }

    /// <summary>Goes to a scene without the steps in between.</summary>
    public void Open(PlayerSceneName inScene)
    {
        passed.Clear();
        Application.LoadPlayerSceneAnyway(inScene);
        // It may be open already, and begins anew.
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

    /// <summary>The object of this name that is shown; null when there is none.</summary>
    public SceneObject? Find(string inName) => All.FirstOrDefault(c => c.Name == inName && IsShown(c))?.Object;

    /// <summary>Whether a text that is shown holds these words.</summary>
    public bool Sees(string inWords) => Texts.Exists(text => text.Contains(WithPlainBlanks(inWords), StringComparison.Ordinal));

    /// <summary>All words on the screen. Nobody sees which blanks are firm.</summary>
    public List<string> Texts => [.. All.OfType<Text>().Where(static t => IsShown(t) && t.Value.Length > 0).Select(static t => WithPlainBlanks(t.Value))];

    static string WithPlainBlanks(string inText) => inText.Replace('\u00A0', ' ');

    /// <summary>Taps the middle of a named object, as soon as it is there and nothing lies over it. What lies further down in a list is scrolled to.</summary>
    /// <param name="inTimes">More than once for impatient fingers: the later taps go to whatever lies there by then.</param>
    /// <param name="inApart">Seconds from one tap to the next.</param>
    public void Tap(string inName, int inTimes = 1, float inApart = 0) => Tap(inName, () => Find(inName), inTimes, inApart);

    /// <summary>For things of which there are several.</summary>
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

    /// <summary>The middle of something, once a finger there would meet nothing else.</summary>
    Vector2 Reach(string inName, Func<SceneObject?> inFind)
    {
        var point = Vector2.Zero;
        WaitFor(() =>
        {
            if (inFind()?.Rect is not { } rect) return false;
            if (IsHit()) return true;
            // As a wheel would bring it there.
            rect.Object.GetUpwards<ScrollView>()?.Reveal(rect);
            return IsHit();

            bool IsHit() => Host.Input.Takes(point = Middle(rect)) && Host.Display.Hit(point)?.Object.IsWithin(rect.Object) == true;
        }, () => $"a chance to touch \"{inName}\" (now on top: {(inFind() is { Rect: var r } ? Host.Display.Hit(Middle(r))?.Name ?? "nothing" : "not shown; what can be pressed is " + string.Join(", ", All.OfType<Control>().Where(IsShown).Select(static control => control.Name).Distinct()))})", 10, inPatience: 20);
        return point;
    }

    /// <summary>Holds a named object and lets it go over another.</summary>
    public void Drag(string inName, string inTarget)
    {
        WaitFor(() => Find(inName) != null && Find(inTarget) != null, $"\"{inName}\" and \"{inTarget}\"", 10);
        Drag(Middle(Find(inName)!.Rect), Middle(Find(inTarget)!.Rect));
    }

    public void Drag(Component inThing, Component inTarget) => Drag(Middle(inThing.Rect), Middle(inTarget.Rect));

    /// <summary>Takes a piece, once no other one glides over it, and lets it go over a place.</summary>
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

    /// <summary>Types into whatever has the focus.</summary>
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
        // What the program was unpacking or tidying beside goes on for a moment.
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
