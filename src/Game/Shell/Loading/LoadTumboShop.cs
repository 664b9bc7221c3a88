using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Loading;

/// <summary>What the pet can wear.</summary>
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
            // Optional: the shop itself says what is missing.
            new LoadingCommand<TumboItemCategoryModel>(ApiList.TumboItemsCategory(id), static (List<TumboItemCategoryModel> list) => Models.itemCategories = list, Shop).Optional(),
            new LoadingCommand<IconData>(ApiList.TumboItemsIcons(id), (IconData data) =>
            {
                var icons = Models.tumboItemsIconsHolder;
                icons.Replace(data);
                icons.LoadMissingSheets(Shop, nameof(AddressableScenesList.Tumbo), static () => Models.loadedModules.isTumboShopLoaded = Models.itemCategories.Count > 0);
            }, Shop).Optional())
        ];
    }
}
