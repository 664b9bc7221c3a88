namespace Norvel.Data;

public static class FontTable
{
    /// <summary>The font names that question texts can use, each with the family that is shown.</summary>
    public static readonly List<(string name, string family)> All = [("Baloo Bhaijaan 2", "Baloo Bhaijaan 2"), ("sample-second", "Amiri")];
}
