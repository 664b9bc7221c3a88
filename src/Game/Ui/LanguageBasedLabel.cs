namespace Norvel.Ui;

/// <summary>A label for exercises in one language.</summary>
public readonly record struct LanguageBasedLabel(ContentLanguage language, string label);

public static class LanguageBasedLabels
{
    /// <summary>Returns the first label in this language; empty if there is none.</summary>
    public static string LabelFor(this IEnumerable<LanguageBasedLabel> inLabels, ContentLanguage inLanguage) =>
        inLabels.FirstOrDefault(entry => entry.language == inLanguage).label ?? "";
}
