namespace Norvel.Shell.Loading;

/// <summary>A screen on which the user can only wait for data.</summary>
public interface IWaitingScreen
{
    bool IsWaiting { get; }
    /// <summary>Ends the waiting without a question; null while there is nowhere to go.</summary>
    Action? GoBack { get; }
}
