using Norvel.App;

namespace Norvel.Shell.Loading;

/// <summary>Loads what the parent's home shows, and opens it.</summary>
public sealed class HomeLoadingEP : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        Load(LoadParentHome.GetCommands(Catalogue(AddressableScenesList.ParentHome)), AddressableScenesList.ParentHome, OpenHome);
        OnProgress(0.2f);
    }

    // Without the parent's record there is no home to show.
    static void OpenHome() => Application.LoadPlayerScene(Models.parentUser != null ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);

    /// <summary>The children are known: whatever else doesn't come, nobody has to sign in again for it.</summary>
    public override void Leave() =>
        Application.LoadPlayerScene(Models is { parentUser: not null, parentChildren: not null } ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);
}
