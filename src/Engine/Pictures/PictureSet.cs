using System.Text.Json;

namespace Norvel.Engine;

/// <summary>
/// A JSON file of small drawings by name. Each entry of "icons" has the inner part of its SVG
/// as "body". The file is read when the first drawing is requested.
/// </summary>
sealed class PictureSet(string inFile)
{
    readonly Lazy<Dictionary<string, string>> drawings = new(() => Read(inFile));

    /// <summary>Returns the complete SVG text, or null when the set doesn't have this drawing.</summary>
    public string? Find(string inName) => drawings.Value.GetValueOrDefault(inName);

    static Dictionary<string, string> Read(string inFile)
    {
        var found = new Dictionary<string, string>();
        if (!File.Exists(inFile)) return found;
        using var json = JsonDocument.Parse(File.ReadAllBytes(inFile));
        var (width, height) = SizeOf(json.RootElement, 16, 16);
        foreach (var icon in json.RootElement.GetProperty("icons").EnumerateObject())
        {
            var (ownWidth, ownHeight) = SizeOf(icon.Value, width, height);
            found[icon.Name] = $"<svg viewBox=\"0 0 {ownWidth} {ownHeight}\">{icon.Value.GetProperty("body").GetString()}</svg>";
        }
        return found;
    }

    static (int, int) SizeOf(JsonElement inOwner, int inWidth, int inHeight) => (
        inOwner.TryGetProperty("width", out var width) ? width.GetInt32() : inWidth,
        inOwner.TryGetProperty("height", out var height) ? height.GetInt32() : inHeight);
}
