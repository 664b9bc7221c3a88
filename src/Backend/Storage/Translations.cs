/*
 * Looks up course texts in the translations table, which Store fills and Translate reads into a
 * dictionary. TranslateJson parses a record, passes its text values, but not its property names,
 * through Translate and returns the result as JSON.
 */
using System.Text.Json.Nodes;

namespace Norvel.Backend.Storage;

/// <summary>Translates the course's names into the program's three languages. A text without translation stays as it is.</summary>
sealed class Translations
{
    /// <summary>
    /// Filled by the first Translate and then kept, so rows stored later show up only in a new
    /// instance.
    /// </summary>
    Dictionary<string, Translation>? byText;

    public static void Store(Db inDb, List<Translation> inTranslations)
    {
        foreach (var translation in inTranslations)
            inDb.Execute("INSERT OR REPLACE INTO translations VALUES (@text, @ar, @fr, @en)", translation);
    }

    public string Translate(Db inDb, string inText, string inLocale)
    {
        byText ??= inDb.Query<Translation>("SELECT * FROM translations").ToDictionary(translation => translation.text);
        if (!byText.TryGetValue(inText, out var translation))
            return inText;
        // Any locale other than "fr" and "en" gets the ar column; "de" does too.
        var translated = inLocale switch { "fr" => translation.fr, "en" => translation.en, _ => translation.ar };
        return translated != "" ? translated : inText;
    }

    /// <summary>Translates every text value in a record, at any depth.</summary>
    public string TranslateJson(Db inDb, string inJson, string inLocale)
    {
        var root = JsonNode.Parse(inJson)!;
        Visit(root);
        return root.ToJsonString(Json.Shared.Options);

        // ReplaceWith changes the parent object or array, so the loops walk copies made by ToList.
        void Visit(JsonNode? inNode)
        {
            if (inNode is JsonValue value && value.TryGetValue<string>(out var text))
            {
                var translated = Translate(inDb, text, inLocale);
                if (translated != text)
                    value.ReplaceWith(translated);
            }
            else if (inNode is JsonObject record)
                foreach (var (_, part) in record.ToList())
                    Visit(part);
            else if (inNode is JsonArray list)
                foreach (var part in list.ToList())
                    Visit(part);
        }
    }
}
