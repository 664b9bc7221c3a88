/*
 * Runs an exercise in which pupils drag phrases up and down within one column. The list of blocks
 * keeps the order of the fields, while the sibling indexes under the holder give the order on
 * screen, which shuffling, dragging and the solution change. Changes made by code after the first
 * layout go through Reorder, which ends any drag, rearranges the list and renumbers the phrases.
 * During a drag, Take, Number and Drop show, move and hide the hole.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

/// <summary>Pupils put phrases in order, from top to bottom.</summary>
public sealed class SortingPhrasesTemplate : TemplateBase
{
    const float Width = 1230, Wide = 1327, Least = 54, Closest = 8, Apart = 23, SmallestFont = 26, LargestFont = 70, FontLess = 4, HandSeconds = 1.35f, TextPart = 0.66f;
    /// <summary>If there are more phrases than this, they are slightly wider.</summary>
    const int MostNarrow = 5;

    readonly LayoutSettings<SelectableSettingsData> layout;
    readonly List<PhraseBlock> blocks = [];
    Box hole = null!;
    ReorderList list = null!;
    /// <summary>The phrase that was the first one before the tutorial.</summary>
    SceneObject top = null!;

    public ColumnGroup phrasesHolder = null!;

    /// <summary>
    /// Both sliders run the whole of Arrange, because the font size is also limited by the height
    /// of a phrase.
    /// </summary>
    public SortingPhrasesTemplate() => layout = new LayoutSettings<SelectableSettingsData>(SelectableSettingsData.Default)
        .Slider("SettingHeight", 0, 300, static (ref v) => ref v.height, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, Arrange);

    public override LayoutSettings Layout => layout;

    public static SortingPhrasesTemplate Build(Builder inParent)
    {
        var template = inParent.Template<SortingPhrasesTemplate>();
        var area = template.Area.Inside();
        template.hole = area.Box("Hole", new SKColor(0xFFE6DAC3), 28).Untouchable().Hidden();
        template.phrasesHolder = area.Column("Phrases", inAlignment: Anchor.Center).Fill();
        template.list = template.phrasesHolder.Reorderable();
        template.list.StaysInLine = true;
        template.list.OnTaken += template.Take;
        template.list.OnReordered += _ => template.Number();
        template.list.OnDropped += template.Drop;
        return template;
    }

    static IEnumerable<QuizFieldModel> PhrasesOf(QuestionModel inQuestion) => inQuestion.GetFieldsByType(QuizFieldsType.Text).Where(static field => field.SaysA);

    /// <summary>Returns what is missing. Equal phrases count only once, because they would always stand in the right order.</summary>
    public static string? Missing(QuestionModel inQuestion) =>
        PhrasesOf(inQuestion).DistinctBy(static field => field.SignA).Count() < 2 ? "Write at least two different phrases to sort." : null;

    protected override void Build()
    {
        foreach (var field in PhrasesOf(Question))
        {
            var block = Take<PhraseBlock>(BlockName.PhraseBlock, phrasesHolder);
            block.BindData(field, Question.IsMath, blocks);
            AddVoice(field.textAVocal, block.audioAnimations);
            blocks.Add(block);
        }
    }

    public override void GenerateCompleted()
    {
        Mix();
        Arrange();
    }

    /// <summary>Shuffles the phrases, but never into the right order.</summary>
    void Mix()
    {
        phrasesHolder.Rect.ShuffleSiblingIndexes();
        // If the shuffle happens to give the right order, the first phrase goes to the end: 1, 2,
        // 3 becomes 2, 3, 1. A single phrase stays where it is.
        if (GetResult()) phrasesHolder.Object.Children[0].SiblingIndex = blocks.Count - 1;
    }

    void Arrange()
    {
        var room = Area.Rect.Size.Y;
        // The upper limit is the height at which all phrases fit with the closest gaps: with a
        // room of 600 and 8 phrases, 608 / 8 - 8 = 68. It never falls below Least, because Clamp
        // throws if its minimum exceeds its maximum.
        var height = Math.Clamp(layout.Values.height, Least, MathF.Max(Least, (room + Closest) / blocks.Count - Closest));
        foreach (var block in blocks)
        {
            // At a height of 68 the text may be 44.88 high, so a font setting of 50, less 4, is
            // cut from 46 to 44.88.
            block.valueTxt.SetFontSize(Math.Clamp(MathF.Min(layout.Values.fontSize - FontLess, height * TextPart), SmallestFont, LargestFont));
            block.Resize(new Vector2(blocks.Count > MostNarrow ? Wide : Width, height));
        }
        // The height left over is shared among the gaps: (600 - 8 * 68) / 7 = 8. A single phrase
        // has no gap, and the division would be by zero.
        phrasesHolder.Spacing = blocks.Count == 1 ? 0 : Math.Clamp((room - blocks.Count * height) / (blocks.Count - 1), 0, Apart);
        phrasesHolder.Layout();
        Number();
    }

    /// <summary>Updates the numbers of all phrases, and moves the hole to where the held phrase would land.</summary>
    void Number()
    {
        foreach (var block in blocks) block.SetBlockOrder();
        // The hole only matters during a drag, so without a held phrase the work ends with the
        // numbers.
        if (list.Dragged is not { } held) return;
        var size = held.Rect.Size;
        var step = size.Y + phrasesHolder.Spacing;
        // The offset counts steps from the middle of the column, upwards: of five phrases, index 0
        // lies 2 steps above the centre, index 2 on it and index 4 2 steps below.
        hole.Size(size.X, size.Y).At(Anchor.Center, 0, ((blocks.Count - 1) / 2f - held.Object.SiblingIndex) * step);
    }

    void Take(ReorderItem inItem)
    {
        inItem.Get<PhraseBlock>()!.Take();
        hole.Object.Active = true;
        Number();
    }

    void Drop(ReorderItem inItem)
    {
        hole.Object.Active = false;
        inItem.Get<PhraseBlock>()!.EndDrag();
    }

    public override bool GetResult() => blocks.TrueForAll(static block => block.IsCorrect());
    /// <summary>The phrases always stand in some order, so the answer is always complete.</summary>
    public override bool IsFinished() => true;

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var block in blocks) block.SetColor();
    }

    public override void ShowCorrectAnswer()
    {
        Reorder(() =>
        {
            foreach (var block in blocks) block.Object.SiblingIndex = block.Index;
        });
        foreach (var block in blocks) block.SetColor();
    }

    public override void RestartTemplate() => Reorder(Mix);

    void Reorder(Action inChange)
    {
        // Drags end before the list changes, so that no phrase is still held while its place is
        // reassigned.
        foreach (var block in blocks) block.EndDrag();
        list.Rearrange(inChange);
        Number();
    }

    /// <summary>
    /// Needs ShowHow to have set top. The tutorial only swaps the first two phrases, so putting top
    /// first again restores the whole order.
    /// </summary>
    protected override void ClearAnswer() => Reorder(() => top.SiblingIndex = 0);

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        // Build only appends, so blocks left here would be counted and judged with the next
        // question.
        blocks.Clear();
    }

    /// <summary>Moves the second phrase to the top, again and again.</summary>
    protected override List<HandPosition> ShowHow()
    {
        if (blocks.Count < 2) return [];
        top = phrasesHolder.Object.Children[0];
        var (upper, lower) = (top.Rect.Position, phrasesHolder.Object.Children[1].Rect.Position);
        // Looked up anew at each call, because every round of the tutorial leaves a different
        // phrase in second place.
        PhraseBlock Second() => phrasesHolder.Object.Children[1].Get<PhraseBlock>()!;
        return [new HandPosition(lower), new HandPosition(upper, () => Reorder(() => Second().Object.SiblingIndex = 0), () => Second().TravelTo(upper, HandSeconds))];
    }
}
