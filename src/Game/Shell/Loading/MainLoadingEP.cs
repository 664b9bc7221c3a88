using Norvel.App;

namespace Norvel.Shell.Loading;

/// <summary>The loading screen between the choice of a pupil and the pupil's hub.</summary>
public sealed class MainLoadingEP : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        DataLog.Debug("--- ENTERED MAIN APP");
        if (Models.currentStudent is not { } pupil)
        {
            Host.Log.Error("No pupil was chosen");
            CallLater(nameof(Leave), Leave, 0);
            return;
        }
        if (LeadsToYear(pupil)) return;
        Load([Welcome(pupil, AddressableScenesList.MainApp), .. LoadMainApp.GetCommands()], AddressableScenesList.MainApp,
            () =>
            {
                // The pupil's record has been loaded again, and may name another school year than before.
                if (!LeadsToYear(Models.currentStudent!)) Application.LoadPlayerScene(PlayerSceneName.MainApp);
            });
    }
}
