using Norvel.App;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.PopUps;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Exercises with sentences to build, correct or take apart, with paths made of arrows, and with pairs of cards.</summary>
public class SentenceTests
{
    /// <summary>Gives an answer, whose parts are separated by spaces.</summary>
    internal static void Answer(ExerciseApp inApp, string inAnswer, bool inByKeyboard = false)
    {
        var template = inApp.Template!;
        // The cards are still shown and can't be tapped yet.
        if (!template.Area.Interactable) inApp.Pass(5);
        foreach (var part in inAnswer.Split(' '))
        {
            switch (template)
            {
                case DirectionArrowsTemplate:
                    Tap(template.Object.GetAll<ArrowButton>().First(button => button.Type == ArrowBlock.TypeOf(part)));
                    break;
                case MatchCardsTemplate:
                    // Of cards that look alike, the pupil may take any.
                    var cards = template.Object.GetAll<SelectableCardBlock>().Where(static card => !card.IsSelected).OrderBy(static card => card.BlockId).ToList();
                    var pair = part.Split('=');
                    Tap(cards.First(card => card.cardType == CardType.Origin && card.Model!.textA == pair[0]));
                    Tap(cards.Last(card => card.cardType == CardType.Target && card.Model!.textA == pair[1]));
                    break;
                case PhraseTemplate phrase:
                    Carry(template.Object.GetAll<WordBlock>().First(word => word.Content == part && !word.IsPlaced), phrase.phraseLayout);
                    break;
                case DisassembleSentenceTemplate sentence:
                    // The part is the index of the gap that gets a separator.
                    Carry(sentence.options.Object.GetAll<DraggableSeparatorBlock>().First(), template.Object.GetAll<SlotSeparatorBlock>().ElementAt(int.Parse(part)));
                    break;
                case GapTemplate:
                    Carry(template.Object.GetAll<DraggableParagraphBlock>().First(word => word.Content == part), template.Object.GetAll<SlotParagraphBlock>().First(static gap => !gap.IsConnected));
                    break;
                case CorrectMistakeTemplate when part == ">":
                    // The hand has demonstrated the first phase, so it now demonstrates the second one, too.
                    template.NextPhase();
                    inApp.Pass(2.5f);
                    template.StopTutorial();
                    inApp.Problems.Clear();
                    break;
                default:
                    Tap(template.Object.GetAll<SelectablePhraseBlock>().Last(phrase => phrase.Model!.textA == part.Replace('_', ' ')));
                    break;
            }
            inApp.Pass(0.5f);
        }

        void Tap(Component inThing)
        {
            if (inByKeyboard) Press(inThing.Object.Get<Button>()!);
            else inApp.Tap(inThing);
        }

        void Carry(CarriedBlock inPiece, Component inPlace)
        {
            if (!inByKeyboard) inApp.Drag(inPiece, ExerciseApp.Middle(inPlace));
            else
                do Press(inPiece.Object.Get<DragBlock>()!);
                while (!inPiece.Object.IsWithin(inPlace.Object));
        }

        void Press(Control inControl)
        {
            inControl.Focus();
            inApp.Press(Key.Enter);
            inApp.Pass(0.5f);
        }
    }

    static IEnumerable<PieceState> Marks(TemplateBase inTemplate) =>
        inTemplate.Object.GetAll<PieceDress>().Select(static dress => dress.State).Where(static state => state is PieceState.Right or PieceState.Wrong);

    const string Mistake = "parenttextcheckbox|sun;parenttextcheckbox|west|right;childTextCheckBox|north;childTextCheckBox|east|right";

    [Fact]
    public void TheRightCorrectionIsSeenAmongMany()
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(110, 10, ["parenttextcheckbox|in the west|right", .. Enumerable.Range(0, 5).Select(static i => $"childTextCheckBox|a correction with a good many words {i}|{(i == 4 ? "right" : "")}")]);
        foreach (var field in question.Fields) (field.isParent, field.isChild, field.parentId) = (field.id == 1, field.id > 1, field.id > 1 ? 1 : -1);
        var template = app.Open(question)!;
        template.ShowCorrectAnswer();
        app.Pass(1);
        app.Picture("mistake-many");
        Assert.True(app.Host.Keyboard.IsReachable(template.Object.GetAll<SelectablePhraseBlock>().Single(static phrase => phrase.ParentId == 1 && phrase.IsToggle)));
    }

    [Theory]
    [InlineData("3", "03")]
    [InlineData("3,5", "04")]
    [InlineData("٣", "03")]
    [InlineData("3 s", "03")]
    [InlineData("", "")]
    public void CardsLieOpenAsLongAsTheirAuthorWrote(string inSeconds, string inShown)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(131, 10, "text|" + inSeconds, "TxtImgTxtImg|cat", "TxtImgTxtImg|dog");
        foreach (var field in question.Fields) field.textB = field.textA;
        var template = (MatchCardsTemplate)app.Open(question)!;
        Assert.Equal(inShown, template.timerTxt.Value);
        // The time stands still while a message is open.
        Application.Need<PlayerPopUpsSystem>().QuickInfo("Wait!");
        app.Pass(6);
        Assert.Equal(inShown.Length > 0, template.timerTxt.Value.Length > 0);
    }

    /// <param name="inJoined">For the first card of each pair, the number of the pair whose second card is chosen with it.</param>
    [Theory]
    [InlineData("3+1=4 2+2=4", "2 1", true)]
    [InlineData("I=sing you=sing you=dance", "3 1 2", false)]
    [InlineData("I=sing you=sing you=dance", "2 3 1", true)]
    [InlineData("3+1=4 2+2=5", "2 1", false)]
    public void CardsThatLookAlikeMayChangePlaces(string inPairs, string inJoined, bool isRight)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(131, 10, ["text|", .. inPairs.Split(' ').Select(static pair => "TxtImgTxtImg|" + pair.Split('=')[0])]);
        foreach (var (i, pair) in inPairs.Split(' ').Index()) question.Fields[i + 1].textB = pair.Split('=')[1];
        var template = app.Open(question)!;
        foreach (var (i, partner) in inJoined.Split(' ').Index())
        {
            Tap(i + 1, CardType.Origin);
            Tap(partner[0] - '0', CardType.Target);
        }
        Assert.Equal((true, isRight), (template.IsFinished(), template.GetResult()));
        template.HighlightAnswers(true);
        Assert.Equal(isRight, Marks(template).All(static state => state == PieceState.Right));

        void Tap(int inPair, CardType inType) => app.Tap(template.Object.GetAll<SelectableCardBlock>().Single(card => card.Model == question.Fields[inPair] && card.cardType == inType));
    }

    /// <summary>The line of a separator is thinner than a finger.</summary>
    [Fact]
    public void ASeparatorIsTakenBackWithATapBesideIt()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(59, 10, "fieldMaker|the@birds@fly&"))!;
        Answer(app, "0");
        var line = template.Object.GetAll<DraggableSeparatorBlock>().Single(static piece => piece.IsPlaced);
        app.Tap(ExerciseApp.Middle(line) + new System.Numerics.Vector2(30, 0));
        Assert.False(line.IsPlaced);
    }

    /// <summary>At the end of a row, or of the sentence, pupils can't see whether a separator is needed.</summary>
    [Theory]
    [InlineData(14, "les@hirondelles@reviennent@toujours@au@prin&temps&")]
    [InlineData(1, "يَذْهَبُ@التَّلاميذُ@إِلى@المَدْرَسَةِ@في@الصَّباحِ@البا&كِرِ&")]
    [InlineData(10, "the@coun&ter&revo&lu&tion&aries@of@the@nine&teenth@cen&tury@")]
    public void ASeparatorAtTheEndOfARowIsOptional(int inLanguage, string inSentence)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(59, inLanguage, "fieldMaker|" + inSentence))!;
        var rows = template.Object.GetAll<StaticSentenceBlock>().Select(static word => MathF.Round(word.Rect.Position.Y)).ToList();
        Assert.Equal(rows, template.Object.GetAll<SlotSeparatorBlock>().Select(static gap => MathF.Round(gap.Rect.Position.Y)));
        var signs = inSentence.Where(static sign => sign is '@' or '&').ToList();
        var ends = Enumerable.Range(0, rows.Count).Where(place => place == rows.Count - 1 || rows[place] != rows[place + 1]).ToList();
        Assert.InRange(ends.Count, 2, 3);
        Assert.All(ends.SkipLast(1), end => Assert.Equal('@', signs[end]));
        Answer(app, string.Join(' ', Enumerable.Range(0, rows.Count).Where(place => signs[place] == '@' && !ends.Contains(place))));
        Assert.True(template.GetResult());
        app.Host.Resize(1024, 768);
        Answer(app, string.Join(' ', ends));
        app.Picture("rows-" + inLanguage);
        Assert.True(template.GetResult());
        template.HighlightAnswers(true);
        Assert.DoesNotContain(PieceState.Wrong, Marks(template));
    }

    /// <summary>Pupils must place at least one separator. If each long word had a row of its own, no place would need one.</summary>
    [Theory]
    [InlineData(14, "anticonstitutionnellement@électroencéphalogramme&")]
    [InlineData(10, "counterrevolutionaries@electroencephalographs&")]
    public void LongWordsShareARowSoThatTheyCanBeSeparated(int inLanguage, string inWords)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(59, inLanguage, "fieldMaker|" + inWords))!;
        app.Picture("long-words-" + inLanguage);
        var gaps = template.Object.GetAll<SlotSeparatorBlock>().ToList();
        Assert.Contains(gaps, static gap => gap.IsRequired);
        Answer(app, string.Join(' ', gaps.Index().Where(static gap => gap.Item.IsRequired).Select(static gap => gap.Index)));
        Assert.Equal((true, true), (template.IsFinished(), template.GetResult()));
    }

    [Fact]
    public void ASecondAttemptHasTheSameLayout()
    {
        using var app = new ExerciseApp();
        var template = (DisassembleSentenceTemplate)app.Open(ExerciseApp.Question(59, 10, "fieldMaker|" + string.Concat(Enumerable.Repeat("we@sing@", 7))))!;
        var (rows, tray) = (template.paragraph.Rect.Height, template.options.Rect.Height);
        Answer(app, "0 3");
        Assert.Equal((true, false), (template.OnlyLacksSomething, template.GetResult()));
        template.RestartTemplate();
        app.Pass(1);
        Answer(app, string.Join(' ', Enumerable.Range(0, 14)));
        template.RestartTemplate();
        app.Pass(1);
        app.Picture("separate-again");
        Assert.Equal((rows, tray), (template.paragraph.Rect.Height, template.options.Rect.Height));
        Answer(app, string.Join(' ', Enumerable.Range(0, 14)));
        Assert.True(template.GetResult());
    }

    /// <summary>Small letters stand in low rows, which lie close together.</summary>
    [Fact]
    public void ASeparatorFallsIntoTheRowUnderTheFinger()
    {
        using var app = new ExerciseApp(1280, 720);
        static string Words(string inText) => inText.Replace(" ", "@") + "@";
        var template = app.Open(ExerciseApp.Question(59, 10, "fieldMaker|" + Words("“It's a very long way to the next town,” said the old man, “and the road is bad.”") + "_" + Words("Then he went on, 12 km a day.")))!;
        var gaps = template.Object.GetAll<SlotSeparatorBlock>().ToList();
        foreach (var (gap, up) in new[] { (4, 20), (16, -20), (16, 20), (20, 20) })
        {
            app.Drag(template.Object.GetAll<DraggableSeparatorBlock>().First(), ExerciseApp.Middle(gaps[gap]) + new System.Numerics.Vector2(0, up));
            Assert.Equal(gap, gaps.FindIndex(static other => other.IsConnected));
            template.RestartTemplate();
            app.Pass(0.5f);
        }
    }

    /// <summary>The chosen correction is wider because of its tick, and also appears in the sentence.</summary>
    [Fact]
    public void AllCorrectionsStayInSight()
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(110, 1, "parenttextcheckbox|ذهبت", "parenttextcheckbox|إلى", "parenttextcheckbox|السوقُ|right", "childTextCheckBox|السوقِ|right", "childTextCheckBox|السّوقَ", "childTextCheckBox|السوقُ الكبيرُ جِدًّا وَالقَديمُ في المَدينَةِ", "childTextCheckBox|New");
        foreach (var (place, field) in question.Fields.Index()) (field.isParent, field.isChild, field.parentId) = (place < 3, place > 2, place > 2 ? question.Fields[2].id : 0);
        var template = (CorrectMistakeTemplate)app.Open(question)!;
        app.Tap(template.Object.GetAll<SelectablePhraseBlock>().Single(static phrase => phrase.IsToggle));
        template.NextPhase();
        app.Pass(0.6f);
        foreach (var correction in template.answersHolder.Object.GetAll<SelectablePhraseBlock>().ToList())
        {
            app.Tap(correction);
            app.Pass(0.4f);
            Assert.Equal((true, false, false), (correction.IsSelected, template.answersHolder.Scrolls, template.phraseHolder.Scrolls));
        }
        app.Picture("corrections");
    }

    /// <param name="inAnswers">A wrong answer and, after a bar, the right one.</param>
    /// <param name="inRight">How many pieces of the wrong answer are marked as right.</param>
    /// <param name="inWrong">How many of them are marked as wrong.</param>
    [Theory]
    [InlineData(123, "imageStaticText|;text|Two steps right, one up, one left.;networkArrows|R#R#U#L", "R U R L|R R U L", 2, 2)]
    [InlineData(131, "text|1;TxtImgTxtImg|cat;TxtImgTxtImg|dog;TxtImgTxtImg|cow;TxtImgTxtImg|cow", "cat=dog dog=cat cow=cow cow=cow|cat=cat cow=cow dog=dog cow=cow", 4, 4)]
    [InlineData(15, "fieldMaker|a##cat#and#a#dog#;WrongfieldMaker|fish#cat#;imageStaticText|", "a dog and a cat|a cat and a dog", 3, 2)]
    [InlineData(49, "fieldMaker|Where#is#it#;fieldMaker|are", "are Where is it|Where is it", 3, 1)]
    [InlineData(49, "fieldMaker|Where#is#it#;fieldMaker|are", "Where are it|Where is it", 2, 1)]
    [InlineData(59, "fieldMaker|the@bi&rds@fly&", "0 1|0 2", 1, 1)]
    [InlineData(59, "fieldMaker|the@bi&rds@fly@_far@away@", "0 1|0 2 4", 1, 1)]
    [InlineData(148, "fieldMaker|I&went@to&_and&bought@bread.&;WrongfieldMaker|slept&went&", "slept bought|went bought", 1, 1)]
    [InlineData(148, "fieldMaker|L’élève&mange@à l’&école@", "école mange|mange école", 0, 2)]
    [InlineData(110, Mistake, "sun|west > east", 0, 1)]
    [InlineData(110, Mistake, "west > north|west > north east", 0, 1)]
    public void PupilsAnswerAndTryAgain(int inTemplate, string inFields, string inAnswers, int inRight, int inWrong)
    {
        using var app = new ExerciseApp();
        var wrongAndRight = inAnswers.Split('|');
        // The second round uses the same screen again, and only the keyboard.
        for (var round = 0; round < 2; round++)
        {
            var question = ExerciseApp.Question(inTemplate, round == 0 ? 10 : 1, inFields.Split(';'));
            foreach (var field in question.Fields)
            {
                field.textB = field.textA.ToUpperInvariant();
                field.isParent = field.type.StartsWith("parent", StringComparison.Ordinal);
                field.isChild = field.type.StartsWith("child", StringComparison.Ordinal);
                if (field.isChild) field.parentId = question.Fields.First(static parent => parent is { isParent: true, toggleA: true }).id;
            }
            var template = app.Open(question)!;
            app.Watch($"{inTemplate}-{round}", 2.5f);
            Assert.False(template.IsFinished());
            Answer(app, wrongAndRight[0], inByKeyboard: round > 0);
            Assert.Equal((true, false), (template.IsFinished(), template.GetResult()));
            template.HighlightAnswers(true);
            app.Picture($"wrong-{inTemplate}-{round}");
            Assert.Equal((inRight, inWrong), (Marks(template).Count(static state => state == PieceState.Right), Marks(template).Count(static state => state == PieceState.Wrong)));
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            Assert.True(template.GetResult());
            template.RestartTemplate();
            app.Pass(0.5f);
            Assert.False(template.IsFinished());
            Assert.Empty(Marks(template));
            Answer(app, wrongAndRight[1], inByKeyboard: round > 0);
            Assert.True(template.GetResult());
            template.RestartTemplate();
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            app.Picture($"answer-{inTemplate}-{round}");
            Assert.True(template.GetResult());
        }
        Assert.Empty(app.Problems);
    }
}
