namespace Norvel.Presentation;

public enum AudioSettingsType { Master = 0, Background = 1, Sfx = 2, InGame = 3 }

/// <summary>The volumes as they are stored, each from 0 to 1.</summary>
public struct AudioSettings
{
    public float masterVolume, backgroundVolume, sfxVolume, inGameVolume;

    public readonly string ToJson() => Json.Write(this);
}
