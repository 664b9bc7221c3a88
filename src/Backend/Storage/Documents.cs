/*
 * Keeps whole records as JSON texts in one table, found by a kind and an id. Lists go through
 * Read, which sorts by id and translates each text, whereas One returns the text as stored and
 * Translated adds the translation.
 */
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Norvel.Backend.Storage;

/// <summary>Records that are stored as one JSON text each.</summary>
static class Documents
{
    /// <summary>
    /// These values are stored in the kind column: after a change, rows written under the old value
    /// are no longer found.
    /// </summary>
    public const string Countries = "countries", Languages = "languages", UiTexts = "uiTexts", IgnoredErrors = "ignoredErrors",
        IconCategories = "iconCategories", ClipCategories = "clipCategories", PetItems = "petItems", Rewards = "rewards",
        Competitions = "competitions", Notifications = "notifications", Settings = "settings", Staff = "staff", FamilySecret = "familySecret";

    /// <summary>All records of one kind as a JSON array, ready to send.</summary>
    public static RawJson All(Call inCall, string inKind) => new("[" + string.Join(",", Read(inCall, inKind)) + "]");

    /// <summary>
    /// Deserializes after the translation, so the objects hold translated texts.
    /// </summary>
    public static List<T> All<T>(Call inCall, string inKind, JsonTypeInfo<T> inType) =>
        [.. Read(inCall, inKind).Select(json => JsonSerializer.Deserialize(json, inType)!)];

    /// <summary>One record as it is stored, without translation.</summary>
    public static RawJson? One(Db inDb, string inKind, int inId) =>
        inDb.First<string>("SELECT json FROM documents WHERE kind = @inKind AND id = @inId", new { inKind, inId }) is { } json ? new(json) : null;

    public static RawJson? Translated(Call inCall, string inKind, int inId) =>
        One(inCall.Db, inKind, inId) is { } record ? new(inCall.TranslateJson(record.Text)) : null;

    /// <summary>
    /// Replaces the whole text, so a property that is missing from inJson is gone afterwards.
    /// </summary>
    public static void Set(Db inDb, string inKind, int inId, string inJson) =>
        inDb.Execute("INSERT OR REPLACE INTO documents (kind, id, json) VALUES (@inKind, @inId, @inJson)", new { inKind, inId, inJson });

    /// <summary>
    /// The rows are loaded at once, but each text is translated only when the caller enumerates the
    /// result.
    /// </summary>
    static IEnumerable<string> Read(Call inCall, string inKind) =>
        inCall.Db.Query<string>("SELECT json FROM documents WHERE kind = @inKind ORDER BY id", new { inKind }).Select(inCall.TranslateJson);
}
