using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Dapper;
using Microsoft.Data.Sqlite;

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
        $$"""{"payment":"{{(inPayment != "" ? inPayment : Guid.NewGuid().ToString())}}","id":0,"exerciseId":{{inExercise}},"score":9999,"time":{{inTime}},"isDone":{{(inIsDone ? "true" : "false")}},"totalMistakes":1,"stars":{{inStars}},"canUpdate":{{(inCanUpdate ? "true" : "false")}},"attemptTime":5,"attemptMistakes":1,"initialStatus":false,"nextTimeResetAt":""}""";

    /// <summary>Deletes the sample result of exercise 601. It has three stars already, so a later result couldn't add points to the competition.</summary>
    void DeleteSampleResult()
    {
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        Assert.Equal(1, database.Execute("DELETE FROM finishes WHERE pupilId = 1002 AND exerciseId = 601"));
    }

    [Fact]
    public async Task AChapterHoldsWhatCanBePlayed()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        // An author has begun this exercise but not finished it, so pupils don't get it.
        var staff = await backend.SignInStaff();
        var begun = (await backend.Form("POST /v2/exercises", staff, "chapterId", "301", "index", "2")).Json.Int("id");
        Assert.Equal(200, (await backend.Form("POST /v2/questions", staff, "exerciseId", $"{begun}", "templateId", "1")).Code);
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

    /// <summary>If such a chapter counted, no pupil could ever complete its subject.</summary>
    [Fact]
    public async Task ALockedChapterDoesNotCountForItsSubject()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("UPDATE chapters SET isUnlocked = 0 WHERE id = 301");
        var subject = (await backend.Send($"GET {Pupil}/subjects", token)).Data.EnumerateArray().Single(static subject => subject.Int("id") == 10);
        Assert.Equal((0, 100.0), (subject.Int("totalStars"), subject.GetProperty("progress").GetDouble()));
        Assert.Equal(6, (await Chapter()).Int("totalStars"));
    }

    [Fact]
    public async Task ChaptersAndSubjectsAreComingSoonWhileTheyHaveNothingToPlay()
    {
        var staff = await backend.SignInStaff();
        async Task<int> Create(string inRecord, params string[] inForm) => (await backend.Form("POST /v2/" + inRecord, staff, inForm)).Json.Int("id");
        async Task<bool> IsSoon(int inId) => (await backend.Send($"GET {Pupil}/subjects/10/chapter-types", token)).Data
            .EnumerateArray().SelectMany(type => type.List("chapters")).Single(chapter => chapter.Int("id") == inId).Flag("isComingSoon");
        var chapter = await Create("chapters", "name", "Water", "levelId", "5", "subjectId", "10", "chapterTypeId", "1");
        Assert.True(await IsSoon(chapter));
        var exercise = await Create("exercises", "chapterId", $"{chapter}");
        await Create("questions/701/exercises/" + exercise + "/clone");
        Assert.Equal((false, false), (await IsSoon(chapter), await IsSoon(301)));

        // The second chapter is emptied after a pupil has played it.
        async Task<int> Stars() => (await backend.Send($"GET {Pupil}/achievements", token)).Data.Int("stars");
        var stars = await Stars();
        foreach (var id in new[] { 601, 602, 603, 604 })
            await backend.Form($"DELETE /v2/exercises/{id}", staff);
        Assert.Equal((true, stars), (await IsSoon(301), await Stars()));

        async Task<List<(int, bool)>> Subjects() => [.. (await backend.Send($"GET {Pupil}/subjects", token)).Data.EnumerateArray().Select(static subject => (subject.Int("id"), subject.Flag("isComingSoon")))];
        // Lessons of another year don't make a subject appear in this one.
        await Create("chapters", "name", "الهواء", "levelId", "3", "subjectId", "1", "chapterTypeId", "1");
        Assert.Equal([(10, false)], await Subjects());
        foreach (var id in new[] { exercise, 611 })
            await backend.Form($"DELETE /v2/exercises/{id}", staff);
        await Create("chapters", "name", "الماء", "levelId", "5", "subjectId", "1", "chapterTypeId", "1");
        Assert.Equal([(10, true), (1, true)], await Subjects());
    }

    [Fact]
    public async Task TheDashboardTellsWhatWasPractisedThisWeekAndWhatIsStillHard()
    {
        var parent = await backend.SignIn(TestBackend.Other);
        Task Finish(int inExercise, int inStars) => backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(inExercise, inStars, 30, inCanUpdate: inStars == 0));
        async Task Check(int inExercises, int inDays, string inTime, string inWentWell, string inToPractise)
        {
            var page = (await backend.Send($"GET /1007/dashboard?token={parent}", inLocale: "en")).Text;
            Assert.Equal([$"{inExercises}", $"{inDays}", inTime], Regex.Matches(page, ": (.*)</p>").Select(static card => card.Groups[1].Value));
            Assert.Contains($"<td>English</td><td>{inWentWell}</td><td>{inToPractise}</td>", page);
        }
        // Begins at noon, so that no midnight falls between two results.
        backend.Time.Pass(TimeSpan.FromHours(36) - backend.Time.GetUtcNow().TimeOfDay);
        await Check(0, 0, "0 min", "", "");
        // A page was only read. The restart stores a result for it.
        await Finish(611, 0);
        await backend.Form("POST /v2/students/1007/scores/chapters/302/reset", parent);
        await Check(0, 0, "0 min", "", "");
        await Finish(601, 1);
        await Check(1, 1, "0 min", "", "<mark>Lessons – At home</mark>");
        backend.Time.Pass(TimeSpan.FromDays(2));
        await Finish(601, 2);
        // An exam with one star is never a chapter to practise.
        await Finish(611, 1);
        await Check(3, 2, "0 min", "At home", "");
        // The first result is too old now.
        backend.Time.Pass(TimeSpan.FromDays(5));
        await Finish(611, 3);
        await Check(3, 2, "0 min", "Exam", "");
        // A week in which only time was added.
        backend.Time.Pass(TimeSpan.FromDays(7));
        await backend.Earn(parent, inSeconds: 75 * 60, inPupil: 1007);
        await Check(0, 0, "1 h 15 min", "Exam", "");
        // In another school year, which also has English lessons, the old chapters no longer count.
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("UPDATE chapters SET isUnlocked = 1 WHERE id = 303");
        await backend.Form("POST /v2/exercises/601/chapters/303/clone", await backend.SignInStaff());
        await backend.Form("POST /v3/students/1007/update-level", parent, "newLevelId", "3", "password", TestBackend.Password);
        await Check(0, 0, "1 h 15 min", "", "");
    }

    [Fact]
    public async Task ASubjectIsTaughtInTheLanguageOfTheProgram()
    {
        await backend.Restart(inMeanwhile: () =>
        {
            using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
            database.Execute("""
                INSERT INTO subjects VALUES (20, 3, 'Maths', '', 1, 10, 0, 0, 1), (21, 4, 'الرياضيات', '', 1, 1, 0, 0, 1), (22, 5, 'Mathématiques', '', 1, 14, 0, 0, 1);
                INSERT INTO levelSubjects (levelId, subjectId) VALUES (5, 20), (5, 21), (5, 22);
                UPDATE chapters SET subjectId = id - 281, levelId = 5;
                INSERT INTO translations VALUES ('Maths', 'الرياضيات', 'Maths', 'Maths'), ('الرياضيات', 'الرياضيات', 'Maths', 'Maths')
                """);
        });
        var (parent, staff) = (await backend.SignIn(TestBackend.Other), await backend.SignInStaff());
        async Task Check(string inLocale, params string[] inTitles) => Assert.Equal(inTitles, (await backend.Send("GET /v3/students/1007/subjects", parent, inLocale)).Data
            .EnumerateArray().Where(static subject => subject.Int("id") is 20 or 21).Select(static subject => subject.Text("title")));
        await Check("ar", "الرياضيات");
        await Check("en", "Maths");
        // The French subject has nothing to play yet.
        await Check("fr", "Maths – English", "الرياضيات – العربية");

        foreach (var exercise in new[] { 601, 602 })
        {
            await backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(exercise, 3, 30, inCanUpdate: false));
            await Check("ar", "Maths – English", "الرياضيات");
            await Check("en", "Maths");
        }
        await backend.Form("POST /v2/students/1007/scores/chapters/301/reset", parent);
        await Check("ar", "Maths – English", "الرياضيات");

        // What a school names and writes changes nothing for pupils who learn in another language.
        async Task Write(int inLevel, int inSubject)
        {
            var chapter = (await backend.Form("POST /v2/chapters", staff, "name", "Water", "levelId", $"{inLevel}", "subjectId", $"{inSubject}", "chapterTypeId", "1")).Json.Int("id");
            Assert.Equal(200, (await backend.Form($"POST /v2/exercises/601/chapters/{chapter}/clone", staff)).Code);
        }
        await backend.Form("PUT /v2/subjects/21", staff, "name", "الأعداد");
        await Write(5, 21);
        await Check("en", "Maths");
        await Write(5, (await backend.Form("POST /v3/subjects", staff, "name", "Maths", "levels[]", "5", "language", "fr")).Data.Int("id"));
        await Check("fr", "Maths – English", "الأعداد");

        // A school's own year has most lessons in one language only.
        var year = (await backend.Form("POST /v3/levels", staff, "name", "Year 4")).Data.Int("id");
        await backend.Form($"PUT /v2/levels/{year}", staff, "subjects[0]", "20", "subjects[1]", "21");
        await Write(year, 20);
        await Write(year, 21);
        await backend.Form("POST /v3/students/1007/update-level", parent, "newLevelId", $"{year}", "password", TestBackend.Password);
        await Check("en", "Maths", "الأعداد");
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
        Assert.Equal((true, true, 1, ""), (open.Flag("canUpdate"), open.Flag("isDone"), open.Int("totalMistakes"), open.Text("nextTimeResetAt")));
        // The pupil has only begun the next attempt.
        await Send(Score(601, 1, 40, true).Replace("\"totalMistakes\":1", "\"totalMistakes\":0"));
        var replayed = await ScoreOf(601);
        Assert.Equal((2, 40, 1), (replayed.Int("stars"), replayed.Int("time"), replayed.Int("totalMistakes")));

        // The exercise is finished while the clock is a month ahead.
        await backend.Dev("POST /dev/clock", """{"addSeconds":2592000}""");
        Assert.True(await Pays("ahead"));
        Assert.False((await ScoreOf(601)).Flag("canUpdate"));
        await backend.Dev("POST /dev/clock", """{"addSeconds":-2592000}""");
        Assert.True((await ScoreOf(601)).Flag("canUpdate"));
        // When the clock really reaches the date of that attempt, the exercise is open and gives cakes again.
        await backend.Dev("POST /dev/clock", """{"addSeconds":2160000}""");
        await Send(Score(602, 1, 40, inCanUpdate: false));
        await backend.Dev("POST /dev/clock", """{"addSeconds":432060}""");
        Assert.True((await ScoreOf(601)).Flag("canUpdate"));
        Assert.True(await Pays("then"));

        // The pupil plays on while the clock is a month behind.
        await backend.Dev("POST /dev/clock", """{"addSeconds":-2592000}""");
        Assert.True((await ScoreOf(601)).Flag("canUpdate"));
        await Send(Score(602, 2, 40, inCanUpdate: false));
        await backend.Dev("POST /dev/clock", """{"addSeconds":2592000}""");
        Assert.False((await ScoreOf(601)).Flag("canUpdate"));
        Assert.False(await Pays("other"));
        // The exercise is still closed after the clock was an hour behind for a while.
        await backend.Dev("POST /dev/clock", """{"addSeconds":-3600}""");
        await Send(Score(602, 2, 40, inCanUpdate: false));
        await backend.Dev("POST /dev/clock", """{"addSeconds":3600}""");
        Assert.False((await ScoreOf(601)).Flag("canUpdate"));

        async Task<bool> Pays(string inPayment)
        {
            var before = (await backend.Earn(token)).Json.Int("cakes");
            await Send(Score(601, 3, 40, inCanUpdate: false, inPayment: inPayment));
            return (await backend.Earn(token, 3, inNumber: inPayment)).Json.Int("cakes") == before + 3;
        }
    }

    /// <summary>
    /// A device without a connection finished one exercise of an exam and used up the exam's time in another. Then the exam was restarted
    /// on a second device, where the first exercise may be done again by now.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task LateResultsOfAnExamDoNotCountForTheNextOne(bool inIsDoneAgain)
    {
        var parent = await backend.SignIn(TestBackend.Other);
        async Task<(int, int)> Had() => ((await backend.Send("GET /v3/students/1007/achievements", parent)).Data.Int("cakes"),
            (await backend.Send("GET /v2/students/1007/competitions", parent)).Json.GetProperty("currentCompetitionData").Int("score"));
        async Task<string> Exam()
        {
            var exam = (await backend.Send("GET /v3/students/1007/chapters/301", parent)).Data;
            return $"{exam.Int("totalTime")} s " + string.Join(", ", exam.List("exercises").Select(exercise => exercise.GetProperty("score")));
        }
        async Task Bring(string inPayment, int inSecondsAgo, params string[] inScores)
        {
            await backend.Form("POST /v3/students/1007/scores", parent, ["sentAt", $"{9000 + inSecondsAgo}", .. inScores.SelectMany((score, i) => new[] { $"scores[{i}]", score[..^1] + ""","endedAt":9000}""" })]);
            await backend.Earn(parent, 2, inNumber: inPayment, inPupil: 1007);
        }
        await backend.Form("POST /v2/students/1007/scores/chapters/301/reset", parent);
        await backend.Dev("POST /dev/clock", """{"addSeconds":1800}""");
        if (inIsDoneAgain) await Bring("new", 0, Score(601, 1, 20, inCanUpdate: false, inPayment: "new"));
        var (exam, (cakes, points)) = (await Exam(), await Had());
        for (var i = 0; i < 2; i++)
        {
            await Bring("old", 3600, Score(601, 3, 30, inCanUpdate: false, inPayment: "old"), Score(602, 0, 600, inCanUpdate: true, inIsDone: false));
            Assert.Equal(exam, await Exam());
            Assert.Equal((cakes + 2, inIsDoneAgain ? points + 20 : points + 30), await Had());
        }
        // A third device sends its result late, too.
        await Bring("third", 3000, Score(601, 3, 30, inCanUpdate: false, inPayment: "third"));
        Assert.Equal((exam, cakes + 2), (await Exam(), (await Had()).Item1));
    }

    /// <summary>
    /// A device finished all exercises of an exam an hour ago, and the exam was restarted on another device before everything had arrived.
    /// Results (601) and the gains that were paid for them (+601) are uploaded separately.
    /// </summary>
    [Theory]
    [InlineData("601 +601 602 +602 anew")]
    [InlineData("601 +601 anew 602 +602")]
    [InlineData("anew +602 +601 602 601")]
    [InlineData("anew 601 602 +601 +602")]
    public async Task AFinishedExamCountsAlthoughItWasRestarted(string inOrder)
    {
        var parent = await backend.SignIn(TestBackend.Other);
        foreach (var step in inOrder.Split(' '))
            if (step == "anew")
                await backend.Form("POST /v2/students/1007/scores/chapters/301/reset", parent);
            else if (step[0] == '+')
                await backend.Earn(parent, 3, inNumber: step[1..], inPupil: 1007);
            else
                await backend.Form("POST /v3/students/1007/scores", parent, "sentAt", "12600",
                    "scores[0]", Score(int.Parse(step), 3, 30, inCanUpdate: false, inPayment: step)[..^1] + ""","endedAt":9000,"round":1}""");
        var counts = (await backend.Send("GET /v3/students/1007/achievements", parent)).Data;
        Assert.Equal((1, 2), (counts.Int("finishedChapters"), counts.Int("mostQuestions")));
    }

    /// <summary>A restart deletes the scores. An exercise that was only read has no other stored result, so the back-end creates one before that.</summary>
    [Fact]
    public async Task QuestionsThatWereOnlyReadStillCountAfterARestart()
    {
        var parent = await backend.SignIn(TestBackend.Other);
        async Task<int> Reached() => (await backend.Send("GET /v3/students/1007/achievements", parent)).Data.Int("mostQuestions");
        await backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(602, 0, 10, inCanUpdate: true));
        Assert.Equal(1, await Reached());
        await backend.Form("POST /v2/students/1007/scores/chapters/301/reset", parent);
        Assert.Equal(1, await Reached());
    }

    /// <summary>
    /// An exam was restarted on one device, but another device still has the previous round open. Exercises that the second device finishes
    /// after the restart count for the new round, but its playing time doesn't.
    /// </summary>
    [Fact]
    public async Task ADeviceWithAnEarlierRoundAddsItsResultsButNotItsTime()
    {
        async Task<JsonElement> Begin(int inSeen) => (await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token, "round", $"{inSeen}")).Json;
        static JsonElement ScoreOf(JsonElement inExam) => inExam.List("exercises").First().GetProperty("score");
        static int RoundOf(JsonElement inExam) => ScoreOf(inExam).Int("round");
        var first = (await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token)).Json;
        var old = RoundOf(first);
        Assert.Equal(old + 1, RoundOf(await Begin(old)));
        string Old(string inScore) => inScore[..^1] + $$""","round":{{old}}}""";
        await backend.Dev("POST /dev/clock", """{"addSeconds":60}""");
        await Send(Old(Score(602, 0, 590, inCanUpdate: true, inIsDone: false)), Old(Score(601, 3, 600, inCanUpdate: false, inPayment: "lying")));
        // A device that restarts the exam from the earlier round, or repeats its request, doesn't know the current round yet. It gets that round.
        var exam = await Begin(old);
        Assert.Equal((old + 1, 0, 3), (RoundOf(exam), exam.Int("totalTime"), exam.Int("collectedStars")));
        // Once all exercises of this round are done, a restart begins another round.
        await Send([.. exam.List("exercises").Select(exercise => Score(exercise.Int("id"), 3, 5, inCanUpdate: false, inPayment: $"all {exercise.Int("id")}"))]);
        exam = await Begin(old);
        Assert.Equal((old + 2, 0), (RoundOf(exam), exam.Int("collectedStars")));
        Assert.NotEqual(ScoreOf(first).Text("roundBegunAt"), ScoreOf(exam).Text("roundBegunAt"));
    }

    /// <summary>
    /// Each device pays when the exercise is finished there. The result and its gain arrive in any order, and more than once if a response
    /// was lost.
    /// </summary>
    [Theory]
    [InlineData("result gain")]
    [InlineData("gain result")]
    [InlineData("result result gain gain")]
    [InlineData("gain gain result result gain")]
    [InlineData("gain meal result")]
    public async Task AnExerciseFinishedOnTwoDevicesPaysWhatTheBetterResultIsWorth(string inSteps)
    {
        async Task<int> Cakes() => (await backend.Send("GET /v3/students/1002/achievements", token)).Data.Int("cakes");
        Task Eat(string inNumber, int inCakes) => backend.Form("POST /v2/students/1002/tumbo", token, "spending", inNumber, "spentDonuts", "0", "spentCakes", $"{inCakes}");
        async Task Play(string inPayment, int inStars, bool inIsFirst)
        {
            foreach (var step in inSteps.Split(' '))
                if (step == "result")
                {
                    await Send(Score(601, inStars, 30, false, inPayment: inPayment));
                }
                else if (step == "gain") await backend.Earn(token, inStars, inNumber: inPayment);
                else if (!inIsFirst) await Eat(inPayment, 5);
        }
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await Eat("all", 100_000);
        await Play("one", 2, inIsFirst: true);
        Assert.Equal(2, await Cakes());
        await Play("other", 3, inIsFirst: false);
        Assert.Equal(inSteps.Contains("meal") ? 0 : 3, await Cakes());
        // A day later the exercise pays again, with nothing subtracted.
        var before = await Cakes();
        await backend.Dev("POST /dev/clock", """{"addSeconds":86401}""");
        await Play("next", 3, inIsFirst: true);
        Assert.Equal(before + 3, await Cakes());
    }

    /// <summary>
    /// The exercise was open on both devices, or the exam was restarted on one of them in between. If a response gets lost, the result is
    /// sent again.
    /// </summary>
    [Theory]
    [InlineData("worse better", 3)]
    [InlineData("better worse", 3)]
    [InlineData("worse better worse better", 3)]
    [InlineData("better worse better worse", 3)]
    // Every round of an exam is paid.
    [InlineData("worse anew better", 1 + 3)]
    [InlineData("anew worse better", 3)]
    [InlineData("better anew worse better", 3 + 3)]
    public async Task OfTwoDevicesTheBetterResultStaysAndPays(string inSteps, int inPaid)
    {
        var round = 0;
        var parent = await backend.SignIn(TestBackend.Other);
        Task Begin() => backend.Form("POST /v2/students/1007/scores/chapters/301/reset", parent);
        async Task<int> Cakes() => (await backend.Send("GET /v3/students/1007/achievements", parent)).Data.Int("cakes");
        var before = await Cakes();
        foreach (var step in inSteps.Split(' '))
            if (step == "anew")
            {
                await Begin();
                round++;
            }
            else
            {
                var stars = step == "better" ? 3 : 1;
                await backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(601, stars, 30, inCanUpdate: false, inPayment: step + round));
                await backend.Earn(parent, stars, inNumber: $"{step}{round}", inPupil: 1007);
            }
        Assert.Equal(before + inPaid, await Cakes());
        Assert.Contains(3, (await backend.Send("GET /v3/students/1007/subjects", parent)).Data.EnumerateArray().Select(subject => subject.Int("collectedStars")));
        Assert.Contains("<td>3/", (await backend.Send($"GET /1007/dashboard?token={parent}")).Text);
        Assert.Equal(30, (await backend.Send("GET /v2/students/1007/competitions", parent)).Json.GetProperty("currentCompetitionData").Int("score"));
    }

    /// <summary>The other device finished the exercise with a better result, but only after the competition had ended.</summary>
    [Fact]
    public async Task ABetterResultCountsInTheContestInWhichItWasFinished()
    {
        async Task<int> Points() => (await backend.Send("GET /v2/students/1002/competitions", token)).Json.List("previousCompetitions").First(contest => contest.Text("displayedTitle") == "Long run").Int("score");
        DeleteSampleResult();
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        // From noon to midnight, because the exercise opens again after 24 hours.
        backend.Time.Pass(TimeSpan.FromHours(36) - backend.Time.GetUtcNow().TimeOfDay);
        await Send(Score(601, 1, 30, inCanUpdate: false, inPayment: "one"));
        var today = backend.Time.GetUtcNow().ToString("yyyy-MM-dd");
        await backend.Restart(course => course.Replace("2999-12-31", today));
        backend.Time.Pass(TimeSpan.FromHours(12));
        var before = await Points();
        await Send(Score(601, 3, 30, inCanUpdate: false, inPayment: "other"));
        Assert.Equal((3, before), ((await ScoreOf(601)).Int("stars"), await Points()));
    }

    /// <summary>
    /// Two devices were without a connection for days, and responses got lost. The pupil finished the exercise on the first device at 20:00,
    /// and on the second one, where it was still open, at 10:00 on the competition's day with a better result. At 22:00 it was open again on the
    /// first device, and finished there. Just now it was finished on both, after the chapter had been restarted on the second one.
    /// </summary>
    [Fact]
    public async Task ResultsCountTheSameInWhateverOrderTheyArrive()
    {
        var now = backend.Time.GetUtcNow();
        var midnight = new DateTimeOffset(now.Date, TimeSpan.Zero);
        var day = midnight.AddDays(-2).ToString("yyyy-MM-dd");
        await backend.Restart(course => course.Replace("2999-12-31", day).Replace("2020-01-01", day));
        (int stars, DateTimeOffset end, int round)[] results =
            [(1, midnight.AddHours(-52), 1), (2, midnight.AddHours(-38), 1), (1, midnight.AddHours(-26), 1), (2, now.AddSeconds(-60), 2), (3, now.AddSeconds(-30), 1)];
        string[] devices = [token, await backend.SignInAnother()];
        List<string> had = [];
        foreach (var order in Orders([0, 1, 2, 3, 4]))
        {
            var pupil = (await backend.Form("POST /v3/students", token, "fullName", "Zie", "levelId", "5")).Data.Int("id");
            await backend.Form($"POST /v2/students/{pupil}/scores/chapters/301/reset", token);
            foreach (var i in order.Concat(order))
            {
                var (device, sentAt, (stars, end, round)) = (devices[i % 2], backend.Time.GetUtcNow().ToUnixTimeSeconds(), results[i]);
                var score = Score(601, stars, 30, inCanUpdate: false, inPayment: $"{i}")[..^1] + $$""","endedAt":{{end.ToUnixTimeSeconds()}},"round":{{round}}}""";
                Task Gain() => backend.Earn(device, stars, inCoins: 10 * stars, inNumber: $"{i}", inPupil: pupil, inDonuts: 100 * stars);
                if (i % 2 == 0) await Gain();
                await backend.Form($"POST /v3/students/{pupil}/scores", device, "sentAt", $"{sentAt}", "scores[0]", score);
                if (i % 2 == 1) await Gain();
            }
            var counts = (await backend.Send($"GET /v3/students/{pupil}/achievements", token)).Data;
            var points = (await backend.Send($"GET /v2/students/{pupil}/competitions", token)).Json.List("previousCompetitions").Sum(contest => contest.Int("score"));
            var isOpen = (await backend.Send($"GET /v3/students/{pupil}/chapters/301", token)).Data.GetProperty("exercises")[0].GetProperty("score").Flag("canUpdate");
            had.Add($"{counts.Int("cakes")} cakes, {counts.Int("coins")} coins, {counts.Int("donuts")} donuts, {counts.Int("stars")} stars, {points} points, open: {isOpen}");
        }
        const int Paid = 2 + 1 + 2 + 3;
        Assert.Equal([$"{Paid} cakes, {10 * Paid} coins, {100 * Paid} donuts, 2 stars, 20 points, open: False"], had.Distinct());

        static IEnumerable<int[]> Orders(int[] inAll) =>
            inAll.Length == 0 ? [[]] : inAll.SelectMany(first => Orders([.. inAll.Where(other => other != first)]).Select(rest => (int[])[first, .. rest]));
    }

    /// <summary>
    /// The exercise was open on both devices when an author deleted it. The first device may have sent its result before. The pupil keeps
    /// the stars either way.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task AnExerciseThatAnAuthorHasDeletedPaysOnce(bool inWasKnown)
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        var staff = await backend.SignInStaff();
        async Task<int> Play(string inPayment)
        {
            await Send(Score(601, 3, 30, inCanUpdate: false, inPayment: inPayment));
            return (await backend.Earn(token, 3, inNumber: inPayment)).Json.Int("cakes");
        }
        async Task<int> Stars() => (await backend.Send($"GET {Pupil}/achievements", token)).Data.Int("stars");
        var stars = await Stars();
        if (!inWasKnown) await backend.Form("DELETE /v2/exercises/601", staff);
        var cakes = await Play("one");
        await backend.Form("DELETE /v2/exercises/601", staff);
        Assert.Equal((cakes, cakes, cakes), (await Play("one"), await Play("other"), await Play("other")));
        Assert.Equal(stars + 3, await Stars());
    }

    /// <summary>Exercise 605 has never existed. A newer course no longer has 611, which a device without a connection still showed.</summary>
    [Fact]
    public async Task OnlyExercisesThatExistedGivePoints()
    {
        var parent = await backend.SignIn(TestBackend.Other);
        await backend.Restart(course =>
        {
            var newer = JsonNode.Parse(course)!;
            newer["chapters"]![1]!["exercises"] = new JsonArray();
            return newer.ToJsonString();
        });
        foreach (var (exercise, points) in new[] { (605, 0), (611, 30) })
        {
            await backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(exercise, 3, 10, inCanUpdate: false));
            Assert.Equal(points, (await backend.Send("GET /v2/students/1007/competitions", parent)).Json.GetProperty("currentCompetitionData").Int("score"));
        }
    }

    /// <summary>
    /// A family's own back-end stores all results. A common one ignores those that no child can have played in a day, but not the first of an exercise, or a better one.
    /// </summary>
    [Theory]
    [InlineData(null, 990 + 53)]
    [InlineData("https://lumora.example", 1002)]
    public async Task ACommonBackEndLimitsTheResultsOfADay(string? inAddress, int inStored)
    {
        await backend.Restart(inAddress: inAddress is null ? null : new(inAddress));
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        var today = new { day = backend.Time.GetUtcNow().ToString("yyyy-MM-dd") };
        database.Execute("""
            DELETE FROM finishes;
            WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 990)
            INSERT INTO finishes SELECT 1002, n, 611, 1, @day || 'T00:00:00Z', 3, 1 FROM numbers
            """, today);
        string Finish(int inExercise, int inStars) => Score(inExercise, inStars, 10, inCanUpdate: false);
        await Send([.. Enumerable.Range(0, 50).Select(_ => Finish(601, 2)), Finish(601, 3), Finish(601, 3), Finish(602, 1)]);
        Assert.Equal(inStored, database.ExecuteScalar<int>("SELECT count(*) FROM finishes WHERE finishedAt > @day", today));
    }

    /// <summary>
    /// A new result changes the stored stars of competitions by the difference that it makes, so that the others needn't be read. The sums must be
    /// the same as if all results were counted.
    /// </summary>
    [Fact]
    public void TheStarsInContestsAreThoseOfAllResults()
    {
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        database.Open();
        // Three more competitions, on some days of the same week.
        database.Execute("""
            INSERT INTO documents SELECT kind, 90 + value, json_set(documents.json, '$.startDate', '2026-02-0' || value, '$.endDate', '2026-02-0' || (value + 2))
            FROM documents, json_each('[1,2,5]') WHERE kind = 'competitions' AND documents.id = 7
            """);
        var random = new Random(1);
        for (var i = 0; i < 400; i++)
        {
            // Some results are repeated, and later the time of some is corrected.
            database.Execute("INSERT OR IGNORE INTO finishes VALUES (1002, @payment, @exercise, 1, '2026-02-0' || @day || 'T10:00:00Z', @stars, 1)",
                new { payment = $"{random.Next(300)}", exercise = random.Next(40), day = random.Next(1, 10), stars = random.Next(4) });
            if (i % 40 == 0)
                database.Execute("UPDATE finishes SET finishedAt = '2026-02-03T10:00:00Z' WHERE finishedAt > '2026-02-08'");
            Assert.Equal(Rows("countedStars"), Rows("contestStars"));
        }

        List<string> Rows(string inTable) => [.. database.Query<string>($"SELECT pupilId || ' in ' || contestId || ': ' || stars FROM {inTable} ORDER BY 1")];
    }

    /// <summary>Devices of a school that had no connection send their results after the last day. All pupils get their places and prizes at the same time.</summary>
    [Fact]
    public async Task ASchoolsContestIsDecidedForAllAWeekAfterItsEnd()
    {
        const int Day = 86_400;
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("DELETE FROM finishes");
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        var today = backend.Time.GetUtcNow();
        var last = today.ToString("yyyy-MM-dd");
        await backend.Restart(course => course.Replace("2999-12-31", last), inAddress: new("https://lumora.school.example"));
        var other = await backend.SignIn(TestBackend.Other);
        await Finish("1007", other, 601, 0);

        await Pass(1);
        var open = $"0  30 {today.AddDays(7):yyyy-MM-dd}";
        Assert.Equal(open, await Ended("1007", other));
        await Pass(5);
        await Finish("1002", token, 601, 6);
        await Finish("1002", token, 602, 6);
        // This one was finished after the last day, so it doesn't count.
        await Finish("1002", token, 611, 0);
        Assert.Equal(open, await Ended("1007", other));
        await Pass(1);
        (string, string) decided = ("1 Book 60 ", "2 Pen 30 ");
        Assert.Equal(decided, (await Ended("1002", token), await Ended("1007", other)));
        await Finish("1007", other, 602, 7);
        await Finish("1007", other, 611, 7);
        foreach (var days in new[] { 0, 1 })
        {
            await Pass(days);
            Assert.Equal(decided, (await Ended("1002", token), await Ended("1007", other)));
        }

        // The clock was ahead, so the contest goes on, with all results that have arrived.
        await Pass(-8);
        Assert.Equal(("", ""), (await Ended("1002", token), await Ended("1007", other)));
        await Pass(7);
        Assert.Equal(("2 Pen 60 ", "1 Book 90 "), (await Ended("1002", token), await Ended("1007", other)));

        // The server closes contests once a minute.
        async Task Pass(int inDays)
        {
            await backend.Dev("POST /dev/clock", $$"""{"addSeconds":{{inDays * Day}}}""");
            backend.Time.Pass(TimeSpan.FromMinutes(1));
        }

        async Task Finish(string inStudent, string inToken, int inExercise, int inDaysAgo) => Assert.Equal(200, (await backend.Form($"POST /v3/students/{inStudent}/scores", inToken,
            "sentAt", $"{5000 + inDaysAgo * Day}", "scores[0]", Score(inExercise, 3, 10, false)[..^1] + ""","endedAt":5000}""")).Code);

        async Task<string> Ended(string inStudent, string inToken) => string.Join("\n", (await backend.Send($"GET /v2/students/{inStudent}/competitions", inToken)).Json
            .List("previousCompetitions").Where(static result => result.Text("displayedTitle") == "Long run")
            .Select(static result => $"{result.Int("studentRank")} {result.GetProperty("gift").Text("giftName")} {result.Int("score")} {result.Text("decidedOn")}"));
    }

    /// <summary>
    /// The clock was two days ahead when the pupil finished the exercise, and a newer course ends the contest today. When the device sends the
    /// result again, its time is corrected.
    /// </summary>
    [Fact]
    public async Task AContestCountsAnewWhenItsDaysOrTheTimeOfAResultChange()
    {
        var parent = await backend.SignIn(TestBackend.Other);
        async Task<int> Points() => (await backend.Send("GET /v2/students/1007/competitions", parent)).Json.GetProperty("currentCompetitionData").Int("score");
        Task Finish() => backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(601, 3, 10, inCanUpdate: false, inPayment: "one"));
        await backend.Dev("POST /dev/clock", """{"addSeconds":172800}""");
        await Finish();
        Assert.Equal(30, await Points());
        // The restart also sets the clock right.
        await backend.Restart(course => course.Replace("2999-12-31", backend.Time.GetUtcNow().ToString("yyyy-MM-dd")));
        Assert.Equal(0, await Points());
        await Finish();
        Assert.Equal(30, await Points());
    }

    /// <summary>The device missed the response, was switched off until the next day, and then sends the result again.</summary>
    [Fact]
    public async Task AResultThatIsRepeatedADayLaterDoesNotLockTheExercise()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        var result = Score(601, 2, 30, inCanUpdate: false, inPayment: "one");
        await Send(result);
        await backend.Dev("POST /dev/clock", """{"addSeconds":86401}""");
        await Send(result);
        Assert.True((await ScoreOf(601)).Flag("canUpdate"));
        await Send(Score(601, 3, 30, inCanUpdate: false, inPayment: "two"));
        Assert.Equal((3, false), ((await ScoreOf(601)).Int("stars"), (await ScoreOf(601)).Flag("canUpdate")));
    }

    /// <summary>A worse result, a restart, a newer course without the competition, an exercise deleted by an author: none of these takes anything away.</summary>
    [Fact]
    public async Task WhatAPupilHasReachedIsNeverTakenAway()
    {
        async Task<JsonElement> Contests() => (await backend.Send("GET /v2/students/1002/competitions", token)).Json;
        async Task<string> Before() => string.Join("\n", (await Contests()).List("previousCompetitions"));
        async Task<int[]> Reached()
        {
            var counts = (await backend.Send($"GET {Pupil}/achievements", token)).Data;
            var open = (await backend.Send("GET /v2/icons/avatars/1002", token)).Json.List("icons").Count(avatar => avatar.Flag("isUnlocked"));
            return [(await Contests()).GetProperty("currentCompetitionData").Int("score"), counts.Int("mostQuestions"), counts.Int("tumboLevel"), counts.Int("finishedChapters"), open,
                counts.Int("bestExerciseCombo"), counts.Int("bestQuestionCombo"), counts.Int("longestSessionTime")];
        }
        Task Report(string inToken, int inBest) =>
            backend.Form("POST /v2/students/1002/achievements", inToken, "exercisesCombo", $"{inBest}", "questionsCombo", $"{inBest}", "longestSessionTime", $"{inBest}");
        Task Begin() => backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await Send(Score(601, 3, 10, false), Score(602, 3, 10, false));
        await Report(token, 9000);
        var (before, reached) = (await Before(), await Reached());
        Assert.Contains("Spring", before);
        Assert.True(reached[0] >= 60, $"{reached[0]} points");
        Assert.Equal([9000, 9000, 9000], reached[^3..]);
        async Task Check()
        {
            Assert.Equal(before, await Before());
            Assert.Equal(reached, await Reached());
        }
        await Report(await backend.SignInAnother(), 1);
        await Check();
        for (var i = 0; i < 3; i++)
        {
            await Begin();
            await Check();
            Assert.True((await Chapter()).Flag("wasFinished"));
            await Send(Score(601, 1, 10, false), Score(602, 1, 10, false));
            await Check();
        }
        var today = backend.Time.GetUtcNow().ToString("yyyy-MM-dd");
        await backend.Restart(course =>
        {
            var newer = JsonNode.Parse(course)!;
            newer["competitions"]!.AsArray().RemoveAt(0);
            newer["competitions"]![0]!["endDate"] = today;
            return newer.ToJsonString();
        });
        await Check();
        await backend.Form("DELETE /v2/exercises/602", await backend.SignInStaff());
        await Check();
        await backend.Dev("POST /dev/clock", """{"addSeconds":86400}""");
        var ended = (await Contests()).GetProperty("previousCompetitions")[0];
        Assert.Equal(("Long run", reached[0]), (ended.Text("displayedTitle"), ended.Int("score")));
        await Begin();
        Assert.Equal($"{ended}\n{before}", await Before());
    }

    [Fact]
    public async Task ChaptersCountWithTheirResults()
    {
        var parent = await backend.SignIn(TestBackend.Other);
        async Task<int> Finish(params int[] inExercises)
        {
            foreach (var exercise in inExercises) await backend.Form("POST /v3/students/1007/scores", parent, "scores[0]", Score(exercise, 2, 30, inCanUpdate: false));
            return (await backend.Send("GET /v3/students/1007/achievements", parent)).Data.Int("finishedChapters");
        }
        Assert.Equal(1, await Finish(601, 602));
        Assert.Equal(2, await Finish(611));
    }

    /// <summary>The result from the middle of the exercise arrives after the one from its end.</summary>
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
    public async Task AbsurdTimesAreLimited()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        await Send(Score(601, 3, int.MaxValue, true), Score(602, 3, int.MaxValue, true));
        Assert.Equal(86_400, (await ScoreOf(601)).Int("time"));
        Assert.Equal(200, (await backend.Send($"GET {Pupil}/subjects", token)).Code);
    }

    /// <summary>The score that can't be read comes last in a list that is long enough to be stored in several transactions.</summary>
    [Fact]
    public async Task AScoreThatCannotBeReadStoresNothing()
    {
        await backend.Form("POST /v2/students/1002/scores/chapters/301/reset", token);
        var answer = await backend.Form($"POST {Pupil}/scores", token, [.. Enumerable.Range(0, 50).SelectMany(i => new[] { $"scores[{i}]", i < 49 ? Score(601, 3, 10, true) : "{not json" })]);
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
        // Authors may send names back, so they get them as they are stored.
        Assert.Equal("Year 3", (await backend.Send("GET /v3/levels", await backend.SignInStaff(), "fr")).Data[0].Text("name"));
    }
}
