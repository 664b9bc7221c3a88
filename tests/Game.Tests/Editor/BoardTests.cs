using Norvel.App;
using Norvel.Data;
using Norvel.Editor;
using Norvel.Editor.Fields;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>Crosswords and paths made of arrows, as authors enter them.</summary>
public class BoardTests
{
    static SavingDesk Desk => Application.GetSystem<SavingDesk>()!;

    static T Part<T>(string inName) where T : Component => Application.GetPanel<FieldsContainer>()!.Object.GetAll<T>().First(part => part.Name == inName);

    static void Enter(GameSession inGame, string inName, string inText)
    {
        var field = Part<InputField>(inName);
        inGame.Tap(field);
        field.SelectAll();
        inGame.Type(inText);
    }

    static void Tap(GameSession inGame, string inName, int inPlace = 0)
    {
        inGame.Step();
        inGame.Tap(Application.GetPanel<FieldsContainer>()!.Object.GetAll<Button>().Where(button => button.Name == inName).ElementAt(inPlace));
    }

    static void Save(GameSession inGame) => inGame.WaitFor(static () => Desk.Unsaved == 0, "the save");

    [Fact]
    public void AHugeBoardIsCut()
    {
        var board = LetterBoard.Read(new string('_', 20_000) + string.Concat(Enumerable.Repeat("A&", 20_000)));
        Assert.Equal(100, board.Rows);
        board = LetterBoard.Read(string.Concat(Enumerable.Repeat("A&", 20_000)) + new string('_', 20_000));
        Assert.Equal((100, 100), (board.Rows, board.Columns));
    }

    [Theory]
    [InlineData("CAT", "O", "C1&A&T&_@O2&@_", "Year 3", "Français", "Lecture", "Au bord de la rivière")]
    [InlineData("قمر", "ل", "ق1&م&ر&_@ل2&@_", "Year 3", "اللغة العربية", "القراءة", "في بيتنا")]
    public void ABoardIsTypedNumberedAndFoundAgain(string inRow, string inBelow, string inStored, params string[] inPlace)
    {
        using var game = WritingTests.Open(inPlace);
        var question = QuestionFieldTests.New(game, 132);
        QuestionFieldTests.Bind(game, question);
        var field = question.Fields[0];
        Assert.False(Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[0].IsComplete);
        Enter(game, "Rows", "2");
        Enter(game, "Columns", "3");
        Tap(game, "Create board");
        // Characters that pupils can't type are refused. After each letter the caret moves on, also into the next row and over a square that
        // stays empty.
        foreach (var sign in "&œÆﻻـ")
        {
            game.Type(sign.ToString());
            game.WaitFor(() => game.Sees($"“{sign}” can’t be used here"), "the word about it");
        }
        game.Type(inRow.ToLowerInvariant() + " " + inBelow);
        game.Press(Key.Up);
        game.Press(inPlace[1] == "Français" ? Key.Left : Key.Right);
        game.Type(inRow[1..2]);
        game.Picture("board-typing-" + inPlace[1]);
        game.Pass(1);
        Assert.Equal(inStored.Replace("1", "").Replace("2", ""), field.textA);

        Tap(game, "Mark word starts");
        foreach (var place in (int[])[0, 1, 4, 1]) Tap(game, "Word start", place);
        game.Picture("board-" + inPlace[1]);
        // Opening another question is enough to save the board.
        QuestionFieldTests.Bind(game, question.Fields[0] == field ? QuestionFieldTests.New(game, 123) : question);
        Assert.Equal(inStored, field.textA);
        Save(game);
        Assert.Contains(game.Server.Requests(), request => request.StartsWith($"PUT /v2/fields/{field.id} ", StringComparison.Ordinal) && request.Contains($"textA={inStored}", StringComparison.Ordinal));

        QuestionFieldTests.Bind(game, question);
        Enter(game, "Rows", "4");
        game.WaitFor(() => game.Sees("The board has 2 rows. Clear it to make another."), "the advice");
        Tap(game, "Create board");
        Tap(game, "Save board");
        game.Picture("board-refused-" + inPlace[1]);
        Assert.Equal(inStored, field.textA);
        Tap(game, "Clear board");
        game.Tap("Yes");
        game.WaitFor(() => field.textA.Length == 0, "an empty board");
        Tap(game, "Create board");
        Assert.Equal(12, Application.GetPanel<FieldsContainer>()!.Object.GetAll<InputField>().Count(static letter => letter.Name == "Letter"));
    }

    /// <summary>The clues belong to the numbers, so no number may be missing.</summary>
    [Fact]
    public void ADeletedFirstLetterReleasesItsNumber()
    {
        var board = LetterBoard.Read("C1&A2&T3&_");
        board.Type(board.Cells[1], "");
        Assert.Equal("C1&@T2&_", board.Write());
    }

    [Fact]
    public void AClueNeedsATextAfterItsNumber()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        QuestionFieldTests.Bind(game, QuestionFieldTests.New(game, 132));
        var clues = Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[1];
        foreach (var (text, isComplete) in (ValueTuple<string, bool>[])[("1. It meows. 2.", false), ("1. It meows. 2. It costs 3.50 euros.", true)])
        {
            clues.Object.GetAll<EditedText>().First().Field.Value = text;
            Assert.Equal(isComplete, clues.IsComplete);
        }
    }

    /// <summary>A number also belongs to a clue when it ends a sentence.</summary>
    [Theory]
    [InlineData("1. It meows. 2. Five and five.", "It meows.", "Five and five.")]
    [InlineData("1. cat 2. dog\n3.", "cat", "dog", "")]
    [InlineData("1. Le 14 juillet 1789. Et aussi à Noël 2. Dix", "Le 14 juillet 1789. Et aussi à Noël", "Dix")]
    [InlineData("1. It is the double of 5. 2. 5 + 5 = 10.", "It is the double of 5.", "5 + 5 = 10.")]
    [InlineData("1. « Le 5. » 2. oui", "« Le 5. »", "oui")]
    [InlineData("1. chat 2. 🐶", "chat", "🐶")]
    [InlineData("١. نصف ١٠. ٢. من يموء؟ ٣.", "نصف ١٠.", "من يموء؟", "")]
    public void CluesAreFoundByTheirNumbers(string inText, params string[] inClues) => Assert.Equal(inClues, CrosswordClues.Read(inText).Select(static entry => entry.clue));

    [Fact]
    public void ALongBoardIsTypedInSight()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        QuestionFieldTests.Bind(game, QuestionFieldTests.New(game, 132));
        Enter(game, "Rows", "15");
        Enter(game, "Columns", "2");
        game.Press(Key.Enter);
        foreach (var letter in "abcdefghijklmnopqrstuvwxyzabc")
        {
            game.Type(letter.ToString());
            var field = (InputField)game.Host.Keyboard.Focused!;
            Assert.Same(field.Object, game.Host.Display.Hit(field.Rect.ToWorld(field.Rect.Center))?.Object);
        }
    }

    [Fact]
    public void AWayIsMadeOfArrows()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var question = QuestionFieldTests.New(game, 123);
        QuestionFieldTests.Bind(game, question);
        game.Picture("arrows-none");
        var way = question.Fields[2];
        var editor = Application.GetSystem<QuizFieldContainerSystem>()!.AllFields[2];
        Assert.False(editor.IsComplete);
        foreach (var name in (string[])["Right", "Up", "Left", "Down"]) Tap(game, name);
        Assert.Equal(("R#U#L#D", true), (way.textA, editor.IsComplete));
        Tap(game, "Up step");
        Tap(game, "Down step");
        game.Picture("arrows");
        Tap(game, "Delete steps");
        Assert.Equal("R#L", way.textA);
        Save(game);
        way.textA = "D##X#U";
        QuestionFieldTests.Bind(game, QuestionFieldTests.New(game, 1));
        QuestionFieldTests.Bind(game, question);
        Assert.Single(Application.GetPanel<FieldsContainer>()!.Object.GetAll<Button>(), static button => button.Name.EndsWith(" step", StringComparison.Ordinal));
        Assert.Equal("D##X#U", way.textA);
    }
}
