using System.Net;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.Hosting.Server.Features;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Norvel.Backend.Dev;
using Norvel.Backend.Editing;
using Norvel.Backend.Requests;

namespace Norvel.Backend;

/// <summary>The sample back-end on this computer's own address, for one program or one test.</summary>
public sealed class BackendServer : IAsyncDisposable
{
    readonly WebApplication app;
    readonly Site site;
    readonly ITimer cleaning;

    BackendServer(WebApplication inApp, Site inSite)
    {
        app = inApp;
        site = inSite;
        cleaning = site.Clock.Source.CreateTimer(_ => Clean(), null, TimeSpan.Zero, TimeSpan.FromMinutes(1));
        BaseAddress = site.BaseAddress;
    }

    /// <summary>Without a slash at the end.</summary>
    public string BaseAddress { get; }

    public static async Task<BackendServer> StartAsync(BackendOptions inOptions)
    {
        var content = inOptions.ContentFolder ?? Path.Combine(AppContext.BaseDirectory, "course");
        // The database opens while the web server gets ready.
        var opening = Task.Run(() => Open(inOptions, content));
        var app = Build(inOptions.Port);
        Site? site = null;
        try
        {
            site = await opening;
            Map(app, site, content);
            // After a restart on the same port, devices may be there before the next line is.
            site.BaseAddress = $"http://127.0.0.1:{inOptions.Port}";
            await app.StartAsync();
            site.BaseAddress = app.Services.GetRequiredService<IServer>().Features.Get<IServerAddressesFeature>()!.Addresses.Single();
            return new(app, site);
        }
        catch
        {
            await app.DisposeAsync();
            site?.Dispose();
            throw;
        }
    }

    static Site Open(BackendOptions inOptions, string inContent)
    {
        Directory.CreateDirectory(inOptions.DataFolder);
        var accounts = inOptions.AccountsFile ?? Path.Combine(inOptions.DataFolder, "accounts.json");
        var store = new Store(Path.Combine(inOptions.DataFolder, "backend.db"));
        try
        {
            var stamp = CourseFile.Stamp(inContent);
            if (!store.IsFilled)
                store.Create(db =>
                {
                    var seeding = new Seeding(db, Clock.Text(DateTime.UtcNow));
                    seeding.Add(CourseFile.Read(inContent), stamp);
                    seeding.Add(AccountsFile.Open(accounts, inOptions.DevKey));
                });
            // A newer program brings a newer course, unless staff have made this one their own.
            else if (stamp != "" && store.HasOtherCourse(stamp))
                store.DoUnlinked(db => new Seeding(db, Clock.Text(DateTime.UtcNow)).Replace(CourseFile.Read(inContent), stamp));
            return new Site(store, inOptions) { DevKey = AccountsFile.FindKey(accounts, inOptions) };
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    // The empty builder: no configuration files, no log providers, nothing that reads the command line.
    static WebApplication Build(int inPort)
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(IPAddress.Loopback, inPort);
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = Form.LargestBody;
        });
        builder.Services.AddRoutingCore();
        builder.Services.AddSingleton<IHostLifetime, GuestLifetime>();
        builder.Services.Configure<HostOptions>(host => host.ShutdownTimeout = TimeSpan.FromSeconds(1));
        return builder.Build();
    }

    static void Map(WebApplication inApp, Site inSite, string inContent)
    {
        inApp.Use(Gate.Pass(inSite));
        if (!string.IsNullOrEmpty(inSite.DevKey))
            inApp.Use(new DevControls(inSite, inSite.DevKey).Pass);
        inApp.UseWebSockets();
        inApp.Use(inSite.Chat.Pass);
        ResourceFiles.Map(inApp, Path.Combine(inContent, "resources"));
        var api = new Api(inApp, inSite);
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
    }

    /// <summary>Old codes go without anybody asking for anything.</summary>
    void Clean()
    {
        try
        {
            if (site.Store.Do(db => Codes.DeleteOld(db, site.Clock.Now)))
                site.Store.Wipe();
        }
        catch (SqliteException fault)
        {
            site.Log($"Old codes could not be deleted: {fault.Message}");
        }
    }

    public async ValueTask DisposeAsync()
    {
        await cleaning.DisposeAsync();
        site.Chat.Dispose();
        await app.StopAsync();
        await app.DisposeAsync();
        site.Dispose();
    }

    /// <summary>A guest in the game's process: Ctrl+C and the like are the game's business. The usual lifetime would swallow them.</summary>
    sealed class GuestLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken inStop) => Task.CompletedTask;
        public Task StopAsync(CancellationToken inStop) => Task.CompletedTask;
    }
}
