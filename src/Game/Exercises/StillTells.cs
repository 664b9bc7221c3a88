namespace Norvel.Exercises;

/// <summary>Lets a tap on a part still play its voice or enlarge its picture while the question card is locked.</summary>
public sealed class StillTells : Component
{
    public required Action Press { get; init; }
}
