using System.Net;
using System.Text.Json;
using Norvel.Backend;

namespace Norvel.Tests;

/// <summary>A running server with a new folder and the small course, and a client that sends it requests.</summary>
public sealed class TestBackend : IAsyncLifetime
{
    public const string Parent = "20000001", Unverified = "20000002", Other = "20000003", Password = "1234", DevKey = "for tests";

    static readonly string SmallCourse = Path.Combine(AppContext.BaseDirectory, "small-course");

    // The first start fills a database. Every test begins with a copy of it.
    static readonly Lazy<Task<string>> Filled = new(async () =>
    {
        var folder = Directory.CreateTempSubdirectory("backend-first-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        await using var first = await BackendServer.StartAsync(Options(0, folder));
        return folder;
    });

    readonly string folder = Directory.CreateTempSubdirectory("backend-").FullName;
    readonly HttpClient client = new();
    readonly Dictionary<string, string> tokens = [];
    BackendServer? server;

    public string Address => server!.BaseAddress;
    public string DataFolder => folder;
    public ManualTime Time { get; } = new();
    public bool IsDamaged { get; private set; }
    /// <summary>The secret number that identifies the client's device to a common back-end.</summary>
    public string Device { get; set; } = "";
    /// <summary>The client's network address, as a web server reports it to a common back-end.</summary>
    public string Sender { get; set; } = "";

    /// <summary>True when one of the database's files contains the text.</summary>
    public bool Holds(string inText) => Directory.GetFiles(folder, "backend.db*").Any(file =>
    {
        using var stream = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite);
        using var reader = new StreamReader(stream, System.Text.Encoding.UTF8);
        return reader.ReadToEnd().Contains(inText, StringComparison.Ordinal);
    });

    public async ValueTask InitializeAsync()
    {
        foreach (var file in Directory.GetFiles(await Filled.Value))
            File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        server = await BackendServer.StartAsync(Options(0, folder) with { Time = Time });
    }

    /// <summary>Restarts the server in the same folder, with a changed course if <c>inChange</c> is given.</summary>
    public async Task Restart(Func<string, string>? inChange = null, Action? inMeanwhile = null, Uri? inAddress = null, bool inKeepsSignIns = false, string? inDevKey = DevKey, string? inSms = null,
        bool inLogs = true)
    {
        // After a start that has failed, there is no server.
        if (server is not null)
            await server.DisposeAsync();
        server = null;
        inMeanwhile?.Invoke();
        var course = SmallCourse;
        if (inChange is not null)
        {
            course = Directory.CreateDirectory(Path.Combine(folder, "newer")).FullName;
            await File.WriteAllTextAsync(Path.Combine(course, "course.json"), inChange(await File.ReadAllTextAsync(Path.Combine(SmallCourse, "course.json"))));
            await File.WriteAllTextAsync(Path.Combine(course, "course.stamp"), $"{Guid.NewGuid()}");
        }
        var options = Options(0, folder);
        server = await BackendServer.StartAsync(options with
        {
            Log = inLogs ? options.Log : null,
            ContentFolder = course,
            Time = Time,
            Damaged = () => IsDamaged = true,
            Address = inAddress,
            KeepsSignIns = inKeepsSignIns,
            DevKey = inDevKey,
            SmsProgram = inSms,
        });
    }

    public static BackendOptions Options(int inPort, string inFolder)
    {
        // The server's threads have no test context, so the test's output is read here.
        var output = TestContext.Current.TestOutputHelper;
        return new()
        {
            Port = inPort, DataFolder = inFolder, ContentFolder = SmallCourse, DevKey = DevKey,
            Log = line => output?.WriteLine(line),
        };
    }

    public async ValueTask DisposeAsync()
    {
        client.Dispose();
        if (server is not null)
            await server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>Sends "METHOD path" with a form given as name, value, name, value.</summary>
    public async Task<Answer> Send(string inRequest, string inToken = "", string inLocale = "", params string[] inForm)
    {
        var parts = inRequest.Split(' ', 2);
        using var request = new HttpRequestMessage(new(parts[0]), Address + parts[1]);
        if (inToken != "")
            request.Headers.TryAddWithoutValidation("Authorization", "bearer " + inToken);
        request.Headers.TryAddWithoutValidation("Lumora-locale", inLocale + " ");
        if (Device != "")
            request.Headers.Add("Lumora-device", Device);
        if (Sender != "")
            request.Headers.Add("X-Forwarded-For", Sender);
        if (parts[0] != "GET")
            request.Content = new FormUrlEncodedContent(inForm.Chunk(2).Select(pair => KeyValuePair.Create(pair[0], pair[1])));
        using var response = await client.SendAsync(request);
        return new(response.StatusCode, await response.Content.ReadAsStringAsync(), response.Headers.RetryAfter?.Delta);
    }

    public Task<Answer> Form(string inRequest, string inToken, params string[] inForm) => Send(inRequest, inToken, "", inForm);

    /// <summary>Reports what was earned on a device.</summary>
    /// <param name="inNumber">The number of the gain; by default a new one.</param>
    public Task<Answer> Earn(string inToken, int inCakes = 0, int inCoins = 0, int inSeconds = 0, string inNumber = "", int inPupil = 1002, int inDonuts = 0) =>
        Form($"POST /v2/students/{inPupil}/achievements", inToken, "gains[0]",
            $$"""{"number":"{{(inNumber != "" ? inNumber : Guid.NewGuid().ToString())}}","donuts":{{inDonuts}},"cakes":{{inCakes}},"coins":{{inCoins}},"addedTime":{{inSeconds}}}""");

    /// <summary>Returns a token of this parent. The parent is signed in only at the first call.</summary>
    public async Task<string> SignIn(string inPhone = Parent, string inPassword = Password)
    {
        if (tokens.TryGetValue(inPhone, out var known))
            return known;
        return tokens[inPhone] = await SignInAnother(inPhone, inPassword);
    }

    /// <summary>Signs the parent in on one more device and returns its token.</summary>
    public async Task<string> SignInAnother(string inPhone = Parent, string inPassword = Password)
    {
        var answer = await Form("POST /v3/auth/login", "", "phone", inPhone, "password", inPassword);
        return answer.Data.GetProperty("token").Text("token")!;
    }

    public async Task<string> SignInStaff()
    {
        if (tokens.TryGetValue("editor", out var known))
            return known;
        var answer = await Form("POST /v2/auth/login/EDITOR", "", "username", "editor", "password", Password);
        return tokens["editor"] = answer.Json.GetProperty("token").Text("token")!;
    }

    public async Task<Answer> Dev(string inRequest, string inJson = "", string inKey = DevKey)
    {
        var parts = inRequest.Split(' ', 2);
        using var request = new HttpRequestMessage(new(parts[0]), Address + parts[1]) { Headers = { { "X-Dev-Key", inKey } } };
        if (inJson != "")
            request.Content = new StringContent(inJson);
        using var response = await client.SendAsync(request);
        return new(response.StatusCode, await response.Content.ReadAsStringAsync(), null);
    }
}

public sealed record Answer(HttpStatusCode Status, string Text, TimeSpan? RetryAfter)
{
    public int Code => (int)Status;
    public JsonElement Json => JsonElement.Parse(Text);
    public JsonElement Data => Json.GetProperty("data");
}

/// <summary>Short methods for reading values from a response.</summary>
static class JsonReading
{
    public static int Int(this JsonElement inRecord, string inName) => inRecord.GetProperty(inName).GetInt32();
    public static string? Text(this JsonElement inRecord, string inName) => inRecord.GetProperty(inName).GetString();
    public static bool Flag(this JsonElement inRecord, string inName) => inRecord.GetProperty(inName).GetBoolean();
    public static IEnumerable<JsonElement> List(this JsonElement inRecord, string inName) => inRecord.GetProperty(inName).EnumerateArray();
}
