using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>
/// Plays the mixed sound on the default device. SDL itself switches over when that device changes or is removed.
/// The device is open only while sounds play and shortly after, because even silence keeps its thread busy.
/// </summary>
sealed unsafe class SdlAudio : IDisposable
{
    const int RestAfterMilliseconds = 20_000;

    readonly Sounds sounds;
    readonly float[] mix = new float[2048];
    GCHandle self;
    SDL_AudioStream* stream;
    long lastHeard;

    public SdlAudio(Sounds inSounds)
    {
        sounds = inSounds;
        self = GCHandle.Alloc(this);
    }

    /// <summary>True while the device is open. <see cref="Update"/> then has to be called regularly, so that the device can be closed.</summary>
    public bool IsAwake => stream != null;

    /// <summary>Looks for a sound device, at the start and whenever a device was connected.</summary>
    public void Connect() => sounds.HasDevice = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) && HasCard();

    /// <summary>ALSA always offers a device, and prints errors to the terminal when there is no sound card.</summary>
    static bool HasCard() =>
        SDL_GetCurrentAudioDriver() != "alsa" || Directory.Exists("/proc/asound") && Directory.EnumerateDirectories("/proc/asound", "card*").Any();

    /// <summary>Opens and closes the device; called once per frame. Sounds that have started wait for the device, so no part of them is lost.</summary>
    /// <param name="inIsHeard">False to play everything silently, because the window isn't visible.</param>
    public void Update(bool inIsHeard)
    {
        if (!sounds.IsSilent)
        {
            lastHeard = Environment.TickCount64;
            if (stream == null) Open();
        }
        else if (stream != null && Environment.TickCount64 - lastHeard > RestAfterMilliseconds) Close();
        if (stream != null) SDL_SetAudioStreamGain(stream, inIsHeard ? 1 : 0);
    }

    void Open()
    {
        // With short buffers, PulseAudio leaves gaps while the computer is busy. Elsewhere, longer ones would only delay each sound by some 50 ms.
        if (SDL_GetCurrentAudioDriver() == "pulseaudio") SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "4096"u8);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Sounds.MixRate };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Feed, GCHandle.ToIntPtr(self));
        if (stream == null) sounds.HasDevice = false;
        else SDL_ResumeAudioStreamDevice(stream);
    }

    void Close()
    {
        SDL_DestroyAudioStream(stream);
        stream = null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Feed(nint inSelf, SDL_AudioStream* inStream, int inWantedBytes, int inTotalBytes)
    {
        var audio = (SdlAudio)GCHandle.FromIntPtr(inSelf).Target!;
        for (var left = inWantedBytes / sizeof(float); left > 0; left -= audio.mix.Length)
        {
            var part = audio.mix.AsSpan(0, Math.Min(left, audio.mix.Length));
            audio.sounds.Mix(part);
            fixed (float* samples = part) SDL_PutAudioStreamData(inStream, (nint)samples, part.Length * sizeof(float));
        }
    }

    public void Dispose()
    {
        Close();
        sounds.HasDevice = false;
        // Freed last, because the sound thread could use it until the stream was destroyed.
        self.Free();
    }
}
