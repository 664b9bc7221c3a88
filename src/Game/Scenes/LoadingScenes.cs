using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pupil.Unsent;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Scenes;

/// <summary>The scenes that are shown while data are loaded.</summary>
static class LoadingScenes
{
    public static void ParentHomeLoading(Builder inScene) => Main<HomeLoadingEP>(inScene);
    /// <summary>First uploads results that remain from an earlier start, because the progress of the subjects is loaded right after.</summary>
    public static void MainLoading(Builder inScene) => Main<MainLoadingEP>(inScene).System<DataUpdateSystem>();
    public static void Navigation(Builder inScene) => Main<NavigationSceneEp>(inScene);

    static ScenePlan Main<TEntry>(Builder inScene) where TEntry : AppEntry, new()
    {
        var plan = PlayerScene.Begin<TEntry>(inScene);
        plan.Panel(MainLoadingView.Build, inOpens: true);
        return plan;
    }

    public static void GameLoading(Builder inScene)
    {
        var plan = PlayerScene.Begin<GameLoadingEP>(inScene);
        plan.System<CommandSystem>();
        var dresser = plan.System<GameLoadingSystem>();
        dresser.loadScreenData = plan.Panel(LoadingScreenPanel.Build, inOpens: true).BuildPets();
    }
}
