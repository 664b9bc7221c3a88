/*
 * Builds the scene for choosing a level from the common player systems, music and one view; when
 * the entry point executes, it has that view generate its content.
 */
using Norvel.Accounts;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Scenes;

static class SelectLevelScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<SelectLevelEP>(inScene, SoundFiles.Find("Music"));
        plan.Panel(SelectLevelView.Build, inOpens: true);
        WaitingSign.Build(inScene);
    }
}

public sealed class SelectLevelEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        Need<SelectLevelView>().Generate();
    }
}
