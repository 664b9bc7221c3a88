using Norvel.App;
using Norvel.Pet;
using Norvel.Shell.Hub;

namespace Norvel.Shell.EntryPoints;

/// <summary>The pupil's hub. The pet is there before it opens.</summary>
public sealed class MainAppEP : AppEntry
{
    public override void Execute()
    {
        Host.Log.Info("Execute Main App EP");
        base.Execute();
        // The long lists of the loading screen are read; now, before anything moves, a pause is not seen.
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        WakePet();
        GetSystem<LobbyAnimationSystem>()?.StartAnimation();
    }

    void WakePet()
    {
        var chosen = Tumbo.Model?.id ?? 0;
        if (GetSystem<TumboManager>() is not { } pets || pets.Pet?.Variant == chosen) return;
        pets.StopSystem(false);
        if (chosen > 0) pets.GetTumbo(chosen, null);
    }
}
