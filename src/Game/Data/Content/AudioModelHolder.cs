namespace Norvel.Data;

/// <summary>The voice clips of the chapter that is open, by the ids that questions name them by.</summary>
public sealed class AudioModelHolder
{
    readonly AssetHolds holds;
    readonly HashSet<string> failedReferences = [];
    readonly Dictionary<string, SoundClip> clips = [];
    Dictionary<int, SoundClip?> map = [];
    List<AudioModel> vocals = [];

    /// <summary>The clips to load, by their keys in the asset catalogue.</summary>
    public List<string> audioClipReferences = [];

    internal AudioModelHolder(Action<string> inRelease) => holds = new AssetHolds(inRelease);

    public List<AudioModel> AudioClips
    {
        get => vocals;
        set
        {
            vocals = value ?? [];
            map = [];
        }
    }

    public IReadOnlyDictionary<string, SoundClip> AudioClipReferencesMap => clips;

    /// <summary>Clips by id; of two records with one id the first counts.</summary>
    public IReadOnlyDictionary<int, SoundClip?> AudioClipsMap
    {
        get
        {
            if (map.Count > 0) return map;
            foreach (var vocal in vocals)
            {
                DataLog.Info($"**** Model {vocal.id} audioClip is null: {!vocal.audioClip.IsAlive()}");
                map.TryAdd(vocal.id, vocal.audioClip);
            }
            return map;
        }
    }

    public bool HasAudioClip(int inAudioId) => AudioClipsMap.GetValueOrDefault(inAudioId).IsAlive();

    public SoundClip? GetAudioClip(int inAudioId)
    {
        DataLog.Info($"Getting audio clip: {inAudioId}");
        return AudioClipsMap.GetValueOrDefault(inAudioId).OrNull();
    }

    public bool IsLoadedAudioClip(string? reference) => !string.IsNullOrEmpty(reference) && clips.GetValueOrDefault(reference).IsAlive();

    /// <summary>The one clip that was registered under the reference.</summary>
    public SoundClip? GetAudioClips(string? reference) => reference == null ? null : clips.GetValueOrDefault(reference);

    /// <summary>The clips that still have to be loaded, in their order; one that is named twice comes twice.</summary>
    public IEnumerable<string> MissingClips => (audioClipReferences ?? []).Where(reference => !string.IsNullOrEmpty(reference) && !IsLoadedAudioClip(reference));

    /// <summary>Takes over a loaded clip, and with it the duty to release it.</summary>
    public void RegisterAudioClip(SoundClip inClip, string inReference)
    {
        DataLog.Info("//. Map AudioClip to Reference");
        clips[inReference] = inClip;
        holds.Take(inReference);
    }

    /// <summary>Takes over clips that were loaded together. Each is found by its own name, which must equal its record's reference.</summary>
    public void RegisterAudioClips(IEnumerable<SoundClip> inClips, IEnumerable<string> references)
    {
        foreach (var clip in inClips) clips[clip.Name] = clip;
        foreach (var reference in references) holds.Take(reference);
    }

    public void AddToFailedReferences(string failedReference) => failedReferences.Add(failedReference);

    /// <summary>Gives the records the clips that have arrived; what has one keeps it.</summary>
    public void LinkClips()
    {
        foreach (var vocal in vocals)
            if (!vocal.audioClip.IsAlive() && IsLoadedAudioClip(vocal.reference)) vocal.audioClip = GetAudioClips(vocal.reference);
        UpdateAudioMap();
    }

    /// <summary>Adds new records to the map and fills gaps; clips that are there stay.</summary>
    public void UpdateAudioMap()
    {
        DataLog.Info("Starting Audio map update");
        foreach (var vocal in vocals)
            if (!map.GetValueOrDefault(vocal.id).IsAlive()) map[vocal.id] = vocal.audioClip;
    }

    /// <summary>Forgets everything and releases the clips, but for those that are still played elsewhere.</summary>
    public void ClearAll(ICollection<string>? referencesToKeep = null)
    {
        audioClipReferences = [];
        AudioClips = [];
        clips.Clear();
        failedReferences.Clear();
        holds.Release(referencesToKeep);
    }
}
