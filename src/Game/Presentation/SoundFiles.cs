using System.Collections.Concurrent;

namespace Norvel.Presentation;

/// <summary>The sounds that lie beside the program, by name. Where one is missing or damaged, the program is silent there.</summary>
public sealed class SoundFiles
{
    readonly ConcurrentDictionary<string, Lazy<SoundClip?>> clips = [];
    readonly Log log = GameHost.Current.Log;

    static SoundFiles Current => GameHost.Current.Service<SoundFiles>();

    public static SoundClip? Find(string inName) => Current.Get(inName).Value;

    /// <summary>Reads them in the background; whoever needs one earlier reads it himself.</summary>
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
