using Norvel.Engine;

namespace Norvel.Presentation;

/// <summary>The sounds that lie beside the program, by name. Where one is missing or damaged, the program is silent there.</summary>
public sealed class SoundFiles
{
    readonly Dictionary<string, SoundClip?> clips = [];

    public static SoundClip? Find(string inName) => GameHost.Current.Service<SoundFiles>().Get(inName);

    SoundClip? Get(string inName)
    {
        if (clips.TryGetValue(inName, out var known)) return known;
        var path = Path.Combine(AppContext.BaseDirectory, "assets", "sounds", inName + ".ogg");
        try
        {
            return clips[inName] = File.Exists(path) ? SoundClip.Read(inName, File.ReadAllBytes(path)) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            GameHost.Current.Log.Warning(error.Message);
            return clips[inName] = null;
        }
    }
}
