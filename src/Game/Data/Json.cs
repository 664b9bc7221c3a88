using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace Norvel.Data;

/// <summary>
/// Records as JSON. Keys are the names of the public fields, letter by letter, and of private ones marked with
/// [JsonInclude]; fields marked with [JsonIgnore], maps and events stay at home, and properties are never looked at.
/// Unknown keys are skipped; where a key is absent or null, the record keeps what its constructor gave it.
/// Enumerations travel as numbers; files that people write may name them.
/// </summary>
/// <remarks>
/// The library's own serializer puts null over a constructor's value, refuses it for numbers, and takes many times as
/// long to get going before the first record is read; once warm, both read a chapter in the same time.
/// </remarks>
public static class Json
{
    /// <exception cref="JsonException">The text is no JSON, or a value is of another kind than its field.</exception>
    public static T Read<T>(string inText)
    {
        var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(inText));
        reader.Read();
        var record = JsonShape.Of(typeof(T)).Read(ref reader) ?? JsonShape.Of(typeof(T)).Create();
        if (reader.Read()) throw new JsonException("There is text behind the record");
        return (T)record;
    }

    /// <summary>Reads a bare array, or one wrapped by <see cref="WriteList"/>.</summary>
    public static List<T> ReadList<T>(string inText) =>
        inText.AsSpan().TrimStart().StartsWith("[") ? Read<List<T>>(inText) : Read<ItemList<T>>(inText).Items;

    public static string Write<T>(T inRecord) => Write(inRecord, false);
    public static string WriteIndented<T>(T inRecord) => Write(inRecord, true);

    /// <summary>Lists are stored inside an object, under the key "Items".</summary>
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
