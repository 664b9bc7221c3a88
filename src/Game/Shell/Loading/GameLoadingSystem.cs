using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;

namespace Norvel.Shell.Loading;

/// <summary>Adapts the game's loading screen to the pupil's pet.</summary>
public sealed class GameLoadingSystem : AppSystem, IAssignable
{
    public List<LoadingScreenData> loadScreenData = [];

    public void Assign()
    {
        var screen = Need<LoadingScreenPanel>();
        var pet = Application.GetPlayerModel()?.tumbo;
        // If the screen has no look for this pet, it uses the first one.
        if ((loadScreenData.Find(data => data.tumboId == pet?.id) ?? loadScreenData.FirstOrDefault()) is { } look)
        {
            look.tumbo.Dress(pet?.equippedItems ?? []);
            look.tumbo.Play(TumboState.Happy);
            screen.BindData(look);
            ClearLoadScreenData(look.tumboId);
        }
        Need<CommandSystem>().InProgress += (part, _) => screen.UpdateProgression(part);
    }

    public void ClearLoadScreenData(int inTumboId)
    {
        foreach (var other in loadScreenData)
            if (other.tumboId != inTumboId) other.tumbo.Object.Destroy();
        loadScreenData = [];
    }

    public override void ReleaseReferences() => loadScreenData = [];
}
