using System.Collections;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>What the scenes have in common that only fill the records before the next screen opens.</summary>
public abstract class LoadingEntry : AppEntry
{
    protected AsyncBackgroundLoader Loader => GetSystem<AsyncBackgroundLoader>()!;

    /// <summary>Pictures and clips can only be asked for once their catalogue is there.</summary>
    protected void WhenCatalogueIsReady(Action inThen)
    {
        var catalogue = GetSystem<CatalogLoaderSystem>()!;
        catalogue.OnProgress += OnProgress;
        catalogue.LoadCatalog();
        StartRoutine(Wait());

        IEnumerator Wait()
        {
            while (!catalogue.catalogLoadedSuccessfully) yield return null;
            inThen();
        }
    }

    /// <summary>The progress is shown until the main commands are done: by then this scene is about to go.</summary>
    protected void ShowProgress(Action<float> inView)
    {
        var loader = Loader;
        loader.OnProgress += inView;
        loader.OnMainCommandsCompleted += () => loader.OnProgress -= inView;
    }

    protected void FullCallback() => Host.Log.Info("Full Callback Invoked");

    protected void OnProgress(float progress) => Application.GetPanel<MainLoadingView>()?.UpdateProgression(progress);
}
