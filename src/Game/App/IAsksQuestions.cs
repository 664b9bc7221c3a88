namespace Norvel.App;

/// <summary>
/// Counts the questions that pupils open. If one was opened while the back-end checked an accepted notification, the notification's screen isn't opened.
/// </summary>
public interface IAsksQuestions
{
    /// <summary>Increases with each opened question, even if it is the same one again.</summary>
    int OpenedQuestions { get; }
}
