using System.Numerics;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Exercises in which words are dragged into a paragraph, with the pointer.</summary>
public class WordsTests
{
    /// <summary>
    /// Words stand as in a plain text, whichever of them are gaps: numbers and words of another language keep their own reading direction.
    /// </summary>
    [Theory]
    [InlineData(1, "ترجم:@my name is@Ali&and I live in Tunis.@", "my name is|Ali|and I live in Tunis.|ترجم:")]
    [InlineData(1, "ثمن@الكرّاس&1 250,500 د أو 12 cm@", "12 cm|أو|1 250,500 د|الكرّاس|ثمن")]
    [InlineData(14, "Il dit : « السلام عليكم » et@entra&(سوق أهراس).@", "Il|dit :|« السلام عليكم »|et|entra|(سوق أهراس).")]
    public void WordsOfAnotherLanguageStandInReadingOrder(int inLanguage, string inText, string inShown)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Fixed(ExerciseApp.Question(31, inLanguage, "fieldMaker|" + inText)), inLanguage)!;
        template.ShowCorrectAnswer();
        app.Pass(1);
        var words = template.Object.GetAll<StaticParagraphBlock>().Select(static word => (word.Rect, word.multiStyleText.Content))
            .Concat(template.Object.GetAll<SlotParagraphBlock>().Select(static gap => (gap.Rect, gap.CorrectSentence)));
        Assert.Equal(inShown, string.Join('|', words.OrderBy(static word => word.Rect.ToWorld(word.Rect.Center).X).Select(static word => word.Item2.Trim('\u200E', '\u200F').Replace('\u00A0', ' '))));
    }

    /// <summary>Words that were copied from an Arabic document may contain invisible characters for the reading direction.</summary>
    [Fact]
    public void AWordWithADirectionMarkFitsItsGap()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(31, 1, "fieldMaker|ذهب&\u200Fالولد@إلى&\u200Eالمدرسة@"))!;
        template.ShowCorrectAnswer();
        Assert.True(template.IsFinished() && template.GetResult());
    }

    /// <summary>The word of a gap has a voice of its own. The text is read by the first voice that doesn't belong to a gap.</summary>
    [Theory]
    [InlineData("The&dog@barks&", "201&202@0&", 201)]
    [InlineData("The&dog@barks&", "0&201@202&", 202)]
    [InlineData("dog@barks&", "201@201&", 201)]
    [InlineData("The&dog@barks&", "0&201@0&", 0)]
    [InlineData("&dog@barks&", "0&201@0&", 0)]
    public void ATextIsReadWhereverItsGapsStand(string inText, string inVoices, int inHeard)
    {
        using var app = new ExerciseApp();
        var heard = new List<string>();
        app.Host.Log.OnEntry += entry => heard.Add(entry.Text);
        var question = ExerciseApp.Question(31, 10, "fieldMaker|" + inText);
        question.Fields[0].audioData = inVoices;
        var button = ((ParagraphTemplate)app.Open(question)!).audioBtn;
        Assert.Equal(inHeard > 0, button.Object.Active);
        heard.Clear();
        if (inHeard > 0) app.Tap(button);
        Assert.Equal(inHeard > 0, heard.Contains($"Getting audio clip: {inHeard}"));
    }

    /// <summary>The word before the sentence gets longer and longer, so that each piece of the sentence stands at the end of a row once.</summary>
    [Theory]
    [InlineData(31, 10)]
    [InlineData(30, 14)]
    [InlineData(130, 10)]
    public void NoRowBeginsWithAPointOrAUnitOrEndsWithAnOpenedBracket(int inTemplate, int inLanguage)
    {
        using var app = new ExerciseApp();
        for (var length = 1; length < 40; length++)
        {
            var text = $"{new string('m', length)}&The old man lives in a house by the sea (&alone@). He has a&boat@, and a&dog@. They sail&90@km a&night@._…unbelievablyandcounterrevolutionarily, they say.&";
            var template = app.Open(ExerciseApp.Question(inTemplate, inLanguage, "fieldMaker|" + text))!;
            var pieces = template.Object.GetAll<PieceFlow>().First().pieces.Object.Children;
            foreach (var (before, next) in pieces.Zip(pieces.Skip(1)).Where(static pair => pair.Second.Rect.AnchoredPosition.Y < pair.First.Rect.AnchoredPosition.Y - 1))
            {
                Assert.False(Read(next) is [',' or '.' or ')', ..] or ['k', 'm', ..], $"{length}: {Read(next)}");
                Assert.False(Read(before).EndsWith('('), $"{length}: {Read(before)}");
            }
            // A line break by the author must not add an empty row.
            var rows = pieces.Where(static piece => piece.Get<EmptyLine>() == null).Select(static piece => piece.Rect.AnchoredPosition.Y).Distinct().Count();
            Assert.Equal(rows, template.Object.GetAll<PieceFlow>().First().pieces.LineCount);
        }

        static string Read(SceneObject inPiece) => inPiece.Get<StaticParagraphBlock>()?.multiStyleText.Content ?? inPiece.Get<SelectableWordBlock>()?.Content ?? "";
    }

    const string Sentence = "fieldMaker|The cat&sits@on the&mat@_and&sleeps@there.&", Decoys = "WrongfieldMaker|flies&";

    static readonly string[] allInPlace = ["sits", "mat", "sleeps"];

    static ExerciseApp Open(out TemplateBase outTemplate, params string[] inFields)
    {
        var app = new ExerciseApp();
        outTemplate = app.Open(ExerciseApp.Question(31, 10, inFields.Length > 0 ? inFields : [Sentence, Decoys]))!;
        return app;
    }

    static DraggableParagraphBlock Word(TemplateBase inTemplate, string inWord) => inTemplate.Object.GetAll<DraggableParagraphBlock>().First(w => w.Content == inWord);
    static SlotParagraphBlock[] Gaps(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<SlotParagraphBlock>()];
    static string[] InGaps(TemplateBase inTemplate) => [.. Gaps(inTemplate).Select(g => g.Word?.Content ?? "")];

    /// <summary>Returns the words in the tray, and checks that none covers another.</summary>
    static string[] InTray(TemplateBase inTemplate)
    {
        var words = inTemplate.Object.GetAll<PieceTray>().Single().Options.Object.GetAll<DraggableParagraphBlock>().ToArray();
        foreach (var word in words)
            Assert.Equal([word], words.Where(other => other.Rect.Contains(ExerciseApp.Middle(word))));
        return [.. words.Select(static w => w.Content).Order()];
    }

    /// <summary>Checks that the word lies still, upright and unscaled in the middle of its place.</summary>
    static void AssertAtRest(DraggableParagraphBlock inWord)
    {
        Assert.Equal((1f, 0f), (inWord.Rect.Scale.X, inWord.Rect.Angle));
        if (inWord.Object.Parent!.Get<SlotParagraphBlock>() is { } gap) Assert.True(Vector2.Distance(ExerciseApp.Middle(inWord), ExerciseApp.Middle(gap)) < 1);
    }

    [Theory]
    [InlineData("on the gap", "sits")]
    [InlineData("in one quick move", "sits")]
    [InlineData("near the gap", "sits")]
    [InlineData("beside it", "")]
    [InlineData("outside of the window", "")]
    [InlineData("window resized meanwhile", "sits")]
    [InlineData("window left meanwhile", "sits")]
    public void ADroppedWordEndsWhereAChildExpectsIt(string inHow, string inExpected)
    {
        using var app = Open(out var template);
        var word = Word(template, "sits");
        var gap = Gaps(template)[0];
        var tray = InTray(template);
        switch (inHow)
        {
            case "in one quick move": app.Flick(word, ExerciseApp.Middle(gap)); break;
            case "near the gap": app.Drag(word, ExerciseApp.Middle(gap) + new Vector2(60, -40)); break;
            case "beside it": app.Drag(word, ExerciseApp.Middle(gap) + new Vector2(700, 20)); break;
            case "outside of the window": app.Drag(word, new Vector2(-200, 3000)); break;
            case "window resized meanwhile":
                app.Hold(word, new Vector2(900, 500));
                app.Host.Resize(1024, 768);
                app.Point(InputKind.PointerMove, ExerciseApp.Middle(gap));
                app.Drop();
                break;
            case "window left meanwhile":
                app.Hold(word, ExerciseApp.Middle(gap));
                app.Host.Post(new InputEvent(InputKind.FocusLost));
                app.Pass(0.5f);
                break;
            default: app.Drag(word, ExerciseApp.Middle(gap)); break;
        }
        Assert.Equal([inExpected, "", ""], InGaps(template));
        Assert.Equal(tray.Where(w => w != inExpected), InTray(template));
        AssertAtRest(word);
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void AVeryLongWordStaysInTheTray()
    {
        using var app = Open(out var template, $"fieldMaker|The cat&{new string('m', 78)}@on the mat.&");
        RectTransform word = template.Object.GetAll<DraggableParagraphBlock>().Single().Rect, tray = template.Object.GetAll<PieceTray>().Single().Rect;
        Assert.True(word.ToWorld(word.Min).X > tray.ToWorld(tray.Min).X && word.ToWorld(word.Max).X < tray.ToWorld(tray.Max).X);
        app.Picture("long word");
    }

    [Fact]
    public void TheHandGoesAlongWhenTheWindowChangesItsSize()
    {
        using var app = Open(out var template);
        template.PlayTutorial();
        var hand = template.Object.GetAll<HandIndicator>().Single().hand;
        app.Pass(0.7f);
        app.Host.Resize(1024, 768);
        app.Pass(0.7f);
        // The hand takes one of the words that don't belong in the first gap.
        Assert.InRange(template.Object.GetAll<DraggableParagraphBlock>().Min(word => (hand.Position - ExerciseApp.Middle(word)).Length()), 0, 60);
    }

    [Fact]
    public void WordsChangePlacesAndComeBack()
    {
        using var app = Open(out var template);
        var gaps = Gaps(template);
        app.Drag(Word(template, "flies"), ExerciseApp.Middle(gaps[0]));
        app.Drag(Word(template, "sits"), ExerciseApp.Middle(gaps[0]));
        Assert.Equal(["sits", "", ""], InGaps(template));
        Assert.Equal(["flies", "mat", "sleeps"], InTray(template));
        // Drags the word from gap to gap, then back onto itself, then out of all gaps.
        app.Drag(Word(template, "sits"), ExerciseApp.Middle(gaps[1]));
        Assert.Equal(["", "sits", ""], InGaps(template));
        app.Drag(Word(template, "sits"), ExerciseApp.Middle(gaps[1]) + new Vector2(15, 5));
        Assert.Equal(["", "sits", ""], InGaps(template));
        app.Drag(Word(template, "sits"), new Vector2(960, 100));
        Assert.Equal(["", "", ""], InGaps(template));
        Assert.Equal(4, InTray(template).Length);
        foreach (var word in template.Object.GetAll<DraggableParagraphBlock>()) AssertAtRest(word);
        // All gaps have the same width, so that none reveals which words it had or how long its own word is.
        Assert.Single(gaps.Select(static gap => gap.Rect.Width).Distinct());
    }

    [Theory]
    [InlineData("sits mat sleeps", true, true)]
    [InlineData("mat sits sleeps", true, false)]
    [InlineData("sits flies sleeps", true, false)]
    [InlineData("sits mat", false, false)]
    public void JudgesWhenEveryGapIsFull(string inWords, bool inIsFinished, bool inIsRight)
    {
        using var app = Open(out var template);
        var gaps = Gaps(template);
        foreach (var (word, place) in inWords.Split(' ').Select((w, i) => (w, i))) app.Drag(Word(template, word), ExerciseApp.Middle(gaps[place]));
        Assert.Equal((inIsFinished, inIsRight), (template.IsFinished(), template.GetResult()));
        template.RestartTemplate();
        app.Pass(0.5f);
        Assert.Equal(["", "", ""], InGaps(template));
        Assert.Equal(4, InTray(template).Length);
        template.ShowCorrectAnswer();
        app.Pass(0.5f);
        Assert.Equal(allInPlace, InGaps(template));
        Assert.Equal(["flies"], InTray(template));
        Assert.True(template.GetResult());
    }

    [Fact]
    public void EveryWordHasItsOwnPlaceAfterMixingAgain()
    {
        using var app = Open(out var template);
        for (var i = 0; i < 8; i++)
        {
            app.Hold(Word(template, "sits"), ExerciseApp.Middle(Gaps(template)[0]));
            template.RestartTemplate();
            app.Drop();
            Assert.Equal(4, InTray(template).Length);
        }
    }

    [Theory]
    [InlineData("the@cat and&the@dog&", "a&")]
    [InlineData("the@cat and a&dog@", "the&dog&")]
    public void EqualWordsAreInterchangeable(string inText, string inExtra)
    {
        using var app = Open(out var template, "fieldMaker|" + inText, "WrongfieldMaker|" + inExtra);
        foreach (var gap in Gaps(template))
        {
            var words = template.Object.GetAll<DraggableParagraphBlock>().Where(w => w.Content == gap.CorrectSentence && w.Object.GetUpwards<SlotParagraphBlock>() == null);
            app.Drag(words.MinBy(static w => w.ParentID)!, ExerciseApp.Middle(gap));
        }
        Assert.True(template.IsFinished() && template.GetResult());
    }

    [Fact]
    public void AWordInTheHandDoesNotDisturbTheNextQuestion()
    {
        using var app = Open(out var template);
        app.Hold(Word(template, "sits"), ExerciseApp.Middle(Gaps(template)[0]));
        template = app.Open(ExerciseApp.Question(31, 10, "fieldMaker|A&dog@barks&"))!;
        app.Point(InputKind.PointerMove, ExerciseApp.Middle(Gaps(template)[0]));
        app.Drop();
        Assert.Equal([""], InGaps(template));
        Assert.Equal(["dog"], InTray(template));
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void TheAnswerIsShownEvenWhileAWordIsHeld()
    {
        using var app = Open(out var template);
        app.Hold(Word(template, "flies"), ExerciseApp.Middle(Gaps(template)[1]));
        template.ShowCorrectAnswer();
        app.Point(InputKind.PointerMove, new Vector2(300, 300));
        app.Drop();
        Assert.Equal(allInPlace, InGaps(template));
        Assert.Equal(["flies"], InTray(template));
    }
}
