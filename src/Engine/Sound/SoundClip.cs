using System.Buffers.Binary;
using NVorbis;

namespace Norvel.Engine;

/// <summary>
/// A sound that sources can play. The length is known at once; Ogg Vorbis is decoded in the background when the clip is first played.
/// </summary>
public sealed class SoundClip : IMortal
{
    readonly int frames;
    byte[]? undecoded;
    volatile int decodedFrames;

    SoundClip(string inName, int inRate, int inChannels, int inFrames, short[] inSamples, byte[]? inUndecoded)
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

    /// <summary>The length in seconds at pitch 1.</summary>
    public float Length => (float)frames / Rate;

    internal int Rate { get; }
    internal int Channels { get; }
    internal int Frames => frames;

    /// <summary>The number of frames in <see cref="Samples"/> that are already decoded. A frame has one sample for each channel.</summary>
    internal int DecodedFrames => decodedFrames;
    internal short[] Samples { get; private set; }

    /// <summary>Reads a WAV or Ogg Vorbis file. It may be called on any thread.</summary>
    /// <exception cref="InvalidDataException">The file is damaged, or neither WAV nor Ogg Vorbis.</exception>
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
            var (rate, channels, frames) = (0, 0, 0);
            // A plain loop, because sounds are read while the program starts, and LINQ over value types would have to be compiled just then.
            foreach (var stream in StreamsOf(inFile))
            {
                var head = ReadVorbisHead(stream.Span);
                if (rate != 0 && (rate, channels) != (head.rate, head.channels)) throw new InvalidDataException("what was joined in it differs");
                (rate, channels) = (head.rate, head.channels);
                frames = checked(frames + head.frames);
            }
            return new SoundClip(inName, rate, Math.Min(channels, 2), frames, [], inFile);
        }
        catch (Exception error) when (error is not OutOfMemoryException)
        {
            throw new InvalidDataException($"The sound {inName} can't be read: {error.Message}", error);
        }
    }

    /// <summary>Splits a file that was joined from several whole ones. They are played one after the other.</summary>
    static IEnumerable<ReadOnlyMemory<byte>> StreamsOf(ReadOnlyMemory<byte> inFile)
    {
        while (inFile.Span[1..].IndexOf("OggS\0\u0002"u8) is >= 0 and var before)
        {
            yield return inFile[..(before + 1)];
            inFile = inFile[(before + 1)..];
        }
        yield return inFile;
    }

    /// <summary>Reads only the first and the last page: the tables of a decoder take half a megabyte, and most clips are never played.</summary>
    static (int rate, int channels, int frames) ReadVorbisHead(ReadOnlySpan<byte> inFile)
    {
        const int pageHead = 27, position = 6, stream = 14;
        var start = inFile[(pageHead + inFile[pageHead - 1])..];
        var (channels, rate) = (start[11], BinaryPrimitives.ReadInt32LittleEndian(start[12..]));
        var last = inFile.LastIndexOf("OggS\0"u8);
        var frames = BinaryPrimitives.ReadInt64LittleEndian(inFile[(last + position)..]);
        if (!start.StartsWith("\u0001vorbis"u8) || channels == 0 || rate <= 0 || frames < 0 || !inFile.Slice(last + stream, 4).SequenceEqual(inFile.Slice(stream, 4)))
            throw new InvalidDataException("not one whole Vorbis stream");
        return (rate, channels, checked((int)frames));
    }

    /// <summary>Frees the samples. Sources that play the clip become silent.</summary>
    public void Destroy()
    {
        IsDestroyed = true;
        Samples = [];
        undecoded = null;
    }

    /// <summary>Starts decoding, at the first call only. The clip can be played at once: playback waits where the decoded samples end.</summary>
    internal void Decode(Log inLog)
    {
        if (undecoded is not { } file) return;
        undecoded = null;
        var samples = Samples = new short[frames * Channels];
        Task.Run(() =>
        {
            try
            {
                foreach (var stream in StreamsOf(file))
                {
                    using var reader = new VorbisReader(new MemoryStream(stream.ToArray()));
                    Decode(reader, samples);
                }
                // In any file a few frames at the end may be missing. They aren't worth a warning.
                if (!IsDestroyed && frames - decodedFrames > Rate / 10) inLog.Warning($"The sound {Name} is damaged: it ends after {decodedFrames / Rate} of {Length:0} seconds");
            }
            catch (Exception error) { inLog.Warning($"The sound {Name} is damaged: {error.Message}"); }
            decodedFrames = frames;
        });
    }

    void Decode(VorbisReader inReader, short[] outSamples)
    {
        var buffer = new float[4096 * inReader.Channels];
        for (var frame = decodedFrames; frame < frames && !IsDestroyed;)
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
