namespace Norvel.App.Loading;

/// <summary>A screen on which the user can only wait for data.</summary>
public interface IWaitingScreen
{
    bool IsWaiting { get; }
    /// <summary>Whether the screen waits for this group of data. Other data may be loading in the background.</summary>
    bool WaitsFor(AddressableScenesList inGroup) => Application.GetSystem<AsyncBackgroundLoader>()?.IsAwaited(inGroup) != false;
    /// <summary>The action that leaves the screen without asking the user; null while there is no screen to return to.</summary>
    Action? GoBack { get; }
}
