namespace Norvel.App;

/// <summary>Whoever tells the user of a scene that something went wrong.</summary>
public interface IErrorMessages
{
    void QuickError(string inMessage, Action? inAction = null);
}
