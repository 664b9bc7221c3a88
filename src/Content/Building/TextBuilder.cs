/*
 * Build first gathers the texts of all files by their id, then makes a table from them for each
 * language. Ids that occur twice and missing translations go to inFaults, but don't stop it, so
 * the returned tables are complete only if no fault was added.
 */
using Norvel.Content.Sources;

namespace Norvel.Content.Building;

/// <summary>Merges the texts of the program's own screens, which have one file per area, into one table per language.</summary>
sealed class TextBuilder(string inContentFolder, Faults inFaults)
{
    public List<LanguageContent> Build(IEnumerable<Language> inLanguages)
    {
        // Sorted by plain character codes, so the order in the tables depends neither on the files
        // nor on the computer's culture.
        var texts = new SortedDictionary<string, (TextSource Text, string File)>(StringComparer.Ordinal);
        foreach (var file in SourceFiles.List(inContentFolder, "texts", "*.json"))
        {
            foreach (var (id, text) in inFaults.Read<Dictionary<string, TextSource>>(inContentFolder, file) ?? [])
            {
                // The first file keeps the id; the later text is reported and dropped.
                if (!texts.TryAdd(id, (text, file)))
                    inFaults.Add(file, $"the text \"{id}\" is already in {texts[id].File}");
                foreach (var (language, words) in new[] { ("ar", text.ar), ("fr", text.fr), ("en", text.en) })
                    if (string.IsNullOrWhiteSpace(words))
                        inFaults.Add(file, $"the text \"{id}\" is missing in \"{language}\"");
            }
        }

        // Languages other than "ar" and "fr" get the English words.
        return inLanguages.Select(language => new LanguageContent
        {
            languageId = language.id, languageName = language.name, languageLayout = language.isoCode == "ar" ? "RTL" : "LTR",
            content = texts.Select(text => new UiText
            {
                textId = text.Key, textSize = text.Value.Text.size,
                text = language.isoCode switch
                {
                    "ar" => text.Value.Text.ar,
                    "fr" => text.Value.Text.fr,
                    _ => text.Value.Text.en,
                },
            }).ToList(),
        }).ToList();
    }
}
