/*
 * Requests the shop's categories and its icons side by side for the current pupil, who must be
 * selected first; the icons' reply then starts the loading of their sheets.
 */
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>Loads the items that the shop offers for the pet.</summary>
public static class LoadTumboShop
{
    const AddressableScenesList Shop = AddressableScenesList.Tumbo;

    static PlayerModels Models => Application.GetPlayerModel()!;

    public static List<ICommand> GetCommands()
    {
        var id = Models.currentStudent!.id;
        return
        [
            new ParallelCommands(Shop,
            // Optional, because the shop itself shows that something is missing.
            new LoadingCommand<TumboItemCategoryModel>(ApiList.TumboItemsCategory(id), static (List<TumboItemCategoryModel> list) => Models.itemCategories = list, Shop).Optional(),
            new LoadingCommand<IconData>(ApiList.TumboItemsIcons(id), (IconData data) =>
            {
                var icons = Models.tumboItemsIconsHolder;
                // Must come before the sheets are loaded, so that the missing ones are determined
                // from the new icons.
                icons.Replace(data);
                // The count is read only once the sheets are done, and an empty category list
                // leaves the shop marked as not loaded.
                icons.LoadMissingSheets(Shop, nameof(AddressableScenesList.Tumbo), static () => Models.loadedModules.isTumboShopLoaded = Models.itemCategories.Count > 0);
            }, Shop).Optional())
        ];
    }
}
