using Norvel.Engine;

namespace Norvel.Presentation;

public static class PresentationAssets
{
    public static void Register(AssetCatalogue inAssets)
    {
        // One table for the whole run: every scene asks for it, and a language file that was fetched stays in it.
        LanguagesDataContainer? texts = null;
        inAssets.AddTable("DataContainer", () => texts ??= new LanguagesDataContainer(BuiltInTexts.Read(ChosenLanguage())));
    }

    static string ChosenLanguage() =>
        App.Application.GetPlayerModel() is { } store ? GameHost.Current.Settings.Get(store.playerPrefKeys.languageSettingsKey, "ar") : "ar";
}
