using Norvel.App;
using Norvel.Tools.Workbench;

namespace Norvel.Scenes;

/// <summary>Needs nothing but the common start.</summary>
public sealed class BlankEntryPoint : AppEntry;

/// <summary>For whoever works on the program; nobody else gets here.</summary>
static class WorkbenchScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<BlankEntryPoint>(inScene);
        plan.Panel(WorkbenchPanel.Build, inOpens: true);
        LowOnMemorySystem.Build(inScene.Child("Memory").Inside());
    }
}
