namespace Norvel.Engine;

/// <summary>
/// Plays one clip at a time. Position, playing and the end follow the host's clock, with or without a sound device;
/// what is heard follows them. Main thread only.
/// </summary>
public sealed class SoundSource
{
    readonly Sounds sounds;
    SoundClip? clip;
    double position, startPosition;
    float volume = 1, pitch = 1;
    bool loop;

    internal SoundSource(Sounds inSounds) => sounds = inSounds;

    /// <summary>The clip ran out by itself. Stopping, pausing and looping don't raise it.</summary>
    public event Action? Ended;

    public bool IsPlaying { get; private set; }

    /// <summary>Another clip stops the present one.</summary>
    public SoundClip? Clip
    {
        get => clip;
        set
        {
            if (clip == value) return;
            Stop();
            clip = value;
        }
    }

    /// <summary>0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            // Written so that a fade which divides by zero comes out silent, not as noise.
            volume = value > 0 ? Math.Min(value, 1) : 0;
            if (Voice != null) Voice.Volume = volume;
        }
    }

    /// <summary>Speed and tone: 1 as recorded, 2 an octave up, at most 4; at 0 the sound stands still.</summary>
    public float Pitch
    {
        get => pitch;
        set
        {
            pitch = value > 0 ? Math.Min(value, 4) : 0;
            if (Voice != null) Voice.Pitch = pitch;
        }
    }

    public bool Loop
    {
        get => loop;
        set
        {
            loop = value;
            if (Voice != null) Voice.Loop = loop;
        }
    }

    /// <summary>Seconds into the clip. Stays at the clip's length after the end, goes to 0 on <see cref="Stop"/>.</summary>
    public float Position
    {
        get => (float)position;
        set
        {
            var before = position;
            position = startPosition = value > 0 ? Math.Min(value, clip?.Length ?? 0) : 0;
            // A slider that follows the sound writes back what it just read: that must not be heard.
            if (IsPlaying && Math.Abs(position - before) > 0.02) sounds.GiveVoice(this);
        }
    }

    internal Voice? Voice { get; set; }

    /// <summary>Goes on after a pause. A source that plays already, or has come to its end, starts again where <see cref="Position"/> was last put.</summary>
    public void Play()
    {
        if (!clip.IsAlive() || clip.Length == 0) return;
        if (IsPlaying || position >= clip.Length) position = startPosition < clip.Length ? startPosition : 0;
        IsPlaying = true;
        sounds.Start(this);
    }

    public void Pause()
    {
        if (!IsPlaying) return;
        IsPlaying = false;
        sounds.Silence(this);
    }

    public void Stop()
    {
        Pause();
        position = startPosition = 0;
    }

    internal float SecondsLeft => loop || pitch == 0 ? float.PositiveInfinity : (float)((clip!.Length - position) / pitch);

    /// <summary>True when the clip ran out.</summary>
    internal bool Advance(float inSeconds)
    {
        if (!clip.IsAlive())
        {
            Stop();
            return false;
        }
        position += inSeconds * pitch;
        if (position < clip.Length) return false;
        if (loop)
        {
            position %= clip.Length;
            return false;
        }
        position = clip.Length;
        IsPlaying = false;
        // The device is a few hundredths of a second behind the clock: what is left sounds on by itself.
        Voice = null;
        return true;
    }

    internal void RaiseEnded() => Ended?.Invoke();
}
