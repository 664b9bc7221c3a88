using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>A paragraph with gaps, and a tray with the words that belong there and some that don't.</summary>
public sealed partial class CompleteParagraphBySentences : GapTemplate
{
    readonly LayoutSettings<SelectableSettingsData> layout;
    GapText text = null!;
    int audioId;

    public PieceFlow paragraph = null!;
    public PictureFrame targetImage = null!;
    public Button audioBtn = null!;

    public CompleteParagraphBySentences() => layout = new LayoutSettings<SelectableSettingsData>(new() { fontSize = 51, spacing = 10, verticalSpacing = 10, verticalPadding = 10 })
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.fontSize, UpdateFonts)
        .Slider("SettingSpacing", 0, 100, static (ref v) => ref v.spacing, UpdateSpacing)
        .Slider("SettingVerticalSpacing", 0, 100, static (ref v) => ref v.verticalSpacing, UpdateSpacing)
        .Toggle("SettingMoved", static (ref v) => ref v.isActive, UpdatePadding)
        .Slider("SettingVerticalPadding", -200, 300, static (ref v) => ref v.verticalPadding, UpdatePadding);

    public override LayoutSettings Layout => layout;
    protected override float FadeIn => 0.1f;

    protected override void Build()
    {
        text.Clear();
        targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0);
        foreach (var field in Question.GetFieldsByType(QuizFieldsType.WordsGenerator)) text.Add(field, run => BuildAnswer(run.Text.Trim(), run.AudioId));
        // Where nothing is missing, there is nothing to choose from.
        options.Object.Active = slots.Count > 0;
        if (slots.Count > 0)
            foreach (var field in Question.Fields.Where(static field => field.QFType is QuizFieldsType.Text or QuizFieldsType.DecoysGenerator))
                foreach (var (word, audio) in WordGaps.DecoysOf(field)) BuildWord(word, audio, DraggableParagraphBlock.Decoy);
        if (slots.Count == 0 && !text.HasWords) throw Unplayable("The paragraph is empty");
    }

    // The gap stands where the answer was written; the word itself waits in the tray.
    void BuildAnswer(string inWord, int inAudioId)
    {
        if (inWord.Length == 0) return;
        BuildWord(inWord, inAudioId, pieces.Count);
        var gap = Take<SlotParagraphBlock>(BlockName.ParagraphStaticSlot, paragraph.pieces);
        gap.Initialize(inWord);
        Add(gap);
    }

    void BuildWord(string inWord, int inAudioId, int inId)
    {
        var word = Take<DraggableParagraphBlock>(BlockName.ParagraphDraggableBlock, options.Options);
        word.Initialize(inWord, inAudioId, inId, Direction, Question.useMathExpressions);
        word.SetAutoSize();
        AddVoice(inAudioId, word.audioAnimations);
        Add(word);
    }

    protected override void ArrangePlaces() => paragraph.UpdateLayout();
}
