namespace Norvel.App.Loading;

/// <summary>Loads many voice clips with one download. A clip that is missing stays silent; the others are heard.</summary>
public sealed class LoadBatchAudioClipCommand(string[] references, AudioModelHolder modelHolder, AddressableScenesList targetTag) : ICommand
{
    public event Action<Exception>? OnError;

    public AddressableScenesList Target => targetTag;
    public bool IsDone { get; private set; }

    public void Execute()
    {
        IsDone = references.Length == 0;
        if (IsDone) return;
        var host = GameHost.Current;
        var known = references.Where(reference => IsKnown(host, reference)).ToList();
        RemoteAssets.Follow(host, $"Batch_{references.Length} AudioAssets", () => LoadAll(host, known)).OnCompleted += load =>
        {
            if (load.Result!.Error is { } error) OnError?.Invoke(error);
            else Register(host, known, load.Result.Asset!);
            IsDone = true;
        };
    }

    bool IsKnown(GameHost inHost, string inReference)
    {
        try
        {
            inHost.Remote.MissingBytes(inReference);
            return true;
        }
        catch (KeyNotFoundException)
        {
            inHost.Log.Error($"//LoadBatchAudioClipCommand. Asset[{inReference}] Not Found");
            modelHolder.AddToFailedReferences(inReference);
            return false;
        }
    }

    static async Task<Loaded<SoundClip>[]> LoadAll(GameHost inHost, List<string> inReferences)
    {
        try { await RemoteAssets.Fetch(inHost, inReferences); }
        catch (Exception error)
        {
            // One that can't be delivered must not silence the others: each is fetched by itself now.
            inHost.Log.Warning("The voices didn't come together: " + error.Message);
        }
        return await Task.WhenAll(inReferences.Select(async reference =>
        {
            try { return new Loaded<SoundClip>(await RemoteAssets.Load(inHost, reference, remote => remote.LoadClipAsync(reference)), null); }
            catch (Exception error) { return new Loaded<SoundClip>(null, error); }
        }));
    }

    void Register(GameHost inHost, List<string> inReferences, Loaded<SoundClip>[] inClips)
    {
        var loaded = inReferences.Zip(inClips).ToLookup(static pair => pair.Second.Asset != null);
        modelHolder.RegisterAudioClips(loaded[true].Select(static pair => pair.Second.Asset!), loaded[true].Select(static pair => pair.First));
        foreach (var (reference, clip) in loaded[false])
        {
            inHost.Log.Error($"Operation: Loading {reference} Failed! => {clip.Error!.Message}");
            modelHolder.AddToFailedReferences(reference);
            OnError?.Invoke(clip.Error);
        }
    }

    public void Dispose() => OnError = null;
}
