/*
 * Runs an exercise in which each letter of a word has a wheel with the right letter and some wrong
 * ones. Build fills the wheels from the question's two fields, GenerateCompleted computes their
 * size and places them beside or below the formed word, and Mix turns them at random. A wheel
 * reports a new letter through OnDragEnter, and ShowWord then puts the formed word together again.
 * The result is read from the wheels themselves, so GetResult, the colours and the repeated mixing
 * agree.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pupils spell a word by turning letter wheels, one for each letter.</summary>
public sealed class DragLetterFormWordTemplate : TemplateBase
{
    const float Step = 128, LowStep = 108, Pitch = 184, WheelWidth = 154, WheelPart = 0.91f;
    const float WordWidth = 877, LeastWordWidth = 460, BesideWord = 89, LowWord = 113, BelowWord = 21;
    const float WordSize = 144, LowWordSize = 90, LabelSize = 38, AfterLabel = 24;
    /// <summary>If the word has more letters than this, it stands above the wheels and not beside them.</summary>
    const int MostBesideWord = 8;

    /// <summary>
    /// Holds a wheel for each letter that isn't blank, in the order of the word. The list below
    /// keeps the blanks too, so the indexes of the two can differ.
    /// </summary>
    readonly List<LetterSlot> slotsList = [];
    readonly List<string> word = [];
    Box ground = null!;

    public CanvasGroup wordContainer = null!;
    public Text staticWord = null!, generatedWord = null!;

    public static DragLetterFormWordTemplate Build(Builder inParent)
    {
        var template = inParent.Template<DragLetterFormWordTemplate>();
        var area = template.Area.Inside();
        template.ground = area.Box("Word", default, 28).Untouchable();
        template.staticWord = template.ground.Inside().Text("Label", "", LabelSize, 600, Look.InkSoft);
        template.generatedWord = template.ground.Inside().Text("Formed", "", WordSize, 800, Look.Ink);
        template.generatedWord.Overflow = TextOverflow.Shrink;
        template.generatedWord.Wrap = false;
        template.wordContainer = area.Group("Wheels").Fill();
        template.wordContainer.Object.Add<TextOrder>();
        return template;
    }

    static string TextOf(QuestionModel inQuestion, int inField) => inQuestion.Fields.ElementAtOrDefault(inField)?.textA ?? "";
    static IEnumerable<string> RightOf(QuestionModel inQuestion) => Letters.Of(TextOf(inQuestion, 0).Trim(), TextOf(inQuestion, 1));
    static IEnumerable<string> WrongOf(QuestionModel inQuestion) => Letters.Of(TextOf(inQuestion, 1)).Where(static letter => !IsBlank(letter));

    /// <summary>
    /// An empty word is caught as well, because All is true for an empty sequence. The word "ab"
    /// with only the wrong letter a passes, since the wheel for b can use it, but "aa" doesn't.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        RightOf(inQuestion).All(IsBlank) ? "Write the word."
        // At least one wheel needs a letter other than its own, so that there is something to turn.
        : WrongOf(inQuestion).Any(wrong => RightOf(inQuestion).Any(right => !IsBlank(right) && right != wrong)) ? null : "Write some wrong letters, too: else the word is there by itself.";

    protected override void Build()
    {
        slotsList.Clear();
        word.Clear();
        var (right, decoy) = (Question.Fields[0], Question.Fields[1]);
        word.AddRange(RightOf(Question));
        foreach (var letter in word.Where(static letter => !IsBlank(letter)))
        {
            var slot = Take<LetterSlot>(BlockName.LetterSlot, wordContainer);
            slot.Initialize(letter);
            slot.OnDragEnter += ShowWord;
            slotsList.Add(slot);
            AddLetter(slot, right, letter);
        }
        foreach (var slot in slotsList)
        {
            // The wheel's own letter is left out, so that no wrong entry on it would count as
            // right.
            var decoys = WrongOf(Question).Where(letter => letter != slot.CorrectChar).ToArray();
            if (decoys.Length == 0) continue;
            // The same letter can be drawn twice. With four decoys, Next gives 0 to 3, so one to
            // three letters are added.
            foreach (var letter in Host.Random.GetItems(decoys, Math.Max(1, Host.Random.Next(decoys.Length)))) AddLetter(slot, decoy, letter);
        }
    }

    static bool IsBlank(string inLetter) => string.IsNullOrWhiteSpace(inLetter);

    void AddLetter(LetterSlot inSlot, Data.QuizFieldModel inField, string inLetter)
    {
        var letter = Take<DragLetter>(BlockName.DragLetter, inSlot.draggableHolder.Column);
        letter.Initialize(inField, inLetter);
        inSlot.draggableHolder.Add(letter);
    }

    public override void GenerateCompleted()
    {
        staticWord.Value = PlayLanguage.Text("ExerciseWord");
        var (reading, room, count) = (Reading.Chapter, Area.Rect.Size, slotsList.Count);
        var isAbove = count > MostBesideWord;
        // Beside the wheels, 89 + 460 is kept for the word. In a room 1700 wide, eight wheels get
        // (1700 - 549) / 8 = 143.9 each, and 91% of that, 130.9, is the wheel itself.
        var pitch = MathF.Min(Pitch, (isAbove ? room.X : room.X - BesideWord - LeastWordWidth) / count);
        var size = new Vector2(MathF.Min(WheelWidth, pitch * WheelPart), isAbove ? room.Y - LowWord - BelowWord : room.Y);
        // The last wheel has no gap after it: five wheels of 154 at a pitch of 184 take 5 × 184 -
        // 30 = 890.
        var (apart, wheels) = (pitch - size.X, count * pitch - (pitch - size.X));
        var width = isAbove ? room.X : MathF.Min(WordWidth, room.X - wheels - BesideWord);
        // Centres the whole group. In a room 2000 wide, 890 for the wheels, 89 between and 877 for
        // the word leave 144, so it starts at 72.
        var start = (room.X - (isAbove ? wheels : wheels + BesideWord + width)) / 2;
        // Places are counted from the side where the chapter's reading begins. If the word runs
        // the other way, the first of five letters gets place 4, not 0.
        var isTurned = TextVerbs.ReadingOfWord(word) != reading;
        foreach (var (i, slot) in slotsList.Index())
        {
            slot.Arrange(size, isAbove ? LowStep : Step, apart);
            slot.At(reading, Anchor.LowerLeft, start + (isTurned ? count - 1 - i : i) * pitch);
        }
        if (isAbove) ground.Edge(Anchor.Top, LowWord);
        else ground.At(reading, Anchor.Right, -start).Size(width, room.Y);
        // PlaceWord leaves the right word in the text after measuring it, so Mix has to come after
        // it. In the other order the solution would stay visible.
        PlaceWord(reading, isAbove, width);
        Mix();
    }

    void PlaceWord(Reading inReading, bool inIsLow, float inWidth)
    {
        generatedWord.Size = inIsLow ? LowWordSize : WordSize;
        generatedWord.Anchor = inIsLow ? inReading.Start : TextAnchor.MiddleCenter;
        if (!inIsLow)
        {
            generatedWord.At(Anchor.Center, 0, -24).Size(inWidth - 60, 220);
            // The label stands above the right word, so that word is set here to measure its height.
            generatedWord.Value = string.Concat(word);
            // The text can't be taller than its box of 220, so the smaller height counts: a
            // preferred height of 170 puts the label at 9 + 85 = 94, and 300 puts it at 9 + 110 =
            // 119.
            staticWord.At(Anchor.Center, 0, 9 + MathF.Min(generatedWord.PreferredHeight, generatedWord.Rect.Height) / 2).Size(inWidth, 60);
            return;
        }
        // Label and word are placed so that they are centred once the word is right. They don't move before that.
        generatedWord.Value = string.Concat(word);
        var label = staticWord.PreferredWidth;
        // In a width of 1700, a label of 200 and a word of 600 start at (1700 - 200 - 24 - 600) /
        // 2 = 438. Longer words start at 40 at the least.
        var start = MathF.Max(40, (inWidth - label - AfterLabel - generatedWord.PreferredWidth) / 2);
        staticWord.At(inReading, Anchor.Left, start).Size(label, LowWord);
        generatedWord.Fill(inReading, start + label + AfterLabel, 0, 40, 0);
    }

    /// <summary>Turns the wheels at random, and again if they happen to show the right word.</summary>
    void Mix()
    {
        // The first round always runs. Later ones run only while the right word is showing, and
        // the limit of 20 ends the loop in any case.
        for (var i = 0; i < 20 && (i == 0 || IsFinished() && GetResult()); i++)
            foreach (var slot in slotsList) slot.draggableHolder.Shuffle();
    }

    void ShowWord()
    {
        var slots = slotsList.GetEnumerator();
        // Only letters that aren't blank take the next wheel, so for "a b" the second wheel
        // supplies the third character.
        generatedWord.Value = string.Concat(word.Select(letter => IsBlank(letter) ? letter : slots.MoveNext() ? slots.Current.InSlotChar : ""));
        // Turning a wheel after a check thus also takes away the colours of the result.
        Dye(PlayLanguage.Subject.Pale, Look.InkSoft, Look.Ink);
    }

    void Dye(SkiaSharp.SKColor inGround, SkiaSharp.SKColor inLabel, SkiaSharp.SKColor inWord) => (ground.Color, staticWord.Color, generatedWord.Color) = (inGround, inLabel, inWord);

    public override bool GetResult() => slotsList.TrueForAll(static slot => slot.IsCorrect());
    public override bool IsFinished() => slotsList.TrueForAll(static slot => slot.InSlotChar.Length > 0);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var slot in slotsList) slot.SetColor();
        ShowResult();
    }

    void ShowResult()
    {
        if (GetResult()) Dye(Look.LeafPale, Look.LeafLip, Look.LeafLip);
        else Dye(Look.CoralPale, Look.CoralLip, Look.CoralLip);
    }

    public override void ShowCorrectAnswer()
    {
        foreach (var slot in slotsList) slot.SetCorrectAnswer();
        // Must follow the loop, because the colours depend on what the wheels show now.
        ShowResult();
    }

    /// <summary>
    /// The wheels keep their letters and are only turned again, so the choice of wrong letters
    /// stays the same.
    /// </summary>
    public override void RestartTemplate() => Mix();
}
