using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>
/// A record of the back-end. Its public fields have exactly the names of the JSON keys.
/// The form that saves the record may have other keys.
/// </summary>
public abstract class AppModel
{
    public abstract string ToJson();
    public abstract Form ToForm();
    public abstract int GetId();
    public virtual int GetIndex() => 0;

    /// <summary>Returns the address of the record's collection, or only the path without the base.</summary>
    public abstract string GetUri(bool includeBase);

    /// <summary>The record's form as the back-end has it, as far as this program knows. Null in play, because only the authoring tool needs it.</summary>
    internal Form? Stored { get; private set; }

    /// <summary>The record's form before and after the repair that follows loading. In play, both are empty and only mark a question as repaired.</summary>
    [JsonIgnore] internal StoredContent.Origin? origin;

    /// <summary>Notes that the back-end has these values.</summary>
    internal void MarkStored(Form inValues)
    {
        Stored ??= [];
        foreach (var (key, value) in inValues) Stored[key] = value;
    }

    /// <summary>Takes over values that only the back-end knows, from its response to a save.</summary>
    internal virtual void ApplyReply(string inReply) { }

    /// <summary>Returns the form with the values that this program uses, before they are converted to those that the back-end stores.</summary>
    internal virtual Form PlainForm() => ToForm();

    /// <summary>Returns what an author has written under a key of the form, as people read it; empty for all other keys.</summary>
    internal virtual string WordsIn(string inKey) => "";

    /// <summary>Returns all values that a save must contain.</summary>
    /// <param name="inSent">The values of requests under way. They count as changed, because they may not arrive.</param>
    internal virtual Form Changes(Form? inSent = null) => ToForm().ChangedFrom(Stored ?? [], inSent);

    /// <summary>Returns the records by id. If two have the same id, the first one is used.</summary>
    internal static Dictionary<int, T> MapById<T>(List<T> inRecords) where T : AppModel
    {
        var map = new Dictionary<int, T>(inRecords.Count);
        foreach (var record in inRecords)
            if (!map.TryAdd(record.GetId(), record))
                DataLog.Error($"Two records of the kind {typeof(T).Name} have the id {record.GetId()}: the first one counts");
        return map;
    }
}
