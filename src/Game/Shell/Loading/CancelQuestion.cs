using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Loading rests while the user is asked whether to stop it.</summary>
static class CancelQuestion
{
    public static void Ask(string inQuestion, Action<AsyncBackgroundLoader> inLeave)
    {
        if (Application.GetSystem<AsyncBackgroundLoader>() is not { } loader) return;
        loader.PauseLoading();
        Application.GetSystem<PlayerPopUpsSystem>()?.QuickChoice(inQuestion, () =>
        {
            loader.ClearLoader();
            loader.ResumeLoading();
            inLeave(loader);
        }, loader.ResumeLoading, null, null, inUnanswered: loader.ResumeLoading);
    }
}
