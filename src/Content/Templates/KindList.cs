/*
 * Builds a Markdown table by joining the kinds of templates.json with the questions of the course
 * files. Faults in either go to the shared Faults, and the finished page is returned as text.
 */
using System.Text;
using Norvel.Content.Sources;

namespace Norvel.Content.Templates;

/// <summary>Writes kinds.md: the exercise kinds, each with the fields of its first question in the course.</summary>
static class KindList
{
    public const string Name = "kinds.md";

    public static string Write(string inContentFolder, Faults inFaults)
    {
        var kinds = TemplateFile.ReadKinds(inContentFolder, inFaults);
        // An unreadable chapter counts as one without exercises. DistinctBy keeps the first
        // question met, so the ordinal file order decides which example a kind gets.
        var questions = SourceFiles.List(inContentFolder, "course", "*").SelectMany(file => (inFaults.Read<ChapterSource>(inContentFolder, file) ?? new ChapterSource()).exercises)
            .SelectMany(static exercise => exercise.questions).DistinctBy(static question => question.kind).OrderBy(static question => question.kind, StringComparer.Ordinal);
        // The empty last line makes the first row start below the table's rule.
        var text = new StringBuilder("""
            # The exercise kinds

            Each line names a kind, what authors call it, and the `fields` of its first question in the course. `dotnet run --project src/Content -- kinds` writes this page.

            | kind | name | fields |
            |---|---|---|

            """);
        foreach (var question in questions)
        {
            var name = kinds[Enum.Parse<TemplateName>(question.kind)].names.Find(static text => text.language == (int)ContentLanguage.English)?.name;
            // A bare | would end the table cell.
            var fields = question.fields.Select(static field => $"`{field.GetRawText().Replace("|", "\\|")}`");
            text.Append($"| `{question.kind}` | {name} | {string.Join("<br>", fields)} |\n");
        }
        return text.ToString();
    }
}
