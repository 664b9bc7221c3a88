/*
 * Turns the question's fields into a paragraph of fixed words and gaps, with a tray of answers and
 * decoys, and then checks or shows the solution. Build is a chain of iterators: each helper takes
 * a piece, yields it, and fills and lists it only when the caller asks for the next one. The
 * paragraph comes first, because the number of gaps decides whether there are a tray and decoys at
 * all. Checking looks only at the gaps, so words left in the tray don't count. Restarting and
 * showing the solution reuse the same pieces.
 */
using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>A paragraph with gaps, and a tray with the words that belong there and some that don't.</summary>
public sealed partial class CompleteParagraphBySentences : TemplateBase
{
    static SelectableSettingsData NewDefault => new() { fontSize = 51, spacing = 10, verticalSpacing = 10, verticalPadding = 10 };

    readonly List<SlotParagraphBlock> slots = [];
    readonly List<StaticParagraphBlock> staticWords = [];
    /// <summary>A word's place in this list is its id, and that of its gap.</summary>
    readonly List<DraggableParagraphBlock> fieldWords = [];
    readonly List<DraggableParagraphBlock> decoyWords = [];
    /// <summary>
    /// lines numbers the line breaks of one build. audioId is the clip behind the question's voice
    /// button, set whenever that button is placed.
    /// </summary>
    int lines, audioId;

    public SelectableTemplatesSettings templatesSettings = null!;
    public PieceFlow paragraph = null!;
    public PieceTray options = null!;
    public PictureFrame targetImage = null!;
    public Button audioBtn = null!;

    protected override float FadeIn => 0.1f;
    /// <summary>
    /// Answers first, then decoys. It is evaluated anew at each use, so it follows the lists as
    /// they fill.
    /// </summary>
    IEnumerable<DraggableParagraphBlock> Words => fieldWords.Concat(decoyWords);

    protected override IEnumerable<Wanted> Build()
    {
        // Ids are taken from the length of fieldWords, and the layout pairs gaps and words by
        // index, so the lists must start empty.
        slots.Clear();
        staticWords.Clear();
        fieldWords.Clear();
        decoyWords.Clear();
        lines = 0;
        targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0);
        foreach (var field in Question.Fields.Where(static field => field.QFType == QuizFieldsType.WordsGenerator))
            foreach (var wanted in BuildParagraph(field)) yield return wanted;
        // Where nothing is missing, there is nothing to choose from.
        options.Object.Active = slots.Count > 0;
        // The "or" belongs to the pattern, so the test for gaps applies to both field types:
        // without a gap, no decoy is built.
        foreach (var field in Question.Fields.Where(field => slots.Count > 0 && field.QFType is QuizFieldsType.Text or QuizFieldsType.DecoysGenerator))
            foreach (var wanted in BuildDecoys(field)) yield return wanted;
        // Can only be checked at the end, because the lists fill while the pieces are being
        // yielded. Line breaks are in neither list, so a paragraph of nothing else is refused too.
        if (slots.Count + staticWords.Count == 0) throw Unplayable("The paragraph is empty");
    }

    IEnumerable<Wanted> BuildParagraph(QuizFieldModel inField)
    {
        foreach (var run in WordGaps.Read(inField.textA, inField.audioData))
            foreach (var wanted in run.Kind switch
            {
                RunKind.NewLine => BuildNewLine(),
                RunKind.Answer => BuildAnswer(run.Text.Trim(), run.AudioId),
                _ => BuildFixedWords(run.Text),
            }) yield return wanted;
    }

    IEnumerable<Wanted> BuildFixedWords(string inRun)
    {
        foreach (var word in WordGaps.WordsOf(inRun))
        {
            var wanted = Take<StaticParagraphBlock>(BlockName.ParagraphStaticWord, paragraph.pieces);
            // The lines below run only when the caller resumes. If it stops here, the word is
            // neither filled nor listed.
            yield return wanted;
            wanted.Piece.BindData(word, Direction, Question.useMathExpressions);
            wanted.Piece.SetAutoSize(false);
            staticWords.Add(wanted.Piece);
        }
    }

    IEnumerable<Wanted> BuildNewLine()
    {
        var wanted = Take<EmptyLine>(BlockName.EmptyLine, paragraph.pieces);
        yield return wanted;
        // The number makes each break's text different: the first ends in 0, the second in 1.
        wanted.Piece.Initialize(EmptyLine.NewLineTag, $"{EmptyLine.NewLineTag} {lines++}", Vector2.One);
    }

    // The gap stands where the answer was written; the word itself waits in the tray.
    IEnumerable<Wanted> BuildAnswer(string inWord, int inAudioId)
    {
        // An answer of nothing but spaces is empty after trimming. It gets neither a word nor a
        // gap, which keeps both lists equally long.
        if (inWord.Length == 0) yield break;
        // Read before BuildWord adds the word, so the id equals its later index: the third answer
        // gets 2.
        var id = fieldWords.Count;
        foreach (var wanted in BuildWord(inWord, inAudioId, id, fieldWords)) yield return wanted;
        var gap = Take<SlotParagraphBlock>(BlockName.ParagraphStaticSlot, paragraph.pieces);
        yield return gap;
        gap.Piece.Initialize(inWord);
        gap.Piece.OnAttach += UpdateHolders;
        slots.Add(gap.Piece);
    }

    /// <summary>
    /// Decoys are built like answers, but share one fixed id instead of an index, and get no gap.
    /// </summary>
    IEnumerable<Wanted> BuildDecoys(QuizFieldModel inField) =>
        WordGaps.DecoysOf(inField).SelectMany(decoy => BuildWord(decoy.word, decoy.audioId, DraggableParagraphBlock.Decoy, decoyWords));

    IEnumerable<Wanted> BuildWord(string inWord, int inAudioId, int inId, List<DraggableParagraphBlock> inList)
    {
        var wanted = Take<DraggableParagraphBlock>(BlockName.ParagraphDraggableBlock, options.Options);
        yield return wanted;
        var word = wanted.Piece;
        word.Initialize(inWord, inAudioId, inId, Direction, Question.useMathExpressions);
        word.SetAutoSize();
        word.OnReturnToOptions += options.TakeBack;
        AddVoice(inAudioId, word.audioAnimations);
        inList.Add(word);
    }

    /// <summary>
    /// Runs when a gap reports an attached word, since that can change both the tray it left and
    /// the paragraph it joined.
    /// </summary>
    void UpdateHolders()
    {
        options.CloseUp();
        paragraph.UpdateLayout();
    }

    /// <summary>
    /// An empty list passes TrueForAll, so a paragraph without gaps counts as both correct and
    /// finished.
    /// </summary>
    public override bool GetResult() => slots.TrueForAll(static slot => slot.IsCorrect());
    public override bool IsFinished() => slots.TrueForAll(static slot => slot.IsConnected);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var word in Words) word.SetColor();
    }

    public override void ShowCorrectAnswer()
    {
        // The gaps are reset before the search, because FreeSlotFor passes over connected ones.
        foreach (var slot in slots) slot.ResetState();
        foreach (var word in fieldWords) word.SetCorrectAnswer(FreeSlotFor(word));
        // Decoys search after the answers, so that one with the same text as an answer can't claim
        // its gap first.
        foreach (var decoy in decoyWords)
        {
            decoy.Disconnect();
            decoy.SetCorrectAnswer(FreeSlotFor(decoy));
        }
    }

    /// <summary>
    /// Compares texts, not ids, so equal answers are interchangeable. If two gaps want the same
    /// word, the first is found until it is connected, then the second. Returns null if no free gap
    /// wants this text.
    /// </summary>
    SlotParagraphBlock? FreeSlotFor(DraggableParagraphBlock inWord) =>
        slots.Find(slot => !slot.IsConnected && slot.CorrectSentence == inWord.Content);

    public override void RestartTemplate()
    {
        // Words let go of their gaps before the gaps go back to their size and the tray is
        // shuffled. The paragraph is laid out last, with the final sizes.
        foreach (var word in Words) word.Disconnect();
        foreach (var slot in slots) slot.ResetSize();
        options.ShuffleAgain();
        paragraph.UpdateLayout();
    }

    public override void ResetTemplate()
    {
        base.ResetTemplate();
        templatesSettings.ResetPosition();
    }
}
