using System.Collections;
using System.Text.Json;

namespace Norvel.Engine;

/// <summary>The name of a picture, clip or other resource that a field refers to.</summary>
public readonly record struct ResourceReference(string Name);

/// <summary>Databases by name. Each is kept in memory and, once it was saved, also in a file.</summary>
public sealed class TableStore(string inFolder, Log inLog)
{
    readonly Dictionary<string, TableDatabase> databases = [];

    public TableDatabase Get(string inName)
    {
        if (!databases.TryGetValue(inName, out var database)) databases[inName] = database = new TableDatabase(Path.Combine(inFolder, inName + ".tables.json"), inLog);
        return database;
    }
}

/// <summary>
/// Tables of named entries. Each field keeps the type that it was added with: int, string, bool, float or <see cref="ResourceReference"/>.
/// </summary>
public sealed class TableDatabase(string inFile, Log inLog)
{
    static readonly Dictionary<string, Func<JsonElement, object>> kinds = new()
    {
        ["int"] = static value => value.GetInt32(),
        ["text"] = static value => value.GetString()!,
        ["bool"] = static value => value.GetBoolean(),
        ["real"] = static value => value.GetSingle(),
        ["resource"] = static value => new ResourceReference(value.GetString()!)
    };

    readonly OrderedDictionary<string, OrderedDictionary<string, OrderedDictionary<string, object>>> tables = [];

    /// <summary>Called after the file was read or written, also when that failed.</summary>
    public Action? OnLoaded, OnSaved;

    public void AddTable(string inTable) => tables.TryAdd(inTable, []);
    public void Clear() => tables.Clear();
    public bool Has(string inTable, string inEntry) => Find(inTable, inEntry) != null;
    public IReadOnlyList<string> Entries(string inTable) => tables.TryGetValue(inTable, out var table) ? [.. table.Keys] : [];

    OrderedDictionary<string, object>? Find(string inTable, string inEntry) =>
        tables.TryGetValue(inTable, out var table) && table.TryGetValue(inEntry, out var entry) ? entry : null;

    /// <summary>Adds a field, and its table and entry if they don't exist. A field that exists keeps its value.</summary>
    public void Add(string inTable, string inEntry, string inField, object inValue)
    {
        AddTable(inTable);
        tables[inTable].TryAdd(inEntry, []);
        tables[inTable][inEntry].TryAdd(inField, inValue);
    }

    /// <summary>Changes a field that exists. A value of another type is ignored.</summary>
    public void Set(string inTable, string inEntry, string inField, object inValue)
    {
        if (Find(inTable, inEntry) is { } entry && entry.TryGetValue(inField, out var old) && old.GetType() == inValue.GetType()) entry[inField] = inValue;
    }

    /// <summary>Returns the default value when there is no such field, or it has another type.</summary>
    public T? Get<T>(string inTable, string inEntry, string inField) => Get(inTable, inEntry, inField) is T value ? value : default;

    public object? Get(string inTable, string inEntry, string inField) => Find(inTable, inEntry)?.GetValueOrDefault(inField);

    public void Load()
    {
        try
        {
            if (File.Exists(inFile)) Read(PrivateFile.Read(inFile));
        }
        catch (Exception error) when (error is JsonException or IOException or UnauthorizedAccessException or InvalidOperationException or KeyNotFoundException or FormatException)
        {
            inLog.Error($"{inFile} could not be read: {error.Message}");
        }
        OnLoaded?.Invoke();
    }

    public void Save()
    {
        try
        {
            PrivateFile.Write(inFile, Print());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            inLog.Error($"{inFile} could not be written: {error.Message}");
        }
        OnSaved?.Invoke();
    }

    /// <summary>Loads the database one frame later, so that a routine that loads several spends a frame on each.</summary>
    public IEnumerator LoadAsync()
    {
        yield return null;
        Load();
    }

    public IEnumerator SaveAsync()
    {
        yield return null;
        Save();
    }

    void Read(byte[] inContent)
    {
        using var json = JsonDocument.Parse(inContent);
        var read = (from table in json.RootElement.EnumerateObject()
                    from entry in table.Value.EnumerateObject()
                    from field in entry.Value.EnumerateObject()
                    let value = field.Value.EnumerateObject().Single()
                    select (table: table.Name, entry: entry.Name, field: field.Name, value: kinds[value.Name](value.Value))).ToList();
        tables.Clear();
        foreach (var table in json.RootElement.EnumerateObject()) AddTable(table.Name);
        foreach (var (table, entry, field, value) in read) Add(table, entry, field, value);
    }

    ReadOnlySpan<byte> Print()
    {
        using var content = new MemoryStream();
        using (var json = new Utf8JsonWriter(content))
        {
            json.WriteStartObject();
            foreach (var (name, table) in tables)
            {
                json.WriteStartObject(name);
                foreach (var (key, entry) in table)
                {
                    json.WriteStartObject(key);
                    foreach (var (field, value) in entry)
                    {
                        json.WriteStartObject(field);
                        Print(json, value);
                        json.WriteEndObject();
                    }
                    json.WriteEndObject();
                }
                json.WriteEndObject();
            }
            json.WriteEndObject();
        }
        return content.ToArray();
    }

    static void Print(Utf8JsonWriter inJson, object inValue)
    {
        switch (inValue)
        {
            case int number: inJson.WriteNumber("int", number); break;
            case string text: inJson.WriteString("text", text); break;
            case bool flag: inJson.WriteBoolean("bool", flag); break;
            case float real: inJson.WriteNumber("real", real); break;
            case ResourceReference resource: inJson.WriteString("resource", resource.Name); break;
            default: throw new ArgumentException($"A table holds no {inValue.GetType().Name}");
        }
    }
}
