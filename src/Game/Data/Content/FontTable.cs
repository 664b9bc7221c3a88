namespace Norvel.Data;

public static class FontTable
{
    /// <summary>What question texts may ask for, and the family that it means.</summary>
    public static readonly List<(string name, string family)> All = [("Baloo Bhaijaan 2", "Baloo Bhaijaan 2"), ("sample-second", "Amiri")];
}
