/*
 * Execute drops the references that the catalogue doesn't know and hands the rest to Load. Load
 * runs LoadAll in the background, which downloads them together and then loads each clip by
 * itself. The results come back on the main thread, where Register stores the clips and returns
 * the references worth a retry. Only those go through Load again, so the command is done after a
 * round that leaves none.
 */
using System.Diagnostics;
using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>Loads many voice clips with one download. If one is missing, the others can still be played.</summary>
public sealed class LoadBatchAudioClipCommand(string[] references, AudioModelHolder modelHolder, AddressableScenesList targetTag) : ICommand
{
    bool isDisposed;

    public event Action<Exception>? OnError;

    public AddressableScenesList Target => targetTag;
    public bool IsDone { get; private set; }

    public void Execute()
    {
        IsDone = references.Length == 0;
        if (IsDone) return;
        var host = GameHost.Current;
        // Unknown references are already noted as failed here. If none is known, Load still runs
        // with an empty list, and that round ends the command.
        Load(host, references.Where(reference => IsKnown(host, reference)).ToList());
    }

    void Load(GameHost inHost, List<string> inReferences)
    {
        var times = new AddressableBenchmark { reference = $"Batch_{inReferences.Count} AudioAssets" };
        RemoteAssets.RunInBackground(inHost, times.reference, () => LoadAll(inHost, inReferences, times)).OnCompleted += load =>
        {
            Application.GetSystem<BenchmarkSystem>()?.AddAddressableTime(times);
            List<string> lost = [];
            // LoadAll catches the errors of single clips, so an error here concerns the whole
            // round. It is reported, and since lost stays empty, the command counts as done.
            if (load.Result!.Error is { } error) OnError?.Invoke(error);
            else lost = Register(inHost, inReferences, load.Result.Asset!);
            // With five references of which two are lost, the retry loads just those two.
            if (lost.Count == 0) IsDone = true;
            else DataBaseManager.DownloadFailed(() => Load(inHost, lost), () => !isDisposed, targetTag);
        };
    }

    bool IsKnown(GameHost inHost, string inReference)
    {
        try
        {
            // The size is ignored; the call is made for the exception that an unknown reference
            // raises.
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

    static async Task<Loaded<SoundClip>[]> LoadAll(GameHost inHost, List<string> inReferences, AddressableBenchmark inTimes)
    {
        try { await RemoteAssets.Fetch(inHost, inReferences, inTimes); }
        catch (Exception error)
        {
            // One clip that can't be downloaded must not hold back the others, so each is now loaded by itself.
            inHost.Log.Warning("The voices didn't come together: " + error.Message);
        }
        var start = Stopwatch.GetTimestamp();
        // Each task turns its own exception into a result, so one failure doesn't discard the
        // other clips. The results keep the order of inReferences, which Register relies on to
        // pair them.
        var clips = await Task.WhenAll(inReferences.Select(async reference =>
        {
            try { return new Loaded<SoundClip>(await RemoteAssets.Load(inHost, reference, remote => remote.LoadClipAsync(reference), new()), null); }
            catch (Exception error) { return new Loaded<SoundClip>(null, error); }
        }));
        inTimes.loadDuration = BenchmarkSystem.SecondsSince(start);
        return clips;
    }

    /// <summary>Registers the loaded clips, and returns the references of those for which a retry may help.</summary>
    List<string> Register(GameHost inHost, List<string> inReferences, Loaded<SoundClip>[] inClips)
    {
        var loaded = inReferences.Zip(inClips).ToLookup(static pair => pair.Second.Asset != null);
        modelHolder.RegisterAudioClips(loaded[true].Select(static pair => pair.Second.Asset!), loaded[true].Select(static pair => pair.First));
        List<string> lost = [];
        foreach (var (reference, clip) in loaded[false])
        {
            inHost.Log.Error($"Operation: Loading {reference} Failed! => {clip.Error!.Message}");
            // A clip that will be retried is neither noted as failed nor reported to OnError.
            if (RemoteAssets.MayStillCome(clip.Error))
            {
                lost.Add(reference);
                continue;
            }
            modelHolder.AddToFailedReferences(reference);
            OnError?.Invoke(clip.Error);
        }
        return lost;
    }

    public void Dispose()
    {
        isDisposed = true;
        OnError = null;
    }
}
