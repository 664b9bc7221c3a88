using System.Globalization;
using System.Net.Sockets;
using Norvel;
using Norvel.App;
using Norvel.Backend;
using Norvel.Backend.Accounts;
using Norvel.Data;
using Norvel.Engine;

// Fonts and sockets take long when they are first used. So they are prepared on other threads: the fonts here, the back-end's socket below.
_ = Task.Run(Fonts.Preload);

string? server = null, folder = null, wanted = null, link = null;
bool logs = false, isMeasured = false;
var printed = Task.CompletedTask;
var section = AppSection.Player;
for (var i = 0; i < args.Length; i++)
    switch (args[i])
    {
        case "--editor": section = AppSection.Editor; break;
        case "--server" when i + 1 < args.Length: server = args[++i]; break;
        case "--data" when i + 1 < args.Length && args[i + 1] != "": folder = args[++i]; break;
        case "--open" when i + 1 < args.Length: wanted = args[++i]; break;
        case "--benchmark": isMeasured = true; break;
        case "--log": logs = true; break;
        case "--help":
            Console.Out.Print("""
                Lumora, a learning game for pupils from 6 to 12. Without options it opens the game.

                  --editor              opens the authoring tool for content staff
                  --open NUMBER         goes straight to a question, an exercise or a chapter, such as 3010203
                  --open SCREEN         goes straight to a screen, such as MainApp
                  --benchmark           plays a round by itself and writes the loading times into BenchmarkLog.json
                  --data FOLDER         keeps all data in FOLDER
                  --server ADDRESS      uses the back-end at ADDRESS instead of the program's own, with a sign-in and settings of its own.
                                        A published copy may contain such an address; --server replaces it.
                  --log                 prints the program's log
                  lumora://open?TOKEN   signs in with a token from the back-end: once, within ten minutes

                --open and --benchmark use data of their own, in "tried" in the usual data folder: nobody's progress changes.
                """);
            return 0;
        // The operating system passes the address that the user clicked.
        case var clicked when clicked.Contains("://", StringComparison.Ordinal): link = clicked; break;
        default: return Fail($"Lumora can't start with \"{args[i]}\". --help says what it understands.");
    }

// Scripted runs sign in as the sample family, which only the program's own back-end knows, so they ignore the address in a published copy.
if (wanted == null && !isMeasured) server ??= AppContext.GetData("Lumora.Address") as string;
server = server?.TrimEnd('/');
Uri? address = null;
if (server != null && !(Uri.TryCreate(server, UriKind.Absolute, out address) && (address.Scheme == "https" || address is { Scheme: "http", IsLoopback: true })))
    return Fail($"The server's address must start with https://, or with http:// for this computer: {server}");

var title = section == AppSection.Editor ? "Lumora Editor" : "Lumora";
ScriptedRun? script = null;
if (wanted != null || isMeasured)
{
    if (section == AppSection.Editor) return Fail("--open and --benchmark open the game: leave out --editor.");
    if (server != null) return Fail("--open and --benchmark work with the program's own server: leave out --server.");
    var course = Path.Combine(AppContext.BaseDirectory, "course", "course.json");
    if (!File.Exists(course)) return Fail("--open and --benchmark need the sample course, which a program published with an address doesn't contain.");
    var (phone, password) = SampleFamily.Read();
    try
    {
        script = isMeasured ? ScriptedRun.RoundTrip(phone, password)
            : ScriptedRun.To(Destination.Find(wanted!, course, LumoraGame.SceneNames), phone, password);
    }
    catch (ArgumentException error) { return Fail(error.Message); }
}

folder ??= Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "lumora",
    // A scripted run must not change the data of the family that uses this computer.
    script == null ? "" : "tried");
folder = Path.GetFullPath(folder);
// The game and the authoring tool may run side by side. They share the back-end's database, but neither may overwrite the other's settings.
var ownFolder = Path.Combine(SettingsPlace.In(folder, address), section == AppSection.Editor ? "editor" : "");
FileStream onlyOne;
try
{
    Directory.CreateDirectory(ownFolder);
    // The operating system unlocks the file when the process ends, for whatever reason.
    onlyOne = new(Path.Combine(ownFolder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
}
catch (IOException error) when (IsHeld(error)) { return Refuse($"Lumora is running already with the data in {ownFolder}", "AlreadyOpen"); }
catch (Exception error) when (error is IOException or UnauthorizedAccessException)
{
    return Refuse($"Lumora can't keep its data in {ownFolder}: {error.Message}", "DataBrokenTitle", "DataLockedText");
}
using var running = onlyOne;

// The program keeps the socket until its back-end uses it. Otherwise another user of the computer could take the port and receive the family's token.
var socket = Task.Run(static () => BackendServer.Listen(0));
#pragma warning disable RS0030 // The host's clock gets the real time here.
using var host = new GameHost(new HostOptions { DataFolder = ownFolder, DeliveryTime = TimeSpan.FromMilliseconds(8), WallClock = () => DateTime.Now });
#pragma warning restore RS0030
host.Log.OnEntry += Note;

if (logs) host.Service<AppParameters>().debuggingType = DebugType.All;
var settings = host.Service<ProgramSettings>();
settings.OpenedWith = link ?? "";
settings.Language = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName;
settings.Country = RegionInfo.CurrentRegion.TwoLetterISORegionName;
settings.Script = script;

// Without another server, the program starts its own during the intro. If that started earlier, it would delay the first picture.
var shown = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
Task<BackendServer>? own = null;
var serverFolder = Path.Combine(folder, "server");
if (server == null)
{
    server = $"http://{socket.Result.LocalEndPoint}";
    own = StartServer(socket.Result);
}
else socket.Result.Dispose();

try
{
    LumoraGame.Start(host, server, own, section, serverFolder);
    SdlWindow.Run(host, new WindowOptions(title) { GrowsWithScreen = true, LeastWidth = 1024, LeastHeight = 576, Icon = host.Pictures.Get("tumbo"), Shown = shown.SetResult });
    return 0;
}
catch (NoScreenException error) { return Fail(error.Message); }
finally
{
    shown.TrySetCanceled();
    // The server may still be starting when the window closes. If its start failed, the error is in the log.
    own?.ContinueWith(static start => start.IsCompletedSuccessfully ? start.Result.DisposeAsync().AsTask() : Task.CompletedTask).Unwrap().Wait();
    printed.Wait();
}

// The error codes of a locked file on Linux, macOS and Windows.
static bool IsHeld(IOException inError) => inError.HResult is 11 or 35 or unchecked((int)0x80070020);

// Most users start the program without a terminal, so a window shows the reason, too.
int Refuse(string inReason, params string[] inTextIds)
{
    Fail(inReason);
    using var note = new GameHost(new HostOptions { DataFolder = ownFolder });
    note.Log.OnEntry += Note;
    LumoraGame.ShowDataFolderError(note, CultureInfo.CurrentUICulture.TwoLetterISOLanguageName, inTextIds);
    try { SdlWindow.Run(note, new WindowOptions(title) { Width = 800, Height = 450 }); }
    catch (NoScreenException)
    {
        // There is no screen for the window, but the terminal already shows the reason.
    }
    printed.Wait();
    return 1;
}

async Task<BackendServer> StartServer(Socket inSocket)
{
    await shown.Task;
    try
    {
        return await BackendServer.StartAsync(new BackendOptions
        {
            Socket = inSocket, DataFolder = serverFolder, KeepsSignIns = true, Log = host.Log.Info, Sms = (phone, code) => LumoraGame.TakeTextMessage(host, phone, code),
            Damaged = () => settings.HasDamagedData = true,
        });
    }
    catch (OtherDataException)
    {
        settings.HasOtherData = true;
        throw;
    }
}

void Note(LogEntry inEntry)
{
    if (logs) Print($"{DateTime.UtcNow:HH:mm:ss.fff} {inEntry.Text}");
    if (inEntry.Kind != LogKind.Log) Console.Error.Print($"{inEntry.Kind}: {inEntry.Text}\n{inEntry.StackTrace}".TrimEnd());
}

// Prints on another thread and in order, because the terminal must not delay a frame or the first picture.
void Print(string inLine) => printed = printed.ContinueWith(_ => Console.Out.Print(inLine), TaskScheduler.Default);

static int Fail(string inSentence)
{
    Console.Error.Print(inSentence);
    return 1;
}
