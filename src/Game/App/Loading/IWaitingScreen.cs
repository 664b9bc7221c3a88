namespace Norvel.App.Loading;

/// <summary>A screen on which the user can only wait for data.</summary>
public interface IWaitingScreen
{
    bool IsWaiting { get; }
    /// <summary>Whether it is this group of data. Others may load behind it at the same time.</summary>
    bool WaitsFor(AddressableScenesList inGroup) => Application.GetSystem<AsyncBackgroundLoader>()?.IsAwaited(inGroup) != false;
    /// <summary>Ends the waiting without a question; null while there is nowhere to go.</summary>
    Action? GoBack { get; }
}
