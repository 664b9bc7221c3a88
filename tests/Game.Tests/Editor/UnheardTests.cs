using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>The back-end does what it is asked for, and its answers get lost one after the other. Nobody reads then that something failed, and it happens once.</summary>
public class UnheardTests
{
    static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;

    static string OrderOf(ChapterModel inChapter) => string.Join(' ', inChapter.Exercises.OrderBy(static exercise => exercise.index).Select(static exercise =>
        $"{exercise.id}:{string.Join(',', exercise.Questions.OrderBy(static question => question.index).Select(static question => $"{question.id}({question.templateId};{question.Fields.Count})"))}"));

    static ChapterModel Stored(GameSession inGame)
    {
        ChapterModel? stored = null;
        var (models, request) = (Application.GetEditorModel()!, $"/{Chapter.subjectId}/chapters/{Chapter.id}");
        DataBaseManager.SendRequest(DataBaseManager.CreateGetRequest($"{ApiList.LevelV2()}/{models.selectedLevel!.id}/subjects{request}"), reply => stored = Json.Read<ChapterModel>(reply), null, true);
        inGame.WaitFor(() => stored != null, "the chapter as it is stored");
        return stored!;
    }

    [Theory]
    [InlineData("no question", "DELETE")]
    [InlineData("no exercise", "DELETE")]
    [InlineData("no answer", "DELETE")]
    [InlineData("no tag", "DELETE")]
    [InlineData("another template", "PUT")]
    [InlineData("a new exercise", "POST")]
    [InlineData("a new answer", "POST")]
    [InlineData("another order", "POST")]
    [InlineData("Move there", "PUT")]
    [InlineData("Copy there", "POST")]
    public void NobodyReadsThatSomethingFailedAsLongAsNobodyKnows(string inFor, string inMethod)
    {
        using var game = AwaitedTests.Open(out _);
        var (before, count) = (OrderOf(Stored(game)), Chapter.Exercises[2].Questions.Count);
        var isPlace = inFor.EndsWith("there", StringComparison.Ordinal);
        if (isPlace)
        {
            game.Tap("Arrange");
            game.Pass(0.5f);
            ArrangeTests.Choose(game, [.. river, "3"]);
        }
        // The last of them is a broken back-end's, which knows nothing of the first.
        game.Server.Fault("/v2/**", "lose", inTimes: 4, inMethod: inMethod);
        game.Server.Fault("/v2/**", inStatus: 500, inMethod: inMethod);
        if (!isPlace) LeavingTests.Ask(game, inFor);
        else
        {
            game.Tap(inFor);
            game.Tap("Yes");
        }
        game.Pass(2);
        Assert.True(game.Sees("Saving"));
        game.Picture("unheard-" + inFor);
        Assert.Null(game.Find("Ok"));
        game.WaitFor(() => game.Server.HasFaulted, "the last of the lost answers", 60);
        WritingTests.WaitUntilSaved(game);
        game.Pass(1);
        Assert.False(game.Sees("Request Failed") || game.Sees("not moved") || game.Sees("not saved"));
        var stored = Stored(game);
        if (inFor != "no tag") Assert.NotEqual(before, OrderOf(stored));
        // The list of the open chapter doesn't show a copy, and there is only one.
        if (inFor == "Copy there") Assert.Equal(count + 1, stored.Exercises.OrderBy(static exercise => exercise.index).ElementAt(2).Questions.Count);
        else Assert.Equal(OrderOf(stored), OrderOf(Chapter));
    }
}
