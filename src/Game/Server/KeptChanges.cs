using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>One value that the back-end may not have yet, and what the author saw there before.</summary>
public sealed class KeptValue
{
    public string key = "", value = "";
    /// <summary>Nothing where that doesn't matter. Of a long text its print is enough.</summary>
    public string? seen;
    /// <summary>Earlier ones of the same author that may have arrived, long texts as prints.</summary>
    public List<string> sent = [];
    /// <summary>What of it the author may want to take along when it has no place any more.</summary>
    public string words = "";
}

/// <summary>Of one record, what the back-end may not have yet.</summary>
public sealed class KeptChange
{
    /// <summary>Where it is saved, without the back-end's own address.</summary>
    public string path = "";
    public List<KeptValue> values = [];

    internal static string PathOf(AppModel inRecord) => Records.AddressOf(inRecord)[ApiList.BaseAddress.Length..];

    internal static KeptChange Of(AppModel inRecord, Form inChanges, List<Form> inSent) => new()
    {
        path = PathOf(inRecord),
        values = [.. from change in inChanges
                     // Of orders the last one counts.
                     let seen = change.Key == "questions" ? null : inRecord.Stored?.GetValueOrDefault(change.Key)
                     select new KeptValue
                     {
                         key = change.Key,
                         value = change.Value,
                         seen = seen == null ? null : InShort(change.Key, seen),
                         sent = [.. inSent.Select(form => form.GetValueOrDefault(change.Key)).OfType<string>().Select(sent => InShort(change.Key, sent)).Distinct()],
                         // A text may only go along with its voices.
                         words = change.Value == seen ? "" : inRecord.WordsIn(change.Key)
                     }]
    };

    /// <summary>What can be saved by itself: one text that is overtaken doesn't take the others along.</summary>
    internal IEnumerable<KeptChange> Apart() => values.GroupBy(static value => QuizFieldModel.WholeOf(value.key)).Select(part => new KeptChange { path = path, values = [.. part] });

    internal IEnumerable<string> Words => values.Select(static value => value.words).Where(static words => words.Length > 0);

    /// <summary>Lists are compared number by number.</summary>
    static string InShort(string inKey, string inValue) => inKey == "tags" ? inValue : Prints.Short(inValue);

    /// <summary>What has been sent, for as long as it may matter: what is kept, and what a save carries, must not grow with each try.</summary>
    internal static Form InShort(Form inSent)
    {
        var known = new Form();
        foreach (var (key, value) in inSent) known.Add(key, InShort(key, value));
        return known;
    }

    /// <summary>What its author has written there and the back-end doesn't have, as people read it.</summary>
    internal static IEnumerable<string> WordsOf(AppModel inRecord) => Of(inRecord, inRecord.Changes(), []).values.Select(static value => value.words);

    /// <summary>With each value goes what its author knows of the place: what a colleague has written there since must not be replaced unseen.</summary>
    internal Form ToForm()
    {
        var form = new Form();
        foreach (var value in values)
        {
            form.Add(value.key, value.value);
            if (value.seen == null) continue;
            form.Add($"seen[{value.key}]", InShort(value.key, value.seen));
            form.AddList($"seen[{value.key}]", value.sent);
        }
        return form;
    }
}

/// <summary>What an author has written in a chapter also lies on the device until it is saved: a program that ends too soon takes nothing along.</summary>
public static class KeptChanges
{
    static SettingsStore Settings => GameHost.Current.Settings;

    static string KeyOf(int inChapter) => string.Create(CultureInfo.InvariantCulture, $"Unsaved{Application.GetEditorModel()?.editorUserModel?.id}-{inChapter}");

    public static List<KeptChange> Of(int inChapter) => Settings.ReadList<KeptChange>(KeyOf(inChapter));

    public static void Keep(int inChapter, IReadOnlyCollection<KeptChange> inChanges)
    {
        if (inChanges.Count > 0) Settings.Set(KeyOf(inChapter), Json.WriteList(inChanges));
        else Settings.Delete(KeyOf(inChapter));
    }

    /// <summary>The back-end has these values by now.</summary>
    internal static void Confirm(int inChapter, AppModel inRecord, Form inStored)
    {
        var (kept, path) = (Of(inChapter), KeptChange.PathOf(inRecord));
        foreach (var change in kept)
            if (change.path == path) change.values.RemoveAll(value => inStored.GetValueOrDefault(value.key) == value.value);
        Keep(inChapter, kept.FindAll(static change => change.values.Count > 0));
    }

    /// <summary>A colleague's words that have come in between stay: then it is refused as taken.</summary>
    /// <param name="inDone">Hears why it was refused, and nothing when it is saved.</param>
    public static void Send(KeptChange inChange, Action<string?> inDone)
    {
        var request = DataBaseManager.CreatePutRequest(ApiList.BaseAddress + inChange.path);
        request.sort = RequestSort.Silent;
        request.isHarmlessTwice = true;
        request.form = inChange.ToForm();
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequest(request, _ => inDone(null), inDone);
    }
}
