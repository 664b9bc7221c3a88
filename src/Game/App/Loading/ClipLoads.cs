namespace Norvel.App.Loading;

/// <summary>The commands that load voice clips.</summary>
public static class ClipLoads
{
    /// <summary>One command for each clip that still has to be loaded.</summary>
    public static List<ICommand> GetVocalCommand(this AudioModelHolder inClips, AddressableScenesList targetTag) =>
        [.. inClips.MissingClips.Select(reference => new LoadAudioClipCommand(reference, inClips, targetTag))];

    /// <summary>One command for all clips that still have to be loaded; with none it is done at once.</summary>
    public static ICommand GetAudioBatchCommand(this AudioModelHolder inClips, AddressableScenesList targetTag) =>
        new LoadBatchAudioClipCommand([.. inClips.MissingClips.Distinct()], inClips, targetTag);

    /// <summary>One clip by itself, beside all queues. Its records have it when this calls back; when it failed, they have none.</summary>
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

    /// <summary>Adds a record from elsewhere, and calls back when its clip can be heard.</summary>
    public static void Keep(this AudioModelHolder inClips, AudioModel inClip, Action inThen)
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
