using Norvel.App;

namespace Norvel.Shell.Loading;

/// <summary>Before the parent's home.</summary>
public sealed class HomeLoadingEP : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        WhenCatalogueIsReady(() =>
        {
            // What is left of an earlier list was another parent's or pupil's.
            if (Loader.IsBusy()) Loader.ClearLoader();
            Loader.LoadCommands(LoadParentHome.GetCommands(), AddressableScenesList.ParentHome, OpenHome, FullCallback);
            ShowProgress(OnProgress);
            OnProgress(0.2f);
        });
    }

    // Without the parent's record there is no home to show: the token was refused, or nothing came.
    static void OpenHome() =>
        Application.LoadPlayerScene(Application.GetPlayerModel()?.parentUser != null ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);
}
