using System.Text.RegularExpressions;

namespace Norvel.Content.Voices;

/// <summary>
/// The words that would be said wrongly, from pronunciation.tsv. A line names a language, "text" or "signs", a regular expression and its
/// replacement; an example may follow. The lines are applied in their order.
/// </summary>
sealed class PronunciationList
{
    const string FileName = "pronunciation.tsv";

    readonly List<(int Language, bool IsForSigns, Regex Pattern, string Replacement)> lines = [];

    public PronunciationList(string inContentFolder, Faults inFaults)
    {
        var path = Path.Combine(inContentFolder, FileName);
        foreach (var line in File.Exists(path) ? File.ReadAllLines(path) : [])
        {
            if (line == "" || line[0] == '#')
                continue;
            if (line.Split('\t') is not [var number, "text" or "signs", var pattern, var replacement, ..] || !int.TryParse(number, out var language))
            {
                inFaults.Add(FileName, $"this line is not language, \"text\" or \"signs\", pattern, replacement: \"{line}\"");
                continue;
            }

            try { lines.Add((language, line.Split('\t')[1] == "signs", new Regex(pattern), replacement)); }
            catch (ArgumentException error) { inFaults.Add(FileName, $"the pattern \"{pattern}\" can't be read: {error.Message}"); }
        }
    }

    public string MendText(int inLanguage, string inText) => Mend(inLanguage, false, inText);

    public string MendSigns(int inLanguage, string inSigns) => Mend(inLanguage, true, inSigns);

    string Mend(int inLanguage, bool inSigns, string inText) =>
        lines.Where(line => line.Language == inLanguage && line.IsForSigns == inSigns).Aggregate(inText, static (text, line) => line.Pattern.Replace(text, line.Replacement));
}
