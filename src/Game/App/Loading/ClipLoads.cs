using Norvel.Data;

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
}
