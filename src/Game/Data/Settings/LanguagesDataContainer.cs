namespace Norvel.Data;

/// <summary>The table that every text of the program's own screens comes from.</summary>
public sealed class LanguagesDataContainer
{
    LanguageContent? data;

    public LanguagesDataContainer() { }
    /// <param name="inData">What it holds until the language file arrives.</param>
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
        // Numbers and people's own texts keep their letters, but may read from the other side now.
        GameHost.Current.Display.RedrawAll();
    }

    /// <summary>The intro runs before this table is there: its button takes the text that was kept at the last start.</summary>
    public void SetUpSkipIntroText()
    {
        if (Find("SkipIntroText") is { Length: > 0 } text) GameHost.Current.Settings.Set(new PlayerPrefKeys().skipTextKey, text);
    }
}
