using Norvel.App;
using Norvel.Tools.Workbench;

namespace Norvel.Scenes;

/// <summary>An entry point that does only what all scenes need.</summary>
public sealed class BlankEntryPoint : AppEntry;

/// <summary>A page of tools for developers. No button leads to it: start the program with <c>--open Workbench</c>.</summary>
static class WorkbenchScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<BlankEntryPoint>(inScene);
        plan.Panel(WorkbenchPanel.Build, inOpens: true);
        LowOnMemorySystem.Build(inScene.Child("Memory").Inside());
    }
}
