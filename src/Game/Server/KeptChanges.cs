using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>One changed value that the back-end may not have yet, and the value that its author saw before.</summary>
public sealed class KeptValue
{
    public string key = "", value = "";
    /// <summary>The value that the author saw before, or the hash of a long text. Null when the back-end has nothing to compare.</summary>
    public string? seen;
    /// <summary>Earlier values of the same author that may have reached the back-end. Long texts are stored as hashes.</summary>
    public List<string> sent = [];
    /// <summary>The author's text in this value. It is offered for copying if the value can't be saved any more.</summary>
    public string words = "";
}

/// <summary>The values of one record that the back-end may not have yet.</summary>
public sealed class KeptChange
{
    /// <summary>The path that the record is saved to, without the back-end's base address.</summary>
    public string path = "";
    public List<KeptValue> values = [];

    internal static string PathOf(AppModel inRecord) => Records.AddressOf(inRecord)[ApiList.BaseAddress.Length..];

    internal static KeptChange Of(AppModel inRecord, Form inChanges, List<Form> inSent) => new()
    {
        path = PathOf(inRecord),
        values = [.. from change in inChanges
                     // For the order of questions the last change wins, so there is nothing to compare.
                     let seen = change.Key == "questions" ? null : inRecord.Stored?.GetValueOrDefault(change.Key)
                     select new KeptValue
                     {
                         key = change.Key,
                         value = change.Value,
                         seen = seen == null ? null : InShort(change.Key, seen),
                         sent = [.. inSent.Select(form => form.GetValueOrDefault(change.Key)).OfType<string>().Select(sent => InShort(change.Key, sent)).Distinct()],
                         // An unchanged text is only included because it is saved together with its voices. The back-end has it already, so it can't get lost.
                         words = change.Value == seen ? "" : inRecord.WordsIn(change.Key)
                     }]
    };

    /// <summary>Splits the change into parts that can be saved alone, so that one refused text doesn't hold back the others.</summary>
    internal IEnumerable<KeptChange> Apart() => values.GroupBy(static value => QuizFieldModel.WholeOf(value.key)).Select(part => new KeptChange { path = path, values = [.. part] });

    internal IEnumerable<string> Words => values.Select(static value => value.words).Where(static words => words.Length > 0);

    /// <summary>Returns the hash of a long text. Lists of tags stay complete, because the back-end compares them number by number.</summary>
    static string InShort(string inKey, string inValue) => inKey == "tags" ? inValue : Prints.Short(inValue);

    /// <summary>Replaces the long texts of a sent form with their hashes, so that stored changes and requests don't grow with each retry.</summary>
    internal static Form InShort(Form inSent)
    {
        var known = new Form();
        foreach (var (key, value) in inSent) known.Add(key, InShort(key, value));
        return known;
    }

    /// <summary>Returns the texts that the author has written in this record and the back-end doesn't have, as people read them.</summary>
    internal static IEnumerable<string> WordsOf(AppModel inRecord) => Of(inRecord, inRecord.Changes(), []).values.Select(static value => value.words);

    /// <summary>
    /// Returns the form to send. With each value it contains the one that the author saw
    /// before, so that the back-end doesn't replace what a colleague has written since.
    /// </summary>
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

/// <summary>
/// Stores an author's changes of a chapter on this device until the back-end has them, so that nothing is lost if the program ends early.
/// </summary>
public static class KeptChanges
{
    static SettingsStore Settings => GameHost.Current.Settings;

    static string KeyOf(int inChapter) => string.Create(CultureInfo.InvariantCulture, $"{PlayerPrefKeys.Unsaved}{Application.GetEditorModel()?.editorUserModel?.id}-{inChapter}");

    public static List<KeptChange> Of(int inChapter) => Settings.ReadList<KeptChange>(KeyOf(inChapter));

    public static void Store(int inChapter, IReadOnlyCollection<KeptChange> inChanges) => Settings.StoreList(KeyOf(inChapter), inChanges);

    /// <summary>Removes the values that the back-end has stored by now.</summary>
    internal static void Confirm(int inChapter, AppModel inRecord, Form inStored)
    {
        var (kept, path) = (Of(inChapter), KeptChange.PathOf(inRecord));
        foreach (var change in kept)
            if (change.path == path) change.values.RemoveAll(value => inStored.GetValueOrDefault(value.key) == value.value);
        Store(inChapter, kept.FindAll(static change => change.values.Count > 0));
    }

    /// <summary>Sends a stored change. If a colleague has written in the same place since, that text stays, and the change is refused.</summary>
    /// <param name="inDone">Called with null when the change is saved, otherwise with the error text.</param>
    public static void Send(KeptChange inChange, Action<string?> inDone)
    {
        var request = DataBaseManager.CreatePutRequest(ApiList.BaseAddress + inChange.path);
        request.sort = RequestSort.Silent;
        request.isHarmlessTwice = true;
        request.form = inChange.ToForm();
        DataBaseManager.SendRequest(request, _ => inDone(null), inDone);
    }
}
