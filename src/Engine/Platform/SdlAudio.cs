using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Norvel.Engine;

/// <summary>
/// Carries the mix to the default sound device; SDL itself follows when that device changes or goes.
/// The device is open only around sounds: even silence keeps its thread busy.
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

    /// <summary>The device runs and wants an <see cref="Update"/> now and then, so that it can be put to rest.</summary>
    public bool IsAwake => stream != null;

    /// <summary>At the start, and whenever a device was plugged in.</summary>
    public void Connect() => sounds.HasDevice = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) && HasCard();

    /// <summary>ALSA always offers a device, and fills the terminal with complaints when there is no card behind it.</summary>
    static bool HasCard() =>
        SDL_GetCurrentAudioDriver() != "alsa" || Directory.Exists("/proc/asound") && Directory.EnumerateDirectories("/proc/asound", "card*").Any();

    /// <summary>Once a frame. Sounds that started wait for the device, so nothing of them is lost.</summary>
    public void Update()
    {
        if (!sounds.IsSilent)
        {
            lastHeard = Environment.TickCount64;
            if (stream == null) Open();
        }
        else if (stream != null && Environment.TickCount64 - lastHeard > RestAfterMilliseconds) Close();
    }

    void Open()
    {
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
        // Only now: until the stream was gone, the sound thread could still call.
        self.Free();
    }
}
