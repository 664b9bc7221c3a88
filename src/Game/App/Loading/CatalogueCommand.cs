using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>Loads the asset catalogue. Pictures and clips can only be loaded after it.</summary>
sealed class CatalogueCommand(AddressableScenesList inTarget) : ICommand
{
    readonly CatalogLoaderSystem catalogue = SceneBehaviour.Need<CatalogLoaderSystem>();

    public AddressableScenesList Target => inTarget;
    public bool IsDone => catalogue.catalogLoadedSuccessfully;
    public bool StartsAtOnce => true;
    public void Execute() => catalogue.LoadCatalog(inTarget);
    public void Dispose() { }
}
