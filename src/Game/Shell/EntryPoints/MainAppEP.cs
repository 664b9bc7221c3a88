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
        // The long lists of the loading screen are read; now, before anything moves, a pause is not seen.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        Need<LobbyAnimationSystem>().StartAnimation();
    }
}
