/*
 * Reads the command line, then either does one task on the data folder or runs the server. With
 * --code or --remove, Families does the work and the program ends before any server starts.
 * Otherwise BackendServer starts with the collected options, and the program waits until a signal
 * makes End complete the task. Failures that are handled here go through Fail and give exit code
 * 1, a normal end gives 0.
 */
using System.Runtime.InteropServices;
using System.Text.Json;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Backend.Accounts;

// Null means that the option wasn't given. For the key this also decides whether codes are
// printed.
string? folder = null, content = null, key = null, asking = null, leaving = null, sms = null;
Uri? address = null;
var port = 0;
// An option with a value also consumes the next argument. If the value is missing, as in a final
// --data, the condition fails and the option ends in the default case, which names it.
for (var i = 0; i < args.Length; i++)
    switch (args[i])
    {
        case "--data" when i + 1 < args.Length: folder = args[++i]; break;
        // The condition only looks at the number, so the body has to skip it. A value that isn't a
        // number leads to the default case.
        case "--port" when i + 1 < args.Length && int.TryParse(args[i + 1], CultureInfo.InvariantCulture, out port): i++; break;
        case "--address" when i + 1 < args.Length:
            // A path is allowed, but http, a user name, a query or a fragment is refused. The
            // index has already moved on here, so the message shows the value and not the option.
            if (!Uri.TryCreate(args[++i], UriKind.Absolute, out address) || address is not { Scheme: "https", UserInfo: "", Query: "", Fragment: "" })
                return Fail($"The address must look like https://lumora.school.example or https://lumora.school.example/path: {args[i]}");
            break;
        case "--content" when i + 1 < args.Length: content = args[++i]; break;
        case "--sms" when i + 1 < args.Length: sms = args[++i]; break;
        case "--code" when i + 1 < args.Length: asking = args[++i]; break;
        case "--remove" when i + 1 < args.Length: leaving = args[++i]; break;
        case "--dev-key" when i + 1 < args.Length: key = args[++i]; break;
        case "--help":
            Console.Out.Print("""
                Lumora's back-end alone.

                  --data FOLDER      keeps families, their results and all lessons in FOLDER (required)
                  --port PORT        listens on PORT, or on a free one if none is given
                  --address ADDRESS  serves other computers, too: at ADDRESS, such as https://lumora.school.example, a web server passes their requests on
                  --sms PROGRAM      with --address, sends codes by text message: starts PROGRAM with the phone number, and with the text as its input
                  --content FOLDER   serves the course in FOLDER, or its own if none is given
                  --code NUMBER      opens the code that the parent with this phone number has asked for, prints it and ends
                  --remove NUMBER    deletes the family with this phone number, prints the names and ends
                  --dev-key KEY      prints the codes of text messages, and returns those for signing up to any caller; opens the test controls to callers with the key
                """);
            return 0;
        default: return Fail($"The back-end can't start with \"{args[i]}\". --help says what it understands.");
    }
if (folder == null) return Fail("The back-end can't start without --data FOLDER. --help says what else it understands.");

if (asking != null || leaving != null)
    try
    {
        // If asking is null, the condition above guarantees that leaving is set.
        Console.Out.Print(asking != null ? Families.TellCode(folder, asking, TimeProvider.System) : Families.Remove(folder, leaving!));
        return 0;
    }
    catch (Exception error) when (error is OtherDataException or SqliteException or IOException or UnauthorizedAccessException or InvalidDataException)
    {
        // A busy database passes, so the user is told to try again. Other errors explain
        // themselves with their own message.
        return Fail(error is SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_BUSY } ? "The server is too busy. Try again." : error.Message);
    }

// Hashing a password blocks its thread. New threads are started slowly, and until then a server with few cores would accept no other request.
if (address != null)
    ThreadPool.SetMinThreads(200, 200);

// Declared outside the try block, so that only errors while starting become a short message. Later
// ones are not caught here.
BackendServer started;
try
{
    started = await BackendServer.StartAsync(new()
    {
        Port = port,
        Address = address,
        DataFolder = folder,
        ContentFolder = content,
        DevKey = key,
        SmsProgram = sms,
        Log = Console.Out.Print,
        // Codes give access to accounts, so they are printed only when a key was given. An empty code only reports that the phone's last code was used.
        Sms = key == null ? null : static (phone, code) =>
        {
            if (code.Length > 0) Console.Out.Print($"Text message to {phone}: your code is {code}.");
        },
    });
}
// The user can fix these errors: data of a newer version, a port or folder that is in use, files that are missing, empty, wrong or of another user.
catch (Exception error) when (error is OtherDataException or SqliteException or IOException or UnauthorizedAccessException or JsonException or InvalidDataException)
{
    return Fail(error.Message);
}
// Disposed when the program leaves this scope, also after an exception. The signal registrations
// below are declared later and therefore released first.
await using var server = started;
Console.Out.Print($"Listening on {server.BaseAddress}. {await server.CountAccounts()} Ctrl+C ends.");

var end = new TaskCompletionSource();
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
await end.Task;
return 0;

// Without Cancel, the signal's default action would end the process before the server is disposed.
// TrySetResult accepts a second signal, for which SetResult would throw.
void End(PosixSignalContext inSignal)
{
    inSignal.Cancel = true;
    end.TrySetResult();
}

// Uses the error stream, which keeps failures apart from codes and other normal output, and
// returns the exit code so that callers can end in one statement.
static int Fail(string inSentence)
{
    Console.Error.Print(inSentence);
    return 1;
}
