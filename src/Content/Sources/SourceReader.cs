using System.Globalization;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization.Metadata;

namespace Norvel.Content.Sources;

/// <summary>
/// Reads a file into its record and says in plain words what doesn't fit there. That is left out and the rest read on,
/// so that one mistake doesn't hide the next.
/// </summary>
sealed class SourceReader(string inFile, string inText, Faults inFaults)
{
    static readonly JsonReaderOptions options = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    byte[] bytes = [];

    public T? Read<T>() where T : class
    {
        if (inText.IndexOf('\uFFFD') is >= 0 and var strange)
            inFaults.Add(inFile, "some letters can't be read: save the file as UTF-8", inLine: inText.AsSpan(0, strange).Count('\n') + 1);
        if (string.IsNullOrWhiteSpace(inText))
        {
            inFaults.Add(inFile, "the file is empty");
            return null;
        }

        MendSigns();
        try
        {
            var reader = new Utf8JsonReader(bytes, options);
            reader.Read();
            var read = Take(ref reader, typeof(T), "", "the file");
            reader.Read();
            return read.Deserialize<T>(Json.Source);
        }
        catch (JsonException error)
        {
            var slip = SlipAt(error);
            inFaults.Add(inFile, $"{slip.Sentence}. The rest of this file is checked once this is mended", inLine: slip.Line);
            inFaults.KnowUnread(inFile, "");
            return null;
        }
    }

    SignSlip SlipAt(JsonException inError) => SignSlip.Find(bytes, (int)(inError.LineNumber ?? 0), (int)(inError.BytePositionInLine ?? 0), inError.Message.Contains("after a property name"));

    /// <summary>Names each sign of another keyboard and goes on with the one that is meant: whoever types a comma in Arabic does so on every line.</summary>
    void MendSigns()
    {
        var text = inText;
        var slips = new List<SignSlip>();
        for (bytes = Encoding.UTF8.GetBytes(text); FirstSlip() is { Mended: { } mended } slip; bytes = Encoding.UTF8.GetBytes(text))
        {
            slips.Add(slip);
            text = text.Remove(mended.Start, mended.Length).Insert(mended.Start, mended.Instead);
        }

        // A line may have the same sign many times.
        foreach (var alike in slips.GroupBy(static slip => (slip.Line, slip.Sentence)))
            inFaults.Add(inFile, $"{alike.Key.Sentence} {string.Join(", ", alike.Select(static slip => slip.Spot))}".TrimEnd(), inLine: alike.Key.Line);
    }

    SignSlip? FirstSlip()
    {
        try
        {
            var reader = new Utf8JsonReader(bytes, options);
            while (reader.Read())
                continue;
            return null;
        }
        catch (JsonException error)
        {
            return SlipAt(error);
        }
    }

    /// <param name="inPlace">What it belongs to, such as "exercise 1, question 2".</param>
    /// <param name="inName">What it is there, such as "ask", with its quotation marks, or field 3.</param>
    /// <returns>Null for what can't be read.</returns>
    JsonNode? Take(ref Utf8JsonReader inReader, Type inType, string inPlace, string inName)
    {
        // What a field says in short is understood once its kind is known.
        var isField = inType == typeof(JsonElement);
        if (isField && inReader.TokenType is not (JsonTokenType.StartObject or JsonTokenType.StartArray))
            return JsonNode.Parse(ref inReader);
        var type = Json.Source.GetTypeInfo(isField ? typeof(FieldSource) : Nullable.GetUnderlyingType(inType) ?? inType);
        var line = LineAt(ref inReader);
        if (type.Kind == JsonTypeInfoKind.None)
        {
            var value = JsonNode.Parse(ref inReader);
            if (value is not null && Fits(value, type.Type))
                return value;
            Wrong(Written(value));
            return null;
        }

        var isList = type.Kind == JsonTypeInfoKind.Enumerable;
        if (inReader.TokenType != (isList ? JsonTokenType.StartArray : JsonTokenType.StartObject))
        {
            var ahead = inReader;
            var written = Written(JsonNode.Parse(ref ahead));
            // A text with a colon behind it is a key whose { is missing: that ends the reading, and is named there.
            if (bytes.AsSpan((int)ahead.BytesConsumed).TrimStart(" \t\r\n"u8) is not [(byte)':', ..])
                Wrong(written);
            // A single thing is a list of one: what it says can be checked all the same.
            if (isList && inReader.TokenType != JsonTokenType.Null)
                return TakeItem(ref inReader, type.ElementType!, inPlace, inName, 1) is { } single ? new JsonArray(single) : null;
            inReader.Skip();
            return null;
        }

        return isList ? TakeList(ref inReader, type.ElementType!, inPlace, inName) : TakeRecord(ref inReader, type, inName == "the file" ? "" : Faults.Join(inPlace, inName.Trim('"')));

        void Wrong(string inWritten)
        {
            inFaults.Add(inFile, Form(inName, inWritten, type), inPlace, inLine: line);
            inFaults.KnowUnread(inFile, Faults.Join(inPlace, inName.Trim('"')));
        }
    }

    JsonArray TakeList(ref Utf8JsonReader inReader, Type inType, string inPlace, string inName)
    {
        var list = new JsonArray();
        for (var number = 1; inReader.Read() && inReader.TokenType != JsonTokenType.EndArray; number++)
            // The place of a field may stay free.
            if (TakeItem(ref inReader, inType, inPlace, inName, number) is var item && (item is not null || inType == typeof(JsonElement)))
                list.Add(item);
        return list;
    }

    JsonNode? TakeItem(ref Utf8JsonReader inReader, Type inType, string inPlace, string inList, int inNumber)
    {
        var name = $"{Plural.One(inList.Trim('"'))} {inNumber}";
        inFaults.KnowPlace(inFile, Faults.Join(inPlace, name), LineAt(ref inReader));
        var unread = inFaults.Unread;
        var item = Take(ref inReader, inType, inPlace, name);
        // What a field or a list lacks can be said once all of it is read.
        if (inFaults.Unread > unread)
        {
            inFaults.KnowUnread(inFile, Faults.Join(inPlace, inList.Trim('"')));
            if (inType == typeof(JsonElement))
                inFaults.KnowUnread(inFile, Faults.Join(inPlace, name));
        }

        // No later question takes the number of one that can't be read.
        return item
            ?? (inType != typeof(JsonElement) && Json.Source.GetTypeInfo(inType).Kind == JsonTypeInfoKind.Object ? new JsonObject() : null);
    }

    JsonObject TakeRecord(ref Utf8JsonReader inReader, JsonTypeInfo inType, string inPlace)
    {
        var known = inType.Properties.ToDictionary(static property => property.Name, static property => property.PropertyType);
        var record = new JsonObject();
        var seen = new HashSet<string>();
        while (inReader.Read() && inReader.TokenType != JsonTokenType.EndObject)
        {
            var key = inReader.GetString()!;
            var line = LineAt(ref inReader);
            inFaults.KnowPlace(inFile, Faults.Join(inPlace, key), line);
            inReader.Read();
            if (inType.Kind == JsonTypeInfoKind.Object && !known.ContainsKey(key))
            {
                // Such as the picture of a question.
                var isOfField = known.ContainsKey("fields") && Json.Source.GetTypeInfo(typeof(FieldSource)).Properties.Any(property => property.Name == key);
                inFaults.Add(inFile, $"\"{key}\" means nothing here{(isOfField ? ": it belongs to one of the \"fields\"" : Guess.Ask(key, known.Keys, $"; possible are {string.Join(", ", known.Keys)}"))}", inPlace, inLine: line);
                key = Guess.Nearest(key, known.Keys);
            }
            else if (!seen.Add(key))
            {
                inFaults.Add(inFile, $"\"{key}\" is there twice", inPlace, inLine: line);
                key = null;
            }

            if (key is null || record.ContainsKey(key))
                inReader.Skip();
            else if (Take(ref inReader, inType.ElementType ?? known[key], inPlace, $"\"{key}\"") is { } value)
                record[key] = value;
        }

        return record;
    }

    static bool Fits(JsonNode inValue, Type inType)
    {
        try
        {
            inValue.Deserialize(inType, Json.Source);
            return true;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <param name="inWritten">What stands there, shortened.</param>
    static string Form(string inName, string inWritten, JsonTypeInfo inType)
    {
        // An item of a list has a number in place of a key.
        var isKey = inName[0] == '"';
        var what = isKey ? $"what follows {inName}" : inName;
        var isText = inWritten[0] == '"';
        var bare = inWritten.Trim('"');
        var keys = inType.Properties.Select(static property => property.Name).ToList();
        var key = keys.Contains("text") ? "text" : keys.FirstOrDefault();
        return inType.Kind switch
        {
            _ when inWritten == "null" && isKey => $"{inName} has no value: write one, or leave {inName} out",
            JsonTypeInfoKind.Enumerable => $"put [ and ] around {what}: [{inWritten}]",
            JsonTypeInfoKind.Object when inWritten[0] == '[' => $"take away the [ and ] around {what}",
            JsonTypeInfoKind.Object when isText => $"put {{ and }} around {what}, and say what it is: {{ \"{key}\": {inWritten} }}; possible are {string.Join(", ", keys)}",
            JsonTypeInfoKind.Object => $"{inName} should be written {{ \"{key}\": … }}; possible are {string.Join(", ", keys)}",
            JsonTypeInfoKind.Dictionary => $"{inName} should stand between {{ and }}",
            _ when inType.Type == typeof(JsonObject) => $"{inName} should stand between {{ and }}, such as {{ \"height\": 90 }}",
            _ when inType.Type == typeof(string) && inWritten[0] is '[' or '{' => $"{inName} should be one text between quotation marks, without [ ] or {{ }}",
            _ when inType.Type == typeof(string) => $"put quotation marks around {what}: \"{inWritten}\"",
            _ when inType.Type == typeof(bool) => $"{inName} should be true or false, without quotation marks, not {inWritten}",
            _ when inType.Type.IsEnum => $"{inName} can't be {inWritten}{Guess.Ask(bare, Enum.GetNames(inType.Type), ".")} If it is new, add it at the end of {inType.Type.Name}, else write one of {string.Join(", ", Enum.GetNames(inType.Type))}",
            _ when isText && double.TryParse(bare, CultureInfo.InvariantCulture, out _) => $"take away the quotation marks around {what}: {bare}",
            _ => $"{inName} should be a {(inType.Type == typeof(double) ? "" : "whole ")}number in digits, such as 20, not {inWritten}",
        };
    }

    static string Written(JsonNode? inValue) => inValue switch
    {
        null => "null",
        JsonArray => "[ … ]",
        JsonObject => "{ … }",
        _ when inValue.GetValueKind() == JsonValueKind.String => $"\"{Faults.Short(inValue.GetValue<string>())}\"",
        _ => inValue.ToJsonString(),
    };

    int LineAt(ref Utf8JsonReader inReader) => bytes.AsSpan(0, (int)inReader.TokenStartIndex).Count((byte)'\n') + 1;
}
