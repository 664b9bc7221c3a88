namespace Norvel.App;

/// <summary>Whoever would lead somebody away can see here that they have opened a question since.</summary>
public interface IAsksQuestions
{
    /// <summary>Grows with each one, also when it is the same again.</summary>
    int OpenedQuestions { get; }
}
