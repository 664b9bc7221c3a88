namespace Norvel.Presentation;

/// <summary>A sound effect, and the sources that are playing it.</summary>
public sealed class AudioData
{
    readonly List<SoundSource> sources = [], paused = [];
    SoundClip? clip;

    public AudioList label;
    /// <summary>The clip of this effect. Unless another one is set, it is read from the file with the label's name.</summary>
    public SoundClip? audioClip { get => clip ??= SoundFiles.Find(label.ToString()); set => clip = value; }
    public float volume = 1, pitch = 1;
    public bool loop;
    /// <summary>When the effect is played again, it restarts instead of being played twice at the same time.</summary>
    public bool singleSource;

    internal void Play(float inVolume, Queue<SoundSource> inPool)
    {
        if (audioClip == null) return;
        var source = singleSource ? sources.FirstOrDefault() : null;
        if (source == null)
        {
            if (!inPool.TryDequeue(out source))
            {
                GameHost.Current.Log.Error("Audio Source is null! you have to increase the pool size.");
                return;
            }
            sources.Add(source);
        }
        paused.Remove(source);
        source.Clip = audioClip;
        source.Position = 0;
        source.Pitch = pitch;
        source.Loop = loop;
        source.Volume = volume * inVolume;
        source.Play();
    }

    /// <summary>Sets the volume, also of sounds that are being played.</summary>
    internal void SetVolume(float inVolume)
    {
        foreach (var source in sources) source.Volume = volume * inVolume;
    }

    internal void Stop()
    {
        paused.Clear();
        foreach (var source in sources) source.Stop();
    }

    internal void Pause()
    {
        foreach (var source in sources)
        {
            if (!source.IsPlaying) continue;
            source.Pause();
            paused.Add(source);
        }
    }

    internal void Resume()
    {
        foreach (var source in paused) source.Play();
        paused.Clear();
    }

    /// <summary>Returns sources that have finished to the pool, for other effects. Paused ones aren't finished.</summary>
    internal void GiveBackFinished(Queue<SoundSource> inPool)
    {
        for (var i = sources.Count - 1; i >= 0; i--)
        {
            var source = sources[i];
            if (source.IsPlaying || source.Loop || paused.Contains(source)) continue;
            sources.RemoveAt(i);
            inPool.Enqueue(source);
        }
    }
}
