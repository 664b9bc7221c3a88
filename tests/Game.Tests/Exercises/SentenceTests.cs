using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Templates;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Sentences that are built, mended and taken apart, ways and pairs of cards: played as pupils play them.</summary>
public class SentenceTests
{
    /// <summary>Gives an answer by hand; its parts are divided by blanks.</summary>
    internal static void Answer(ExerciseApp inApp, string inAnswer)
    {
        var template = inApp.Template!;
        // The cards are still seen, and not to be touched.
        if (!template.Area.Interactable) inApp.Pass(5);
        foreach (var part in inAnswer.Split(' '))
        {
            if (template is DirectionArrowsTemplate) inApp.Tap(template.Object.GetAll<ArrowButton>().First(button => button.Type == ArrowBlock.TypeOf(part)));
            if (template is MatchCardsTemplate)
            {
                // Of cards that look alike the pupil takes any.
                var cards = template.Object.GetAll<SelectableCardBlock>().Where(static card => !card.IsSelected).OrderBy(static card => card.BlockId).ToList();
                var pair = part.Split('=');
                inApp.Tap(cards.First(card => card.cardType == CardType.Origin && card.Model!.textA == pair[0]));
                inApp.Tap(cards.Last(card => card.cardType == CardType.Target && card.Model!.textA == pair[1]));
            }
            if (template is PhraseTemplate phrase)
                inApp.Drag(template.Object.GetAll<WordBlock>().First(word => word.Content == part && !phrase.phraseLayout.Words.Contains(word)), ExerciseApp.Middle(phrase.phraseLayout));
            // The gap after a word, by its number.
            if (template is DisassembleSentenceTemplate sentence)
                inApp.Drag(sentence.options.Object.GetAll<DraggableSeparatorBlock>().First(), ExerciseApp.Middle(template.Object.GetAll<SlotSeparatorBlock>().ElementAt(int.Parse(part))));
            if (template is GapTemplate)
                inApp.Drag(template.Object.GetAll<DraggableParagraphBlock>().First(word => word.Content == part), ExerciseApp.Middle(template.Object.GetAll<SlotParagraphBlock>().First(static gap => !gap.IsConnected)));
            if (template is CorrectMistakeTemplate)
            {
                if (part == ">")
                {
                    // The hand shows the second half of a new kind, too.
                    template.NextPhase();
                    inApp.Pass(2.5f);
                    template.StopTutorial();
                    inApp.Problems.Clear();
                }
                else inApp.Tap(template.Object.GetAll<SelectablePhraseBlock>().Last(phrase => phrase.Model!.textA == part.Replace('_', ' ')));
            }
            inApp.Pass(0.5f);
        }
    }

    static IEnumerable<PieceState> Marks(TemplateBase inTemplate) =>
        inTemplate.Object.GetAll<PieceDress>().Select(static dress => dress.State).Where(static state => state is PieceState.Right or PieceState.Wrong);

    const string Mistake = "parenttextcheckbox|sun;parenttextcheckbox|west|right;childTextCheckBox|north;childTextCheckBox|east|right";

    /// <param name="inAnswers">A wrong one and the right one.</param>
    /// <param name="inMarks">How many pieces of the wrong answer are marked as right, and as wrong.</param>
    [Theory]
    [InlineData(123, "imageStaticText|;text|Two steps right, one up, one left.;networkArrows|R#R#U#L", "R U R L|R R U L", 2, 2)]
    [InlineData(131, "text|1;TxtImgTxtImg|cat;TxtImgTxtImg|dog;TxtImgTxtImg|cow;TxtImgTxtImg|cow", "cat=dog dog=cat cow=cow cow=cow|cat=cat cow=cow dog=dog cow=cow", 4, 4)]
    [InlineData(15, "fieldMaker|a##cat#and#a#dog#;WrongfieldMaker|fish#cat#;imageStaticText|", "a dog and a cat|a cat and a dog", 3, 2)]
    [InlineData(49, "fieldMaker|Where#is#it#;fieldMaker|are", "are Where is it|Where is it", 3, 1)]
    [InlineData(59, "fieldMaker|the@bi&rds@fly&", "0 1|0 2", 1, 1)]
    [InlineData(148, "fieldMaker|I&went@to&_and&bought@bread.&;WrongfieldMaker|slept&went&", "slept bought|went bought", 1, 1)]
    [InlineData(110, Mistake, "sun|west > east", 0, 1)]
    [InlineData(110, Mistake, "west > north|west > north east", 0, 1)]
    public void PupilsAnswerAndTryAgain(int inTemplate, string inFields, string inAnswers, int inRight, int inWrong)
    {
        using var app = new ExerciseApp();
        var wrongAndRight = inAnswers.Split('|');
        // The second question is another one on the same object.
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
            template.PlayTutorial();
            app.Pass(2.5f);
            app.Picture($"how-{inTemplate}-{round}");
            template.StopTutorial();
            app.Pass(0.5f);
            // The hand has looked for the play screen, which isn't there.
            app.Problems.Clear();
            Assert.False(template.IsFinished());
            Answer(app, wrongAndRight[0]);
            Assert.Equal((true, false), (template.IsFinished(), template.GetResult()));
            template.HighlightAnswers(true);
            app.Picture($"wrong-{inTemplate}-{round}");
            Assert.Equal((inRight, inWrong), (Marks(template).Count(static state => state == PieceState.Right), Marks(template).Count(static state => state == PieceState.Wrong)));
            template.RestartTemplate();
            app.Pass(0.5f);
            Assert.False(template.IsFinished());
            Assert.Empty(Marks(template));
            Answer(app, wrongAndRight[1]);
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
