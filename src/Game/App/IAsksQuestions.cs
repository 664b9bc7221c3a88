namespace Norvel.App;

/// <summary>
/// Counts the questions that pupils open. An accepted notification is ignored if another question is opened before the back-end responds.
/// </summary>
public interface IAsksQuestions
{
    /// <summary>Increases with each opened question, even if it is the same one again.</summary>
    int OpenedQuestions { get; }
}
