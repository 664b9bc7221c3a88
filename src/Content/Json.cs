/*
 * Holds the JSON options for both directions: Source makes unknown or doubled fields fail with a
 * JsonException, which Faults.Read records as a fault, and Output serves the files that are
 * written.
 */
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Unicode;

namespace Norvel.Content;

static class Json
{
    /// <summary>The options for reading the source files in the content folder.</summary>
    public static readonly JsonSerializerOptions Source = new()
    {
        IncludeFields = true,
        Converters = { new JsonStringEnumConverter(allowIntegerValues: false) },
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectNullableAnnotations = true,
    };

    /// <summary>
    /// Leaves out fields that are null, and writes letters such as "é" as they are instead of as
    /// escapes.
    /// </summary>
    public static readonly JsonSerializerOptions Output = new()
    {
        IncludeFields = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingNull,
        Encoder = JavaScriptEncoder.Create(UnicodeRanges.All),
    };
}
