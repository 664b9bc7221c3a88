namespace Norvel.Engine;

/// <summary>All playing sounds. The host's clock advances them; a sound device, if there is one, requests the mix on its own thread.</summary>
public sealed class Sounds
{
    /// <summary>Frames per second of the mix. Each frame has two 32-bit floats, left and right.</summary>
    public const int MixRate = 48000;

    readonly Log log;
    readonly List<SoundSource> playing = [], ended = [];
    readonly List<Voice> voices = [];
    bool hasDevice;

    public Sounds(Log inLog) => log = inLog;

    public SoundSource CreateSource() => new(this);

    /// <summary>Seconds until the next sound ends, or infinity. The host sleeps no longer than that.</summary>
    public float SecondsToNextEnd
    {
        get
        {
            var least = float.PositiveInfinity;
            foreach (var source in playing) least = Math.Min(least, source.SecondsLeft);
            return least;
        }
    }

    /// <summary>Whether there is a sound device. One that is connected while sounds play continues them from their present position.</summary>
    public bool HasDevice
    {
        get => hasDevice;
        set
        {
            if (hasDevice == value) return;
            hasDevice = value;
            foreach (var source in playing) GiveVoice(source);
            if (!value) lock (voices) voices.Clear();
        }
    }

    /// <summary>True when the device has nothing to play, not even a stopped sound that is fading out.</summary>
    public bool IsSilent
    {
        get { lock (voices) return voices.Count == 0; }
    }

    /// <summary>Advances all sources, and then raises the event of those that have ended.</summary>
    public void Advance(float inSeconds)
    {
        for (var i = playing.Count - 1; i >= 0; i--)
            if (playing[i].Advance(inSeconds)) ended.Add(playing[i]);
        if (ended.Count == 0) return;

        playing.RemoveAll(static source => !source.IsPlaying);
        for (var i = ended.Count - 1; i >= 0; i--)
        {
            try { ended[i].RaiseEnded(); }
            catch (Exception error) { log.Exception(error); }
        }
        ended.Clear();
    }

    /// <summary>Writes the sum of all sounds. Called by the sound device, on its thread.</summary>
    public void Mix(Span<float> outMix)
    {
        outMix.Clear();
        lock (voices)
            for (var i = voices.Count - 1; i >= 0; i--)
                if (!voices[i].Mix(outMix)) voices.RemoveAt(i);
    }

    internal void Start(SoundSource inSource)
    {
        if (!playing.Contains(inSource)) playing.Add(inSource);
        GiveVoice(inSource);
    }

    internal void Silence(SoundSource inSource)
    {
        playing.Remove(inSource);
        if (inSource.Voice != null) inSource.Voice.Stopping = true;
        inSource.Voice = null;
    }

    /// <summary>Plays the source from its present position. If it was already playing, the previous sound fades out meanwhile.</summary>
    internal void GiveVoice(SoundSource inSource)
    {
        if (inSource.Voice != null) inSource.Voice.Stopping = true;
        inSource.Voice = null;
        // The clip may have been destroyed while its sound was playing.
        if (!hasDevice || !inSource.Clip.IsAlive()) return;
        inSource.Clip.Decode(log);
        var voice = inSource.Voice = new Voice(inSource.Clip, inSource.Position, inSource.Volume) { Pitch = inSource.Pitch, Loop = inSource.Loop };
        lock (voices) voices.Add(voice);
    }
}
