namespace Norvel.App;

/// <summary>
/// Counts the questions that were opened, so that a late answer doesn't take the pupil away from one that they have opened meanwhile.
/// </summary>
public interface IAsksQuestions
{
    /// <summary>Increases with each opened question, even if it is the same one again.</summary>
    int OpenedQuestions { get; }
}
