namespace Norvel.Ui;

/// <summary>Has words of its own in the program's language, and is asked for them again in another one, wherever it lies.</summary>
public interface ISpeaks
{
    /// <summary>In the language and direction of the moment.</summary>
    void Speak();
}
