using System.Text.Json;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Norvel.Backend;
using Norvel.Backend.Editing;
using Norvel.Backend.Storage;

namespace Norvel.Tests;

/// <summary>A newer program opens data that authors have changed, and an older program opens newer data.</summary>
public sealed class CourseUpdateTests : IAsyncLifetime
{
    readonly TestBackend backend = new();
    string staff = "", parent = "";

    public async ValueTask InitializeAsync()
    {
        await backend.InitializeAsync();
        (staff, parent) = (await backend.SignInStaff(), await backend.SignIn());
    }

    public ValueTask DisposeAsync() => backend.DisposeAsync();

    async Task<JsonElement> Ask(string inPath, string? inToken = null) => (await backend.Send("GET " + inPath, inToken ?? staff)).Json;

    async Task<JsonElement> Write(string inRequest, params string[] inForm)
    {
        var answer = await backend.Form(inRequest, staff, inForm);
        Assert.Equal(200, answer.Code);
        return answer.Json;
    }

    Task Update(int inEdition, Action<JsonNode> inChange) => backend.Restart(text =>
    {
        var course = JsonNode.Parse(text)!;
        course["edition"] = inEdition;
        inChange(course);
        return course.ToJsonString();
    });

    /// <summary>The new course has one more picture before the others, another number for an avatar, one voice less, no exam paper and no competitions.</summary>
    static void Renew(JsonNode inCourse)
    {
        var icons = inCourse["icons"]!.AsArray();
        foreach (var (name, id) in new[] { ("cat", 102), ("astronaut", 8) })
            icons.Single(icon => (string?)icon!["name"] == name)!["id"] = id;
        icons.Add(JsonNode.Parse("""{ "id": 101, "name": "ant", "atlasReference": "pictures_1", "category": "pictures" }"""));
        var clips = inCourse["clips"]!.AsArray();
        clips.Remove(clips.Single(clip => (int?)clip!["id"] == 205));
        inCourse["labels"]!.AsArray().Add(JsonNode.Parse("""{ "id": 42, "levelId": 5, "subjectId": 10, "label": "plants" }"""));
        inCourse["chapters"]![0]!["title"] = "At our house";
        inCourse["chapters"]![1]!["title"] = "Great exam";
        inCourse["chapters"]![1]!["exercises"] = new JsonArray();
        inCourse["rewardCategories"]![0]!["title"] = "Patience";
        inCourse["competitions"] = new JsonArray();
    }

    [Fact]
    public async Task ANewCourseKeepsTheChangesOfStaffAndReplacesTheRest()
    {
        await Write("PUT /v2/questions/701", "mainQuestion", "Which one is ours?");
        await Write("POST /v2/icons/101", "name", "Our cat");
        await Write("POST /v2/labels", "levelId", "5", "subjectId", "10", "label", "plants");
        var own = (await Write("POST /v2/chapters", "name", "Our chapter", "levelId", "5", "subjectId", "10", "chapterTypeId", "2", "index", "9", "iconId", "302")).Int("id");
        await backend.Form("POST /v3/students/1002/scores", parent, "scores[0]", """{"exerciseId":611,"stars":3,"isDone":true}""");
        var stars = (await backend.Send("GET /v3/students/1002/achievements", parent)).Data.Int("stars");
        Execute("UPDATE users SET avatarId = 7 WHERE id = 1002");

        // The second update must find the authors' changes just like the first.
        for (var edition = 1; edition <= 2; edition++)
        {
            await Update(edition, Renew);
            var chapter = await Ask("/v2/levels/5/subjects/10/chapters/301");
            Assert.Equal("At home", chapter.Text("title"));
            var questions = chapter.List("exercises").SelectMany(exercise => exercise.List("questions")).ToList();
            Assert.Equal(("Which one is ours?", 0), (questions[0].Text("mainQuestion"), questions[0].Int("mainQuestionVocalId")));
            Assert.Equal((102, 201), (questions[1].GetProperty("fields")[0].Int("iconA"), questions[1].GetProperty("fields")[0].Int("textAVocal")));
            Assert.Equal(("Our cat", "ant"), (await Name(1), await Name(0)));
            Assert.Equal("Our chapter", (await Ask($"/v2/levels/5/subjects/10/chapters/{own}")).Text("title"));
            Assert.Equal("Great exam", (await Ask("/v2/levels/5/subjects/10/chapters/302")).Text("title"));
            Assert.Equal(["animals", "plants"], (await Ask("/v2/labels/levels/5/subjects/10")).EnumerateArray().Select(label => label.Text("label")));
            Assert.Equal("Patience", (await Ask("/v2/students/1002/reward-categories", parent))[0].Text("title"));
            Assert.Equal(stars, (await backend.Send("GET /v3/students/1002/achievements", parent)).Data.Int("stars"));
            Assert.Equal(8, (await backend.Send("GET /v3/students/1002", parent)).Data.Int("avatarId"));
            // The pupil takes part in this competition, so it goes on.
            Assert.Equal("Long run", (await Ask("/v2/students/1002/competitions", parent)).GetProperty("currentCompetition").Text("displayedTitle"));
        }

        async Task<string?> Name(int inCategory) => (await Ask($"/v2/iconCategories/{inCategory}/icons")).List("icons").Single().Text("name");
    }

    /// <summary>Each course has another picture under the same number.</summary>
    [Fact]
    public async Task AReplacedPictureHasItsOwnName()
    {
        foreach (var (edition, picture) in ((string[])["polar-bear", "t-shirt"]).Index())
        {
            await Update(edition + 1, course => course["icons"]!.AsArray().Single(icon => (int?)icon!["id"] == 111)!["name"] = picture);
            var name = picture.Replace('-', ' ');
            foreach (var key in (string[])[name, picture])
                Assert.Equal([name], (await Ask($"/v2/icons-search?key={key}")).List("icons").Select(icon => icon.Text("name")));
        }
    }

    /// <summary>The new course calls the cat and the farm by other words, and has an icon of the cat for chapters, too. An author has renamed the farm.</summary>
    [Fact]
    public async Task EveryPictureIsFoundOnceByItsWord()
    {
        await Write("POST /v2/icons/111", "name", "Our farm");
        await Update(1, course =>
        {
            foreach (var icon in course["icons"]!.AsArray().Where(icon => (int?)icon!["id"] is 101 or 111 or 302))
                (icon!["name"], icon["word"]) = (int?)icon["id"] == 111 ? ("farm", "barn") : ("cat", "kitten, puss");
        });
        foreach (var (path, cat) in new[] { ("/v2/icons-search?", 101), ("/v2/icons/level/5?withPagination=true&", 302) })
        {
            async Task<IEnumerable<int>> Find(string inKey) => (await Ask($"{path}key={inKey}")).List("icons").Select(icon => icon.Int("id"));
            Assert.Equal([cat], await Find("puss"));
            Assert.Equal([111], await Find("farm"));
            Assert.Empty(await Find("barn"));
        }
    }

    [Fact]
    public async Task PicturesWithTheWholeWordComeFirst()
    {
        await Write("POST /v2/icons/101", "name", "train");
        await Write("POST /v2/icons/111", "name", "weather, rain, water");
        Assert.Equal([111, 101], (await Ask("/v2/icons-search?key=Rain")).List("icons").Select(icon => icon.Int("id")));
    }

    /// <summary>An earlier course had an exam among the lessons, and an author has changed the only exam that is in its place.</summary>
    [Fact]
    public async Task OnlyTheNewCourseSaysWhichChapterTypesAreForExams()
    {
        Execute("INSERT INTO examTypes VALUES (1, 60)");
        await Write("PUT /v2/chapters/302", "name", "Our exam");
        await Update(1, Renew);
        Assert.Equal("2: 600", Execute("SELECT group_concat(chapterTypeId || ': ' || chapterTime) FROM examTypes"));
    }

    /// <summary>
    /// An author has renamed "Year 3" and added two years after it, for which "Year 5" had to make room. The new course begins with two more
    /// years, and also has another name for "Year 5".
    /// </summary>
    [Fact]
    public async Task LevelsOfStaffKeepTheirPlacesInANewCourse()
    {
        await Write("PUT /v2/levels/3", "name", "Third year");
        foreach (var name in (string[])["Year 4b", "Year 4a"])
            await Write("POST /v3/levels", "name", name, "index", "2");
        for (var edition = 1; edition <= 2; edition++)
        {
            await Update(edition, course =>
            {
                var levels = course["levels"]!.AsArray();
                levels[1]!["name"] = $"Year 5, edition {edition}";
                for (var year = 2; year > 0; year--)
                    levels.Insert(0, new JsonObject { ["id"] = year, ["name"] = $"Year {year}" });
                foreach (var (place, level) in levels.Index())
                    level!["index"] = place + 1;
            });
            Assert.Equal(["Year 1", "Year 2", "Third year", "Year 4a", "Year 4b", $"Year 5, edition {edition}", "Trial year"],
                (await backend.Send("GET /v3/levels", staff)).Data.EnumerateArray().Select(level => level.Text("name")));
        }
    }

    /// <summary>A school has added English to its own year and taken it out of Year 3. Both new courses teach English in Years 3, 5 and 6.</summary>
    [Fact]
    public async Task ASubjectThatAuthorsHaveMovedAlsoBelongsToTheYearsOfANewCourse()
    {
        var own = (await backend.Form("POST /v3/levels", staff, "name", "Year 4")).Data.Int("id");
        await Write($"PUT /v2/levels/{own}", "subjects[0]", "10");
        await Write("PUT /v2/levels/3", "seen[subjects]", "10");
        for (var edition = 1; edition <= 2; edition++)
        {
            await Update(edition, static course =>
            {
                course["levels"]!.AsArray().Add(JsonNode.Parse("""{ "id": 6, "name": "Year 6", "index": 6 }"""));
                foreach (var subject in course["subjects"]!.AsArray())
                    subject!["levels"]!.AsArray().Add(6);
            });
            Assert.Equal([(3, ""), (5, "10 1"), (6, "10 1"), (own, "10")],
                (await backend.Send("GET /v3/levels", staff)).Data.EnumerateArray().Where(static level => !level.Flag("isDev"))
                    .Select(static level => (level.Int("id"), string.Join(' ', level.List("subjects").Select(static subject => subject.Int("id"))))).Order());
        }
    }

    /// <summary>
    /// A program refuses the data of a newer course, because it lacks that course's pictures and voices. It also refuses a database of a later
    /// version, or of a version too old to be upgraded. The data stay unchanged.
    /// </summary>
    [Theory]
    [InlineData(0)]
    [InlineData(14)]
    [InlineData(99)]
    public async Task DataOfAnotherProgramStayAsTheyAre(int inVersion)
    {
        await Update(7, Renew);
        if (inVersion > 0)
            Execute($"PRAGMA user_version = {inVersion}");
        await Assert.ThrowsAsync<OtherDataException>(() => Update(inVersion > 0 ? 7 : 6, static _ => { }));
        Assert.Equal("Great exam", Execute("SELECT title FROM chapters WHERE id = 302"));
    }

    /// <summary>
    /// Existing databases contain hashes of the course's records. If a new version computed them differently, every chapter would count as
    /// changed by authors, and the next course wouldn't replace it.
    /// </summary>
    [Fact]
    public void TheHashOfARecordIsTheSameInAllVersions() => Assert.Equal("9b325b27104c", Execute("SELECT print FROM shipped WHERE kind = 'chapters' AND id = 301"));

    /// <summary>A change that isn't noticed is lost with the next course.</summary>
    [Fact]
    public void EveryChangeByStaffIsRecognizedAsTheirs()
    {
        using var store = new Store(Path.Combine(backend.DataFolder, "backend.db"));
        store.Do(db =>
        {
            Assert.Empty(Shipped.FindOwn(db));
            foreach (var (table, keys) in new[]
            {
                ("levels", TreeRequests.LevelKeys), ("subjects", TreeRequests.SubjectKeys), ("chapters", TreeRequests.ChapterKeys), ("exercises", ExerciseRequests.Keys),
                ("questions", QuestionRequests.Keys), ("fields", FieldRequests.Keys), ("situations", SituationRequests.Keys),
            })
                foreach (var key in keys)
                {
                    db.Execute($"SAVEPOINT shipped; UPDATE {table} SET [{key}] = iif(typeof([{key}]) = 'text', [{key}] || '!', [{key}] + 1) WHERE id = (SELECT min(id) FROM {table})");
                    Assert.True(Shipped.FindOwn(db).Count == 1, $"{key} of {table} isn't in any print: see Shipped.cs");
                    db.Execute("ROLLBACK TO shipped");
                }
        });
    }

    object? Execute(string inSql)
    {
        using var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False");
        database.Open();
        using var command = database.CreateCommand();
        command.CommandText = inSql;
        return command.ExecuteScalar();
    }
}
