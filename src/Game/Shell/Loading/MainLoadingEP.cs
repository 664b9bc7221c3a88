using Norvel.App;
using Norvel.Pet;

namespace Norvel.Shell.Loading;

/// <summary>Between the choice of a pupil and the pupil's hub.</summary>
public sealed class MainLoadingEP : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        if (GetSystem<UserProgressTracker>() is { } tracker)
        {
            tracker.InitializeSystem();
            tracker.CheckForLocalData();
            tracker.StartChecker();
        }
        TrackUserLogin();
    }

    void TrackUserLogin()
    {
        if (Application.Parameters.enableDebug) Host.Log.Info("--- ENTERED MAIN APP");
        if (Application.GetPlayerModel()?.currentStudent is { } pupil) PupilReport.Send(pupil.id, StartLoader);
        else Host.Log.Error("No pupil was chosen");
    }

    void StartLoader()
    {
        if (Loader.IsBusy()) Loader.ClearLoader();
        WhenCatalogueIsReady(() =>
        {
            Loader.LoadCommands(LoadMainApp.GetCommands(), AddressableScenesList.MainApp, () => Application.LoadPlayerScene(PlayerSceneName.MainApp), FullCallback);
            ShowProgress(OnProgress);
        });
    }
}
