namespace Norvel.Editor.Pickers;

/// <summary>A control that gets a voice clip from the picker.</summary>
public interface IAudioReceiver
{
    /// <summary>The id of the present clip; 0 for none.</summary>
    int GetCurrentAudio { get; }
    /// <param name="inAudio">The chosen clip; its id is 0 for none.</param>
    void SubmitAudio(AudioModel inAudio);
}
