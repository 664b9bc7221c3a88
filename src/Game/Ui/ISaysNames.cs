namespace Norvel.Ui;

/// <summary>Shows names that the back-end puts into words. They may come long after the language has changed.</summary>
public interface ISaysNames
{
    /// <summary>Changes these words and nothing else: somebody may be reading, typing or choosing there.</summary>
    void SayNames();
}
