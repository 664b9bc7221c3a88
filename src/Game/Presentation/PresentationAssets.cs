namespace Norvel.Presentation;

public static class PresentationAssets
{
    /// <summary>One text table for the whole run: every scene asks for it, and a language file that was fetched stays in it.</summary>
    public static void Register(AssetCatalogue inAssets)
    {
        LanguagesDataContainer? texts = null;
        inAssets.AddTable("DataContainer", () => texts ??= new LanguagesDataContainer(LanguageFile.ReadLast()));
    }
}
