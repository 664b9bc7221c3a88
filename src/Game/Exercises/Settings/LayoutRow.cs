namespace Norvel.Exercises.Settings;

/// <summary>A layout value that authors can change. Switches have the values 0 and 1.</summary>
sealed record LayoutRow(string TextId, float Min, float Max, Func<float> Get, Action<float> Set, float Default)
{
    public bool IsSwitch { get; init; }
    public bool IsWhole { get; init; }
    /// <summary>Shown directly after the number.</summary>
    public string Unit { get; init; } = "";
}
