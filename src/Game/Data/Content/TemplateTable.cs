namespace Norvel.Data;

/// <summary>The program's list of exercise kinds, as written in "templates.json"; the server reads the same file.</summary>
public sealed class TemplateTable
{
    public List<TemplateCategory> categories = [];
    public List<TemplateMap> templates = [];

    public static TemplateTable Read(string inFile)
    {
        var table = Json.Read<TemplateTable>(File.ReadAllText(inFile));
        foreach (var map in table.templates) map.model.templateName = map.name;
        return table;
    }
}

/// <summary>Where an exercise kind is described and which screen plays it; kinds without a screen can only be looked at.</summary>
public sealed class TemplateMap
{
    public TemplateName name;
    public string reference = "";
    /// <summary>The name of the drawing that stands for the kind in the template picker.</summary>
    public string picture = "";
    public TemplateModel model = new();
}
