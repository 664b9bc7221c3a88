/*
 * Builds the player's loading scenes. Three of them share Main and differ only in the entry type
 * that they pass to it, whereas GameLoading has a system and a panel of its own.
 */
using Norvel.App.Loading;
using Norvel.Engine;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.App.Scenes;

/// <summary>The scenes that only wait for data.</summary>
static class LoadingScenes
{
    public static void ParentHomeLoading(Builder inScene) => Main<HomeLoadingEP>(inScene);
    public static void MainLoading(Builder inScene) => Main<MainLoadingEP>(inScene);
    public static void Navigation(Builder inScene) => Main<NavigationSceneEp>(inScene);

    static void Main<TEntry>(Builder inScene) where TEntry : AppEntry, new()
    {
        var plan = PlayerScene.Begin<TEntry>(inScene);
        plan.System<CatalogLoaderSystem>();
        plan.Panel(MainLoadingView.Build, inOpens: true);
    }

    public static void GameLoading(Builder inScene)
    {
        var plan = PlayerScene.Begin<GameLoadingEP>(inScene);
        plan.System<CommandSystem>();
        var dresser = plan.System<GameLoadingSystem>();
        // The system is added first, because the data that BuildPets returns from the new panel is
        // stored in it.
        dresser.loadScreenData = plan.Panel(LoadingScreenPanel.Build, inOpens: true).BuildPets();
    }
}
