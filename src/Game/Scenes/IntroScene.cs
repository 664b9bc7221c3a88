/*
 * Builds the intro, whose entry stops the music and then starts the intro's loading and that of
 * the general data.
 */
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Presentation;
using Norvel.Shell.Intro;

namespace Norvel.Scenes;

static class IntroScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<IntroEP>(inScene);
        // The models and systems handed over here outlive the intro, so later player scenes find
        // them without adding them again.
        plan.Permanent(new PlayerModels(), PermanentSystems.Player);
        plan.System<CommandSystem>();
        plan.System<IntroLoadingSystem>();
        plan.System<AppDataLoader>();
        plan.Panel(IntroPanel.Build, inOpens: true);
    }
}

/// <summary>Plays the intro while the program's first data are loaded.</summary>
public sealed class IntroEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        AudioSystem.StopMusic();
        Need<IntroLoadingSystem>().StartLoading();
        Need<AppDataLoader>().LoadGeneralData();
    }
}
