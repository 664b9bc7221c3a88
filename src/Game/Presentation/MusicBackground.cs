namespace Norvel.Presentation;

/// <summary>Plays one piece of music, and cross-fades to the next one.</summary>
public sealed class MusicBackground
{
    internal readonly SoundSource current, previous;
    float elapsedTime, targetVolume;
    bool isTransition;

    /// <summary>The volume that the user has chosen. It is also the length of a cross-fade in seconds, so quiet music changes faster.</summary>
    public float volume = 0.5f;

    /// <summary>The fraction of the user's volume that is used, which is lower during play.</summary>
    public float Part { get; set; } = 1;

    float Level => volume * Part;

    public MusicBackground(Sounds inSounds)
    {
        current = inSounds.CreateSource();
        previous = inSounds.CreateSource();
    }

    public void Play(SoundClip? inClip, float inMasterVolume, bool inLoop)
    {
        if (current.Clip == inClip) return;
        targetVolume = Level * inMasterVolume;
        if (!current.IsPlaying)
        {
            Start(inClip, targetVolume, inLoop);
            return;
        }
        // The other source continues the old piece from its current position.
        var position = current.Position;
        previous.Clip = current.Clip;
        previous.Volume = targetVolume;
        previous.Position = position;
        previous.Play();
        Start(inClip, 0, inLoop);
        isTransition = true;
        elapsedTime = 0;
    }

    void Start(SoundClip? inClip, float inVolume, bool inLoop)
    {
        current.Clip = inClip;
        current.Volume = inVolume;
        current.Loop = inLoop;
        current.Play();
    }

    public void Stop()
    {
        isTransition = false;
        current.Clip = null;
        previous.Clip = null;
    }

    public void PauseMusic() => current.Pause();

    public void ResumeMusic()
    {
        // Calling Play on a source that is playing would restart it.
        if (!current.IsPlaying) current.Play();
    }

    public void UpdateSourceVolume(float inMasterVolume) => current.Volume = targetVolume = Level * inMasterVolume;

    public void Tick(float inDeltaTime)
    {
        if (!isTransition) return;
        elapsedTime += inDeltaTime;
        var t = volume > 0 ? MathF.Min(elapsedTime / volume, 1) : 1;
        current.Volume = targetVolume * t;
        previous.Volume = targetVolume * (1 - t);
        if (t < 1) return;
        isTransition = false;
        previous.Stop();
    }
}
