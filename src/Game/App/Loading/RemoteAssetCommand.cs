using System.Diagnostics;
using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>
/// Loads and registers one remote asset: a picture sheet or a voice clip. An asset that is stored on this device isn't
/// downloaded again; a damaged copy is deleted and downloaded once more. After a failure, the command is retried later
/// if that may help. Otherwise it counts as done, without the asset.
/// </summary>
public abstract class RemoteAssetCommand<T>(string inReference, AddressableScenesList inTarget) : ICommand where T : class
{
    bool isDisposed;

    public event Action<Exception>? OnError;
    /// <summary>Raised when the command has ended, with or without the asset.</summary>
    public event Action? OnEnded;

    public AddressableScenesList Target => inTarget;
    public bool IsDone { get; private set; }
    protected string Reference => inReference;

    protected abstract Task<T> Load(RemoteCatalogue inRemote);
    protected abstract void Register(T inAsset);
    protected abstract void NoteFailure();

    public void Execute()
    {
        IsDone = false;
        var host = GameHost.Current;
        var times = new AddressableBenchmark { reference = inReference };
        RemoteAssets.RunInBackground(host, inReference, () => RemoteAssets.Load(host, inReference, Load, times)).OnCompleted += load =>
        {
            var (asset, error) = load.Result!;
            if (asset != null) Register(asset);
            else if (Fail(host, error!)) return;
            Application.GetSystem<BenchmarkSystem>()?.AddAddressableTime(times);
            IsDone = true;
            OnEnded?.Invoke();
        };
    }

    /// <summary>Handles a failure, and returns whether the command will be retried.</summary>
    bool Fail(GameHost inHost, Exception inError)
    {
        inHost.Log.Error($"Operation: Loading {inReference} Failed! => {inError.Message}");
        if (RemoteAssets.MayStillCome(inError))
        {
            DataBaseManager.DownloadFailed(Execute, () => !isDisposed, Target);
            return true;
        }
        NoteFailure();
        OnError?.Invoke(inError);
        return false;
    }

    public void Dispose()
    {
        isDisposed = true;
        OnError = null;
        OnEnded = null;
    }
}

/// <summary>A loaded asset, or the reason why loading it failed.</summary>
record Loaded<T>(T? Asset, Exception? Error);

static class RemoteAssets
{
    const string Damaged = "unable to load dependent bundle from location";

    /// <summary>Runs the work in the background. Its result or its exception arrives on the main thread.</summary>
    public static AssetOperation<Loaded<T>> RunInBackground<T>(GameHost inHost, string inName, Func<Task<T>> inWork) where T : class =>
        inHost.Assets.Wrap<Loaded<T>>(inName, async _ =>
        {
            try { return new Loaded<T>(await inWork(), null); }
            catch (Exception error) { return new Loaded<T>(null, error); }
        });

    /// <summary>
    /// Whether the command should be retried later, because no response arrived or the server was overloaded. Always
    /// false in the authoring tool: staff get a message where they have chosen the asset.
    /// </summary>
    public static bool MayStillCome(Exception inError) =>
        Application.Section == AppSection.Player && inError is WebFailure && DataBaseManager.GetStatusCode(inError.Message) is "" or DataBaseManager.BusyStatus;

    public static async Task<T> Load<T>(GameHost inHost, string inReference, Func<RemoteCatalogue, Task<T>> inLoad, AddressableBenchmark inTimes)
    {
        var remote = inHost.Remote;
        await Fetch(inHost, [inReference], inTimes);
        var start = Stopwatch.GetTimestamp();
        try { return await inLoad(remote); }
        catch (Exception error) when (error.Message.Contains(Damaged, StringComparison.OrdinalIgnoreCase))
        {
            Debug(inHost, "Fail In Dependency Detected, Clear Cache and Load Again");
            remote.Clear(inReference);
            await Fetch(inHost, [inReference], inTimes);
            start = Stopwatch.GetTimestamp();
            return await inLoad(remote);
        }
        finally { inTimes.loadDuration = BenchmarkSystem.SecondsSince(start); }
    }

    /// <summary>Whether all these assets can be loaded without the back-end.</summary>
    public static bool AreStored(IEnumerable<string> inReferences)
    {
        try { return GameHost.Current.Remote.MissingBytes(inReferences) == 0; }
        catch (KeyNotFoundException) { return false; }
    }

    /// <summary>
    /// Downloads assets before their commands run, so that those of several commands arrive together. The commands share these downloads, and
    /// handle the failures.
    /// </summary>
    public static void FetchAhead(IEnumerable<string> inReferences)
    {
        var (host, references) = (GameHost.Current, inReferences.ToList());
        _ = Task.Run(async () =>
        {
            try { await host.Remote.DownloadAsync(references); }
            catch (Exception error) { host.Log.Info("Assets that were requested early didn't arrive: " + error.Message); }
        });
    }

    /// <summary>Downloads the assets that aren't stored on this device yet.</summary>
    public static async Task Fetch(GameHost inHost, IReadOnlyCollection<string> inReferences, AddressableBenchmark inTimes)
    {
        var start = Stopwatch.GetTimestamp();
        var size = inHost.Remote.MissingBytes(inReferences);
        inTimes.checkCacheDuration = BenchmarkSystem.SecondsSince(start);
        Debug(inHost, $"File Size: {size}");
        if (size == 0) return;
        start = Stopwatch.GetTimestamp();
        try { await inHost.Remote.DownloadAsync(inReferences); }
        catch (Exception error)
        {
            // A single lost response needs no message: the download is repeated once.
            Debug(inHost, $"{error.Message}, Download Again");
            await inHost.Remote.DownloadAsync(inReferences);
        }
        finally { inTimes.downloadToCacheDuration = BenchmarkSystem.SecondsSince(start); }
    }

    static void Debug(GameHost inHost, string inText)
    {
        if (inHost.Service<AppParameters>().enableDebug) inHost.Log.Info("//LoadAsset. " + inText);
    }
}
