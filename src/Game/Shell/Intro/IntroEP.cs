using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Shell.Intro;

/// <summary>Plays the intro while the data of the start are fetched.</summary>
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
