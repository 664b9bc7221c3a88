namespace Norvel.Data;

/// <summary>The voice clips of the open chapter, by the ids that its questions use.</summary>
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

    /// <summary>The clips by id. If two records have the same id, the first one is used.</summary>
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

    /// <summary>Returns the clip that was registered under this reference.</summary>
    public SoundClip? GetAudioClips(string? reference) => reference == null ? null : clips.GetValueOrDefault(reference);

    /// <summary>
    /// The references of the clips that still have to be loaded, in their order. A reference that is listed twice is returned twice.
    /// </summary>
    public IEnumerable<string> MissingClips => (audioClipReferences ?? []).Where(reference => !string.IsNullOrEmpty(reference) && !IsLoadedAudioClip(reference));

    /// <summary>Adds a loaded clip, which this registry must release later.</summary>
    public void RegisterAudioClip(SoundClip inClip, string inReference)
    {
        DataLog.Info("//. Map AudioClip to Reference");
        clips[inReference] = inClip;
        holds.Take(inReference);
    }

    /// <summary>Adds clips that were loaded together. The name of each must equal the reference in its record.</summary>
    public void RegisterAudioClips(IEnumerable<SoundClip> inClips, IEnumerable<string> references)
    {
        foreach (var clip in inClips) clips[clip.Name] = clip;
        foreach (var reference in references) holds.Take(reference);
    }

    public void AddToFailedReferences(string failedReference) => failedReferences.Add(failedReference);

    /// <summary>Gives the records their loaded clips. A record that has a clip keeps it.</summary>
    public void LinkClips()
    {
        foreach (var vocal in vocals)
            if (!vocal.audioClip.IsAlive() && IsLoadedAudioClip(vocal.reference)) vocal.audioClip = GetAudioClips(vocal.reference);
        UpdateAudioMap();
    }

    /// <summary>Adds new records to the map and fills in missing clips. Existing clips stay.</summary>
    public void UpdateAudioMap()
    {
        DataLog.Info("Starting Audio map update");
        foreach (var vocal in vocals)
            if (!map.GetValueOrDefault(vocal.id).IsAlive()) map[vocal.id] = vocal.audioClip;
    }

    /// <summary>Removes all records and releases the clips, except those that are still played elsewhere.</summary>
    public void ClearAll(ICollection<string>? referencesToKeep = null)
    {
        audioClipReferences = [];
        AudioClips = [];
        clips.Clear();
        failedReferences.Clear();
        holds.Release(referencesToKeep);
    }
}
