using Norvel.App;
using Norvel.Rewards;
using Norvel.Shell.Hub;

namespace Norvel.Shell.EntryPoints;

/// <summary>The pupil's hub.</summary>
public sealed class MainAppEP : AppEntry
{
    public override void Execute()
    {
        Host.Log.Info("Execute Main App EP");
        base.Execute();
        Need<LobbyAnimationSystem>().StartAnimation();
        // On another device the pupil may have earned or spent something meanwhile. Whoever has just come in has the newest counts.
        if (Application.PreviousScene is not (PlayerSceneName.MainLoading or PlayerSceneName.NavigationScene))
            Need<UserProgressTracker>().UpdateAchievements(static () => Application.GetPanel<LobbyHUDPanel>()?.UpdateVisuals());
    }
}
