using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Microsoft.AspNetCore.WebUtilities;
using Norvel.Data;

namespace Norvel.Backend.Http;

/// <summary>The key-value pairs of a form body or a query string. When a key is repeated, its last value counts.</summary>
sealed class Form
{
    public const int LargestBody = 2 * 1024 * 1024, LargestText = 64 * 1024;
    const int MostPairs = 10_000;
    // The highest index that a request may set. Copies and new records get the next higher ones, so many must remain.
    const int LargestIndex = 1_000_000;
    const int PieceLength = 10;
    /// <summary>The most characters in each value of a family. Many responses contain whole families, so long values would take much memory.</summary>
    const int LongestOfUser = 500;
    static readonly UTF8Encoding StrictUtf8 = new(false, throwOnInvalidBytes: true);

    readonly Dictionary<string, string> pairs = [];

    public Form(string inText)
    {
        Length = inText.Length;
        foreach (var pair in new QueryStringEnumerable(inText))
        {
            pairs[pair.DecodeName().ToString()] = pair.DecodeValue().ToString();
            // Many tiny pairs would take much more memory than the text.
            if (pairs.Count > MostPairs)
                throw Refused.Value();
        }
    }

    public IEnumerable<KeyValuePair<string, string>> Pairs => pairs;

    public int Length { get; }

    /// <summary>True once the sender's <see cref="Allowance"/> includes this form.</summary>
    public bool IsCounted { get; set; }

    public static async Task<Form> Read(HttpRequest inRequest)
    {
        if (inRequest.ContentLength is 0 || (inRequest.ContentLength is null && !inRequest.Headers.ContainsKey("Transfer-Encoding")))
            return new Form("");
        if (inRequest.ContentType is { } type && !type.StartsWith("application/x-www-form-urlencoded", StringComparison.OrdinalIgnoreCase))
            throw new Refused(400);
        using var body = new MemoryStream();
        await inRequest.Body.CopyToAsync(body);
        try
        {
            var form = new Form(StrictUtf8.GetString(body.GetBuffer(), 0, (int)body.Length));
            if (form.pairs.Values.Any(text => text.Length > LargestText / 4 && Encoding.UTF8.GetByteCount(text) > LargestText))
                throw Refused.Value();
            return form;
        }
        catch (DecoderFallbackException)
        {
            throw new Refused(400);
        }
    }

    public bool Has(string inKey) => pairs.ContainsKey(inKey);

    public string Text(string inKey) => pairs.TryGetValue(inKey, out var text) ? text : throw new Refused(400);

    public string Text(string inKey, string inDefault) => pairs.GetValueOrDefault(inKey, inDefault);

    public int Number(string inKey) => ToNumber(Text(inKey));

    public int Number(string inKey, int inDefault) => Has(inKey) ? Number(inKey) : inDefault;

    public double Decimal(string inKey, double inDefault) => Has(inKey) ? ToDecimal(Text(inKey)) : inDefault;

    /// <summary>The values of <c>name[0]</c>, <c>name[1]</c> and so on, ordered by the number in brackets.</summary>
    public List<string> List(string inName) => [.. pairs
        .Where(pair => pair.Key.StartsWith(inName + "[", StringComparison.Ordinal) && pair.Key.EndsWith(']') && pair.Key.Length > inName.Length + 2)
        .Select(pair => (Place: ToNumber(pair.Key[(inName.Length + 1)..^1]), pair.Value))
        .OrderBy(pair => pair.Place).Select(pair => pair.Value)];

    /// <summary>The records of <c>name[0]</c>, <c>name[1]</c> and so on, each sent as JSON.</summary>
    public List<T> Records<T>(string inName, JsonTypeInfo<T> inType)
    {
        try
        {
            return List(inName).ConvertAll(text => JsonSerializer.Deserialize(text, inType) ?? throw Refused.Value());
        }
        catch (JsonException)
        {
            throw Refused.Value();
        }
    }

    /// <summary>The records of a list in pieces that are short enough to be stored in one transaction each. An empty list is one empty piece.</summary>
    public IEnumerable<T[]> Pieces<T>(string inName, JsonTypeInfo<T> inType) =>
        Records(inName, inType) is { Count: > 0 } records ? records.Chunk(PieceLength) : [[]];

    public List<int> Numbers(string inName) => [.. List(inName).Select(ToNumber)];

    /// <summary>The ids in one text, separated by commas.</summary>
    public List<int> JoinedIds(string inKey) => ToIds(Text(inKey, ""));

    /// <summary>Copies the sent values of these keys into the record's fields of the same name. Fields whose key wasn't sent stay as they are.</summary>
    public void Fill(object inRecord, params ReadOnlySpan<string> inKeys)
    {
        foreach (var key in inKeys)
        {
            if (!pairs.TryGetValue(key, out var text))
                continue;
            if ((key == "index" && ToNumber(text) > LargestIndex) || (inRecord is User && text.Length > LongestOfUser))
                throw Refused.Value();
            var field = inRecord.GetType().GetField(key) ?? throw new InvalidOperationException($"{inRecord.GetType().Name} has no field {key}");
            field.SetValue(inRecord, Value(key, field.GetValue(inRecord)!, sent => field.FieldType == typeof(int) ? ToNumber(sent)
                : field.FieldType == typeof(bool) ? ToBool(sent)
                : field.FieldType == typeof(double) ? ToDecimal(sent)
                : sent));
        }
    }

    /// <summary>
    /// Returns the value sent under this key, or refuses the request when a colleague has changed the stored value. The authoring tool also
    /// sends the value that its author saw, as <c>seen[key]</c>, and those that it has sent since, as <c>seen[key][0]</c> and so on,
    /// because their responses may have got lost. If the stored value is none of these, a colleague has changed it. Long texts may be sent
    /// as hashes.
    /// </summary>
    public T Value<T>(string inKey, T inNow, Func<string, T> inRead) where T : notnull
    {
        var value = inRead(Text(inKey));
        object[] stored = inNow is string text ? [text, Prints.Short(text)] : [inNow];
        if (pairs.TryGetValue($"seen[{inKey}]", out var seen)
            && !List($"seen[{inKey}]").Prepend(seen).Select(inRead).Prepend(value).Any(known => stored.Any(one => AreSame(one, known))))
            throw Refused.Taken();
        return value;
    }

    static bool AreSame(object inOne, object inOther) => (inOne, inOther) switch
    {
        // Devices store numbers with fewer digits.
        (double one, double other) => Math.Abs(one - other) < 0.01,
        _ => inOne.Equals(inOther),
    };

    public static List<int> ToIds(string inText) =>
        [.. inText.Split(',', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries).Select(ToNumber).Distinct()];

    public static int ToNumber(string inText) =>
        int.TryParse(inText, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number) ? number : throw Refused.Value();

    public static double ToDecimal(string inText) =>
        double.TryParse(inText, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && double.IsFinite(number) ? number : throw Refused.Value();

    static bool ToBool(string inText) => inText switch
    {
        "True" or "true" or "1" => true,
        "False" or "false" or "0" => false,
        _ => throw Refused.Value(),
    };
}
