using System.Runtime.InteropServices;
using System.Text.Json;
using Norvel.Backend;

// dotnet run --project src/Backend -- --port 5099 --data FOLDER [--content FOLDER] [--dev-key KEY]
string? Option(string inName) => Array.IndexOf(args, inName) is >= 0 and var place && place + 1 < args.Length ? args[place + 1] : null;

if (Option("--data") is not { } folder || !int.TryParse(Option("--port") ?? "0", CultureInfo.InvariantCulture, out var port))
{
    Console.Error.Print("usage: --data FOLDER [--port PORT] [--content FOLDER] [--dev-key KEY]");
    return 1;
}

BackendServer started;
try
{
    started = await BackendServer.StartAsync(new()
    {
        Port = port,
        DataFolder = folder,
        ContentFolder = Option("--content"),
        DevKey = Option("--dev-key"),
        Log = Console.Out.Print,
        // Codes open accounts: only whoever holds the key gets to see them. An empty one says that the last is used up.
        Sms = Option("--dev-key") is null ? null : static (phone, code) =>
        {
            if (code.Length > 0) Console.Out.Print($"Text message to {phone}: your code is {code}.");
        },
    });
}
// Whoever started it can mend these: newer data, a port or a folder that is taken, lessons that can't be read.
catch (Exception error) when (error is OtherDataException or IOException or UnauthorizedAccessException or JsonException)
{
    Console.Error.Print(error.Message);
    return 1;
}
await using var server = started;
Console.Out.Print($"Listening on {server.BaseAddress}; staff sign in as {folder}/accounts.json says. Ctrl+C ends.");

var end = new TaskCompletionSource();
using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
await end.Task;
return 0;

void End(PosixSignalContext inSignal)
{
    inSignal.Cancel = true;
    end.TrySetResult();
}
