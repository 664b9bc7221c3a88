/*
 * Turns a question into word blocks, lets pupils move them between a tray and a sentence row, and
 * judges that row. Build fills two lists, the right words in sentence order and the decoys, on
 * which the other methods rely. Checking, showing and emptying the answer go through phraseLayout,
 * which holds the words placed so far. Both layouts have to be set before Build runs.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>The base of exercises in which pupils build a sentence from its words. A subclass places the sentence, the tray and pictures.</summary>
public abstract class PhraseTemplate : TemplateBase
{
    const float SmallestFont = 26, LargestFont = 70, CarrySeconds = 1.35f;

    readonly List<WordBlock> words = [], decoys = [];

    public PieceTray tankLayout = null!;
    public PhraseRow phraseLayout = null!;

    protected override float FadeIn => 0.5f;

    static QuizFieldModel? SentenceOf(QuestionModel inQuestion) => inQuestion.Fields.Find(static field => field is { QFType: QuizFieldsType.WordsGenerator, HasTextA: true });
    static IEnumerable<WordModel> WordsOf(QuizFieldModel inSentence) =>
        WordGaps.ReadWords(inSentence.textA, inSentence.audioData, inIsList: true).Where(static word => !string.IsNullOrWhiteSpace(word.TextValue));

    public static string? Missing(QuestionModel inQuestion) => SentenceOf(inQuestion) is { } sentence && WordsOf(sentence).Any() ? null : "Write the sentence, word by word.";

    protected override void Build()
    {
        words.Clear();
        decoys.Clear();
        var sentence = SentenceOf(Question)!;
        var shown = TextVerbs.Pieces(WordsOf(sentence).Select(static word => word.TextValue));
        // The index is words.Count before the block is added, and blank words are already gone, so
        // the right words are numbered without gaps: "the red cat" gives 0, 1 and 2.
        foreach (var word in WordsOf(sentence)) AddWord(shown(word.TextValue.Trim()), word.AudioId, words.Count, words);
        // This has to follow the loop above, because each decoy is compared with the complete list
        // of right words.
        foreach (var field in Question.Fields.Where(field => field != sentence && field.QFType is QuizFieldsType.Text or QuizFieldsType.DecoysGenerator or QuizFieldsType.WordsGenerator))
            foreach (var (word, audio) in WordGaps.DecoysOf(field, inIsList: true))
                // Additional words that equal a right one are left out, because equal words are interchangeable.
                if (!words.Exists(right => right.Content == word)) AddWord(shown(word), audio, DraggableParagraphBlock.Decoy, decoys);
        phraseLayout.Sentence = words;
    }

    void AddWord(string inWord, int inAudioId, int inIndex, List<WordBlock> inList)
    {
        var word = Take<WordBlock>(BlockName.WordBlock, tankLayout.Options);
        word.Initialize(inWord, inAudioId, inIndex, Direction, Question.IsMath);
        word.OnReturnToOptions += TakeBack;
        // The target is chosen when nextPlace is called, not now: a word in the sentence heads for
        // the tray, any other for the sentence.
        word.Get<DragBlock>()!.nextPlace = () => (phraseLayout.Words.Contains(word) ? tankLayout.Rect : phraseLayout.Rect).Position;
        AddVoice(inAudioId, word.audioAnimations);
        inList.Add(word);
    }

    void TakeBack(BlockBase inWord)
    {
        tankLayout.TakeBack(inWord);
        // While the tray is changing, the row isn't closed up here. Empty and ShowCorrectAnswer do
        // that themselves.
        if (!tankLayout.IsChanging) phraseLayout.CloseUp();
    }

    protected void CloseTank() => tankLayout.CloseUp();

    protected void SetFontSize(float inSize)
    {
        // A size of 80 becomes 65, 40 stays 40, and 20 is raised to 26.
        foreach (var word in words.Concat(decoys)) word.UpdateFontSize(inSize >= LargestFont ? 65 : MathF.Max(inSize, SmallestFont));
    }

    /// <summary>
    /// The last argument is the smallest scale allowed: at a current font size of 52 it is 26 / 52
    /// = 0.5. There must be at least one right word.
    /// </summary>
    protected float FitPhrase(float inSpacing, float inVerticalSpacing) =>
        phraseLayout.Fit([.. words, .. decoys], inSpacing, inVerticalSpacing, SmallestFont / words[0].multiStyleText.GetFontSize());

    public override bool GetResult() => phraseLayout.Words.Count == words.Count && phraseLayout.Words.All(static word => word.IsCorrect());
    /// <summary>
    /// Decoys can make the row too long, hence &gt;=. With four right words, a row of five is
    /// finished, but GetResult rejects it.
    /// </summary>
    public override bool IsFinished() => phraseLayout.Words.Count >= words.Count;

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var word in phraseLayout.Words) word.SetColor();
    }

    public override void ShowCorrectAnswer()
    {
        tankLayout.ArrangeOnce(() =>
        {
            foreach (var word in words.Concat(decoys)) word.Disconnect();
            phraseLayout.CloseUp();
            // The list is in sentence order, so the words enter the emptied row in the right
            // order.
            foreach (var word in words) word.SetCorrectAnswer(phraseLayout);
            foreach (var decoy in decoys) decoy.SetCorrectAnswer(null);
        }, tankLayout.CloseUp);
    }

    public override void RestartTemplate() => Empty(tankLayout.ShuffleAgain);
    protected override void ClearAnswer() => Empty(tankLayout.CloseUp);

    void Empty(Action inArrange)
    {
        tankLayout.ArrangeOnce(() =>
        {
            foreach (var word in words.Concat(decoys)) word.Disconnect();
        }, inArrange);
        phraseLayout.CloseUp();
    }

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        phraseLayout.Clear();
    }

    /// <summary>
    /// Puts one word into the sentence and takes it back. If possible it isn't the first word, so that the tutorial doesn't reveal the answer.
    /// </summary>
    protected override List<HandPosition> ShowHow()
    {
        // Prefers a decoy, then the second word. The first word is used only if it is the only
        // block.
        var word = decoys.Concat(words.Skip(1)).FirstOrDefault() ?? words[0];
        var place = LowerEdge(phraseLayout);
        return
        [
            new HandPosition(LowerEdge(word)),
            new HandPosition(place, () => phraseLayout.Attach(word), () => word.TravelTo(phraseLayout.Rect, CarrySeconds)),
            new HandPosition(place - new System.Numerics.Vector2(0, 90), word.Disconnect)
        ];
    }
}
