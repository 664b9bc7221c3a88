using System.Text.Json;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Presentation;

/// <summary>The downloaded texts of the program's screens, as they are stored on this device.</summary>
public static class LanguageFile
{
    /// <summary>The program's language until the back-end has sent its default one, if the program isn't available in the computer's language.</summary>
    public const string First = "en";

    static string Folder => GameHost.Current.Options.DataFolder;
    static string PathOfLast => Path.Combine(Folder, "language_data.json");
    /// <summary>The path of a newly downloaded file, until it has proved readable.</summary>
    public static string PathOfNew => Path.Combine(Folder, "language_data.new.json");

    /// <summary>
    /// Returns the texts of the last readable file. Before the first download, returns those that are delivered with the program. With a common
    /// back-end, always returns these, because other users of the computer can change the file.
    /// </summary>
    public static LanguageContent ReadLast()
    {
        var host = GameHost.Current;
        var isCommon = host.Service<ProgramSettings>().HasCommonServer;
        return (isCommon ? null : Read(PathOfLast)) ?? BuiltInTexts.Read(host.Settings.Get(new PlayerPrefKeys().languageSettingsKey, First));
    }

    /// <summary>Stores a file that was just downloaded and returns its texts. If it can't be read, returns null, and the older file stays.</summary>
    public static LanguageContent? Accept(string inArrived)
    {
        if (Read(inArrived) is not { } content) return null;
        try { File.Move(inArrived, PathOfLast, overwrite: true); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            GameHost.Current.Log.Error($"{Path.GetFileName(PathOfLast)} can't be written: {error.Message}");
        }
        return content;
    }

    static LanguageContent? Read(string inPath)
    {
        if (!File.Exists(inPath)) return null;
        try
        {
            var content = Json.Read<GenericResponseFormat<LanguageContent>>(File.ReadAllText(inPath)).data;
            if (content?.content.Count > 0) return content;
            GameHost.Current.Log.Error($"{Path.GetFileName(inPath)} holds no texts");
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException)
        {
            GameHost.Current.Log.Error($"{Path.GetFileName(inPath)} can't be read: {error.Message}");
        }
        return null;
    }
}
