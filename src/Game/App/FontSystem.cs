namespace Norvel.App;

/// <summary>The fonts that question texts can ask for. The first one is used for every unknown name.</summary>
public sealed class FontSystem : AppSystem
{
    public List<(string name, string family)> fonts = FontTable.All;

    /// <returns>The name of the font's family, as texts expect it.</returns>
    public string GetFontByName(string inName) => (fonts.Find(font => font.name == inName) is { name: not null } found ? found : fonts[0]).family;

    public override void ReleaseReferences() { }
}
