using Norvel.Accounts;
using Norvel.Accounts.Children;
using Norvel.App;

namespace Norvel.Pet.Choice;

/// <summary>Brings the pupil's pet when the hub opens, and lets a pupil choose one: the first, or another.</summary>
public sealed class TumboSelectorSystem : AppSystem
{
    Action? callback;

    /// <summary>The hub's first task. A pupil without a pet is asked before anything else.</summary>
    public void Execute(Action inCallbackAction)
    {
        callback = inCallbackAction;
        var models = Application.GetPlayerModel()!;
        if (models is { tumbo.id: 0, currentStudent: { } pupil }) LoadRenderer(pupil);
        else Need<TumboManager>().WakePet(PassToNextTask);
    }

    void PassToNextTask()
    {
        var waiting = callback;
        callback = null;
        waiting?.Invoke();
    }

    /// <summary>Opens the choice over the present scene. Who is not the current pupil becomes it with a pet, not before.</summary>
    public void LoadRenderer(UserModel inPupil) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.TumboSelector, () => Need<TumboSelectorPanel>().Open(inPupil));

    /// <summary>Gives the pupil the chosen pet, once the back-end knows of it.</summary>
    public void Take(UserModel inPupil, TumboModel inPet)
    {
        inPupil.tumboId = inPet.id;
        var models = Application.GetPlayerModel()!;
        if (models.currentStudent is not { } current || current.id != inPupil.id || Application.CurrentScene.IsOfParents())
        {
            models.Play(inPupil);
            return;
        }
        current.tumboId = inPet.id;
        LoadNewTumbo(models, inPet);
    }

    /// <summary>The new pet comes where the old one was, as happy and as hungry. Its clothes are cut anew when the shop opens.</summary>
    void LoadNewTumbo(PlayerModels inModels, TumboModel inPet)
    {
        var pets = Need<TumboManager>();
        // Ended later, it would bring the old pet back.
        pets.EndShow();
        PendingPets.Know(inPet);
        if (inModels.tumbo is { id: > 0 } old) (inPet.happiness, inPet.energy) = (old.happiness, old.energy);
        inModels.tumbo = inPet;
        inModels.itemCategories = [];
        inModels.loadedModules.isTumboShopLoaded = false;
        pets.StopSystem(true);
        pets.WakePet(() =>
        {
            if (Application.CurrentScene == PlayerSceneName.Tumbo) Application.ReloadScene();
            else Need<TumboSelectorPanel>().ClosePanel();
            PassToNextTask();
        });
    }

    public override void ReleaseReferences() => callback = null;
}
