using System.Text.Json;

namespace Norvel.Presentation;

// Sets, stores and loads the volumes.
partial class AudioSystem
{
    public AudioSettings CurrentSettings => currentSettings;
    public float CurrentVolume => music.volume;
    public AudioSettings DefaultAudioSettings => new() { masterVolume = masterVolume, backgroundVolume = music.volume, sfxVolume = sfxVolume, inGameVolume = inGameVolume };

    public void LoadSettings()
    {
        currentSettings = Stored() ?? DefaultAudioSettings;
        music.volume = currentSettings.backgroundVolume;
        masterVolume = currentSettings.masterVolume;
        sfxVolume = currentSettings.sfxVolume;
        // Exercises need their voices, so voices that were muted are audible again after a restart.
        inGameVolume = currentSettings.inGameVolume == 0 ? 1 : currentSettings.inGameVolume;
    }

    AudioSettings? Stored()
    {
        var text = Host.Settings.Get(settingsKey);
        if (text.Length == 0) return null;
        try { return Json.Read<AudioSettings>(text); }
        catch (JsonException error)
        {
            Host.Log.Warning($"The stored volumes can't be read: {error.Message}");
            return null;
        }
    }

    /// <summary>Stores the volumes for the next start. The settings screen calls this when it closes, not at every change.</summary>
    public void CacheSettings()
    {
        isChanged = false;
        Host.Settings.Set(settingsKey, currentSettings.ToJson());
    }

    /// <summary>Plays the music at this fraction of the volume that the user has chosen; 1 restores the full volume.</summary>
    public static void SoftenMusic(float inPart)
    {
        if (Instance is not { } system) return;
        system.music.Part = inPart;
        system.music.UpdateSourceVolume(system.masterVolume);
    }

    public void SetBackgroundSoundLevel(float inLevel) => SetLevel(AudioSettingsType.Background, inLevel);
    public static void SetAudioLevel(AudioSettingsType inType, float inLevel) => Instance?.SetLevel(inType, inLevel);

    void SetLevel(AudioSettingsType inType, float inLevel)
    {
        isChanged = true;
        switch (inType)
        {
            case AudioSettingsType.Master:
                currentSettings.masterVolume = masterVolume = inLevel;
                music.UpdateSourceVolume(masterVolume);
                break;
            case AudioSettingsType.Background:
                currentSettings.backgroundVolume = music.volume = inLevel;
                music.UpdateSourceVolume(masterVolume);
                break;
            case AudioSettingsType.Sfx:
                currentSettings.sfxVolume = sfxVolume = inLevel;
                break;
            case AudioSettingsType.InGame:
                inGameVolume = inLevel;
                currentSettings.inGameVolume = inLevel == 0 ? 1 : inLevel;
                break;
        }
        // The new volume also applies to what is being played.
        voice.Volume = VoiceVolume;
        foreach (var audio in audios) audio.SetVolume(EffectVolume);
    }
}
