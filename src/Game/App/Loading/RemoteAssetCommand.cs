using Norvel.App.Tools;

namespace Norvel.App.Loading;

/// <summary>
/// Brings one remote asset into memory and hands it to the registry that needs it. What lies on the device already is not
/// fetched again; a damaged copy is cleared and fetched once more. A failure is noted in the registry and counts as done.
/// </summary>
public abstract class RemoteAssetCommand<T>(string inReference, AddressableScenesList inTarget) : ICommand where T : class
{
    public event Action<Exception>? OnError;
    /// <summary>It is over, with the asset or without.</summary>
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
        var start = host.Clock.Seconds;
        RemoteAssets.Follow(host, inReference, () => RemoteAssets.Load(host, inReference, Load)).OnCompleted += load =>
        {
            var (asset, error) = load.Result!;
            if (asset != null) Register(asset);
            else Fail(host, error!);
            Application.GetSystem<BenchmarkSystem>()?.AddAddressableTime(inReference, (float)(host.Clock.Seconds - start));
            IsDone = true;
            OnEnded?.Invoke();
        };
    }

    void Fail(GameHost inHost, Exception inError)
    {
        inHost.Log.Error($"Operation: Loading {inReference} Failed! => {inError.Message}");
        NoteFailure();
        OnError?.Invoke(inError);
    }

    public void Dispose()
    {
        OnError = null;
        OnEnded = null;
    }
}

/// <summary>An asset or the reason why there is none.</summary>
record Loaded<T>(T? Asset, Exception? Error);

static class RemoteAssets
{
    const string Damaged = "unable to load dependent bundle from location";

    /// <summary>The result arrives on the main thread, whether the work succeeded or not.</summary>
    public static AssetOperation<Loaded<T>> Follow<T>(GameHost inHost, string inName, Func<Task<T>> inWork) where T : class =>
        inHost.Assets.Follow<Loaded<T>>(inName, async _ =>
        {
            try { return new Loaded<T>(await inWork(), null); }
            catch (Exception error) { return new Loaded<T>(null, error); }
        });

    public static async Task<T> Load<T>(GameHost inHost, string inReference, Func<RemoteCatalogue, Task<T>> inLoad)
    {
        var remote = inHost.Remote;
        await Fetch(inHost, [inReference]);
        try { return await inLoad(remote); }
        catch (Exception error) when (error.Message.Contains(Damaged, StringComparison.OrdinalIgnoreCase))
        {
            Debug(inHost, "Fail In Dependency Detected, Clear Cache and Load Again");
            remote.Clear(inReference);
            await Fetch(inHost, [inReference]);
            return await inLoad(remote);
        }
    }

    /// <summary>Downloads what is missing on the device.</summary>
    public static async Task Fetch(GameHost inHost, IReadOnlyCollection<string> inReferences)
    {
        var size = inHost.Remote.MissingBytes(inReferences);
        Debug(inHost, $"File Size: {size}");
        if (size > 0) await inHost.Remote.DownloadAsync(inReferences);
    }

    static void Debug(GameHost inHost, string inText)
    {
        if (inHost.Service<AppParameters>().enableDebug) inHost.Log.Info("//LoadAsset. " + inText);
    }
}
