using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A text with gaps, and a tray with the words that belong there and some that don't. A kind of this sort says where text, tray and pictures stand.</summary>
public abstract class ParagraphTemplate : GapTemplate
{
    const float SmallestFont = 26, VoiceRoom = 96;

    GapText text = null!;
    int audioId;
    float fontSize;

    public PieceFlow paragraph = null!;
    public Button audioBtn = null!;

    protected override float FadeIn => 0.1f;

    /// <summary>For the layout: the text and its voice, in the same place.</summary>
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

    // The gap stands where the answer was written; the word itself waits in the tray.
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

    /// <summary>Words speak for themselves: the button is for the voice that reads the text.</summary>
    /// <returns>The room that it takes from the text.</returns>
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

    /// <summary>Gaps grow with their words: the text must fit then, too.</summary>
    protected void FitParagraph(float inSpacing, float inVerticalSpacing)
    {
        foreach (var (slot, word) in slots.Zip(pieces)) slot.Resize(Vector2.Max(slot.defaultSlotSize, word.Rect.Size));
        paragraph.Spread(inSpacing, inVerticalSpacing);
        paragraph.Fit(SmallestFont / fontSize);
        ArrangePlaces();
    }

    /// <summary>Each gap is as wide as its word, and an empty one as wide as all empty ones.</summary>
    protected override void ArrangePlaces()
    {
        foreach (var slot in slots) slot.UpdateSize();
        paragraph.UpdateLayout();
    }
}
