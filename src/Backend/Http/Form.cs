using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;
using Microsoft.AspNetCore.WebUtilities;
using Norvel.Data;

namespace Norvel.Backend.Http;

/// <summary>The pairs of a form body or of a query. Of a repeated key the last one counts.</summary>
sealed class Form
{
    public const int LargestBody = 2 * 1024 * 1024, LargestText = 64 * 1024;
    // Copies and new records get the number after the highest: there must be room for many.
    const int LargestIndex = 1_000_000;
    static readonly UTF8Encoding StrictUtf8 = new(false, throwOnInvalidBytes: true);

    readonly Dictionary<string, string> pairs = [];

    public Form(string inText)
    {
        foreach (var pair in new QueryStringEnumerable(inText))
            pairs[pair.DecodeName().ToString()] = pair.DecodeValue().ToString();
    }

    public IEnumerable<KeyValuePair<string, string>> Pairs => pairs;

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

    /// <summary>The texts of <c>name[0]</c>, <c>name[1]</c> and so on, ordered by the number in brackets.</summary>
    public List<string> List(string inName) => [.. pairs
        .Where(pair => pair.Key.StartsWith(inName + "[", StringComparison.Ordinal) && pair.Key.EndsWith(']') && pair.Key.Length > inName.Length + 2)
        .Select(pair => (Place: ToNumber(pair.Key[(inName.Length + 1)..^1]), pair.Value))
        .OrderBy(pair => pair.Place).Select(pair => pair.Value)];

    /// <summary>The same for records, each sent as JSON.</summary>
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

    public List<int> Numbers(string inName) => [.. List(inName).Select(ToNumber)];

    /// <summary>Ids joined by commas in one text.</summary>
    public List<int> JoinedIds(string inKey) => ToIds(Text(inKey, ""));

    /// <summary>Writes the sent ones of these keys into the record's fields of the same name; the others stay as they are.</summary>
    public void Fill(object inRecord, params ReadOnlySpan<string> inKeys)
    {
        foreach (var key in inKeys)
        {
            if (!pairs.TryGetValue(key, out var text))
                continue;
            if (key == "index" && ToNumber(text) > LargestIndex)
                throw Refused.Value();
            var field = inRecord.GetType().GetField(key) ?? throw new InvalidOperationException($"{inRecord.GetType().Name} has no field {key}");
            field.SetValue(inRecord, Value(key, field.GetValue(inRecord)!, sent => field.FieldType == typeof(int) ? ToNumber(sent)
                : field.FieldType == typeof(bool) ? ToBool(sent)
                : field.FieldType == typeof(double) ? ToDecimal(sent)
                : sent));
        }
    }

    /// <summary>
    /// What was sent under this key. With it comes what the author saw there, as <c>seen[key]</c>, and what the same tool has
    /// sent since, as <c>seen[key][0]</c> and so on, for its answers may have got lost. When there is another value by now, a
    /// colleague has chosen it, and this one is refused. Of long texts the tool may send prints there.
    /// </summary>
    public T Value<T>(string inKey, T inNow, Func<string, T> inRead) where T : notnull
    {
        var value = inRead(Text(inKey));
        if (pairs.TryGetValue($"seen[{inKey}]", out var seen) && !AreSame(inNow, value) && !List($"seen[{inKey}]").Prepend(seen).Any(known => AreSame(inNow, inRead(known))))
            throw Refused.Taken();
        return value;
    }

    static bool AreSame(object inOne, object inOther) => (inOne, inOther) switch
    {
        // Devices keep fewer digits.
        (double one, double other) => Math.Abs(one - other) < 0.01,
        (string one, string other) => one == other || Prints.Short(one) == other,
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
