using Norvel.App;

namespace Norvel.Pet.Home;

/// <summary>Tumbo's home. While he is there his mood shows at once; whoever leaves tells the back-end how he is.</summary>
public sealed class TumboHomeEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        var pets = Need<TumboManager>();
        // What is only shown on a first visit must not be what the back-end hears.
        pets.UpdateTumboServerData();
        pets.WakePet(() =>
        {
            // Somebody may have gone on meanwhile.
            if (IsDestroyed || pets.Pet is not { } pet) return;
            pets.updateState = true;
            Need<TumboMainPanel>().AssignTumbo(pet, pets);
        });
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        if (GetSystem<TumboManager>() is not { } pets || !pets.IsAlive()) return;
        pets.EndShow();
        pets.updateState = false;
        pets.UpdateTumboLocalData();
        pets.UpdateTumboServerData();
    }
}
