using System.Text.Json;

namespace Norvel.Presentation;

/// <summary>The texts that are delivered with the program. On the game's own screens, a downloaded language file replaces them.</summary>
public static class BuiltInTexts
{
    /// <summary>Returns the id that the back-end uses for a language, and the language's name.</summary>
    /// <param name="inIsoCode">"ar", "fr" or "en".</param>
    public static (int Id, string Name) LanguageOf(string inIsoCode) => inIsoCode switch { "fr" => (2, "Français"), "en" => (3, "English"), _ => (1, "العربية") };

    /// <param name="inIsoCode">"ar", "fr" or "en".</param>
    public static LanguageContent Read(string inIsoCode)
    {
        var (id, name) = LanguageOf(inIsoCode);
        var content = new List<Content>();
        var folder = Path.Combine(AppContext.BaseDirectory, "assets", "texts");
        var options = new JsonDocumentOptions { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };
        foreach (var file in Directory.Exists(folder) ? Directory.GetFiles(folder, "*.json") : [])
        {
            try
            {
                using var texts = JsonDocument.Parse(File.ReadAllBytes(file), options);
                foreach (var text in texts.RootElement.EnumerateObject())
                    if (text.Value.TryGetProperty(id == 1 ? "ar" : inIsoCode, out var words))
                        content.Add(new Content(text.Name, words.GetString() ?? "", text.Value.TryGetProperty("size", out var size) ? size.GetInt32() : 0));
            }
            catch (Exception error) when (error is JsonException or IOException or InvalidOperationException)
            {
                GameHost.Current.Log.Error($"The texts in {Path.GetFileName(file)} can't be read: {error.Message}");
            }
        }
        return new LanguageContent(id, name, id == 1 ? "RTL" : "LTR", content);
    }
}
