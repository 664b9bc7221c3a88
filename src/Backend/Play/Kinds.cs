using System.Text.Json;

namespace Norvel.Backend.Play;

/// <summary>What counts here of the exercise kinds; the game reads the same list.</summary>
static class Kinds
{
    /// <summary>The ids of those that nobody judges, such as texts to read and exam papers: they give no stars.</summary>
    public static readonly string Pages = ReadPages();

    static string ReadPages()
    {
        using var stream = typeof(Kinds).Assembly.GetManifestResourceStream("templates.json")!;
        using var file = JsonDocument.Parse(stream);
        return string.Join(", ", file.RootElement.GetProperty("templates").EnumerateArray().Select(static kind => kind.GetProperty("model"))
            .Where(static kind => (kind.TryGetProperty("verificationType", out var judge) && judge.GetInt32() == 2)
                || (kind.TryGetProperty("tile", out var tile) && tile.ValueEquals("Exam")))
            .Select(static kind => kind.GetProperty("id").GetInt32()));
    }
}
