using System.Net;
using System.Net.Sockets;
using System.Text.Json;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Data;

namespace Norvel.Tests;

/// <summary>The back-end of one test. It can be stopped, started again and made to respond wrongly.</summary>
sealed class GameServer : IDisposable
{
    const string DevKey = "for tests";

    // The first start fills a database, which is copied for every test.
    static readonly Lazy<string> Filled = new(() =>
    {
        var folder = Directory.CreateTempSubdirectory("lumora-first-").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        using var first = new GameServer(folder);
        first.Start();
        first.Stop();
        first.WriteMessages();
        // Gives every contest a certificate. A test opens that of the contest that ended last, and the sample's contests may change.
        first.Change("UPDATE documents SET json = json_set(json, '$.certificate', '{res}/times-tables.html#en') WHERE kind = 'competitions'");
        // Every other result of the sample children counts in the running contest.
        first.Change("UPDATE finishes SET finishedAt = '2026-09-01T08:00:00Z' WHERE substr(payment, 8) % 2 = 0");
        // In September, parents are asked about the next school year.
        first.Change("UPDATE users SET yearChosenAt = ''");
        return folder;
    });

    /// <summary>
    /// The back-end's clock, from which the program also takes the date. It begins on the same day in every test, because the sample's contests have
    /// fixed dates.
    /// </summary>
    sealed class FirstSchoolDay : TimeProvider
    {
        readonly TimeSpan away = new DateTimeOffset(2026, 9, 1, 8, 0, 0, TimeSpan.Zero) - System.GetUtcNow();

        public override DateTimeOffset GetUtcNow() => System.GetUtcNow() + away;
    }

    static readonly TimeProvider Time = new FirstSchoolDay();

    readonly string folder;
    readonly HttpClient client = new(new SocketsHttpHandler { UseProxy = false });
    readonly Socket claim;
    readonly int port;
    BackendServer? server;

    GameServer(string inFolder)
    {
        folder = inFolder;
        claim = ClaimPort();
        port = ((IPEndPoint)claim.LocalEndPoint!).Port;
        Address = $"http://127.0.0.1:{port}";
    }

    // Reserves a port before the server listens, and keeps it while the server is stopped. The numbers lie below those that the system uses for
    // outgoing connections. The UDP socket shows other test processes that the number is taken.
    static Socket ClaimPort()
    {
        while (true)
        {
            var place = new IPEndPoint(IPAddress.Loopback, System.Security.Cryptography.RandomNumberGenerator.GetInt32(10000, 32000));
            var claim = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
            using var probe = new TcpListener(place);
            try
            {
                claim.Bind(place);
                probe.Start();
                return claim;
            }
            catch (SocketException) { claim.Dispose(); }
        }
    }

    public static GameServer InFolder(string inFolder)
    {
        foreach (var file in Directory.GetFiles(Filled.Value)) File.Copy(file, Path.Combine(inFolder, Path.GetFileName(file)));
        return new GameServer(inFolder);
    }

    public string Address { get; }

    /// <summary>True while the test delays or withholds responses.</summary>
    public bool IsSlow { get; private set; }

    /// <summary>Is called with the phone number and the code in place of a text message.</summary>
    public Action<string, string>? TextMessage { get; set; }

    /// <param name="inIsCommon">True to start it as the back-end of many computers.</param>
    /// <param name="inHasControls">False to leave out the test controls. Only then does a common back-end withhold the codes.</param>
    /// <param name="inSms">The program that sends the codes of a common back-end by text message.</param>
    public void Start(bool inIsCommon = false, bool inHasControls = true, string? inSms = null)
    {
        server = Task.Run(() => BackendServer.StartAsync(new BackendOptions
        {
            Port = port, DataFolder = folder, DevKey = inHasControls ? DevKey : null, Address = inIsCommon ? new("https://lumora.school.example") : null, Time = Time,
            Sms = (phone, code) => TextMessage?.Invoke(phone, code), SmsProgram = inSms
        })).GetAwaiter().GetResult();
        IsSlow = false;
    }

    public void Stop()
    {
        if (server is { } running) Task.Run(async () => await running.DisposeAsync()).GetAwaiter().GetResult();
        server = null;
    }

    /// <summary>Occupies the port of the stopped server without accepting connections: clients wait for a response that never comes.</summary>
    public Socket Silence()
    {
        IsSlow = true;
        var door = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        door.SetSocketOption(SocketOptionLevel.Socket, SocketOptionName.ReuseAddress, true);
        door.Bind(new IPEndPoint(IPAddress.Loopback, port));
        door.Listen(0);
        for (var i = 0; i < 4; i++) _ = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp) { Blocking = false }.ConnectAsync(IPAddress.Loopback, port);
        return door;
    }

    /// <summary>Signs a parent in on another device and returns the token.</summary>
    public string SignIn(string inPhone = "20000001", string inPassword = "1234")
    {
        using var form = new FormUrlEncodedContent([new("phone", inPhone), new("password", inPassword)]);
        return Send(HttpMethod.Post, "/v3/auth/login", form).GetProperty("data").GetProperty("token").GetProperty("token").GetString()!;
    }

    /// <summary>Sets a new password for the parent on another device and returns it.</summary>
    public string ChoosePassword(string inPhone)
    {
        using var wish = new FormUrlEncodedContent([new("phone", inPhone)]);
        Send(HttpMethod.Post, "/v3/auth/password-reset/create", wish);
        var code = Send(HttpMethod.Get, "/dev/sms").EnumerateArray().Last().GetProperty("code").GetString()!;
        using var choice = new FormUrlEncodedContent([new("phone", inPhone), new("token", code), new("password", code)]);
        Send(HttpMethod.Post, "/v3/auth/password-reset/reset", choice);
        return code;
    }

    /// <summary>Returns what a browser would load from the address.</summary>
    public string Read(string inAddress)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, inAddress);
        using var reply = client.Send(request).EnsureSuccessStatusCode();
        using var reader = new StreamReader(reply.Content.ReadAsStream());
        return reader.ReadToEnd();
    }

    /// <summary>Adds what a pupil has earned on another device.</summary>
    /// <param name="inNumber">Identifies this gain; null for a new number.</param>
    public void EarnElsewhere(int inPupil, int inCakes = 0, int inCoins = 0, int inSeconds = 0, string? inNumber = null) => Elsewhere(HttpMethod.Post, $"/v2/students/{inPupil}/achievements",
        ("gains[0]", Json.Write(new Gain { number = inNumber ?? Guid.NewGuid().ToString(), cakes = inCakes, coins = inCoins, addedTime = inSeconds })));

    /// <summary>Changes the clothes of the pupil's pet on another device: it wears only these items then.</summary>
    public void WearElsewhere(int inPupil, int inPet, params int[] inItems) => Elsewhere(HttpMethod.Post, $"/v2/students/{inPupil}/tumbo/items/equip",
        [("pet", $"{inPet}"), .. Enum.GetValues<ItemCategory>().Select(static kind => ($"age[{(int)kind}]", "0")), .. inItems.Select(static (item, i) => ($"selectedItems[{i}]", $"{item}"))]);

    /// <summary>Sends a request of the parent from another device.</summary>
    public void Elsewhere(HttpMethod inMethod, string inPath, params (string key, string value)[] inForm) => ElsewhereAs("20000001", inMethod, inPath, inForm);

    public void ElsewhereAs(string inParent, HttpMethod inMethod, string inPath, params (string key, string value)[] inForm) => Elsewhere(SignIn(inParent), inMethod, inPath, inForm);

    /// <summary>Sends a request of an author from another device.</summary>
    public void ElsewhereAsStaff(HttpMethod inMethod, string inPath, params (string key, string value)[] inForm) => ElsewhereAsStaff("editor", inMethod, inPath, inForm);

    void ElsewhereAsStaff(string inName, HttpMethod inMethod, string inPath, params (string key, string value)[] inForm)
    {
        using var form = new FormUrlEncodedContent([new("username", inName), new("password", "1234")]);
        Elsewhere(Send(HttpMethod.Post, "/v2/auth/login/EDITOR", form).GetProperty("token").GetProperty("token").GetString()!, inMethod, inPath, inForm);
    }

    void Elsewhere(string inToken, HttpMethod inMethod, string inPath, (string key, string value)[] inForm)
    {
        using var request = new HttpRequestMessage(inMethod, Address + inPath)
        {
            Headers = { { "Authorization", "Bearer " + inToken } }, Content = new FormUrlEncodedContent(inForm.Select(static pair => KeyValuePair.Create(pair.key, pair.value)))
        };
        using var reply = client.Send(request);
        reply.EnsureSuccessStatusCode();
    }

    /// <summary>Whether the back-end still accepts the token.</summary>
    public bool Knows(string inToken)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, Address + "/v3/auth/parent") { Headers = { { "Authorization", "Bearer " + inToken } } };
        using var reply = client.Send(request);
        return reply.IsSuccessStatusCode;
    }

    /// <summary>Signs all users out on all devices.</summary>
    public void ForgetTokens() => Change("DELETE FROM tokens");

    /// <summary>Makes a common back-end treat all users as if they had signed up after it was upgraded.</summary>
    public void ForgetOldUsers() => Change("UPDATE documents SET json = json_set(json, '$.oldUsers', 0) WHERE kind = 'familySecret'");

    /// <summary>Marks a message as opened by the pupil on another device.</summary>
    public void SeeElsewhere(int inPupil, int inMessage) => Elsewhere(HttpMethod.Post, $"/v2/students/{inPupil}/in-app-notifications/{inMessage}/seen", ("device", "another"));

    /// <summary>Opens the chapter as another author, who is added for it: the sample data contain only one.</summary>
    public void OpenElsewhere(int inChapter)
    {
        const string Colleague = "salim";
        Hire(Colleague);
        ElsewhereAsStaff(Colleague, HttpMethod.Get, $"/v2/chapter/{inChapter}/lock");
    }

    /// <summary>Adds a second author, with the first one's password.</summary>
    public void Hire(string inName) => Change($"""
        CREATE TEMP TABLE hired AS SELECT * FROM users WHERE role = 3 LIMIT 1;
        UPDATE hired SET id = NULL, username = '{inName}';
        INSERT INTO users SELECT * FROM hired;
        """);

    /// <summary>
    /// Gives every pupil the same three messages, whatever the course contains. None opens by itself, because it would cover the buttons that
    /// tests press in the hub.
    /// </summary>
    void WriteMessages() => Change("""
        DELETE FROM documents WHERE kind = 'notifications';
        INSERT INTO documents (kind, id, json) VALUES
            ('notifications', 1, '{"id":1,"title":"Welcome to Lumora","body":"Shall we light the first lamp together?","action":1,"actionLabel":"Start learning","redirectTo":"9","isAuto":false}'),
            ('notifications', 2, '{"id":2,"title":"The star race has begun","body":"First prize: a telescope.","action":1,"actionLabel":"Start learning","redirectTo":"9","isAuto":false}'),
            ('notifications', 3, '{"id":3,"title":"A present is waiting!","body":"Tumbo has kept 50 coins for you.","action":4,"actionLabel":"Take the coins","type":3,"amount":50,"isAuto":false}');
        INSERT OR REPLACE INTO translations (text, ar, fr, en) VALUES
            ('Welcome to Lumora', 'مرحبا بك في لومورا', 'Bienvenue dans Lumora', 'Welcome to Lumora'),
            ('Shall we light the first lamp together?', 'هل نضيء المصباح الأول معا؟', 'On allume la première lampe ensemble ?', 'Shall we light the first lamp together?'),
            ('The star race has begun', 'بدأ سباق النجوم', 'La course aux étoiles a commencé', 'The star race has begun'),
            ('First prize: a telescope.', 'الهدية الأولى تلسكوب.', 'Le premier prix est un télescope.', 'First prize: a telescope.'),
            ('A present is waiting!', 'هدية في انتظارك!', 'Un cadeau t’attend !', 'A present is waiting!'),
            ('Tumbo has kept 50 coins for you.', 'احتفظ لك تومبو بـ50 قطعة نقدية.', 'Tumbo a gardé 50 pièces pour toi.', 'Tumbo has kept 50 coins for you.');
        """);

    /// <summary>Sets whether the welcome message and the message with the present open by themselves.</summary>
    public void LetMessagesCome(bool inCome = true) =>
        Change($"UPDATE documents SET json = replace(json, '\"isAuto\":{(inCome ? "false" : "true")}', '\"isAuto\":{(inCome ? "true" : "false")}') WHERE kind = 'notifications' AND id != 2");

    /// <summary>Deletes the pupil, as a parent does on another device.</summary>
    public void Delete(int inPupil) => Change($"PRAGMA foreign_keys = ON; DELETE FROM users WHERE id = {inPupil}");

    /// <summary>Removes a language from those in which the program is offered.</summary>
    public void RemoveLanguage(int inId) => Change($"DELETE FROM documents WHERE kind = 'languages' AND id = {inId}");

    /// <summary>Gives the pupil a school year that doesn't exist, as after an update of the course.</summary>
    public void EndYear(int inPupil) => Change($"UPDATE users SET levelId = 999 WHERE id = {inPupil}");

    /// <summary>Makes today the last day of a contest, and goes on to the next day.</summary>
    public void EndContest(string inTitle)
    {
        Change($"UPDATE documents SET json = json_set(json, '$.endDate', '{Time.GetUtcNow():yyyy-MM-dd}') WHERE kind = 'competitions' AND json ->> 'displayedTitle' = '{inTitle}'");
        PassTime(TimeSpan.FromDays(1));
    }

    /// <summary>Returns the code that the administrator of a common back-end reads out to this parent.</summary>
    public string ReadOutCode(string inPhone) => Change($"UPDATE codes SET isTold = 1 WHERE phone = '+216{inPhone}' RETURNING code");

    /// <summary>Whether only the administrator of the common back-end can tell this parent the code.</summary>
    public bool WithholdsCode(string inPhone) => Change($"SELECT code FROM codes WHERE phone = '+216{inPhone}' AND NOT isTold").Length > 0;

    string Change(string inCommand)
    {
        using var database = new SqliteConnection($"Data Source={folder}/backend.db;Pooling=False");
        database.Open();
        using var change = database.CreateCommand();
        change.CommandText = inCommand;
        return change.ExecuteScalar() as string ?? "";
    }

    /// <summary>Sends an answer of the support team to a user.</summary>
    public void Answer(int inUser, string inMessage)
    {
        using var answer = new StringContent(JsonSerializer.Serialize(new { userId = inUser, message = inMessage }));
        Send(HttpMethod.Post, "/dev/support", answer);
    }

    /// <summary>Makes the server respond to requests for the path wrongly, late or not at all.</summary>
    /// <param name="inPath">"*" stands for one part of a path, "**" for any number of them at the end.</param>
    /// <param name="inDo">
    /// "status" (responds with inStatus), "cut" (closes the connection), "lose" (carries the request out, then closes the connection without a
    /// response), "half" (sends half of the response), "page" (sends a web page instead), "pass" (only delays the request), "late" (carries the
    /// request out at once and delays the response).
    /// </param>
    /// <param name="inIsOnly">True to remove all other faults and end their delays.</param>
    public void Fault(string inPath, string inDo = "status", int inStatus = 503, int inTimes = 1, int inDelayMs = 0, string inMethod = "", bool inIsOnly = false)
    {
        using var fault = new StringContent(JsonSerializer.Serialize(new { method = inMethod, path = inPath, @do = inDo, status = inStatus, times = inTimes, delayMs = inDelayMs, isOnly = inIsOnly }));
        Send(HttpMethod.Post, "/dev/faults", fault);
        IsSlow = inDelayMs > 0 || IsSlow && !inIsOnly;
    }

    /// <summary>True when no fault is waiting for a request any more.</summary>
    public bool HasFaulted => Send(HttpMethod.Get, "/dev/faults").GetArrayLength() == 0;

    /// <summary>Sets the server's clock forward.</summary>
    public void PassTime(TimeSpan inTime)
    {
        using var shift = new StringContent(JsonSerializer.Serialize(new { addSeconds = (long)inTime.TotalSeconds }));
        Send(HttpMethod.Post, "/dev/clock", shift);
    }

    /// <summary>Removes all faults and ends their delays.</summary>
    public void EndFaults()
    {
        Send(HttpMethod.Delete, "/dev/faults");
        IsSlow = false;
    }

    /// <summary>The requests that the server has received: "METHOD /path?query", then a space and the form.</summary>
    public List<string> Requests() =>
        [.. Send(HttpMethod.Get, "/dev/requests").EnumerateArray().Select(static r =>
        {
            var query = r.GetProperty("query").GetString();
            return $"{r.GetProperty("method")} {r.GetProperty("path")}{(query == "" ? "" : "?")}{query} {r.GetProperty("form")}".Trim();
        })];

    public JsonElement Send(HttpMethod inMethod, string inPath, HttpContent? inContent = null)
    {
        using var request = new HttpRequestMessage(inMethod, Address + inPath) { Content = inContent, Headers = { { "X-Dev-Key", DevKey } } };
        using var reply = client.Send(request);
        reply.EnsureSuccessStatusCode();
        using var reader = new StreamReader(reply.Content.ReadAsStream());
        return reader.ReadToEnd() is { Length: > 0 } text ? JsonElement.Parse(text) : default;
    }

    public void Dispose()
    {
        Stop();
        client.Dispose();
        claim.Dispose();
    }
}
