namespace Norvel.App;

/// <summary>The fonts that question texts may ask for. The first one serves for every name that is not in the list.</summary>
public sealed class FontSystem : AppSystem
{
    public List<(string name, string family)> fonts = FontTable.All;

    /// <returns>The family, as texts take it.</returns>
    public string GetFontByName(string inName) => (fonts.Find(font => font.name == inName) is { name: not null } found ? found : fonts[0]).family;

    public override void ReleaseReferences() { }
}
