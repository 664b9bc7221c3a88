using System.Text.Json.Serialization;

namespace Norvel.Data;

/// <summary>
/// A record of the back-end. Its public fields are the JSON keys, letter by letter;
/// the keys of its form are the server's names and may differ from them.
/// </summary>
public abstract class AppModel
{
    public abstract string ToJson();
    public abstract Form ToForm();
    public abstract int GetId();
    public virtual int GetIndex() => 0;

    /// <summary>The address of the record's collection; without the base only its path.</summary>
    public abstract string GetUri(bool includeBase);

    /// <summary>Its form as the back-end has it, as far as this program has seen. In play, where nothing goes back, there is none.</summary>
    internal Form? Stored { get; private set; }

    /// <summary>Of what is stored in another form than it is played in.</summary>
    [JsonIgnore] internal StoredContent.Origin? origin;

    /// <summary>The back-end has these values.</summary>
    internal void KnowStored(Form inValues)
    {
        Stored ??= [];
        foreach (var (key, value) in inValues) Stored[key] = value;
    }

    /// <summary>Takes from the answer to a save what only the back-end can say.</summary>
    internal virtual void Hear(string inReply) { }

    /// <summary>The values as they are here, whatever the back-end calls them.</summary>
    internal virtual Form PlainForm() => ToForm();

    /// <summary>What an author has written under a key of the form, as people read it; empty for all other keys.</summary>
    internal virtual string WordsIn(string inKey) => "";

    /// <summary>All that a save has to carry.</summary>
    /// <param name="inSent">What is on its way already.</param>
    internal virtual Form Changes(Form? inSent = null) => ToForm().ChangedFrom(Stored ?? [], inSent);

    /// <summary>Of two records with one id the first counts.</summary>
    internal static Dictionary<int, T> MapById<T>(List<T> inRecords) where T : AppModel
    {
        var map = new Dictionary<int, T>(inRecords.Count);
        foreach (var record in inRecords)
            if (!map.TryAdd(record.GetId(), record))
                DataLog.Error($"Two records of the kind {typeof(T).Name} have the id {record.GetId()}: the first one counts");
        return map;
    }
}
