/*
 * Runs a task in two phases, which isLastPhase tells apart. Build turns parent fields into the
 * pieces of the sentence and child fields into corrections. Selecting a piece runs OnSelectBlock,
 * which stores it for the current phase and calls Glide, because a chosen piece needs more room.
 * NextPhase keeps the chosen part and shows only the corrections that belong to it. Restore leads
 * back to the first phase and must run before a new start or before the solution is shown.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A sentence with a mistake. Pupils first find the mistake and then choose what should stand there.</summary>
public sealed partial class CorrectMistakeTemplate : TemplateBase
{
    /// <summary>
    /// Both lists hold the same kind of piece. A correction is tied to its part of the sentence by
    /// ParentId, which equals that part's BlockId.
    /// </summary>
    readonly List<SelectablePhraseBlock> paragraph = [], answers = [];
    SelectablePhraseBlock? selectedPhrase, selectedAnswer;
    bool isLastPhase, wasShownHow;

    protected override float FadeIn => 0.5f;
    /// <summary>
    /// In the second phase selectedPhrase stays set beside selectedAnswer, so code that means the
    /// current choice must ask here.
    /// </summary>
    SelectablePhraseBlock? Selected => isLastPhase ? selectedAnswer : selectedPhrase;

    static bool IsMistake(QuizFieldModel inPart) => inPart is { isParent: true, toggleA: true, HasTextA: true };

    public static string? Missing(QuestionModel inQuestion)
    {
        // A mistake without a correction counts, too, because pupils may choose it.
        var mistakes = inQuestion.Fields.FindAll(IsMistake);
        if (mistakes.Count > 1) return "Only one part may be wrong: ask for the other mistake in a question of its own.";
        // A correction counts only if it belongs to the mistake. One that is switched on below a
        // correct part of the sentence is ignored.
        var right = inQuestion.Fields.FindAll(correction => correction is { isChild: true, toggleA: true, HasTextA: true } && mistakes.Exists(part => part.id == correction.parentId));
        if (right.Count == 0) return "Nothing is wrong yet: switch on the mistake and its right correction.";
        // A right correction was found, so there is exactly one mistake and the index 0 exists.
        // Spaces at the ends don't make two texts different.
        return right.Exists(correction => correction.textA.Trim() == mistakes[0].textA.Trim())
            ? $"“{mistakes[0].textA}” is the mistake and its own right correction: write what should stand there." : null;
    }

    protected override void Build()
    {
        paragraph.Clear();
        answers.Clear();
        wasShownHow = false;
        // Made from the parts of the sentence alone, but the corrections are written with it too,
        // since they appear in the sentence when chosen.
        var written = TextVerbs.Pieces(Question.Fields.Where(static field => field is { HasTextA: true, isParent: true }).Select(static field => field.textA));
        foreach (var field in Question.Fields.Where(static field => field.HasTextA))
        {
            if (field.isParent) AddPhrase(field, written, phraseHolder, paragraph);
            else if (field.isChild) AddPhrase(field, written, answersHolder, answers);
        }
        // Only the sentence has its voices now. Those of the corrections follow in NextPhase, when
        // it is known which part was chosen.
        foreach (var phrase in paragraph) AddVoice(phrase.Model!.textAVocal, phrase.audioAnimations);
    }

    void AddPhrase(QuizFieldModel inField, Func<string, string> inWritten, PieceFlow inHolder, List<SelectablePhraseBlock> inList)
    {
        var phrase = Take<SelectablePhraseBlock>(BlockName.DynamicSelectablePhrase, inHolder.pieces);
        phrase.Written = inWritten;
        phrase.Initialize(inField);
        phrase.OnSelectPhrase += OnSelectBlock;
        inList.Add(phrase);
    }

    /// <summary>
    /// Empty if the author wrote no correction for this part.
    /// </summary>
    IEnumerable<SelectablePhraseBlock> AnswersFor(SelectablePhraseBlock inPhrase) => answers.Where(answer => answer.ParentId == inPhrase.BlockId);
    static bool IsMistake(SelectablePhraseBlock inPhrase) => IsMistake(inPhrase.Model!);

    void OnSelectBlock(SelectablePhraseBlock inPhrase)
    {
        // Selecting the same piece again changes nothing, so a choice can be replaced but not
        // withdrawn this way.
        if (inPhrase == Selected) return;
        Selected?.Unselect();
        inPhrase.Select();
        if (isLastPhase)
        {
            selectedAnswer = inPhrase;
            // The correction appears in the sentence in place of the chosen part, so pupils can
            // read the result as a whole.
            selectedPhrase!.ShowField(inPhrase.Model!);
        }
        else selectedPhrase = inPhrase;
        Glide();
    }

    /// <summary>
    /// The first phase asks whether the mistake was found, the second whether the right correction
    /// was chosen. Without a choice the result is false.
    /// </summary>
    public override bool GetResult() => isLastPhase ? selectedAnswer?.IsToggle == true : selectedPhrase != null && IsMistake(selectedPhrase);
    public override bool IsFinished() => Selected != null;
    public override bool IsLastPhase() => isLastPhase;

    public override void NextPhase()
    {
        // Without a chosen part there would be no corrections to show, and a second call must not
        // start the phase again.
        if (isLastPhase || selectedPhrase == null) return;
        isLastPhase = true;
        selectedPhrase.ShowField(selectedPhrase.Model!);
        ShowAnswers("PlayChooseCorrection");
        // Stops the voices of the sentence before those of the corrections are added.
        StopAllAudioClips();
        foreach (var answer in AnswersFor(selectedPhrase)) AddVoice(answer.Model!.textAVocal, answer.audioAnimations);
        if (wasShownHow) PlayTutorial();
    }

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        if (GetResult()) Selected?.SetAsCorrect();
        else Selected?.SetAsWrong();
        Glide();
    }

    public override void ShowCorrectAnswer()
    {
        // Comes first, because it would clear the phase and the selections that are set below.
        Restore();
        isLastPhase = true;
        selectedPhrase = paragraph.Find(IsMistake)!;
        // First throws if there is no right correction, so this relies on a question that Missing
        // accepts.
        selectedAnswer = AnswersFor(selectedPhrase).First(static answer => answer.IsToggle);
        foreach (var phrase in paragraph.Concat(answers)) phrase.MarkOnCorner(true);
        // The order matters: the whole sentence is marked as right and all corrections as wrong,
        // and then the mistake and its right correction get the opposite mark.
        foreach (var phrase in paragraph) phrase.SetAsCorrect();
        foreach (var answer in answers) answer.SetAsWrong();
        selectedPhrase.SetAsWrong();
        selectedAnswer.SetAsCorrect();
        // Reads selectedPhrase to decide which corrections are visible, so it must be set by now.
        ShowAnswers("PlayRightCorrection");
        if (!answersHolder.Scrolls) return;
        // The right correction may lie outside the visible part, so it moves to the beginning.
        selectedAnswer.Object.SiblingIndex = 0;
        Glide();
    }

    public override void RestartTemplate()
    {
        Restore();
        // A new order keeps pupils from finding a correction again by its place alone.
        answersHolder.pieces.Rect.ShuffleSiblingIndexes();
        HideAnswers();
    }

    /// <summary>Restores the original sentence and clears the choice.</summary>
    void Restore()
    {
        foreach (var phrase in paragraph.Concat(answers))
        {
            phrase.MarkOnCorner(false);
            // Gives a part its own text back if a correction was shown in its place.
            phrase.ShowField(phrase.Model!);
            phrase.Unselect();
        }
        selectedPhrase = selectedAnswer = null;
        isLastPhase = false;
    }

    /// <summary>Chooses two pieces in turn: parts of the sentence in the first phase, corrections in the second.</summary>
    protected override List<HandPosition> ShowHow()
    {
        // Remembers a demonstration of the first phase, so that NextPhase plays one for the
        // corrections too. In the second phase this clears the flag.
        wasShownHow = !isLastPhase;
        var pieces = (isLastPhase ? AnswersFor(selectedPhrase!) : paragraph).Take(2).ToList();
        // The two steps undo each other's selection, so with fewer than two pieces there is
        // nothing to show.
        return pieces.Count < 2 ? [] : [Point(pieces[0], pieces[1]), Point(pieces[1], pieces[0])];
    }

    /// <summary>
    /// Changes only how the pieces look. Neither selectedPhrase nor selectedAnswer is set, so the
    /// demonstration doesn't count as the pupil's choice.
    /// </summary>
    HandPosition Point(SelectablePhraseBlock inPhrase, SelectablePhraseBlock inOther) => new(LowerEdge(inPhrase), () =>
    {
        inOther.Unselect();
        inPhrase.Select();
        Glide();
    });

    protected override void ClearAnswer()
    {
        // Covers only the pieces of the current phase, so in the second phase the found part of
        // the sentence stays selected.
        foreach (var phrase in isLastPhase ? answers : paragraph) phrase.Unselect();
        Glide();
    }
}
