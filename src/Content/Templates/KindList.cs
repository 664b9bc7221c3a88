using System.Text;
using Norvel.Content.Sources;
using Norvel.Editor.Fields;

namespace Norvel.Content.Templates;

/// <summary>kinds.md: what a question of each kind takes as its fields, for whoever writes lessons.</summary>
static class KindList
{
    public const string Name = "kinds.md";

    public static string Write(IReadOnlyDictionary<TemplateName, KindSource> inKinds)
    {
        var text = new StringBuilder("""
            # The exercise kinds

            Each line names a kind, what authors call it, its `fields` in their order, each with an example, and what `* ` before one of them means. `dotnet run --project src/Content -- kinds` writes this page.

            | kind | name | fields | `* ` |
            |---|---|---|---|

            """);
        foreach (var (name, kind) in inKinds.Where(static kind => kind.Value.isDone).OrderBy(static kind => kind.Value.category).ThenBy(static kind => kind.Key.ToString(), StringComparer.Ordinal))
            text.Append($"| `{name}` | {kind.names.Find(static text => text.language == (int)ContentLanguage.English)?.name} | {string.Join("<br>", Fields(name, kind)).Replace("|", "\\|")} | {string.Join(", ", Stars(name, kind).Distinct()).ToLowerInvariant()} |\n");
        return text.ToString();
    }

    static IEnumerable<string> Stars(TemplateName inName, KindSource inKind) =>
        inKind.simpleTypes.Select((slot, place) => (slot.type, Heading: FieldHeading.Of(inName, place, false)))
            .Concat(inKind.childrenTypes.Select((slot, place) => (slot.type, Heading: FieldHeading.Of(inName, place, true))))
            .Where(static slot => !slot.Heading.HidesSwitch && slot.type is QuizFieldsType.ToggleText or QuizFieldsType.ToggleImage or QuizFieldsType.ToggleImageText or QuizFieldsType.ChildToggleText or QuizFieldsType.ChildToggleImage)
            .Select(static slot => slot.Heading.WordFor(true));

    static IEnumerable<string> Fields(TemplateName inName, KindSource inKind)
    {
        var slots = inKind.simpleTypes.Select((slot, place) => (slot.type, slot.isPermanent, Place: place, Heading: FieldHeading.Of(inName, place, false), Form: FieldForm.Of(inName, slot.type, place))).ToList();
        foreach (var alike in slots.GroupBy(static slot => (slot.type, slot.Heading, slot.Form)).Select(static group => group.ToList()))
        {
            var (_, isNeeded, place, heading, form) = alike[0];
            var least = alike.Count(static slot => slot.isPermanent);
            var isLast = alike[^1].Place == slots.Count - 1;
            // Those with fields inside are counted without what stands before them.
            var most = !isLast ? alike.Count : inKind.fieldCategory == 1 ? inKind.fieldsBoundaries.y : inKind.fieldsBoundaries.y - place;
            var count = most == 1 ? isNeeded ? "" : isLast ? " (may be left out)" : " (or `null`)" : least == most ? $" ({most})" : $" ({least} to {most})";
            yield return $"{heading.Title}{count}: {form.Sample}";
        }
    }
}
