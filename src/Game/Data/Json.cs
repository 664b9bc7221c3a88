using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Norvel.Data;

/// <summary>
/// Reads and writes records as JSON. The keys are the names of the public fields, letter by letter, and of private ones marked with
/// [JsonInclude]. Fields marked with [JsonIgnore], dictionaries, events and properties are left out. Unknown keys are skipped. Where a key is
/// missing or null, the record keeps the value from its constructor. Enums are written as numbers; files that people write may use their names.
/// </summary>
/// <remarks>
/// The library's own serializer replaces a constructor's value by null, refuses null for numbers, and needs
/// many times as long until the first record is read. After that, both read a chapter in the same time.
/// </remarks>
public static class Json
{
    /// <exception cref="JsonException">The text is no valid JSON, or a value has another type than its field.</exception>
    public static T Read<T>(string inText)
    {
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(inText));
        reader.Read();
        var record = JsonShape.Of(typeof(T)).Read(ref reader) ?? JsonShape.Of(typeof(T)).Create();
        if (reader.Read()) throw new JsonException("There is text behind the record");
        return (T)record;
    }

    /// <summary>Reads an array, or a list that was written by <see cref="WriteList"/>.</summary>
    public static List<T> ReadList<T>(string inText) =>
        inText.AsSpan().TrimStart().StartsWith("[") ? Read<List<T>>(inText) : Read<ItemList<T>>(inText).Items;

    public static string Write<T>(T inRecord) => Write(inRecord, false);
    public static string WriteIndented<T>(T inRecord) => Write(inRecord, true);

    /// <summary>Writes a list inside an object, under the key "Items".</summary>
    public static string WriteList<T>(IEnumerable<T> inRecords) => Write(new ItemList<T> { Items = [.. inRecords] });

    static string Write<T>(T inRecord, bool inIndented)
    {
        var options = new JsonWriterOptions { Indented = inIndented, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
        var buffer = new ArrayBufferWriter<byte>(1024);
        using (var writer = new Utf8JsonWriter(buffer, options))
        {
            if (inRecord is null) writer.WriteNullValue();
            else JsonShape.Of(inRecord.GetType()).Write(writer, inRecord);
        }
        return Encoding.UTF8.GetString(buffer.WrittenSpan);
    }

    sealed class ItemList<T>
    {
        public List<T> Items = [];
    }
}
