using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises with gaps in a text and a tray with words, some of which belong in no gap. A subclass places text, tray and pictures.
/// </summary>
public abstract class ParagraphTemplate : GapTemplate
{
    const float SmallestFont = 26, VoiceRoom = 96;

    GapText text = null!;
    int audioId;
    float fontSize;

    public PieceFlow paragraph = null!;
    public Button audioBtn = null!;

    protected override float FadeIn => 0.1f;

    /// <summary>Adds the text and its voice button to the layout, both in the same container.</summary>
    protected void AddParagraph(Builder inInside)
    {
        paragraph = PieceFlow.Build(inInside, "Paragraph");
        paragraph.hasTicks = true;
        text = new GapText(this, paragraph);
        audioBtn = inInside.Voice("Question voice");
        audioAnimations = audioBtn.Get<AudioAnimation>();
    }

    public static string? Missing(QuestionModel inQuestion) => GapText.Missing(inQuestion, TypedText.CanBeSeen);

    protected override void Build()
    {
        text.Clear();
        foreach (var field in Question.GetFieldsByType(QuizFieldsType.WordsGenerator)) text.Add(field, run => BuildAnswer(run.Text.Trim(), run.AudioId));
        foreach (var field in Question.Fields.Where(static field => field.QFType is QuizFieldsType.Text or QuizFieldsType.DecoysGenerator))
            foreach (var (word, audio) in WordGaps.DecoysOf(field)) BuildDecoy(word, audio);
    }

    // Creates a gap where the answer stands in the text, and puts the answer into the tray.
    void BuildAnswer(string inWord, int inAudioId)
    {
        if (!TypedText.CanBeSeen(inWord)) return;
        BuildWord(inWord, inAudioId, pieces.Count);
        var gap = Take<SlotParagraphBlock>(BlockName.ParagraphStaticSlot, paragraph.pieces);
        gap.Initialize(inWord);
        Add(gap);
    }

    protected virtual void BuildDecoy(string inWord, int inAudioId) => BuildWord(inWord, inAudioId, DraggableParagraphBlock.Decoy);

    void BuildWord(string inWord, int inAudioId, int inId)
    {
        var word = Take<DraggableParagraphBlock>(BlockName.ParagraphDraggableBlock, options.Options);
        word.Initialize(inWord, inAudioId, inId, paragraph.pieces.layout, Question.IsMath);
        word.SetAutoSize();
        AddVoice(inAudioId, word.audioAnimations);
        Add(word);
    }

    /// <summary>Places the button for the voice that reads the text. Single words speak when they are tapped.</summary>
    /// <returns>The width that the button takes from the text.</returns>
    protected float PlaceVoice(Reading inReading)
    {
        var field = Question.GetFieldByType(QuizFieldsType.WordsGenerator);
        audioId = WordGaps.ReaderOf(WordGaps.ReadWords(field?.textA, field?.audioData, inIsList: false), inWordsSpeak: true)?.AudioId ?? 0;
        audioBtn.Object.Active = audioId > 0;
        audioBtn.ClearClicks();
        audioBtn.OnClick += () => PlayAudio(audioId);
        audioBtn.TurnVoice(inReading);
        audioBtn.At(inReading, Anchor.UpperLeft, -12);
        return audioBtn.Object.Active ? VoiceRoom : 0;
    }

    protected void SetFontSize(float inSize)
    {
        fontSize = MathF.Max(inSize, SmallestFont);
        foreach (var word in pieces) word.UpdateFontSize(fontSize);
        text.SetFontSize(fontSize);
    }

    /// <summary>Fits the text with all gaps as wide as their words, so that the filled text fits, too.</summary>
    /// <returns>The number of rows that the filled text needs.</returns>
    protected int FitParagraph(float inSpacing, float inVerticalSpacing)
    {
        foreach (var (slot, word) in slots.Zip(pieces)) slot.Resize(Vector2.Max(slot.defaultSlotSize, word.Rect.Size));
        paragraph.Spread(inSpacing, inVerticalSpacing);
        paragraph.Fit(SmallestFont / fontSize);
        var lines = paragraph.pieces.LineCount;
        ArrangePlaces();
        return lines;
    }

    /// <summary>Gives each gap the width of its word. All empty gaps have the same width.</summary>
    protected override void ArrangePlaces()
    {
        foreach (var slot in slots) slot.UpdateSize();
        paragraph.UpdateLayout();
    }
}
