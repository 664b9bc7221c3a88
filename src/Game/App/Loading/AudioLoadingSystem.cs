namespace Norvel.App.Loading;

/// <summary>Loads the clips of an <see cref="AudioModelHolder"/> through the scene's <see cref="CommandSystem"/>, then gives every record its clip.</summary>
public sealed class AudioLoadingSystem : AppSystem
{
    CommandSystem? commands;

    CommandSystem Commands => commands = commands.OrNull() ?? Need<CommandSystem>();

    /// <param name="audioType">The name of the group of clips in the log.</param>
    public void LoadAudioClips(AudioModelHolder inModelHolder, Action? onComplete, string audioType)
    {
        Host.Log.Info("//. Loading " + audioType + " Audio Clips");
        foreach (var reference in inModelHolder.audioClipReferences)
        {
            if (string.IsNullOrEmpty(reference) || inModelHolder.IsLoadedAudioClip(reference)) continue;
            if (inModelHolder.AudioClips.Exists(clip => clip.reference == reference)) Commands.AddCommand(new LoadAudioClipCommand(reference, inModelHolder));
            else Host.Log.Error("AudioModel not found for reference: " + reference);
        }
        Commands.OnComplete += () =>
        {
            AssignLoadedAudioClips(inModelHolder);
            onComplete?.Invoke();
        };
        Commands.StartInvoker("Load " + audioType + " Audio Clips", true);
    }

    public void AssignLoadedAudioClips(AudioModelHolder inModelHolder) => inModelHolder.LinkClips();

    public override void ReleaseReferences() => commands = null;
}
