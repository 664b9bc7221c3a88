using Norvel.App;
using Norvel.App.Loading;
using Norvel.Pet;
using Norvel.Pet.Figure;

namespace Norvel.Shell.Loading;

/// <summary>Dresses the game's loading screen for the pupil's pet.</summary>
public sealed class GameLoadingSystem : AppSystem, IAssignable
{
    public List<LoadingScreenData> loadScreenData = [];

    public void Assign()
    {
        var screen = Need<LoadingScreenPanel>();
        var pet = Application.GetPlayerModel()?.tumbo;
        // A pet that the screen doesn't know gets the first look.
        if ((loadScreenData.Find(data => data.tumboId == pet?.id) ?? loadScreenData.FirstOrDefault()) is { } look)
        {
            Dress(look.tumbo, pet);
            screen.BindData(look);
            ClearLoadScreenData(look.tumboId);
        }
        Need<CommandSystem>().InProgress += (part, _) => screen.UpdateProgression(part);
    }

    static void Dress(TumboFigure inFigure, TumboModel? inPet)
    {
        var icons = Application.GetPlayerModel()!.tumboItemsIconsHolder;
        foreach (var item in inPet?.equippedItems ?? [])
            if (item.equipments.Find(part => icons.HasIcon(part.icon?.id ?? 0)) is { icon: { } icon } piece) inFigure.Wear(item.ItemCategory.Slot(), icons.GetIcon(icon.id), piece.Fit());
        inFigure.Play(TumboState.Happy);
    }

    public void ClearLoadScreenData(int inTumboId)
    {
        foreach (var other in loadScreenData)
            if (other.tumboId != inTumboId) other.tumbo.Object.Destroy();
        loadScreenData = [];
    }

    public override void ReleaseReferences() => loadScreenData = [];
}
