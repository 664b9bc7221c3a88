/*
 * Registers the player's pop-ups as an additive scene under the name of its enum value.
 */
using Norvel.App;
using Norvel.Engine;

namespace Norvel.Shell.PopUps;

public static class PopUpScenes
{
    public static void Register(AssetCatalogue inAssets) =>
        inAssets.AddScene(AddressableScenesList.PlayerPopUps.ToString(), static scene => ScenePlan.Additive(scene, [PlayerPopUpsView.Build]));
}
