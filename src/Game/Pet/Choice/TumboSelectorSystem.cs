using Norvel.App;
using Norvel.Pupil.Pet;
using Norvel.Pupil.Unsent;

namespace Norvel.Pet.Choice;

/// <summary>Loads the pupil's pet when the hub opens, and lets pupils choose their first pet or another one.</summary>
public sealed class TumboSelectorSystem : AppSystem
{
    Action? callback;

    /// <summary>The first task of the hub. A pupil without a pet has to choose one before anything else happens.</summary>
    public void Execute(Action inCallbackAction)
    {
        callback = inCallbackAction;
        var models = Application.GetPlayerModel()!;
        if (models is { tumbo.id: 0, currentStudent: { } pupil })
        {
            LoadRenderer(pupil);
            return;
        }
        Need<TumboManager>().WakePet();
        PassToNextTask();
    }

    void PassToNextTask()
    {
        var waiting = callback;
        callback = null;
        waiting?.Invoke();
    }

    /// <summary>
    /// Opens the choice of a pet above the current scene. The pupil becomes the current one after the choice, if they weren't before.
    /// </summary>
    public void LoadRenderer(UserModel inPupil) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.TumboSelector, () => Need<TumboSelectorPanel>().Open(inPupil));

    /// <summary>Gives the pupil the chosen pet. Called when the back-end has stored the choice.</summary>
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

    /// <summary>
    /// Replaces the old pet with the new one, which is as happy and as hungry. The items for it are loaded when the shop opens next.
    /// </summary>
    void LoadNewTumbo(PlayerModels inModels, TumboModel inPet)
    {
        var pets = Need<TumboManager>();
        // A running lesson ends first, because its end brings back the record of the old pet.
        pets.EndShow();
        PendingPets.NoteMood(inPet);
        if (inModels.tumbo is { id: > 0 } old) (inPet.happiness, inPet.energy) = (old.happiness, old.energy);
        inModels.tumbo = inPet;
        inModels.itemCategories = [];
        inModels.loadedModules.isTumboShopLoaded = false;
        pets.StopSystem(true);
        pets.WakePet();
        if (Application.CurrentScene == PlayerSceneName.Tumbo) Application.ReloadScene();
        else Need<TumboSelectorPanel>().ClosePanel();
        PassToNextTask();
    }

    public override void ReleaseReferences() => callback = null;
}
