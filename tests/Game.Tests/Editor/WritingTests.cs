using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Engine;

namespace Norvel.Tests;

public class WritingTests
{
    /// <summary>Signs in and opens a chapter by its place in the tree.</summary>
    internal static GameSession Open(params string[] inPlace)
    {
        var game = StaffSignInTests.AtTree();
        GoIn(game, inPlace);
        return game;
    }

    static void GoIn(GameSession inGame, params string[] inPlace)
    {
        foreach (var name in inPlace) inGame.Tap(TreeTests.Entry(inGame, name));
        inGame.Tap("Edit chapter");
        inGame.WaitForScene("InEditor");
        inGame.Pass(0.6f);
    }

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static GroupQuestionButton Exercise => Menu.SelectedGroupQuestion!;
    static QuestionModel? Question => Menu.QuestionHolder?.Model;

    static void Choose(GameSession inGame, string inGroup, string inKind)
    {
        inGame.Tap(inGroup);
        inGame.Tap(inGame.Host.Scenes.Active.GetAll<TemplateBtn>().First(button => button.LabelText.Value == inKind));
        inGame.Tap("Choose");
    }

    static void WaitUntilSaved(GameSession inGame) => inGame.WaitFor(() => inGame.Sees("Saved"), "all to be saved");

    [Fact]
    public void AnAuthorWritesAnExerciseAndFindsItAgain()
    {
        using var game = Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Picture("chapter-french");
        var before = Chapter.Exercises.Count;
        game.Tap("New exercise", 2, 0.1f);
        game.WaitFor(() => game.Sees("has no question yet"), "the new exercise");
        game.Pass(0.6f);
        Assert.Equal(before + 1, Chapter.Exercises.Count);
        game.Picture("chapter-new-exercise");

        game.Tap("Note button");
        Choose(game, "Selecting", "Choisir des phrases");
        game.WaitFor(() => Question != null, "the question");
        game.Pass(0.6f);
        game.Tap("Main question");
        game.Type("Quel animal vole ?");
        game.Tap("New question");
        Choose(game, "Sorting", "Ordonner des phrases");
        game.WaitFor(() => Question?.index == 2, "the second question");
        game.Tap("Sub question");
        game.Type("Regarde bien.");
        game.Pass(1);
        game.Tap("Move up");
        game.WaitFor(() => Question?.index == 1, "the move");
        WaitUntilSaved(game);
        game.Picture("chapter-written");

        game.Tap("Leave chapter");
        game.WaitForScene("MainEditor");
        game.WaitFor(() => Application.GetEditorModel()!.selectedChapter != null, "the place of the last time");
        GoIn(game);
        var written = Chapter.Exercises[^1];
        Assert.Equal(["Regarde bien.", "Quel animal vole ?"], written.Questions.OrderBy(static q => q.index).Select(static q => q.subQuestion + q.mainQuestion));
    }
}
