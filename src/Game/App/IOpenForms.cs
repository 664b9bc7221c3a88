namespace Norvel.App;

/// <summary>Knows whether the screen contains unsaved input, which would be lost with it.</summary>
public interface IOpenForms
{
    /// <param name="inLeave">Called at once when everything is saved, otherwise when the user agrees.</param>
    void Leave(Action inLeave);
}
