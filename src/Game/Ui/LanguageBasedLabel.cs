namespace Norvel.Ui;

/// <summary>What something is called in exercises of one language.</summary>
public readonly record struct LanguageBasedLabel(ContentLanguage language, string label);

public static class LanguageBasedLabels
{
    /// <summary>The first label of that language; empty when there is none.</summary>
    public static string LabelFor(this IEnumerable<LanguageBasedLabel> inLabels, ContentLanguage inLanguage) =>
        inLabels.FirstOrDefault(entry => entry.language == inLanguage).label ?? "";
}
