using System.Numerics;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

/// <summary>Exercises with lists to put in order and columns to sort into, with the pointer and with the keyboard.</summary>
public class SortTests
{
    static string Order(TemplateBase inTemplate)
    {
        var blocks = inTemplate.Object.GetAll<PhraseBlock>().OrderByDescending(static block => block.Rect.Position.Y).ToList();
        // The numbers on the pieces must match their order on the screen.
        Assert.Equal(Enumerable.Range(1, blocks.Count).Select(static i => $"{i}"), blocks.Select(static block => block.orderText.Value));
        Assert.All(blocks, static block => Assert.Equal((1f, 0f), (block.Rect.Scale.X, block.Rect.Angle)));
        return string.Join(' ', blocks.Select(static block => block.valueTxt.Content));
    }

    static void Press(ExerciseApp inApp, Control inControl, Key inKey)
    {
        inControl.Focus();
        inApp.Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey });
        inApp.Pass(0.8f);
    }

    /// <summary>Exchanging two equal pieces isn't enough to mix them.</summary>
    [Theory]
    [InlineData(121, "1 2", "checkBox|", "text|1", "text|2")]
    [InlineData(121, "5 5 7", "checkBox|", "text|5", "text|5", "text|7")]
    [InlineData(15, "I am", "fieldMaker|I#am#")]
    [InlineData(31, "sits mat", "fieldMaker|The cat&sits@on the&mat@")]
    [InlineData(122, "o n", "text|on")]
    public void PiecesNeverLieInTheOrderOfTheAnswer(int inTemplate, string inAnswer, params string[] inFields)
    {
        using var app = new ExerciseApp();
        for (var i = 0; i < 8; i++)
        {
            var template = app.Open(ExerciseApp.Question(inTemplate, 10, inFields))!;
            AssertMixed();
            template.RestartTemplate();
            AssertMixed();

            void AssertMixed() => Assert.NotEqual(inAnswer, string.Join(' ', template.Object.GetAll<BlockBase>().Where(static piece => piece is CarriedBlock or LetterBlock).OrderBy(static piece => piece.Object.SiblingIndex).Select(static piece => piece.Object.GetAll<Text>().First().Value)));
        }
    }

    [Theory]
    [InlineData(false, "a b c d")]
    [InlineData(true, "a b c d")]
    [InlineData(false, "a b a c")]
    public void PhrasesComeIntoOrder(bool inByKeyboard, string inOrder)
    {
        using var app = new ExerciseApp();
        // The second round uses the same screen again.
        for (var round = 0; round < 2; round++)
        {
            var template = app.Open(ExerciseApp.Question(100, round == 0 ? 10 : 1, ["checkBox|", .. inOrder.Split(' ').Select(static text => "text|" + text), "text|"]))!;
            PhraseBlock At(int inPlace) => template.Object.GetAll<PhraseBlock>().Single(block => block.Object.SiblingIndex == inPlace);
            void Sort(string inWanted)
            {
                foreach (var (i, text) in inWanted.Split(' ').Index())
                {
                    // Equal phrases change places, so that the right answer has them the other way round.
                    var block = template.Object.GetAll<PhraseBlock>().Where(b => b.valueTxt.Content == text && b.Object.SiblingIndex >= i).MaxBy(static b => b.Index)!;
                    if (inByKeyboard) while (block.Object.SiblingIndex > i) Press(app, block.Item, Key.Up);
                    else if (block.Object.SiblingIndex > i) app.Drag(block, ExerciseApp.Middle(At(i)) + new Vector2(300, 8), 20);
                }
                Assert.Equal(inWanted, Order(template));
            }
            app.Watch($"100-{round}", 2.4f);
            Sort(string.Join(' ', inOrder.Split(' ').Reverse()));
            Assert.Equal((true, false), (template.IsFinished(), template.GetResult()));
            template.HighlightAnswers(true);
            template.RestartTemplate();
            app.Pass(0.5f);
            Sort(inOrder);
            Assert.True(template.GetResult());
            template.RestartTemplate();
            app.Hold(At(0), ExerciseApp.Middle(At(2)));
            template.ShowCorrectAnswer();
            app.Drop();
            app.Pass(0.5f);
            Assert.Equal((inOrder, true), (Order(template), template.GetResult()));
        }
        Assert.Empty(app.Problems);
    }

    /// <summary>The same picture may belong to both columns.</summary>
    [Theory]
    [InlineData("12", "21", true)]
    [InlineData("112", "211", true)]
    [InlineData("112", "221", false)]
    public void EqualPicturesAreCounted(string inBelong, string inPut, bool isRight)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(124, 10, ["text|Fruit", "text|Round", .. inBelong.Select(static column => "checkBox|" + column)]);
        foreach (var field in question.Fields) field.iconA = 1;
        var template = (Templates.SelectByColumnOneTemplate)app.Open(question)!;
        foreach (var (piece, column) in template.Object.GetAll<ColSelect1ImageBlock>().OrderBy(static piece => piece.Model!.id).ToList().Zip(inPut))
            app.Drag(piece, ExerciseApp.Middle(column == '1' ? template.rightColumn : template.leftColumn));
        Assert.Equal(isRight, template.GetResult());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PicturesGoIntoColumns(bool inByKeyboard)
    {
        using var app = new ExerciseApp();
        for (var round = 0; round < 2; round++)
        {
            var question = ExerciseApp.Question(124, round == 0 ? 10 : 1, "text|Plants", "text|Animals", "checkBox|1", "checkBox|1", "checkBox|2", "text|2");
            foreach (var field in question.Fields) field.iconA = field.id;
            var template = app.Open(question)!;
            var columns = template.Object.GetAll<TableColumn>().ToDictionary(static column => column.type);
            Assert.True(columns[ColumnType.RightColumn].Rect.Position.X > columns[ColumnType.LeftColumn].Rect.Position.X);
            void Put(int inField, ColumnType inColumn)
            {
                var piece = template.Object.GetAll<ColSelect1ImageBlock>().Single(piece => piece.Model!.id == inField);
                if (!inByKeyboard) app.Drag(piece, ExerciseApp.Middle(columns[inColumn]));
                else while (piece.Object.GetUpwards<TableColumn>() != columns[inColumn]) Press(app, piece.Object.Get<DragBlock>()!, Key.Enter);
            }
            app.Watch($"124-{round}", 2.6f);
            Put(3, ColumnType.RightColumn);
            Assert.True(template.OnlyLacksSomething);
            Put(4, ColumnType.LeftColumn);
            Assert.False(template.OnlyLacksSomething);
            Put(5, ColumnType.LeftColumn);
            Assert.Equal((true, false), (template.IsFinished(), template.GetResult()));
            Put(6, ColumnType.LeftColumn);
            Assert.False(template.GetResult());
            Put(4, ColumnType.RightColumn);
            Assert.True(template.GetResult());
            template.RestartTemplate();
            app.Pass(0.5f);
            Assert.False(template.GetResult());
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            Assert.True(template.GetResult());
            var pieces = template.Object.GetAll<ColSelect1ImageBlock>().ToList();
            foreach (var piece in pieces) Assert.Equal([piece], pieces.Where(other => other.Rect.Contains(ExerciseApp.Middle(piece))));
        }
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void PhrasesNeverBeginInTheRightOrder()
    {
        using var app = new ExerciseApp();
        for (var i = 0; i < 8; i++)
        {
            var template = app.Open(ExerciseApp.Question(100, 10, "text|Wake up", "text|Get out of bed"))!;
            Assert.False(template.GetResult());
            template.RestartTemplate();
            Assert.False(template.GetResult());
        }
    }
}
