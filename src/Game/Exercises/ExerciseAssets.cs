using Norvel.Engine;

namespace Norvel.Exercises;

/// <summary>Everything that exercises are made of, by name. A new kind of exercise is one line here, and one for each new kind of piece.</summary>
static class ExerciseAssets
{
    /// <summary>By the references in "templates.json".</summary>
    static readonly Dictionary<string, Func<Builder, TemplateBase>> Templates = [];

    static readonly Dictionary<BlockName, Func<Builder, BlockBase>> Pieces = [];

    public static string KeyOf(BlockName inName) => "Piece " + inName;

    public static void Register(AssetCatalogue inAssets)
    {
        foreach (var (reference, layout) in Templates) inAssets.AddPrefab(reference, layout);
        foreach (var (name, layout) in Pieces) inAssets.AddPrefab(KeyOf(name), layout);
    }
}
