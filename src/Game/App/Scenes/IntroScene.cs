/*
 * Builds the intro scene and, ahead of its own systems, sets up the player models and the systems
 * that outlive it.
 */
using Norvel.App.Loading;
using Norvel.Shell.Intro;

namespace Norvel.App.Scenes;

static class IntroScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<IntroEP>(inScene);
        plan.Permanent(new PlayerModels(), PermanentSystems.Player);
        plan.System<CommandSystem>();
        plan.System<IntroLoadingSystem>();
        plan.System<AppDataLoader>();
        plan.Panel(IntroPanel.Build, inOpens: true);
    }
}
