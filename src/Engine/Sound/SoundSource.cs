namespace Norvel.Engine;

/// <summary>
/// Plays one clip at a time. It may be used on the main thread only. Its position and the end of the clip are
/// computed from the host's clock, not from what the sound device has played.
/// </summary>
public sealed class SoundSource
{
    readonly Sounds sounds;
    SoundClip? clip;
    double position, startPosition;
    float volume = 1, pitch = 1;
    bool loop;

    internal SoundSource(Sounds inSounds) => sounds = inSounds;

    /// <summary>Raised when the clip has ended by itself, but not after stopping or pausing, nor when it loops.</summary>
    public event Action? Ended;

    public bool IsPlaying { get; private set; }

    /// <summary>The clip to play. Setting another one stops the present one.</summary>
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

    /// <summary>The volume, from 0 to 1.</summary>
    public float Volume
    {
        get => volume;
        set
        {
            // This comparison is also false for NaN, so a fade that divides by zero is silent and not noisy.
            volume = value > 0 ? Math.Min(value, 1) : 0;
            if (Voice != null) Voice.Volume = volume;
        }
    }

    /// <summary>Speed and tone of the sound: 1 as recorded, 2 an octave higher, at most 4; at 0 the position doesn't advance.</summary>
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

    /// <summary>Seconds from the start of the clip. It stays at the clip's length after the end; <see cref="Stop"/> sets it to 0.</summary>
    public float Position
    {
        get => (float)position;
        set
        {
            var before = position;
            position = startPosition = value > 0 ? Math.Min(value, clip?.Length ?? 0) : 0;
            // A slider that follows the sound writes back the position that it has just read. This must not interrupt the sound.
            if (IsPlaying && Math.Abs(position - before) > 0.02) sounds.GiveVoice(this);
        }
    }

    internal Voice? Voice { get; set; }

    /// <summary>
    /// Starts the clip, or resumes it after a pause. A source that is already playing, or has reached
    /// the end, starts again at the <see cref="Position"/> that was last set.
    /// </summary>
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

    /// <summary>Returns true when the clip has ended.</summary>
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
        // The voice isn't stopped: the device is a few hundredths of a second behind the clock and still has to play the rest.
        Voice = null;
        return true;
    }

    internal void RaiseEnded() => Ended?.Invoke();
}
