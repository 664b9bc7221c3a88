namespace Norvel.Data;

/// <summary>The table with all texts of the program's own screens.</summary>
public sealed class LanguagesDataContainer
{
    LanguageContent? data;

    public LanguagesDataContainer() { }
    /// <param name="inData">The texts to use until the language file has arrived.</param>
    public LanguagesDataContainer(LanguageContent inData) => data = inData;

    LanguageContent Data => data ?? throw new InvalidOperationException("languages data is null or empty !");

    public int CurrentLanguageId => Data.languageId;
    /// <summary>The direction of texts and screens, which follows the language.</summary>
    public LayoutType Layout => CurrentLanguageId == 1 ? LayoutType.RTL : LayoutType.LTR;

    public string GetTextById(string inTextId) =>
        Find(inTextId) ?? throw new KeyNotFoundException($"language text with id = {inTextId} was not found");

    public string? Find(string inTextId) => Data.ContentMap.GetValueOrDefault(inTextId);

    public void SetData(LanguageContent inData)
    {
        data = inData;
        SetUpSkipIntroText();
        // The reading direction may have changed. Then texts that aren't translated, such as numbers and typed texts, must be redrawn, too.
        GameHost.Current.Display.RedrawAll();
    }

    /// <summary>Stores the text of the intro's button in the settings. The intro reads it there, because it begins before this table is loaded.</summary>
    public void SetUpSkipIntroText()
    {
        if (Find("SkipIntroText") is { Length: > 0 } text) GameHost.Current.Settings.Set(new PlayerPrefKeys().skipTextKey, text);
    }
}
