using System.Globalization;
using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>Exercises in which pictures, numbers and words are dragged from their tray into places, with the pointer and with the keyboard.</summary>
public class CarryTests
{
    /// <param name="inFields">
    /// Each as "type|text", separated by semicolons. The type "textImage2" stands for a "textImage" whose picture is in iconB, not in iconA.
    /// </param>
    static QuestionModel Question(int inTemplate, int inLanguage, string inFields)
    {
        var question = ExerciseApp.Question(inTemplate, inLanguage, inFields.Split(';'));
        foreach (var field in question.Fields)
        {
            if (field.type == "textImage2") (field.type, field.iconB) = ("textImage", field.id);
            else field.iconA = field.id;
            // The words of a table belong to the heading before them.
            field.isParent = field.type == "parentText";
            field.isChild = field.type == "childTextCheckBox";
            if (field.isChild) field.parentId = question.Fields.Last(other => other.isParent && other.id < field.id).id;
        }
        return question;
    }

    static List<PlaceBlock> Places(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<PlaceBlock>().OrderBy(static place => place.Model!.id)];
    static CarriedBlock Piece(TemplateBase inTemplate, string inText) => inTemplate.Object.GetAll<CarriedBlock>().First(piece => piece.Model!.textA == inText);
    static string InPlaces(TemplateBase inTemplate) => string.Join(' ', Places(inTemplate).Select(static place => place.Block?.Model!.textA ?? "-"));

    /// <summary>Checks that every piece is upright, has its usual size, and has no other piece over its middle.</summary>
    static void AssertAtRest(TemplateBase inTemplate)
    {
        var pieces = inTemplate.Object.GetAll<CarriedBlock>().ToList();
        foreach (var piece in pieces)
        {
            Assert.Equal((1f, 0f), (piece.Rect.Scale.X, piece.Rect.Angle));
            Assert.Equal([piece], pieces.Where(other => other.Rect.Contains(ExerciseApp.Middle(piece))));
        }
    }

    [Fact]
    public void SmallPicturesAreSeenBesideTheirMarks()
    {
        using var app = new ExerciseApp();
        var question = Question(7, 10, "textImage|ant;textImage|cat;textImage|cow;textImage|house;textImage|dog;textImage|sun");
        app.ShowPictures(question);
        var template = app.Open(question)!;
        template.ShowCorrectAnswer();
        app.Pass(1);
        app.Picture("small-pictures-marked");
        var marks = template.Object.GetAll<Box>().Where(static box => box.Name == "Mark").Select(Ends).ToList();
        Assert.Equal(6, marks.Count);
        foreach (var (low, high) in template.Object.GetAll<ImageConnectBlock>().Select(Ends))
        {
            var covered = marks.Max(mark => Vector2.Max(Vector2.Zero, Vector2.Min(high, mark.high) - Vector2.Max(low, mark.low)) is var part ? part.X * part.Y : 0);
            Assert.InRange(covered / ((high.X - low.X) * (high.Y - low.Y)), 0, 0.15f);
        }

        static (Vector2 low, Vector2 high) Ends(Component inThing) => (inThing.Rect.ToWorld(inThing.Rect.Min), inThing.Rect.ToWorld(inThing.Rect.Max));
    }

    /// <summary>The gap gets its old width back even if the tutorial, not a pupil, takes the word out.</summary>
    [Fact]
    public void AGapIsAsWideAsBeforeOnceItsWordIsOut()
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(31, 10, "fieldMaker|The cat&sits comfortably@on the&mat@"))!;
        List<float> Widths() => template.Object.GetAll<SlotParagraphBlock>().Select(static gap => gap.Rect.Width).ToList();
        var (before, word) = (Widths(), template.Object.GetAll<DraggableParagraphBlock>().First(static word => word.Content == "sits comfortably"));
        template.Object.GetAll<SlotParagraphBlock>().First().Attach(word);
        app.Pass(1);
        Assert.NotEqual(before, Widths());
        word.Disconnect();
        app.Pass(1);
        Assert.Equal(before, Widths());
    }

    [Theory]
    [InlineData(7, "textImage|ant;textImage|cat;textImage|cow;textImage|house", 10)]
    [InlineData(7, "textImage|ant;textImage|;textImage|cat;textImage|cow;textImage|house", 1)]
    [InlineData(7, "textImage2|ant;textImage2|cat;textImage2|cow;textImage2|house", 10)]
    [InlineData(11, "checkBox||right;textImage|ant;textImage|cat;textImage|cow;textImage|house", 1)]
    [InlineData(121, "checkBox|;text|(1/2);text|3;text|12;text|40", 10)]
    [InlineData(60, "checkBox||right;parentText|;childTextCheckBox|ant;childTextCheckBox|cat;childTextCheckBox|cow;childTextCheckBox|house", 1)]
    public void PiecesGoWhereTheyAreDropped(int inTemplate, string inFields, int inLanguage)
    {
        using var app = new ExerciseApp();
        string[] texts = [.. inFields.Split(';').Select(static field => field.Split('|')[1]).Where(static text => text.Length > 0)];
        // The second round uses the same screen again.
        for (var round = 0; round < 2; round++)
        {
            var template = app.Open(Question(inTemplate, inLanguage, inFields))!;
            var places = Places(template);
            void Put(int inPiece, int inPlace) => app.Drag(Piece(template, texts[inPiece]), ExerciseApp.Middle(places[inPlace]) + new Vector2(6, -4));
            app.Watch($"{inTemplate}-{round}", 2.6f);
            Assert.Equal("- - - -", InPlaces(template));
            Put(0, 1);
            Put(1, 0);
            // A piece pushes out the one that lies in its place.
            Put(2, 0);
            Assert.Equal($"{texts[2]} {texts[0]} - -", InPlaces(template));
            app.Drag(Piece(template, texts[2]), new Vector2(-50, 3000));
            Assert.Equal($"- {texts[0]} - -", InPlaces(template));
            Assert.False(template.OnlyLacksSomething);
            AssertAtRest(template);
            app.Flick(Piece(template, texts[2]), ExerciseApp.Middle(places[2]));
            Put(1, 0);
            Assert.False(template.IsFinished());
            Put(3, 3);
            Assert.Equal((true, false), (template.IsFinished(), template.GetResult()));
            template.HighlightAnswers(true);
            // A pupil who gives up sees the right answer in place of the pupil's own.
            template.ShowCorrectAnswer();
            app.Pass(0.5f);
            Assert.Equal(string.Join(' ', texts), InPlaces(template));
            template.RestartTemplate();
            app.Pass(0.5f);
            Assert.Equal("- - - -", InPlaces(template));
            AssertAtRest(template);
            for (var i = 0; i < 4; i++) Put(i, i);
            Assert.True(template.IsFinished() && template.GetResult());
            template.RestartTemplate();
            app.Pass(0.5f);
            app.Hold(Piece(template, texts[0]), ExerciseApp.Middle(places[2]));
            template.ShowCorrectAnswer();
            app.Drop();
            Assert.Equal(string.Join(' ', texts), InPlaces(template));
            AssertAtRest(template);
            Assert.True(template.GetResult());
        }
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void AHeldPieceStaysUnderTheFingerWhenTheWindowChanges()
    {
        using var app = new ExerciseApp(1280, 720);
        var template = app.Open(Question(121, 10, "text|ant;text|cat;text|cow"))!;
        var (piece, goal) = (Piece(template, "ant"), ExerciseApp.Middle(Places(template)[1]));
        var pixel = goal * app.Host.Display.PixelsPerUnit;
        app.Hold(piece, goal);
        app.Host.Resize(1024, 768);
        app.Pass(0.05f);
        var finger = app.Host.Display.FromPixels(pixel.X, 720 - pixel.Y);
        Assert.Equal(0, Vector2.Distance(finger, piece.Rect.Position), 0.5f);
    }

    [Theory]
    [InlineData(7, "textImage|ant;textImage|cat;textImage|cow")]
    [InlineData(121, "text|ant;text|cat;text|cow")]
    public void PiecesCanBeMovedWithTheKeyboard(int inTemplate, string inFields)
    {
        using var app = new ExerciseApp();
        var template = app.Open(Question(inTemplate, 10, inFields))!;
        foreach (var text in (string[])["cat", "cat", "ant", "cat", "cow"])
        {
            Piece(template, text).Object.Get<DragBlock>()!.Focus();
            app.Host.Post(new InputEvent(InputKind.KeyDown) { Key = Key.Enter });
            app.Pass(0.8f);
        }
        Assert.Equal("ant cat cow", InPlaces(template));
    }

    /// <summary>Each picture belongs to a text. Equal texts or pictures can be exchanged, but their number counts.</summary>
    [Theory]
    [InlineData("cat=1 animal=1 animal=2", "2 0 1", true)]
    [InlineData("cat=1 animal=1 animal=2", "1 0 2", true)]
    [InlineData("cat=1 animal=1 animal=2", "2 1 0", false)]
    [InlineData("animal=1 pet=1 animal=2 pet=2", "1 3 0 2", false)]
    public void EqualTextsAndPicturesAreCounted(string inPairs, string inTexts, bool isRight)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(7, 10, [.. inPairs.Split(' ').Select(static pair => "textImage|" + pair.Split('=')[0])]);
        foreach (var (i, pair) in inPairs.Split(' ').Index()) question.Fields[i].iconA = pair[^1] - '0';
        var template = app.Open(question)!;
        var (pictures, texts) = (template.Object.GetAll<CarriedBlock>().OrderBy(static picture => picture.Model!.id).ToList(), Places(template));
        foreach (var (i, text) in inTexts.Split(' ').Index()) app.Drag(pictures[i], ExerciseApp.Middle(texts[text[0] - '0']));
        Assert.Equal((true, isRight), (template.IsFinished(), template.GetResult()));
    }

    /// <summary>A piece speaks its text whenever it is taken, whether by pointer or by keyboard.</summary>
    [Theory]
    [InlineData(11, "textImage|ant;textImage|cat")]
    [InlineData(121, "text|ant;text|cat")]
    [InlineData(60, "parentText|;childTextCheckBox|ant;childTextCheckBox|cat")]
    public void APieceSpeaksWhenItIsTaken(int inTemplate, string inFields)
    {
        using var app = new ExerciseApp();
        var question = Question(inTemplate, 10, inFields);
        foreach (var field in question.Fields) field.textAVocal = field.id;
        var template = app.Open(question)!;
        var (piece, heard) = (Piece(template, "cat"), 0);
        piece.audioBtn!.OnClick += () => heard++;
        app.Drag(piece, ExerciseApp.Middle(Places(template)[0]));
        Assert.Equal(1, heard);
        piece.Get<DragBlock>()!.Focus();
        app.Press(Key.Enter);
        app.Pass(0.8f);
        Assert.Equal((2, false), (heard, piece.IsPlaced));
    }

    [Fact]
    public void TheKeyboardReachesWordsThatWereScrolledAway()
    {
        using var app = new ExerciseApp();
        var template = app.Open(Question(60, 10, "parentText|" + string.Concat(Enumerable.Range(0, 12).Select(static i => ";childTextCheckBox|a" + i)) + ";parentText|" + string.Concat(Enumerable.Range(0, 16).Select(static i => ";childTextCheckBox|b" + i))))!;
        var hidden = template.Object.GetAll<DragOption>().Where(static word => SlotFinder.IsHidden(word.Rect)).ToList();
        Assert.NotEmpty(hidden);
        for (var i = 0; i < 30 && app.Host.Keyboard.Focused is not ScrollKeys; i++) app.Press(Key.Tab);
        app.Press(Key.End);
        app.Pass(0.5f);
        for (var i = 0; i < 30 && (app.Host.Keyboard.Focused as Component)?.Get<DragOption>() != hidden[^1]; i++) app.Press(Key.Tab);
        app.Press(Key.Enter);
        app.Pass(0.8f);
        Assert.True(hidden[^1].IsPlaced);
    }

    [Theory]
    [InlineData(2, 2, 30)]
    [InlineData(2, 5, 24)]
    [InlineData(3, 3, 22)]
    public void SentencesInATableCanBeRead(int inColumns, int inRows, float inLeast)
    {
        using var app = new ExerciseApp();
        var column = "parentText|In the morning;" + string.Join(';', Enumerable.Repeat("childTextCheckBox|We pack our bags and close all the windows.", inRows));
        var template = app.Open(Question(60, 10, string.Join(';', Enumerable.Repeat(column, inColumns))))!;
        Assert.Equal(inColumns * inRows > 6, template.Object.GetAll<PieceFlow>().Single().Scrolls);
        Assert.All(template.Object.GetAll<DragOption>(), word => Assert.InRange(word.multiStyleText.Renderer.Layout.Size, inLeast, 40));
    }

    const string Table = "parentText|fruit;childTextCheckBox|pear|right;childTextCheckBox|apple;parentText|animals;childTextCheckBox|cat;childTextCheckBox|dog";

    /// <summary>Each move, such as "apple>0", drags a word into the first free cell of a column.</summary>
    [Theory]
    [InlineData(Table, "apple>0 dog>1 cat>1", "apple dog cat", true)]
    [InlineData("checkBox||right;" + Table, "apple>0 dog>1 cat>1", "apple dog cat", false)]
    [InlineData("checkBox||right;" + Table, "apple>0 cat>1 dog>1", "apple cat dog", true)]
    [InlineData(Table, "cat>0 dog>1 apple>1", "cat dog apple", false)]
    // Equal words can be exchanged, but their number counts.
    [InlineData("parentText|a;childTextCheckBox|red;childTextCheckBox|blue;parentText|b;childTextCheckBox|red", "red>1 red>0 blue>0", "red blue red -", true)]
    [InlineData("parentText|a;childTextCheckBox|red;childTextCheckBox|blue;parentText|b;childTextCheckBox|red", "red>0 red>0 blue>1", "red red blue -", false)]
    public void WordsBelongIntoTheirColumn(string inFields, string inMoves, string inPlaces, bool isRight)
    {
        using var app = new ExerciseApp();
        var template = app.Open(Question(60, 10, inFields))!;
        foreach (var move in inMoves.Split(' ').Select(static move => move.Split('>')))
        {
            Assert.False(template.IsFinished());
            var cell = template.Object.GetAll<ColumnBlock>().ElementAt(int.Parse(move[1], CultureInfo.InvariantCulture)).Object.GetAll<CaseBlock>().First(static cell => !cell.IsGiven && !cell.IsConnected);
            app.Drag(template.Object.GetAll<DragOption>().Last(option => !option.IsPlaced && option.Content == move[0]), ExerciseApp.Middle(cell));
        }
        Assert.Equal(inPlaces, string.Join(' ', template.Object.GetAll<CaseBlock>().Where(static cell => !cell.IsGiven).Select(static cell => cell.Option?.Content ?? "-")));
        Assert.Equal((true, isRight), (template.IsFinished(), template.GetResult()));
        template.HighlightAnswers(true);
        Assert.Equal(isRight, !template.Object.GetAll<DragOption>().Any(static option => option.Dress.State == PieceState.Wrong));
        template.ShowCorrectAnswer();
        Assert.True(template.IsFinished() && template.GetResult());
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void TheSecondOfTwoColumnsWithOneIdIsLeftOut()
    {
        using var app = new ExerciseApp();
        var question = Question(60, 10, Table);
        foreach (var field in question.Fields) (field.id, field.parentId) = (field.isParent ? 1 : field.id, field.isChild ? 1 : 0);
        var template = app.Open(question)!;
        Assert.Equal((1, 4), (template.Object.GetAll<ColumnBlock>().Count(), template.Object.GetAll<CaseBlock>().Count()));
    }
}
