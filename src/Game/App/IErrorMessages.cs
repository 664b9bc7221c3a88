namespace Norvel.App;

/// <summary>Shows the user of a scene that something went wrong.</summary>
public interface IErrorMessages
{
    void QuickError(string inMessage, Action? inAction = null);
}
