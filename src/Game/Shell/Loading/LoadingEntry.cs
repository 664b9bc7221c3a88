using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil.Counters;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>The base of the scenes that only load data before the next screen opens.</summary>
public abstract class LoadingEntry : AppEntry
{
    /// <summary>Seconds that a loading screen waits at most until the data stored on this device are sent.</summary>
    const float Patience = 5;

    CatalogLoaderSystem? catalogue;

    protected AsyncBackgroundLoader Loader => Need<AsyncBackgroundLoader>();

    /// <summary>Loads data, after emptying the queue: earlier commands in it belong to another parent or pupil.</summary>
    protected void Load(List<ICommand> inCommands, AddressableScenesList inMainTarget, Action inThen)
    {
        if (Loader.IsBusy()) Loader.ClearLoader();
        Loader.LoadCommands(inCommands, inMainTarget, () =>
        {
            // The user may have left this scene meanwhile.
            if (!IsDestroyed) inThen();
        }, FullCallback);
        ShowProgress(OnProgress);
    }

    // The catalogue is only a small part of what has to be loaded.
    void OnCatalogueProgress(float inPart) => OnProgress(0.2f + 0.1f * inPart);

    /// <summary>
    /// Starts to count the playing time of a pupil who enters, and returns the command that must run before the pupil's records are loaded. It sends
    /// what this device has stored, and loads the asset catalogue. If the back-end doesn't respond in time, loading continues, and what is still
    /// stored here is added to the loaded counters.
    /// </summary>
    protected ICommand Welcome(UserModel inPupil, AddressableScenesList inTarget)
    {
        var tracker = Need<UserProgressTracker>();
        tracker.InitializeSystem();
        tracker.StartChecker();
        ActionCommand? kept = null;
        kept = new ActionCommand(() => tracker.CheckForLocalData(kept!.MarkAsDone), inTarget, externalDone: true);
        PupilReport.Send(inPupil.id);
        CallLater(nameof(Welcome), kept.MarkAsDone, Patience);
        catalogue = Need<CatalogLoaderSystem>();
        catalogue.OnProgress += OnCatalogueProgress;
        return new ParallelCommands(inTarget, kept, new CatalogueCommand(inTarget));
    }

    /// <summary>If the pupil's school year no longer exists, opens the choice of another one and returns true.</summary>
    protected bool LeadsToYear(UserModel inPupil)
    {
        if (Models.levels.Exists(level => level.id == inPupil.levelId)) return false;
        // This scene is still opening, so the next one must wait.
        CallLater("Year", static () => Application.LoadPlayerScene(PlayerSceneName.SelectLevel), 0);
        return true;
    }

    /// <summary>Reports the progress until the main commands are done. Soon after that, this scene closes.</summary>
    protected void ShowProgress(Action<float> inView)
    {
        var loader = Loader;
        loader.OnProgress += inView;
        loader.OnMainCommandsCompleted += () => loader.OnProgress -= inView;
        GetSystem<BenchmarkSystem>()?.TimeLoading(this, loader);
    }

    protected void FullCallback() => Host.Log.Info("Full Callback Invoked");

    protected void OnProgress(float progress) => Application.GetPanel<MainLoadingView>()?.UpdateProgression(progress);

    /// <summary>
    /// Leaves this scene before everything is loaded. Opens the parent's home and not the hub, whose data may belong to another pupil.
    /// </summary>
    public virtual void Leave() => Application.LoadPlayerScene(LoadParentHome.IsLoaded ? PlayerSceneName.ParentHome : PlayerSceneName.ParentHomeLoading);

    public override void ReleaseReferences()
    {
        catalogue?.OnProgress -= OnCatalogueProgress;
        base.ReleaseReferences();
    }
}
