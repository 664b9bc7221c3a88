namespace Norvel.Exercises;

/// <summary>Marks what only tells or shows something, such as a voice or a magnifier: it is pressed as ever though its card is solved.</summary>
public sealed class StillTells : Component
{
    public required Action Press { get; init; }
}
