using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.AspNetCore.WebSockets;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;
using Norvel.Backend.Dev;
using Norvel.Backend.Editing;
using Norvel.Backend.Requests;

namespace Norvel.Backend;

/// <summary>The back-end of one family, or of a whole school. It accepts connections only from this computer; a web server passes on the requests of others.</summary>
public sealed class BackendServer : IAsyncDisposable
{
    readonly KestrelServer web;
    readonly Site site;
    readonly ITimer cleaning;

    BackendServer(KestrelServer inWeb, Site inSite)
    {
        web = inWeb;
        site = inSite;
        cleaning = site.Clock.Source.CreateTimer(_ => Clean(), null, TimeSpan.Zero, TimeSpan.FromMinutes(1));
        BaseAddress = site.BaseAddress;
    }

    /// <summary>The server's address, without a slash at the end.</summary>
    public string BaseAddress { get; }

    /// <summary>The number of families and teachers, for the administrator.</summary>
    public Task<string> CountAccounts() => site.Do(Site.Server, static db => db.First<string>("SELECT format('Families: %d. Teachers: %d.', sum(role = 1), sum(role = 3)) FROM users")!);

    public static async Task<BackendServer> StartAsync(BackendOptions inOptions)
    {
        var content = inOptions.ContentFolder ?? Path.Combine(AppContext.BaseDirectory, "course");
        // A server whose port is in use must not touch the data. Requests that arrive from now on wait until the web server has started.
        var port = inOptions.Socket ?? Listen(inOptions.Port);
        // The database opens while the web server gets ready.
        var opening = Task.Run(() => Open(inOptions, content, $"http://{port.LocalEndPoint}"));
        var web = Build(port);
        Site? site = null;
        try
        {
            site = await opening;
            await web.StartAsync(new Answers(Map(site, content)), CancellationToken.None);
            return new(web, site);
        }
        catch
        {
            web.Dispose();
            port.Dispose();
            site?.Dispose();
            throw;
        }
    }

    /// <summary>
    /// Takes a port on this computer; 0 takes any free one. Connections wait until a server uses the socket, so no other program can receive them.
    /// </summary>
    public static Socket Listen(int inPort)
    {
        var port = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        try
        {
            port.Bind(new IPEndPoint(IPAddress.Loopback, inPort));
            port.Listen();
            return port;
        }
        catch (SocketException fault)
        {
            port.Dispose();
            throw new IOException($"The back-end can't use port {inPort}: {fault.Message}", fault);
        }
    }

    static Site Open(BackendOptions inOptions, string inContent, string inAddress)
    {
        try { return OpenFile(inOptions, inContent, inAddress); }
        catch (SqliteException fault) when (inOptions.Address != null && fault.SqliteErrorCode is SQLitePCL.raw.SQLITE_CORRUPT or SQLitePCL.raw.SQLITE_NOTADB)
        {
            throw Damaged(inOptions, fault);
        }
    }

    static InvalidDataException Damaged(BackendOptions inOptions, Exception? inFault = null) => new(
        $"{Path.Combine(inOptions.DataFolder, "backend.db")} is damaged. Restore your last backup. "
        + "The command for this is in docs/run-for-others.md, under \"During the term\".", inFault);

    static Site OpenFile(BackendOptions inOptions, string inContent, string inAddress)
    {
        Directory.CreateDirectory(inOptions.DataFolder);
        if (inOptions.Address != null && new DriveInfo(inOptions.DataFolder).AvailableFreeSpace is < 100_000_000 and var free)
            inOptions.Log?.Invoke($"The disk of {inOptions.DataFolder} is full, or will be soon: {free / 1_000_000} MB are free.");
        // After a restore on a new server, the program is missing. Parents can ask the school for their codes.
        if (inOptions is { Address: not null, SmsProgram: { } sms } && !File.Exists(sms))
            inOptions.Log?.Invoke($"{sms} is missing, so no codes are sent by text message.");
        PrivateFile.DeleteUnfinished(inOptions.DataFolder);
        var accounts = inOptions.AccountsFile ?? Path.Combine(inOptions.DataFolder, "accounts.json");
        var file = Path.Combine(inOptions.DataFolder, "backend.db");
        // A copy that was restored under another name must not lead to a new database.
        if (inOptions.Address != null && !File.Exists(file)
            && Directory.EnumerateFiles(inOptions.DataFolder).FirstOrDefault(static other => Path.GetFileName(other) != "accounts.json") is { } other)
            throw new FileNotFoundException($"{file} is missing, but there is {other}. Restored files must be called backend.db and accounts.json. "
                + "To start from scratch, leave only accounts.json in this folder.");
        var store = new Store(file);
        try
        {
            // Many families depend on a common back-end, so it refuses a damaged file at once. Reading a whole file would delay a family's own start.
            if (inOptions.Address != null && !store.IsSound)
                throw Damaged(inOptions);
            var (stamp, time) = (CourseFile.Stamp(inContent), inOptions.Time.GetUtcNow().UtcDateTime);
            var now = Clock.Text(time);
            if (!store.IsFilled)
                store.Create(db =>
                {
                    if (inOptions.Address != null)
                        FamilyKeys.Prepare(db, now);
                    var (seeding, course) = (new Seeding(db, now), CourseFile.Read(inContent));
                    seeding.MarkExams(course);
                    seeding.Add(course, stamp);
                    seeding.AddFirst(AccountsFile.Open(accounts, inMayCreate: inOptions.Address == null), accounts);
                });
            // A newer version of the program brings a newer course. It also replaces what a school has written into the accounts file, so that file must be
            // readable. Otherwise the next start tries again. The update forgets the file's date, so this is compared before.
            var changedAt = File.GetLastWriteTimeUtc(accounts).Ticks;
            var (hasNewCourse, isChanged) = (stamp != "" && store.HasOtherCourse(stamp), !store.HasReadAccounts(changedAt));
            var written = AccountsFile.Find(accounts, inIsKnown: !hasNewCourse && !isChanged, inOptions.Log);
            if (hasNewCourse && written is null && inOptions.Address != null)
                inOptions.Log?.Invoke($"The new lessons wait until {accounts} is there and can be read.");
            else if (hasNewCourse)
                store.Do(db => CourseUpdate.Run(db, CourseFile.Read(inContent), stamp, now));
            // The database may come from an earlier version, from a family's own back-end, or from a backup.
            if (inOptions.Address != null)
            {
                store.Do(db => FamilyKeys.Prepare(db, now));
                Families.DeleteAgain(store);
            }
            if (written is not null && (hasNewCourse || isChanged))
            {
                List<string?> news = [];
                store.Do(db =>
                {
                    if (inOptions.Address != null)
                    {
                        School.Store(db, written, CourseFile.Read(inContent), now);
                        news.Add(School.Describe(db, now));
                    }
                    if (isChanged)
                        news.Add(Families.Add(db, written, accounts, now, inIsShared: inOptions.Address != null));
                    if (written.staff is { } staff)
                        Staff.Sync(db, staff);
                    Documents.Set(db, Documents.Staff, 0, $"{changedAt}");
                });
                foreach (var line in news.OfType<string>())
                    inOptions.Log?.Invoke(line);
            }
            store.Do(db => Contests.Close(db, time, inIsShared: inOptions.Address != null));
            return new Site(store, inOptions, inAddress) { DevKey = inOptions.DevKey ?? written?.devKey };
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    // Builds the bare web server. A web application's own parts (routes, services, settings) would take several more megabytes of memory on
    // every player's computer.
    static KestrelServer Build(Socket inPort)
    {
        var options = new KestrelServerOptions { AddServerHeader = false };
        options.Listen(inPort.LocalEndPoint!, static listen => listen.Protocols = HttpProtocols.Http1);
        options.Limits.MaxRequestBodySize = Form.LargestBody;
        // By default, Kestrel refuses slow bodies, such as the results of a class on a slow line. The web server in front ends those that never arrive.
        options.Limits.MinRequestBodyDataRate = null;
        var transport = new SocketTransportOptions { CreateBoundListenSocket = _ => inPort };
        return new(Options.Create(options), new SocketTransportFactory(Options.Create(transport), NullLoggerFactory.Instance), NullLoggerFactory.Instance);
    }

    static RequestDelegate Map(Site inSite, string inContent)
    {
        var api = new Api(inSite);
        StartRequests.Map(api);
        SignInRequests.Map(api);
        AccountRequests.Map(api);
        PupilRequests.Map(api);
        DashboardRequests.Map(api);
        PlayRequests.Map(api);
        HubRequests.Map(api);
        RewardRequests.Map(api);
        PetRequests.Map(api);
        MediaRequests.Map(api);
        TreeRequests.Map(api);
        ExerciseRequests.Map(api);
        QuestionRequests.Map(api);
        FieldRequests.Map(api);
        SituationRequests.Map(api);
        AssetRequests.Map(api);
        ChatRequests.Map(api);

        // The last step added runs first. Each one responds itself or passes the request on to the step added before it.
        RequestDelegate answer = api.Handle;
        answer = ResourceFiles.Serve(answer, Path.Combine(inContent, "resources"));
        answer = Before(answer, inSite.Chat.Pass);
        answer = new WebSocketMiddleware(answer, Options.Create(new WebSocketOptions()), NullLoggerFactory.Instance).Invoke;
        if (!string.IsNullOrEmpty(inSite.DevKey))
            answer = Before(answer, new DevControls(inSite, inSite.DevKey).Pass);
        answer = Before(answer, Gate.Pass(inSite));
        return inSite.Allowance is { } allowance ? ReadSender(Before(answer, allowance.Pass)) : answer;
    }

    /// <summary>
    /// Takes the caller's address from the last entry of X-Forwarded-For, which the web server on this computer adds. It is a method of its own so
    /// that a family's own back-end doesn't load the middleware's assembly.
    /// </summary>
    static RequestDelegate ReadSender(RequestDelegate inNext) =>
        new ForwardedHeadersMiddleware(inNext, NullLoggerFactory.Instance, Options.Create(new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor })).Invoke;

    static RequestDelegate Before(RequestDelegate inNext, Func<HttpContext, RequestDelegate, Task> inStep) => context => inStep(context, inNext);

    /// <summary>Deletes old codes and messages, and closes contests. A timer calls this, so that it happens even when no request arrives.</summary>
    void Clean()
    {
        try
        {
            // The timer waits for the work, so that the server doesn't stop in the middle.
            site.Do(Site.Server, db =>
            {
                if (Codes.DeleteOld(db, site.Clock.Now) | Conversations.DeleteOld(db, site.Clock.Now))
                    db.WipeAfterwards();
                Contests.Close(db, site.Clock.Now, site.IsShared);
            }).GetAwaiter().GetResult();
        }
        catch (Exception fault) when (fault is SqliteException or OtherDataException)
        {
            site.Log($"Old codes and messages could not be deleted, and contests not be closed: {fault.Message}");
        }
    }

    public async ValueTask DisposeAsync()
    {
        await cleaning.DisposeAsync();
        site.Chat.Dispose();
        using (var soon = new CancellationTokenSource(TimeSpan.FromSeconds(1)))
            await web.StopAsync(soon.Token);
        web.Dispose();
        site.Dispose();
    }

    sealed class Answers(RequestDelegate answer) : IHttpApplication<HttpContext>
    {
        public HttpContext CreateContext(IFeatureCollection inFeatures) => new DefaultHttpContext(inFeatures);
        public Task ProcessRequestAsync(HttpContext inContext) => answer(inContext);
        public void DisposeContext(HttpContext inContext, Exception? inFault) { }
    }
}
