using System.Collections;
using Norvel.App;

namespace Norvel.Shell.Loading;

/// <summary>Loads what the parent's home shows, and opens it.</summary>
public sealed class HomeLoadingEP : LoadingEntry
{
    /// <summary>Seconds for pictures that are about to come, so that nobody sees them change.</summary>
    const float Moment = 0.8f;

    public override void Execute()
    {
        base.Execute();
        Load(LoadParentHome.GetCommands(Catalogue(AddressableScenesList.ParentHome)), AddressableScenesList.ParentHome, () => StartRoutine(OpenSoon()));
        OnProgress(0.2f);
    }

    IEnumerator OpenSoon()
    {
        for (var left = Moment; left > 0 && Loader.IsBusy(LoadParentHome.FaceGroup); left -= Host.Clock.Delta) yield return null;
        OpenHome();
    }

    // Without the parent's record there is no home to show.
    static void OpenHome() => Application.LoadPlayerScene(Models.parentUser != null ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);

    /// <summary>The children are known: whatever else doesn't come, nobody has to sign in again for it.</summary>
    public override void Leave() =>
        Application.LoadPlayerScene(Models is { parentUser: not null, parentChildren: not null } ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);
}
