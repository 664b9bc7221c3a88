using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Server;

namespace Norvel.Tests;

/// <summary>
/// Responses get lost one after the other, or requests fail several times. Each change must happen only once, and only repeated refusals are
/// reported.
/// </summary>
public class UnheardTests
{
    static readonly string[] river = ["Year 3", "Français", "Lecture", "Au bord de la rivière"];

    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;

    internal static string OrderOf(ChapterModel inChapter) => string.Join(' ', inChapter.Exercises.OrderBy(static exercise => exercise.index).Select(static exercise =>
        $"{exercise.id}:{string.Join(',', exercise.Questions.OrderBy(static question => question.index).Select(static question => $"{question.id}({question.templateId};{question.Fields.Count})"))}"));

    internal static ChapterModel Stored(GameSession inGame)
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
    public void LostAnswersAreNotReportedAsFailures(string inFor, string inMethod)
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
        // Four responses get lost, then an error arrives. An earlier request may have succeeded, so the tool must retry and not report a failure.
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
        // The repeated requests must have created a single copy.
        if (inFor == "Copy there") Assert.Equal(count + 1, stored.Exercises.OrderBy(static exercise => exercise.index).ElementAt(2).Questions.Count);
        else Assert.Equal(OrderOf(stored), OrderOf(Chapter));
    }

    /// <summary>The connection is interrupted once, and then the back-end refuses every retry.</summary>
    [Theory]
    [InlineData("no question", "DELETE")]
    [InlineData("another template", "PUT")]
    [InlineData("a new exercise", "POST")]
    public void RepeatedRefusalsAreReportedAndCanBeRetried(string inFor, string inMethod)
    {
        using var game = AwaitedTests.Open(out _);
        var before = OrderOf(Stored(game));
        game.Server.Fault("/v2/**", "cut", inMethod: inMethod);
        game.Server.Fault("/v2/**", inStatus: 500, inTimes: -1, inMethod: inMethod);
        LeavingTests.Ask(game, inFor);
        game.WaitFor(() => game.Sees("1 change is not saved"), "the word about it", 20);
        game.Picture("refused-" + inFor);
        game.Pass(20);
        Assert.True(game.Sees("1 change is not saved"));
        game.Server.EndFaults();
        game.Tap("Try again");
        game.WaitFor(() => game.Sees("Saved"), "the save", 3);
        Assert.NotEqual(before, OrderOf(Stored(game)));
        Assert.Equal(OrderOf(Stored(game)), OrderOf(Chapter));
    }

    /// <summary>The request with the first name fails three times, and then the one with the second name once.</summary>
    [Fact]
    public void OfSeveralNamesTheLastOneStays()
    {
        using var game = StaffSignInTests.AtTree();
        game.Server.Fault("/v2/**", "cut", inTimes: 3, inMethod: "PUT");
        game.Server.Fault("/v2/**", "pass", inMethod: "PUT");
        game.Server.Fault("/v2/**", "cut", inMethod: "PUT");
        foreach (var name in (string[])["Alpha", "Beta", "Gamma"])
            DataBaseManager.SendRequest(Records.Once(DataBaseManager.CreatePutRequest(ApiList.EditLevel(3)), new() { { "name", name } }), null, null, skipLock: true);
        game.WaitFor(static () => DataBaseManager.Changes.Count == 0, "the answers");
        // Interrupted requests are listed without their form data, so each name appears once.
        Assert.Equal(["Alpha", "Beta", "Gamma"], game.Server.Requests().FindAll(static request => request.Contains("name=", StringComparison.Ordinal) && request.StartsWith("PUT", StringComparison.Ordinal)).ConvertAll(static request => request.Split("name=")[1].Split('&')[0]));
    }

    [Fact]
    public void ACopyWaitsOnlyForWhatIsCopied()
    {
        using var game = AwaitedTests.Open(out _);
        game.Server.Fault("/v2/questions/*", "lose", inTimes: -1, inMethod: "DELETE");
        LeavingTests.Ask(game, "no question");
        Application.GetSystem<MenuSystem>()!.OpenSelectedExercise(Chapter.Exercises[1], Chapter.Exercises[1].Questions[0]);
        game.Tap("Arrange");
        game.Pass(0.5f);
        ArrangeTests.Choose(game, [.. river, "3"]);
        game.Tap("Copy there");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Question copied successfully !"), "the copy");
    }
}
