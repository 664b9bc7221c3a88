namespace Norvel.Exercises.Settings;

/// <summary>One value of a layout that authors can change. Switches are 0 or 1.</summary>
sealed record LayoutRow(string TextId, float Min, float Max, Func<float> Get, Action<float> Set, float Default)
{
    public bool IsSwitch { get; init; }
    public bool IsWhole { get; init; }
    /// <summary>Stands right behind the number.</summary>
    public string Unit { get; init; } = "";
}
