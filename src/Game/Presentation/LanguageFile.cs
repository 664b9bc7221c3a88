using System.Text.Json;
using Norvel.Server;

namespace Norvel.Presentation;

/// <summary>The texts of the program's screens as they were last fetched, kept on the device.</summary>
public static class LanguageFile
{
    /// <summary>Spoken until the back-end has named its default language; that of the course which the program brings.</summary>
    const string First = "en";

    static string Folder => GameHost.Current.Options.DataFolder;
    static string PathOfLast => Path.Combine(Folder, "language_data.json");
    /// <summary>Where a new file waits until it proves readable.</summary>
    public static string PathOfNew => Path.Combine(Folder, "language_data.new.json");

    /// <summary>The last good file; before the first one the texts that lie beside the program.</summary>
    public static LanguageContent ReadLast() =>
        Read(PathOfLast) ?? BuiltInTexts.Read(GameHost.Current.Settings.Get(new PlayerPrefKeys().languageSettingsKey, First));

    /// <summary>Takes over a file that has just arrived; null when it can't be read. The older one stays then, and also when the new one can't be stored.</summary>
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
