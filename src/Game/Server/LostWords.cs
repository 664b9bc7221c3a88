using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Words for which a colleague left no place. They lie on the device until the author has said whether to copy them, whatever ends before.
/// Whoever lets go of words adds them here first: the author is asked as soon as a chapter is open.
/// </summary>
public static class LostWords
{
    static SettingsStore Settings => GameHost.Current.Settings;

    static string Key => string.Create(CultureInfo.InvariantCulture, $"LostWords{Application.GetEditorModel()?.editorUserModel?.id}");

    /// <summary>All that the author still has to be asked about, whatever the chapter.</summary>
    public static List<string> Waiting => Settings.ReadList<string>(Key);

    public static void Add(IEnumerable<string> inWords) => Keep(Waiting.Union(inWords.Where(static words => words.Length > 0)));

    /// <summary>The author has said what is to become of them.</summary>
    public static void Drop(List<string> inWords) => Keep(Waiting.Except(inWords));

    static void Keep(IEnumerable<string> inWords)
    {
        List<string> words = [.. inWords];
        if (words.Count > 0) Settings.Set(Key, Json.WriteList(words));
        else Settings.Delete(Key);
    }
}
