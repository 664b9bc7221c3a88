namespace Norvel.Engine;

/// <summary>All that plays. The host's clock moves it; a sound device, where there is one, fetches the mix on its own thread.</summary>
public sealed class Sounds
{
    /// <summary>Frames a second of the mix: 32-bit floats, left and right in turn.</summary>
    public const int MixRate = 48000;

    readonly Log log;
    readonly List<SoundSource> playing = [], ended = [];
    readonly List<Voice> voices = [];
    bool hasDevice;

    public Sounds(Log inLog) => log = inLog;

    public SoundSource CreateSource() => new(this);

    /// <summary>Seconds until the next sound ends, for a host that would sleep; endless when none will.</summary>
    public float SecondsToNextEnd
    {
        get
        {
            var least = float.PositiveInfinity;
            foreach (var source in playing) least = Math.Min(least, source.SecondsLeft);
            return least;
        }
    }

    /// <summary>A device that comes while sounds play joins in where they are.</summary>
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

    /// <summary>Nothing to hear, also no last echo of a stopped sound.</summary>
    public bool IsSilent
    {
        get { lock (voices) return voices.Count == 0; }
    }

    /// <summary>Moves every source on and then tells which came to their end.</summary>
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

    /// <summary>Called by the sound device, on its thread.</summary>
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

    /// <summary>Lets the source be heard from its present position on; what was heard of it before fades out meanwhile.</summary>
    internal void GiveVoice(SoundSource inSource)
    {
        if (inSource.Voice != null) inSource.Voice.Stopping = true;
        inSource.Voice = null;
        if (!hasDevice) return;
        inSource.Clip!.Decode(log);
        var voice = inSource.Voice = new Voice(inSource.Clip, inSource.Position, inSource.Volume) { Pitch = inSource.Pitch, Loop = inSource.Loop };
        lock (voices) voices.Add(voice);
    }
}
