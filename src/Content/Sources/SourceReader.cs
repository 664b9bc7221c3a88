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

    readonly byte[] bytes = Encoding.UTF8.GetBytes(inText);

    public T? Read<T>() where T : class
    {
        if (inText.IndexOf('\uFFFD') is >= 0 and var strange)
            inFaults.Add(inFile, "some letters can't be read: save the file as UTF-8", inLine: inText.AsSpan(0, strange).Count('\n') + 1);
        if (string.IsNullOrWhiteSpace(inText))
        {
            inFaults.Add(inFile, "the file is empty");
            return null;
        }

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
            var line = (int)(error.LineNumber ?? 0);
            inFaults.Add(inFile, $"{Slip(line, (int)(error.BytePositionInLine ?? 0))}. The rest of the file is checked once this is mended", inLine: line + 1);
            return null;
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
            Wrong();
            return null;
        }

        var isList = type.Kind == JsonTypeInfoKind.Enumerable;
        if (inReader.TokenType != (isList ? JsonTokenType.StartArray : JsonTokenType.StartObject))
        {
            Wrong();
            // A single thing is a list of one: what it says can be checked all the same.
            if (isList && inReader.TokenType != JsonTokenType.Null)
                return TakeItem(ref inReader, type.ElementType!, inPlace, inName, 1) is { } single ? new JsonArray(single) : null;
            inReader.Skip();
            return null;
        }

        return isList ? TakeList(ref inReader, type.ElementType!, inPlace, inName) : TakeRecord(ref inReader, type, inName == "the file" ? "" : Join(inPlace, inName.Trim('"')));

        void Wrong() => inFaults.Add(inFile, $"{inName} {(isField ? "is a text between quotation marks, or " : "")}{Form(type)}", inPlace, line);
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
        var name = $"{OneOf(inList.Trim('"'))} {inNumber}";
        inFaults.KnowPlace(inFile, Join(inPlace, name), LineAt(ref inReader));
        // No later question takes the number of one that can't be read.
        return Take(ref inReader, inType, inPlace, name)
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
            inReader.Read();
            if (inType.Kind == JsonTypeInfoKind.Object && !known.ContainsKey(key))
            {
                inFaults.Add(inFile, $"\"{key}\" means nothing here{Guess.Ask(key, known.Keys, $"; possible are {string.Join(", ", known.Keys)}")}", inPlace, line);
                key = Guess.Nearest(key, known.Keys);
            }
            else if (!seen.Add(key))
            {
                inFaults.Add(inFile, $"\"{key}\" is there twice", inPlace, line);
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

    static string Form(JsonTypeInfo inType) => inType.Kind switch
    {
        JsonTypeInfoKind.Enumerable => "is a list between [ and ], also when it holds only one thing",
        JsonTypeInfoKind.Object => $"is written {{ \"{inType.Properties[0].Name}\": … }}; possible are {string.Join(", ", inType.Properties.Select(static property => property.Name))}",
        JsonTypeInfoKind.Dictionary => "stands between { and }",
        _ when inType.Type == typeof(JsonObject) => "stands between { and }",
        _ when inType.Type == typeof(string) => "is a text between quotation marks",
        _ when inType.Type == typeof(bool) => "is true or false, without quotation marks",
        _ when inType.Type.IsEnum => $"is one of {string.Join(", ", Enum.GetNames(inType.Type))}",
        _ when inType.Type == typeof(double) => "is a number, without quotation marks",
        _ => "is a whole number, without quotation marks",
    };

    /// <summary>What stands in a list, by the list's name.</summary>
    static string OneOf(string inList) => inList == "children" ? "child" : inList.EndsWith("ies") ? inList[..^3] + "y" : inList.TrimEnd('s');

    static string Join(string inPlace, string inName) => inPlace == "" ? inName : $"{inPlace}, {inName}";

    int LineAt(ref Utf8JsonReader inReader) => bytes.AsSpan(0, (int)inReader.TokenStartIndex).Count((byte)'\n') + 1;

    /// <summary>What is wrong with the signs between the texts, as far as the signs at this place tell.</summary>
    string Slip(int inLine, int inColumn)
    {
        var start = 0;
        for (var line = 0; line < inLine; line++)
            start = bytes.AsSpan(start).IndexOf((byte)'\n') + start + 1;
        var at = Math.Min(start + inColumn, bytes.Length);
        var before = Encoding.UTF8.GetString(bytes, 0, at).TrimEnd();
        var rest = Encoding.UTF8.GetString(bytes, at, bytes.Length - at);
        var shown = rest.Split('\n')[0].Trim();
        if (shown.Length > 30)
            shown = shown[..30] + "…";
        return (before is [.., var last] ? last : ' ', rest is [var next, ..] ? next : ' ') switch
        {
            _ when rest.Trim() == "" => "the file ends too early: a } or ] is missing",
            (_, '\n' or '\r' or '\t') => "a text has no end on this line: its quotation mark is missing, or it goes on where \\n should stand for the new line",
            (_, '“' or '”' or '„' or '«' or '»' or '‘' or '’' or '\'') => $"texts stand between straight quotation marks: \" and not {rest[0]}",
            ('\\', _) => "a \\ in a text is written \\\\",
            (_, '}') => $"this }} is too many, or a ] is missing before it",
            (_, ']') => $"this ] is too many, or a }} is missing before it",
            (_, ',') => "there is a comma too many",
            ('"', not ('"' or '{' or '[' or ':' or '-') and not (>= '0' and <= '9')) => $"one quotation mark is missing or too many before: {shown} (one that belongs to the text itself is written \\\")",
            ('"' or '}' or ']' or (>= '0' and <= '9') or 'e' or 'l', _) => $"a comma is missing, or the colon behind a key, before: {shown}",
            _ => $"a quotation mark is missing before: {shown} (only true, false and numbers stand without)",
        };
    }
}
