using Norvel.App;
using Norvel.App.Loading;
using Norvel.Rewards;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>What the scenes have in common that only fill the records before the next screen opens.</summary>
public abstract class LoadingEntry : AppEntry
{
    /// <summary>Seconds that a door waits for the answer to what the device has kept.</summary>
    const float Patience = 5;

    protected static PlayerModels Models => Application.GetPlayerModel()!;
    protected AsyncBackgroundLoader Loader => Need<AsyncBackgroundLoader>();

    /// <summary>Begins with an empty queue: what is left of an earlier list was another parent's or pupil's.</summary>
    protected void Load(List<ICommand> inCommands, AddressableScenesList inMainTarget, Action inThen)
    {
        if (Loader.IsBusy()) Loader.ClearLoader();
        Loader.LoadCommands(inCommands, inMainTarget, () =>
        {
            // Somebody may have led elsewhere meanwhile.
            if (!IsDestroyed) inThen();
        }, FullCallback);
        ShowProgress(OnProgress);
    }

    /// <summary>Pictures and clips can only be fetched once their catalogue is there.</summary>
    protected ICommand Catalogue(AddressableScenesList inTarget)
    {
        var catalogue = Need<CatalogLoaderSystem>();
        // Only a small part of what is to come.
        catalogue.OnProgress += part => OnProgress(0.2f + 0.1f * part);
        return new CatalogueCommand(catalogue, inTarget);
    }

    /// <summary>
    /// A pupil comes in: from now on the time counts. What the device has kept goes up before the pupil's records are fetched. Without an answer nobody waits
    /// long: the counters that come next say what they don't know of.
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
        return new ParallelCommands(inTarget, kept, Catalogue(inTarget));
    }

    /// <summary>In a year that exists no longer there is nothing to learn: the child chooses another one first.</summary>
    protected bool LeadsToYear(UserModel inPupil)
    {
        if (Models.levels.Exists(level => level.id == inPupil.levelId)) return false;
        // This scene is still arriving.
        CallLater("Year", static () => Application.LoadPlayerScene(PlayerSceneName.SelectLevel), 0);
        return true;
    }

    /// <summary>The progress is shown until the main commands are done: by then this scene is about to go.</summary>
    protected void ShowProgress(Action<float> inView)
    {
        var loader = Loader;
        loader.OnProgress += inView;
        loader.OnMainCommandsCompleted += () => loader.OnProgress -= inView;
        GetSystem<BenchmarkSystem>()?.TimeLoading(this, loader);
    }

    protected void FullCallback() => Host.Log.Info("Full Callback Invoked");

    protected void OnProgress(float progress) => Application.GetPanel<MainLoadingView>()?.UpdateProgression(progress);

    /// <summary>Where people go who don't want to wait. The hub is no such place: it may have been another pupil's.</summary>
    public virtual void Leave() => Application.LoadPlayerScene(LoadParentHome.IsLoaded ? PlayerSceneName.ParentHome : PlayerSceneName.ParentHomeLoading);

    sealed class CatalogueCommand(CatalogLoaderSystem inCatalogue, AddressableScenesList inTarget) : ICommand
    {
        public AddressableScenesList Target => inTarget;
        public bool IsDone => inCatalogue.catalogLoadedSuccessfully;
        public void Execute() => inCatalogue.LoadCatalog();
        public void Dispose() { }
    }
}
