using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Dresses the game's loading screen for the pupil's pet.</summary>
public sealed class GameLoadingSystem : AppSystem, IAssignable
{
    public List<LoadingScreenData> loadScreenData = [];

    public void Assign()
    {
        if (GetPanel<LoadingScreenPanel>() is not { } screen) return;
        var pet = Application.GetPlayerModel()?.tumbo;
        // A pet that the screen doesn't know gets the first look.
        if ((loadScreenData.Find(data => data.tumboId == pet?.id) ?? loadScreenData.FirstOrDefault()) is { } look)
        {
            screen.BindData(look);
            ClearLoadScreenData(look.tumboId);
        }
        if (GetSystem<CommandSystem>() is { } commands) commands.InProgress += (part, _) => screen.UpdateProgression(part);
    }

    public void ClearLoadScreenData(int inTumboId)
    {
        foreach (var other in loadScreenData)
            if (other.tumboId != inTumboId) other.tumbo.Object.Destroy();
        loadScreenData = [];
    }

    public override void ReleaseReferences() => loadScreenData = [];
}
