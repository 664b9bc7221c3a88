using System.Text.Json;

namespace Norvel.Backend.Play;

/// <summary>The properties of exercise kinds that the back-end needs, from the same file that the game reads.</summary>
static class Kinds
{
    /// <summary>The ids of the kinds that show an exam paper. The texts of their fields are document addresses.</summary>
    public static readonly HashSet<int> Papers;
    /// <summary>The ids of kinds without right or wrong answers, such as texts to read and exam papers, as an SQL list. They give no stars.</summary>
    public static readonly string Pages;
    /// <summary>The names by which the game knows the kinds, by their ids.</summary>
    public static readonly Dictionary<int, string> References;
    /// <summary>The highest number of fields in a question of each kind, and within a field that holds others. Older ids of a kind have no entry.</summary>
    static readonly Dictionary<int, int> most, mostInside;

    static Kinds()
    {
        using var stream = typeof(Kinds).Assembly.GetManifestResourceStream("templates.json")!;
        using var file = JsonDocument.Parse(stream);
        var templates = file.RootElement.GetProperty("templates").EnumerateArray().ToList();
        References = templates.ToDictionary(static template => Id(template.GetProperty("model")), static template => template.GetProperty("reference").GetString()!);
        var kinds = templates.ConvertAll(static template => template.GetProperty("model"));
        Papers = [.. kinds.Where(static kind => kind.TryGetProperty("tile", out var tile) && tile.ValueEquals("Exam")).Select(Id)];
        Pages = string.Join(", ", kinds.Where(static kind => kind.TryGetProperty("verificationType", out var judge) && judge.GetInt32() == 2).Select(Id).Concat(Papers));
        most = Bounds("fieldsBoundaries");
        mostInside = Bounds("childrenFieldsBoundaries");

        Dictionary<int, int> Bounds(string inKey) => kinds.Where(kind => kind.TryGetProperty(inKey, out _)).ToDictionary(Id, kind => kind.GetProperty(inKey).GetProperty("y").GetInt32());
    }

    public static int Most(int inKind, bool inIsInside) => (inIsInside ? mostInside : most).GetValueOrDefault(inKind, int.MaxValue);

    static int Id(JsonElement inKind) => inKind.GetProperty("id").GetInt32();
}
