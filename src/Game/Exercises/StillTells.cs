namespace Norvel.Exercises;

/// <summary>Marks a part that only plays a voice or enlarges a picture. A tap on it still works while the question card is locked.</summary>
public sealed class StillTells : Component
{
    public required Action Press { get; init; }
}
