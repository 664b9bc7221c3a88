using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Templates;

namespace Norvel.Exercises;

/// <summary>Everything that exercises are made of, by name. A new kind of exercise is one line here, and one for each new kind of piece.</summary>
static class ExerciseAssets
{
    /// <summary>By the references in "templates.json".</summary>
    static readonly Dictionary<string, Func<Builder, TemplateBase>> Templates = new()
    {
        [nameof(SelectPhrasesTemplate)] = SelectPhrasesTemplate.Build,
        [nameof(CompleteParagraphBySentences)] = CompleteParagraphBySentences.Build,
    };

    static readonly Dictionary<BlockName, Func<Builder, BlockBase>> Pieces = new()
    {
        [BlockName.SelectablePhrase] = SelectablePhraseBlock.Build,
        [BlockName.DynamicSelectablePhrase] = SelectablePhraseBlock.Build,
        [BlockName.SelectableImage] = SelectableImageBlock.Build,
        [BlockName.SelectableNumber] = SelectableNumberBlock.Build,
        [BlockName.SelectableWord] = SelectableWordBlock.Build,
        [BlockName.SelectableAudioBlock] = SelectableAudioBlock.Build,
        [BlockName.CurvedLine] = CurvedLineRenderer.Build,
        [BlockName.ParagraphStaticWord] = StaticParagraphBlock.Build,
        [BlockName.ParagraphStaticSlot] = SlotParagraphBlock.Build,
        [BlockName.ParagraphDraggableBlock] = DraggableParagraphBlock.Build,
        [BlockName.TextImage] = TextImageBlock.Build,
        [BlockName.EmptyLine] = EmptyLine.Build,
        [BlockName.CharacterInputBlock] = CharacterInputBlock.Build,
        [BlockName.EmptyCharacterBlock] = EmptyCharacterBlock.Build,
    };

    public static string KeyOf(BlockName inName) => "Piece " + inName;

    public static void Register(AssetCatalogue inAssets)
    {
        foreach (var (reference, layout) in Templates) inAssets.AddPrefab(reference, layout);
        foreach (var (name, layout) in Pieces) inAssets.AddPrefab(KeyOf(name), layout);
    }
}
