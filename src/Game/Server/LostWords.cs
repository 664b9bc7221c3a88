using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Texts that can't be saved any more, mostly because of a colleague's change. They are stored on this device until the author has decided
/// whether to copy them. Code that discards an author's text adds it here first: the author is asked as soon as a chapter is open.
/// </summary>
public static class LostWords
{
    static SettingsStore Settings => GameHost.Current.Settings;

    static string Key => string.Create(CultureInfo.InvariantCulture, $"{PlayerPrefKeys.LostWords}{Application.GetEditorModel()?.editorUserModel?.id}");

    /// <summary>The texts of all chapters that the author still has to decide about.</summary>
    public static List<string> Waiting => Settings.ReadList<string>(Key);

    public static void Add(IEnumerable<string> inWords) => Keep(Waiting.Union(inWords.Where(static words => words.Length > 0)));

    /// <summary>Removes texts that the author has decided about.</summary>
    public static void Drop(List<string> inWords) => Keep(Waiting.Except(inWords));

    static void Keep(IEnumerable<string> inWords) => Settings.StoreList(Key, [.. inWords]);
}
