/*
 * Decodes a WAV held in memory through SDL, first loading it and then converting it to 16-bit
 * samples, and copies the result into a managed array. Both native buffers are freed on every
 * path, exceptions included.
 */
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Norvel.Engine;

static unsafe class WaveFile
{
    /// <summary>Reads a WAV of any format that SDL supports, as 16-bit samples of one or two channels.</summary>
    public static (short[] Samples, int Rate, int Channels) Read(string inName, byte[] inFile)
    {
        SDL_AudioSpec found;
        byte* data = null, converted = null;
        uint length;
        int convertedLength;
        try
        {
            fixed (byte* file = inFile)
            {
                // The argument true makes SDL close the stream even when loading fails. The file
                // is pinned only for this call, because SDL puts the samples into its own buffer.
                if (!SDL_LoadWAV_IO(SDL_IOFromConstMem((nint)file, (nuint)inFile.Length), true, &found, &data, &length))
                    throw new InvalidDataException($"The sound {inName} can't be read: {SDL_GetError()}");
            }
            // The rate is kept: six channels at 48000 Hz become two at 48000 Hz.
            var wanted = new SDL_AudioSpec { format = SDL_AUDIO_S16, channels = Math.Min(found.channels, 2), freq = found.freq };
            if (length == 0) return ([], wanted.freq, wanted.channels);
            if (!SDL_ConvertAudioSamples(&found, data, (int)length, &wanted, &converted, &convertedLength))
                throw new InvalidDataException($"The sound {inName} can't be converted: {SDL_GetError()}");
            // The converted length counts bytes, so 8 bytes give 4 samples.
            return (MemoryMarshal.Cast<byte, short>(new Span<byte>(converted, convertedLength)).ToArray(), wanted.freq, wanted.channels);
        }
        finally
        {
            SDL_free(data);
            SDL_free(converted);
        }
    }
}
