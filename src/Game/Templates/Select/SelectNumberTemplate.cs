/*
 * Shows the numbers of a question in a grid and lets pupils choose several. Build creates a piece
 * for each phrase field, and GenerateCompleted spreads them over the area. There are no sliders,
 * so the distances are fixed.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils choose one or more numbers.</summary>
public sealed class SelectNumberTemplate : ChoiceTemplate<SelectableNumberBlock>
{
    static readonly Vector2 apart = new(55, 43);

    public CustomGridLayout optionsHolder = null!;

    public static SelectNumberTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SelectNumberTemplate>();
        template.optionsHolder = template.Area.Inside().Add<CustomGridLayout>("Numbers").Fill();
        return template;
    }

    protected override bool AsksForSeveral => true;

    public static string? Missing(QuestionModel inQuestion) => MissingAmong(PhrasesOf(inQuestion));

    // Creates the options. The last field is shown first.
    protected override void Build()
    {
        // Each new piece moves to the front, which pushes the earlier ones back: 1, 2, 3 stand as
        // 3, 2, 1.
        foreach (var field in PhrasesOf(Question)) Offer(BlockName.SelectableNumber, optionsHolder, field).Object.SiblingIndex = 0;
    }

    public override void GenerateCompleted()
    {
        // The direction is set before the rows are fitted, so that they are laid out with it.
        optionsHolder.layout = Direction;
        optionsHolder.FitRows(Area.Rect.Size, apart);
    }
}
