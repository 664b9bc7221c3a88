using Norvel.App;
using Norvel.Shell.Hub;

namespace Norvel.Shell.EntryPoints;

/// <summary>The pupil's hub.</summary>
public sealed class MainAppEP : AppEntry
{
    public override void Execute()
    {
        Host.Log.Info("Execute Main App EP");
        base.Execute();
        Need<LobbyAnimationSystem>().StartAnimation();
    }
}
