using System.Collections.Concurrent;

namespace Norvel.Presentation;

/// <summary>The sounds that are delivered with the program, by name. If one is missing or damaged, nothing is played in its place.</summary>
public sealed class SoundFiles
{
    readonly ConcurrentDictionary<string, Lazy<SoundClip?>> clips = [];
    readonly Log log = GameHost.Current.Log;

    static SoundFiles Current => GameHost.Current.Service<SoundFiles>();

    public static SoundClip? Find(string inName) => Current.Get(inName).Value;

    /// <summary>Reads the sounds in the background. One that is needed earlier is read at once.</summary>
    public static void Prepare(IReadOnlyCollection<string> inNames)
    {
        var files = Current;
        Task.Run(() =>
        {
            foreach (var name in inNames) _ = files.Get(name).Value;
        });
    }

    Lazy<SoundClip?> Get(string inName) => clips.GetOrAdd(inName, static (name, files) => new(() => files.Read(name)), this);

    SoundClip? Read(string inName)
    {
        var path = Path.Combine(AppContext.BaseDirectory, "assets", "sounds", inName + ".ogg");
        try
        {
            return File.Exists(path) ? SoundClip.Read(inName, File.ReadAllBytes(path)) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            log.Warning(error.Message);
            return null;
        }
    }
}
