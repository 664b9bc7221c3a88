namespace Norvel.App;

/// <summary>The fonts that question texts may ask for. The first one serves for every name that is not in the list.</summary>
public sealed class FontSystem : AppSystem
{
    public List<string> fonts = ["Baloo Bhaijaan 2"];

    public string GetFontByName(string inName) => fonts.Find(f => f == inName) ?? fonts[0];

    public override void ReleaseReferences() { }
}
