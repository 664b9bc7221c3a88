using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Asks users whether they want to stop loading. Meanwhile, loading is paused.</summary>
static class CancelQuestion
{
    public static void Ask(string inQuestion, Action inLeave)
    {
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.PauseLoading();
        Application.Need<PlayerPopUpsSystem>().QuickChoice(inQuestion, () => Leave(inLeave), loader.ResumeLoading, null, null, inUnanswered: loader.ResumeLoading);
    }

    /// <summary>Stops loading and leaves the screen, as after the answer "yes".</summary>
    public static void Leave(Action inLeave)
    {
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.StopMain();
        loader.ResumeLoading();
        inLeave();
    }
}
