using NVorbis;

namespace Norvel.Engine;

/// <summary>A sound that sources can play. The length is known at once; Ogg Vorbis is decoded in the background from the first play on.</summary>
public sealed class SoundClip : IMortal
{
    readonly int frames;
    VorbisReader? undecoded;
    volatile int decodedFrames;

    SoundClip(string inName, int inRate, int inChannels, int inFrames, short[] inSamples, VorbisReader? inUndecoded)
    {
        Name = inName;
        Rate = inRate;
        Channels = inChannels;
        frames = inFrames;
        Samples = inSamples;
        undecoded = inUndecoded;
        decodedFrames = inUndecoded == null ? inFrames : 0;
    }

    public string Name { get; }
    public bool IsDestroyed { get; private set; }

    /// <summary>Seconds at pitch 1.</summary>
    public float Length => (float)frames / Rate;

    internal int Rate { get; }
    internal int Channels { get; }
    internal int Frames => frames;

    /// <summary>How many frames of <see cref="Samples"/> hold sound already.</summary>
    internal int DecodedFrames => decodedFrames;
    internal short[] Samples { get; private set; }

    /// <summary>Reads a WAV or Ogg Vorbis file; safe on any thread.</summary>
    /// <exception cref="InvalidDataException">The bytes are neither, or damaged.</exception>
    public static SoundClip Read(string inName, byte[] inFile)
    {
        if (inFile.AsSpan().StartsWith("RIFF"u8))
        {
            var (samples, rate, channels) = WaveFile.Read(inName, inFile);
            return new SoundClip(inName, rate, channels, samples.Length / channels, samples, null);
        }
        if (!inFile.AsSpan().StartsWith("OggS"u8))
            throw new InvalidDataException($"The sound {inName} is neither WAV nor Ogg Vorbis");
        try
        {
            var reader = new VorbisReader(new MemoryStream(inFile));
            return new SoundClip(inName, reader.SampleRate, Math.Min(reader.Channels, 2), checked((int)reader.TotalSamples), [], reader);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            throw new InvalidDataException($"The sound {inName} can't be read: {error.Message}", error);
        }
    }

    /// <summary>Frees the samples. Sources that play the clip fall silent.</summary>
    public void Destroy()
    {
        IsDestroyed = true;
        Samples = [];
        undecoded = null;
    }

    /// <summary>Starts decoding, once. A voice may follow closely behind: it waits where the samples end for now.</summary>
    internal void Decode(Log inLog)
    {
        if (undecoded is not { } reader) return;
        undecoded = null;
        var samples = Samples = new short[frames * Channels];
        Task.Run(() =>
        {
            try { Decode(reader, samples); }
            catch (Exception error) { inLog.Warning($"The sound {Name} is damaged: {error.Message}"); }
            decodedFrames = frames;
            reader.Dispose();
        });
    }

    void Decode(VorbisReader inReader, short[] outSamples)
    {
        var buffer = new float[4096 * inReader.Channels];
        for (var frame = 0; frame < frames && !IsDestroyed;)
        {
            var read = inReader.ReadSamples(buffer, 0, buffer.Length) / inReader.Channels;
            if (read == 0) return;
            read = Math.Min(read, frames - frame);
            for (var i = 0; i < read; i++)
                for (var channel = 0; channel < Channels; channel++)
                    outSamples[(frame + i) * Channels + channel] = (short)(Math.Clamp(buffer[i * inReader.Channels + channel], -1, 1) * short.MaxValue);
            decodedFrames = frame += read;
        }
    }
}
