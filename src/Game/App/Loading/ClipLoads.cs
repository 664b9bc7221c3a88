namespace Norvel.App.Loading;

/// <summary>Creates and runs the commands that load voice clips.</summary>
public static class ClipLoads
{
    /// <summary>Returns one command for each clip that still has to be loaded.</summary>
    public static List<ICommand> GetVocalCommand(this AudioModelHolder inClips, AddressableScenesList targetTag) =>
        [.. inClips.MissingClips.Select(reference => new LoadAudioClipCommand(reference, inClips, targetTag))];

    /// <summary>Returns one command for all clips that still have to be loaded. Without any it is done at once.</summary>
    public static ICommand GetAudioBatchCommand(this AudioModelHolder inClips, AddressableScenesList targetTag) =>
        new LoadBatchAudioClipCommand([.. inClips.MissingClips.Distinct()], inClips, targetTag);

    /// <summary>Loads one clip outside all queues. Calls back when the clip's records have it, or when loading it has failed.</summary>
    public static void LoadClip(this AudioModelHolder inClips, string inReference, Action inThen)
    {
        void Link()
        {
            inClips.LinkClips();
            inThen();
        }
        if (inClips.IsLoadedAudioClip(inReference))
        {
            Link();
            return;
        }
        var load = new LoadAudioClipCommand(inReference, inClips);
        load.OnEnded += Link;
        load.Execute();
    }

    /// <summary>Adds a clip that isn't loaded yet. Calls back when it can be played, or when loading it has failed.</summary>
    public static void Add(this AudioModelHolder inClips, AudioModel inClip, Action inThen)
    {
        if (inClip.reference.Length == 0 || inClips.HasAudioClip(inClip.id))
        {
            inThen();
            return;
        }
        inClips.AudioClips.Add(inClip);
        if (!inClips.audioClipReferences.Contains(inClip.reference)) inClips.audioClipReferences.Add(inClip.reference);
        inClips.LoadClip(inClip.reference, inThen);
    }
}
