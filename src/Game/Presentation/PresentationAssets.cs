namespace Norvel.Presentation;

public static class PresentationAssets
{
    /// <summary>Every scene requests the text table, but there is only one, so that a downloaded language file stays in it.</summary>
    public static void Register(AssetCatalogue inAssets)
    {
        LanguagesDataContainer? texts = null;
        inAssets.AddTable("DataContainer", () => texts ??= new LanguagesDataContainer(LanguageFile.ReadLast()));
    }
}
