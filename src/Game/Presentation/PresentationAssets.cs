namespace Norvel.Presentation;

public static class PresentationAssets
{
    /// <summary>Every scene loads the text table. All get the same object, because downloaded texts are stored in it.</summary>
    public static void Register(AssetCatalogue inAssets)
    {
        LanguagesDataContainer? texts = null;
        inAssets.AddTable("DataContainer", () => texts ??= new LanguagesDataContainer(LanguageFile.ReadLast()));
    }
}
