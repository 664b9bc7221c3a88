using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Loading rests while the user is asked whether to stop it.</summary>
static class CancelQuestion
{
    public static void Ask(string inQuestion, Action inLeave)
    {
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.PauseLoading();
        Application.Need<PlayerPopUpsSystem>().QuickChoice(inQuestion, () => Leave(inLeave), loader.ResumeLoading, null, null, inUnanswered: loader.ResumeLoading);
    }

    /// <summary>What a "yes" does.</summary>
    public static void Leave(Action inLeave)
    {
        var loader = Application.Need<AsyncBackgroundLoader>();
        loader.StopMain();
        loader.ResumeLoading();
        inLeave();
    }
}
