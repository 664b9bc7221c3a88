namespace Norvel.Data;

/// <summary>One text of the program's own screens.</summary>
public sealed class Content
{
    public string textId = "", text = "";
    /// <summary>The font size that the text was written for; 0 if unknown.</summary>
    public int textSize;

    public Content() { }
    public Content(string inTextId, string inText, int inTextSize) => (textId, text, textSize) = (inTextId, inText, inTextSize);
}

/// <summary>The texts of the program's own screens in one language.</summary>
public sealed class LanguageContent
{
    Dictionary<string, string>? contentMap;

    /// <summary>1 is Arabic, the only language that is read from the right.</summary>
    public int languageId;
    public string languageName = "", languageLayout = "";
    public List<Content> content = [];

    public LanguageContent() { }
    public LanguageContent(int inId, string inName, string inLayout, List<Content> inContent) =>
        (languageId, languageName, languageLayout, content) = (inId, inName, inLayout, inContent);

    /// <summary>The texts by id, built at the first access. If two have the same id, the first one is used.</summary>
    public IReadOnlyDictionary<string, string> ContentMap
    {
        get
        {
            if (contentMap != null) return contentMap;
            contentMap = [];
            foreach (var entry in content)
                if (!contentMap.TryAdd(entry.textId, entry.text)) GameHost.Current.Log.Error($"The language file holds the text \"{entry.textId}\" twice");
            return contentMap;
        }
    }

    public string ToJson() => Json.Write(this);
}
