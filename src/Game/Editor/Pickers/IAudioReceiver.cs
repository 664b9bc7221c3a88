namespace Norvel.Editor.Pickers;

/// <summary>Gets a voice clip from the picker.</summary>
public interface IAudioReceiver
{
    /// <summary>The number of the clip that it has now; 0 means none.</summary>
    int GetCurrentAudio { get; }
    /// <param name="inAudio">Its number is 0 when there should be none.</param>
    void SubmitAudio(AudioModel inAudio);
}
