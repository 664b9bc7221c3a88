namespace Norvel.Data;

/// <summary>The program's list of exercise kinds, read from "templates.json". The server reads the same file.</summary>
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

/// <summary>Links the description of an exercise kind to the screen that plays it. Kinds without a screen can't be played.</summary>
public sealed class TemplateMap
{
    public TemplateName name;
    public string reference = "";
    /// <summary>The name of the picture that stands for the kind in the template picker.</summary>
    public string picture = "";
    public TemplateModel model = new();
}
