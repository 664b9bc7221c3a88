using System.Text.Json;

namespace Norvel.Tests;

public sealed class PlayTests : IAsyncLifetime
{
    const string Pupil = "/v3/students/1002";
    readonly TestBackend backend = new();
    string token = "";

    public async ValueTask InitializeAsync()
    {
        await backend.InitializeAsync();
        token = await backend.SignIn();
    }

    public ValueTask DisposeAsync() => backend.DisposeAsync();

    async Task<JsonElement> Chapter() => (await backend.Send($"GET {Pupil}/chapters/301", token)).Data;

    async Task<JsonElement> ScoreOf(int inExercise) =>
        (await Chapter()).List("exercises").Single(exercise => exercise.Int("id") == inExercise).GetProperty("score");

    async Task Send(params string[] inScores) => Assert.Equal(200, (await backend.Form($"POST {Pupil}/scores", token,
        [.. inScores.SelectMany((score, i) => new[] { $"scores[{i}]", score })])).Code);

    static string Score(int inExercise, int inStars, int inTime, bool inCanUpdate, bool inIsDone = true, string inPayment = "") =>
        $$"""{"payment":"{{inPayment}}","rewardType":2,"reward":{{inStars}},"id":0,"exerciseId":{{inExercise}},"score":9999,"time":{{inTime}},"isDone":{{(inIsDone ? "true" : "false")}},"totalMistakes":1,"stars":{{inStars}},"canUpdate":{{(inCanUpdate ? "true" : "false")}},"attemptTime":5,"attemptMistakes":1,"initialStatus":false,"nextTimeResetAt":""}""";

    [Fact]
    public async Task AChapterHoldsWhatCanBePlayed()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        var chapter = await Chapter();
        Assert.Equal([601, 602], chapter.List("exercises").Select(exercise => exercise.Int("id")));
        Assert.Equal((6, 0, 10), (chapter.Int("totalStars"), chapter.Int("collectedStars"), chapter.Int("language")));
        var order = chapter.GetProperty("exercises")[1];
        Assert.True(order.GetProperty("score").Flag("canUpdate"));
        Assert.Equal("The farm", order.GetProperty("questions")[0].GetProperty("situation").Text("title"));
        Assert.Equal("animals", chapter.GetProperty("exercises")[0].GetProperty("questions")[0].GetProperty("tags")[0].Text("label"));

        var icons = await backend.Send("GET /v2/icons/chapter/301", token);
        Assert.Equal([101, 111], icons.Json.List("icons").Select(icon => icon.Int("id")));
        var clips = await backend.Send("GET /v2/chapters/301/vocals", token);
        Assert.Equal(["clip_201", "clip_202", "clip_205"], clips.Json.List("references").Select(clip => clip.GetString()));
    }

    [Fact]
    public async Task WhatIsOnlyReadCountsButGivesNoStars()
    {
        var chapter = (await backend.Send($"GET {Pupil}/chapters/302", token)).Data;
        Assert.Equal((0, 1, 1), (chapter.Int("totalStars"), chapter.Int("totalExercises"), chapter.Int("doneExercises")));
        Assert.Equal((100.0, true), (chapter.GetProperty("progress").GetDouble(), chapter.Flag("isDone")));
    }

    [Fact]
    public async Task SubjectsAndGroupsSpeakTheLanguageOfTheProgram()
    {
        var subjects = (await backend.Send($"GET {Pupil}/subjects", token, "fr")).Data;
        Assert.Contains("Anglais", subjects.EnumerateArray().Select(subject => subject.Text("title")));
        var groups = (await backend.Send($"GET {Pupil}/subjects/10/chapter-types", token, "fr")).Data;
        Assert.Equal("Leçons", groups[0].Text("name"));
    }

    [Fact]
    public async Task DocumentsAreReachedAtTheServersOwnAddress()
    {
        var question = (await backend.Send($"GET {Pupil}/chapters/302", token)).Data.GetProperty("exercises")[0].GetProperty("questions")[0];
        Assert.Equal($"{backend.Address}/resources/documents/exam.pdf?download=1", question.GetProperty("fields")[0].Text("textB"));
        using var client = new HttpClient();
        using var story = await client.GetAsync(question.Text("srtUrl"));
        Assert.Equal(story.Content.Headers.ContentLength, (await story.Content.ReadAsByteArrayAsync()).Length);
        Assert.NotNull(story.Headers.ETag);
        Assert.Equal(404, (int)(await client.GetAsync(backend.Address + "/resources/..%2Fcourse.json")).StatusCode);
        Assert.Equal(404, (int)(await client.GetAsync(backend.Address + "/resources/%2e%2e/course.json")).StatusCode);
    }

    [Fact]
    public async Task AFinishedExerciseIsClosedForADayAndNeverLosesStars()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await Send(Score(601, 2, 30, inCanUpdate: false), Score(424242, 3, 1, true), Score(602, 1, 10, true));
        var closed = await ScoreOf(601);
        Assert.Equal((20, 2, false), (closed.Int("score"), closed.Int("stars"), closed.Flag("canUpdate")));
        Assert.EndsWith("Z", closed.Text("nextTimeResetAt"));

        await Send(Score(601, 3, 99, true));
        Assert.Equal(2, (await ScoreOf(601)).Int("stars"));

        await backend.Dev("POST /dev/clock", """{"addSeconds":86401}""");
        var open = await ScoreOf(601);
        Assert.Equal((true, true, ""), (open.Flag("canUpdate"), open.Flag("isDone"), open.Text("nextTimeResetAt")));
        await Send(Score(601, 1, 40, true));
        var replayed = await ScoreOf(601);
        Assert.Equal((2, 40), (replayed.Int("stars"), replayed.Int("time")));
    }

    /// <summary>Each device has paid when the exercise was finished there. Results come again when their answer was lost, and before the gains.</summary>
    [Fact]
    public async Task AnExerciseFinishedOnTwoDevicesPaysOnce()
    {
        const string Reports = "POST /v2/students/1002/achievements";
        async Task<int> Cakes() => (await backend.Send("GET /v3/students/1002/achievements", token)).Data.Int("cakes");
        async Task<bool> TakesBack(string inScore) => (await backend.Form($"POST {Pupil}/scores", token, "scores[0]", inScore)).Data.Flag("takesBack");
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await backend.Form("POST /v2/students/1002/tumbo", token, "spending", "all", "spentDonuts", "0", "spentCakes", "100000");
        foreach (var isFirst in new[] { true, false })
        {
            Assert.Equal(!isFirst, await TakesBack(Score(601, 2, 30, inCanUpdate: false, inPayment: "one")));
            if (isFirst) await backend.Form(Reports, token, "cakes", "2", "report", "a");
        }
        Assert.Equal(2, await Cakes());
        // Nobody knows whether the first answer arrived.
        for (var i = 0; i < 2; i++) Assert.True(await TakesBack(Score(601, 3, 20, inCanUpdate: false, inPayment: "other")));
        await backend.Form(Reports, token, "cakes", "3", "report", "b");
        Assert.Equal(2, await Cakes());
        // A day later it pays again.
        await backend.Dev("POST /dev/clock", """{"addSeconds":86401}""");
        Assert.False(await TakesBack(Score(601, 3, 50, inCanUpdate: false, inPayment: "next")));
        Assert.Equal(2, await Cakes());
    }

    /// <summary>Each device tells what it knows: its own chapter and what was finished before.</summary>
    [Fact]
    public async Task ChaptersFinishedOnTwoDevicesCountAsTwo()
    {
        var parent = await backend.SignIn(TestBackend.Other);
        async Task<int> Finish(string inTime, params int[] inExercises)
        {
            foreach (var exercise in inExercises) await backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(exercise, 2, 30, inCanUpdate: false));
            return (await backend.Form("POST /v2/students/1007/achievements", parent, "addedTime", inTime, "finishedChapters", "1")).Json.Int("finishedChapters");
        }
        Assert.Equal(1, await Finish("1", 601, 602));
        Assert.Equal(2, await Finish("2", 611));
    }

    /// <summary>The result from the middle of the exercise was longer on its way than that of its end.</summary>
    [Fact]
    public async Task AFinishedExerciseStaysFinished()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await Send(Score(601, 2, 30, inCanUpdate: true));
        await Send(Score(601, 0, 10, inCanUpdate: true, inIsDone: false));
        var score = await ScoreOf(601);
        Assert.Equal((true, 2, 30), (score.Flag("isDone"), score.Int("stars"), score.Int("time")));
    }

    [Fact]
    public async Task AbsurdTimesCloseNothing()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await Send(Score(601, 3, int.MaxValue, true), Score(602, 3, int.MaxValue, true));
        Assert.Equal(86_400, (await ScoreOf(601)).Int("time"));
        Assert.Equal(200, (await backend.Send($"GET {Pupil}/subjects", token)).Code);
    }

    [Fact]
    public async Task AScoreThatCannotBeReadStoresNothing()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        var answer = await backend.Form($"POST {Pupil}/scores", token, "scores[0]", Score(601, 3, 10, true), "scores[1]", "{not json");
        Assert.Equal(422, answer.Code);
        Assert.Equal(0, (await ScoreOf(601)).Int("stars"));
    }

    [Fact]
    public async Task NamesComeInTheLanguageOfTheProgram()
    {
        var year = await backend.Send("GET /v3/levels", inLocale: "fr");
        Assert.Equal("3e année", year.Data[0].Text("name"));
        var config = await backend.Send("GET /v2/getConfig");
        Assert.Equal("أطعمني", config.Json.Text("feedTumboMessage"));
        // What staff read they may send back: it stays as it is stored.
        Assert.Equal("Year 3", (await backend.Send("GET /v3/levels", await backend.SignInStaff(), "fr")).Data[0].Text("name"));
    }
}
