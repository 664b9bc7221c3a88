using Norvel.App;

namespace Norvel.Shell.Loading;

/// <summary>Between the choice of a pupil and the pupil's hub.</summary>
public sealed class MainLoadingEP : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        TrackUserLogin();
    }

    void TrackUserLogin()
    {
        if (Application.Parameters.enableDebug) Host.Log.Info("--- ENTERED MAIN APP");
        PupilReport.Send(Application.GetPlayerModel()!.currentStudent!.id, StartLoader);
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
