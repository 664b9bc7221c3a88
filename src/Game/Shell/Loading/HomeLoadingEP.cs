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
            Loader.LoadCommands(LoadParentHome.GetCommands(), AddressableScenesList.ParentHome, () => Application.LoadPlayerScene(PlayerSceneName.ParentHome), FullCallback);
            ShowProgress(OnProgress);
            OnProgress(0.2f);
        });
    }
}
