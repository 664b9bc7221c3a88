namespace Norvel.Shell.Settings;

/// <summary>What somebody has typed into the forms of a scene and not saved, for the same scene built anew.</summary>
sealed class TypedTexts
{
    readonly ILookup<string, string> texts = Fields.ToLookup(PathOf, static field => field.Value);

    static IEnumerable<InputField> Fields => GameHost.Current.Scenes.Active.GetAll<InputField>();

    static string PathOf(InputField inField)
    {
        var path = "";
        for (var above = inField.Object; above != null; above = above.Parent) path = $"{above.Name}/{path}";
        return path;
    }

    public void PutBack()
    {
        foreach (var fields in Fields.ToList().GroupBy(PathOf))
            foreach (var (field, text) in fields.Zip(texts[fields.Key]))
                if (field.Value != text) field.Value = text;
    }
}
