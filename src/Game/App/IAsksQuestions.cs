namespace Norvel.App;

/// <summary>
/// Counts the exercise questions that were opened, so that a late response of the back-end doesn't close one that was opened meanwhile.
/// </summary>
public interface IAsksQuestions
{
    /// <summary>Increases with each opened question, even if it is the same one again.</summary>
    int OpenedQuestions { get; }
}
