using System.Text.Json.Serialization;
using Norvel.Content.Building;

namespace Norvel.Content.Templates;

/// <summary>The parts of templates.json that the build needs. The game reads the same file.</summary>
sealed class TemplateFile
{
    public const string Name = "templates.json";

    public List<TemplateCategory> categories = [];
    public List<TemplateEntry> templates = [];

    /// <summary>Reads the kinds by name. Two kinds with the same name or id are a fault.</summary>
    public static Dictionary<TemplateName, KindSource> ReadKinds(string inContentFolder, Faults inFaults)
    {
        var kinds = new Dictionary<TemplateName, KindSource>();
        foreach (var (place, entry) in (inFaults.Read<TemplateFile>(inContentFolder, Name) ?? new TemplateFile()).templates.Index())
        {
            if (entry.name is not { } name)
            {
                inFaults.Add(Name, "\"name\" is missing", $"template {place + 1}");
                continue;
            }

            var kind = entry.model;
            foreach (var (other, _) in kinds.Where(known => known.Value.id == kind.id))
                inFaults.Add(Name, $"{name} has the same \"id\" as {other}: {kind.id}");
            kind.reference = entry.reference;
            if (kind.simpleTypes.Count == 0)
                inFaults.Add(Name, $"\"simpleTypes\" must say which fields {name} has");
            else if (!kinds.TryAdd(name, kind))
                inFaults.Add(Name, $"the kind {name} is there twice");
            foreach (var language in CourseBuilder.ContentLanguages.Where(language => !kind.names.Exists(text => text.language == language.Value && text.name != "")))
                inFaults.Add(Name, $"{name} has no name in \"{language.Key}\" (language {language.Value})");
        }

        return kinds;
    }
}

sealed class TemplateCategory
{
    public TemplatesCategories category;
    public string picture = "";
    public List<TemplateText> names = [];
}

sealed class TemplateEntry
{
    /// <summary>Null if the file gives no name, which is a fault.</summary>
    public TemplateName? name;
    public string reference = "", picture = "";
    public KindSource model = new();
}

sealed class KindSource
{
    public int id;
    /// <summary>The name of the class that plays this kind.</summary>
    [JsonIgnore] public string reference = "";
    public TemplatesCategories category;
    public int type, phases = 1, verificationType;
    public ExerciseButtonType tile;
    public bool staysOpen, staysOpenForAuthors, isRightOnceRead;
    public bool isDone = true;
    public int templateStatus;
    public string cannotUseTemplateText = "", unstableTemplateText = "";
    public List<TemplateText> names = [];
    public bool isAutoCorrect = true;
    public Bounds fieldsBoundaries = new(), childrenFieldsBoundaries = new();
    public int fieldCategory;
    public bool toggleGroup;
    public List<Slot> simpleTypes = [], childrenTypes = [];

    /// <summary>The type of the field with this index. The last slot also counts for all further fields.</summary>
    public Slot SlotAt(int inIndex) => simpleTypes[Math.Min(inIndex, simpleTypes.Count - 1)];
}

sealed class TemplateText
{
    public int language;
    public string name = "";
}

sealed class Bounds
{
    public int x, y;
}

sealed class Slot
{
    public QuizFieldsType type;
    public bool isPermanent;
    public List<SlotPart> validation = [];
}

sealed class SlotPart
{
    public string name = "";
    public bool isRequired;
}
