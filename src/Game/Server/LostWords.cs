using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>Asks the author about all <see cref="LostWords"/>.</summary>
public interface IOffersWords
{
    void OfferWords();
}

/// <summary>
/// Words for which a colleague left no place, and a colleague's that the author has replaced. They lie on the device until the author has said whether to copy them, whatever ends before.
/// Whoever lets go of words adds them here first: the author is asked as soon as a chapter is open.
/// </summary>
public static class LostWords
{
    static SettingsStore Settings => GameHost.Current.Settings;

    static string Own => KeyOf("LostWords");
    static string Theirs => KeyOf("ReplacedWords");
    static string KeyOf(string inList) => string.Create(CultureInfo.InvariantCulture, $"{inList}{Application.GetEditorModel()?.editorUserModel?.id}");

    /// <summary>All own words that the author still has to be asked about, whatever the chapter.</summary>
    public static List<string> Waiting => Settings.ReadList<string>(Own);

    /// <summary>Those of colleagues are asked about apart: a No to them must not drop the author's own.</summary>
    public static List<string> Replaced => Settings.ReadList<string>(Theirs);

    public static void Add(IEnumerable<string> inWords)
    {
        Keep(Own, Waiting.Union(inWords.Where(static words => words.Length > 0)));
        Application.FindSystem<IOffersWords>()?.OfferWords();
    }

    public static void AddReplaced(IEnumerable<string> inWords) => Keep(Theirs, Replaced.Union(inWords));

    /// <summary>The author has said what is to become of them.</summary>
    public static void Drop(List<string> inWords) => Keep(Own, Waiting.Except(inWords));
    public static void DropReplaced(List<string> inWords) => Keep(Theirs, Replaced.Except(inWords));

    static void Keep(string inKey, IEnumerable<string> inWords)
    {
        List<string> words = [.. inWords];
        if (words.Count > 0) Settings.Set(inKey, Json.WriteList(words));
        else Settings.Delete(inKey);
    }
}
