using Norvel.App;

namespace Norvel.Shell.Loading;

/// <summary>Loads what the parent's home shows, and opens it.</summary>
public sealed class HomeLoadingEP : LoadingEntry
{
    /// <summary>Seconds for pictures that are about to come, so that nobody sees them change.</summary>
    const float Moment = 0.8f;

    double opensAt;

    public override void Execute()
    {
        base.Execute();
        Load(LoadParentHome.GetCommands(Catalogue(AddressableScenesList.ParentHome)), AddressableScenesList.ParentHome, OpenSoon);
        OnProgress(0.2f);
    }

    void OpenSoon()
    {
        opensAt = Host.Clock.Seconds + Moment;
        Host.OnDelivered += Open;
        Open();
    }

    /// <summary>In the frame in which the last picture came: one more would be drawn for nothing.</summary>
    void Open()
    {
        if (Loader.IsBusy(LoadParentHome.FaceGroup) && Host.Clock.Seconds < opensAt) return;
        Host.OnDelivered -= Open;
        OpenHome();
    }

    // Without the parent's record there is no home to show.
    static void OpenHome() => Application.LoadPlayerScene(Models.parentUser != null ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);

    /// <summary>The children are known: whatever else doesn't come, nobody has to sign in again for it.</summary>
    public override void Leave() =>
        Application.LoadPlayerScene(Models is { parentUser: not null, parentChildren: not null } ? PlayerSceneName.ParentHome : PlayerSceneName.Authentication);

    protected override void OnDestroyed()
    {
        Host.OnDelivered -= Open;
        base.OnDestroyed();
    }
}
