namespace Norvel.App;

/// <summary>Whoever knows what is typed on a screen and would go with it.</summary>
public interface IOpenForms
{
    /// <param name="inLeave">Runs at once when all is saved, else when the user agrees.</param>
    void Leave(Action inLeave);
}
