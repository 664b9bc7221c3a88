using System.Numerics;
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
    readonly List<StaticParagraphBlock> staticWords = [];
    int lines, audioId;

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
        staticWords.Clear();
        lines = 0;
        targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0);
        foreach (var field in Question.GetFieldsByType(QuizFieldsType.WordsGenerator)) BuildParagraph(field);
        // Where nothing is missing, there is nothing to choose from.
        options.Object.Active = slots.Count > 0;
        if (slots.Count > 0)
            foreach (var field in Question.Fields.Where(static field => field.QFType is QuizFieldsType.Text or QuizFieldsType.DecoysGenerator))
                foreach (var (word, audio) in WordGaps.DecoysOf(field)) BuildWord(word, audio, DraggableParagraphBlock.Decoy, decoyWords);
        if (slots.Count + staticWords.Count == 0) throw Unplayable("The paragraph is empty");
    }

    void BuildParagraph(QuizFieldModel inField)
    {
        foreach (var run in WordGaps.Read(inField.textA, inField.audioData))
        {
            if (run.Kind == RunKind.NewLine) Take<EmptyLine>(BlockName.EmptyLine, paragraph.pieces).Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {lines++}", Vector2.One);
            else if (run.Kind == RunKind.Answer) BuildAnswer(run.Text.Trim(), run.AudioId);
            else
                foreach (var word in WordGaps.WordsOf(run.Text)) BuildFixedWord(word);
        }
    }

    void BuildFixedWord(string inWord)
    {
        var word = Take<StaticParagraphBlock>(BlockName.ParagraphStaticWord, paragraph.pieces);
        word.BindData(inWord, Direction, Question.useMathExpressions);
        word.SetAutoSize(false);
        staticWords.Add(word);
    }

    // The gap stands where the answer was written; the word itself waits in the tray.
    void BuildAnswer(string inWord, int inAudioId)
    {
        if (inWord.Length == 0) return;
        var id = fieldWords.Count;
        BuildWord(inWord, inAudioId, id, fieldWords);
        var gap = Take<SlotParagraphBlock>(BlockName.ParagraphStaticSlot, paragraph.pieces);
        gap.Initialize(inWord);
        Add(gap);
    }

    void BuildWord(string inWord, int inAudioId, int inId, List<DraggableParagraphBlock> inList)
    {
        var word = Take<DraggableParagraphBlock>(BlockName.ParagraphDraggableBlock, options.Options);
        word.Initialize(inWord, inAudioId, inId, Direction, Question.useMathExpressions);
        word.SetAutoSize();
        word.OnReturnToOptions += options.TakeBack;
        AddVoice(inAudioId, word.audioAnimations);
        inList.Add(word);
    }

    protected override void ArrangeGaps() => paragraph.UpdateLayout();
}
