using Norvel.App;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Loads what the parent's home shows, and opens it.</summary>
public sealed class HomeLoadingEP : LoadingEntry
{
    /// <summary>Seconds to wait for pictures that are about to arrive, so that the parent doesn't see them change.</summary>
    const float Moment = 0.8f;

    double opensAt;

    public override void Execute()
    {
        base.Execute();
        // The catalogue arrives together with the lists.
        Need<CatalogLoaderSystem>().LoadCatalog(LoadParentHome.FaceGroup);
        Load(LoadParentHome.GetCommands(), AddressableScenesList.ParentHome, OpenSoon);
        OnProgress(0.2f);
    }

    void OpenSoon()
    {
        opensAt = Host.Clock.Seconds + Moment;
        Host.OnDelivered += Open;
        Open();
    }

    /// <summary>Called in every frame and whenever data have arrived, so that the home opens in the same frame as the last picture arrives.</summary>
    void Open()
    {
        if (Loader.IsBusy(LoadParentHome.FaceGroup) && Host.Clock.Seconds < opensAt) return;
        Host.OnDelivered -= Open;
        OpenHome();
    }

    // Without the parent's record, the home has nothing to show.
    static void OpenHome() => Application.LoadPlayerScene(Models.parentUser != null ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);

    /// <summary>Opens the home if parent and children are known: other data that are missing are no reason to sign in again.</summary>
    public override void Leave() =>
        Application.LoadPlayerScene(Models is { parentUser: not null, parentChildren: not null } ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);

    protected override void OnDestroyed()
    {
        Host.OnDelivered -= Open;
        base.OnDestroyed();
    }
}
