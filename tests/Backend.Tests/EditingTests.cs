/*
 * Checks the requests of the authoring tool, which create, change, order, copy and delete the
 * parts of a course, from levels down to fields and situations. Each test has a backend of its
 * own, signs in as staff and works on the records of the test course, so a number such as 301 or
 * 701 stands for the same chapter or question throughout. Ok sends a form that has to succeed,
 * while refusals go through backend.Form to compare the code. Several tests repeat a request or
 * send what an author with an outdated view would send, and some read as a parent, to see what
 * reaches the pupils.
 */
using System.Text.Json;
using Dapper;
using Microsoft.Data.Sqlite;
using Norvel.Data;

namespace Norvel.Tests;

public sealed class EditingTests : IAsyncLifetime
{
    readonly TestBackend backend = new();
    string token = "";

    /// <summary>
    /// xUnit makes a new instance for each test and runs this first, so no test sees the edits of
    /// another.
    /// </summary>
    public async ValueTask InitializeAsync()
    {
        await backend.InitializeAsync();
        token = await backend.SignInStaff();
    }

    public ValueTask DisposeAsync() => backend.DisposeAsync();

    async Task<JsonElement> Chapter(int inId = 301) => (await backend.Send($"GET /v2/levels/5/subjects/10/chapters/{inId}", token)).Json;

    /// <summary>
    /// Checks the code before handing out the JSON, so a refused request fails here and not at a
    /// missing property later. The /v3 answers used below wrap the record in "data", which the
    /// caller has to unwrap.
    /// </summary>
    async Task<JsonElement> Ok(string inRequest, params string[] inForm)
    {
        var answer = await backend.Form(inRequest, token, inForm);
        Assert.Equal(200, answer.Code);
        return answer.Json;
    }

    static int Id(JsonElement inRecord) => inRecord.Int("id");

    static IEnumerable<int> Ids(JsonElement inList) => inList.EnumerateArray().Select(Id);

    [Fact]
    public async Task TheResponseToASavedQuestionContainsItsFieldsAndTags()
    {
        // Tag 999 is dropped from the answer, and -1 for an icon comes back as 0. Were the text
        // pasted into an SQL statement, its quote would end the string there.
        var saved = await Ok("PUT /v2/questions/701", "id", "701", "exerciseId", "601", "situationId", "-1", "mainQuestion", "Who's “right”? '); DROP TABLE fields; --",
            "time", "20", "successIconId", "-1", "tags", "41,999");
        Assert.Equal("Who's “right”? '); DROP TABLE fields; --", saved.Text("mainQuestion"));
        Assert.Equal([801, 802], Ids(saved.GetProperty("fields")));
        Assert.Equal([41], Ids(saved.GetProperty("tags")));
        // With seen[tags], the author tells which tags were shown before the change. An empty list
        // doesn't match the stored 41, so the request is refused rather than undoing a colleague's
        // choice.
        Assert.Equal(412, (await backend.Form("PUT /v2/questions/701", token, "tags", "", "seen[tags]", "")).Code);
        var gone = Id(await Ok("POST /v2/labels", "levelId", "5", "subjectId", "10", "label", "Deleted"));
        await Ok($"DELETE /v2/labels/{gone}");
        // A label that was deleted in the meantime doesn't count as a difference: of 41 and the
        // deleted one, 41 is left, and that matches the store.
        Assert.Empty(Ids((await Ok("PUT /v2/questions/701", "tags", "", "seen[tags]", $"41,{gone}")).GetProperty("tags")));
        Assert.Equal((2, 0, "easy"), (saved.Int("timerType"), saved.Int("successIconId"), saved.Text("difficultyLevel")));
        Assert.Equal(1, (await Ok("PUT /v2/questions/701", "time", "30", "tags", "")).Int("timerType"));
        Assert.Equal(2, (await Ok("PUT /v2/questions/701", "time", "-5")).Int("timerType"));
        Assert.Equal(51, (await Ok("PUT /v2/questions/702", "situationId", "-1")).GetProperty("situation").Int("id"));
    }

    [Fact]
    public async Task PupilsDownloadTheExamThatItsAuthorHasChosen()
    {
        const string Paper = "https://school.example/june.pdf";
        Assert.Equal(Paper, (await Ok("PUT /v2/fields/811", "textA", Paper)).Text("textB"));
        var chapter = (await backend.Send("GET /v3/students/1002/chapters/302", await backend.SignIn())).Data;
        Assert.Equal(Paper, chapter.GetProperty("exercises")[0].GetProperty("questions")[0].GetProperty("fields")[0].Text("textB"));
    }

    [Fact]
    public async Task AnotherTemplateLeavesNoFields()
    {
        await Ok("PUT /v2/questions/701", "additionalData", "{\"size\":1}");
        // Another author has chosen the same template before.
        var same = await Ok("PUT /v2/questions/701", "templateId", "1", "additionalData", "");
        // Question 701 has template 1 already, so the empty additionalData that comes with the
        // choice must not wipe the colleague's layout.
        Assert.Equal([801, 802], Ids(same.GetProperty("fields")));
        Assert.Equal("{\"size\":1}", same.Text("additionalData"));
        var other = await Ok("PUT /v2/questions/701", "templateId", "100", "additionalData", "");
        Assert.Empty(Ids(other.GetProperty("fields")));
        Assert.Equal("", other.Text("additionalData"));
        var old = await Ok("POST /v2/questions", "exerciseId", "601", "templateId", "41");
        await Ok("POST /v2/fields", "questionId", Id(old).ToString(), "textA", "a pair");
        // Going from template 41 to 6 is an exception to the removal above: the field stays.
        Assert.Single(Ids((await Ok($"PUT /v2/questions/{Id(old)}", "templateId", "6")).GetProperty("fields")));
    }

    /// <summary>A colleague may have chosen another template since.</summary>
    [Fact]
    public async Task LayoutsAndNewFieldsAreRefusedWhenTheyWereMadeForAnotherTemplate()
    {
        // Returns the code, since refusals are expected here. layoutOf and templateId name the
        // template that the change was made for: question 701 has template 1, so 2 is refused with
        // 409 and 1 goes through.
        async Task<int> Send(string inRequest, params string[] inForm) => (await backend.Form(inRequest, token, inForm)).Code;
        Assert.Equal(409, await Send("PUT /v2/questions/701", "additionalData", "{\"size\":2}", "layoutOf", "2"));
        Assert.Equal(409, await Send("POST /v2/fields", "questionId", "701", "templateId", "2"));
        Assert.Equal(200, await Send("PUT /v2/questions/701", "additionalData", "{\"size\":1}", "layoutOf", "1"));
        Assert.Equal(200, await Send("POST /v2/fields", "questionId", "701", "templateId", "1"));
    }

    [Theory]
    [InlineData("/v2/exercises", "chapterId", "301")]
    [InlineData("/v2/exercises/601/chapters/301/clone")]
    [InlineData("/v2/questions", "exerciseId", "601", "templateId", "1")]
    [InlineData("/v2/questions/701/exercises/602/clone")]
    [InlineData("/v2/fields", "questionId", "701")]
    [InlineData("/v2/chapters", "name", "Water", "levelId", "5", "subjectId", "10", "chapterTypeId", "2")]
    public async Task WhatIsCreatedAgainUnderItsNumberIsThereOnce(string inPath, params string[] inForm)
    {
        // The number is the sender's own name for a creation, and the same one leads to the same
        // record. Without it, each request creates another record, as there is nothing to
        // recognise a repetition by.
        async Task<int> Create(params string[] inNumber) => Id(await Ok("POST " + inPath, [.. inForm, .. inNumber]));
        var first = await Create("number", "a");
        Assert.Equal(first, await Create("number", "a"));
        Assert.Equal(4, new[] { first, await Create("number", "b"), await Create(), await Create() }.Distinct().Count());
    }

    [Theory]
    [InlineData("/v2/exercises/601/chapters/301/clone")]
    [InlineData("/v2/questions/{0}/exercises/602/clone")]
    public async Task TheCellsOfACopiedTableBelongToItsOwnColumns(string inPath)
    {
        async Task<string> Add(string inRecord, params string[] inForm) => $"{Id(await Ok("POST /v2/" + inRecord, inForm))}";
        var table = await Add("questions", "exerciseId", "601", "templateId", "60");
        var columns = new[] { await Add("fields", "questionId", table, "isParent", "True"), await Add("fields", "questionId", table, "isParent", "True") };
        foreach (var column in columns)
            await Add("fields", "questionId", table, "isChild", "True", "parentId", column);
        var copy = await Ok("POST " + string.Format(null, inPath, table));
        // Copying an exercise returns the exercise, in which the table made last is the last
        // question; copying a question returns the question itself. The fields are then split into
        // columns (true) and cells (false).
        var fields = (copy.TryGetProperty("questions", out var questions) ? questions.EnumerateArray().Last() : copy).List("fields").ToLookup(field => field.Flag("isParent"));
        Assert.Equal(2, fields[true].Count());
        // Cells that still held the parentId of the first table would name columns that the copy
        // doesn't have. The comparison goes by position, the first cell against the first column.
        Assert.Equal(fields[true].Select(Id), fields[false].Select(cell => cell.Int("parentId")));
    }

    /// <summary>Two authors add an answer to the same question at the same time.</summary>
    [Fact]
    public async Task TwoFieldsNeverGetTheSameIndex()
    {
        async Task<int> Add(params string[] inForm) => (await Ok("POST /v2/fields", ["questionId", "701", "index", "7", .. inForm])).Int("index");
        string[] inside = ["isChild", "True", "parentId", "801"];
        // The elements of the tuple are evaluated from left to right, so the four additions follow
        // each other, and each asks for index 7. The first one inside field 801 gets 7 as well,
        // because outer fields don't take places there. The second finds 7 taken and gets 9, past
        // the 8 that stands outside.
        Assert.Equal((7, 8, 7, 9), (await Add(), await Add(), await Add(inside), await Add(inside)));
    }

    /// <summary>Two authors may both add the last field that a question has room for. A repeated request, whose first response got lost, adds none.</summary>
    [Theory]
    [InlineData(1, 8)]
    [InlineData(103, 14)]
    [InlineData(60, 5, "isParent", "True")]
    [InlineData(60, 8, "isChild", "True", "parentId", "801")]
    public async Task AQuestionTakesNoMoreFieldsThanItsKindHasPlacesFor(int inKind, int inMost, params string[] inForm)
    {
        var question = Id(await Ok("POST /v2/questions", "exerciseId", "601", "templateId", $"{inKind}"));
        async Task<int> Add(int inNumber) => (await backend.Form("POST /v2/fields", token, ["questionId", $"{question}", "number", $"{inNumber}", .. inForm])).Code;
        for (var i = 0; i < inMost; i++)
            Assert.Equal(200, await Add(i));
        // With kind 1, the numbers 0 to 7 fill all 8 places. Number 8 is refused, while 7 repeats
        // a creation and succeeds, although the question is full. Looking for room before looking
        // for a repetition would refuse it.
        Assert.Equal((412, 200), (await Add(inMost), await Add(inMost - 1)));
    }

    [Fact]
    public async Task FieldTextsAreKeptToTheLetter()
    {
        // Spaces at both ends, a line break and characters that mean something in a form, such as
        // & and +, show that nothing is trimmed or decoded twice.
        const string Text = " قطة&The@cat_ sat\r\non #100%+ ";
        var field = await Ok("POST /v2/fields", "questionId", "701", "textA", Text, "audioData", "0&201@0_", "xPos", "-12.5", "toggleA", "True", "parentId", "-1");
        Assert.Equal(Text, field.Text("textA"));
        Assert.Equal((-12.5, true, 1), (field.GetProperty("xPos").GetDouble(), field.Flag("toggleA"), field.Int("templateId")));
        var child = await Ok("POST /v2/fields", "questionId", "701", "parentId", Id(field).ToString());
        await Ok($"DELETE /v2/fields/{Id(field)}");
        await Ok($"DELETE /v2/fields/{Id(child)}");
        Assert.Equal([801, 802], Ids((await Chapter()).GetProperty("exercises")[0].GetProperty("questions")[0].GetProperty("fields")));
    }

    [Fact]
    public async Task ExercisesAreOrderedMovedCopiedAndDeleted()
    {
        Assert.Equal([601, 602, 603, 604], Ids((await Chapter()).GetProperty("exercises")));
        await Ok("POST /v2/exercises/reorder", "reorderedQuestionGroups", "603,601");
        // The exercises that are named come first, in that order, and the others follow in the
        // order they had.
        Assert.Equal([603, 601, 602, 604], Ids((await Chapter()).GetProperty("exercises")));
        // Exercise 611 is in another chapter, so the list doesn't tell which chapter is meant, and
        // it is refused. With indexIn, as below, the chapter is stated and 611 is passed over.
        Assert.Equal(422, (await backend.Form("POST /v2/exercises/reorder", token, "reorderedQuestionGroups", "611,601")).Code);
        // A colleague has moved exercise 611 to another chapter.
        await Ok("POST /v2/exercises/reorder", "reorderedQuestionGroups", "604,611,603,601", "indexIn", "301");
        Assert.Equal([604, 603, 601, 602], Ids((await Chapter()).GetProperty("exercises")));
        await Ok("POST /v2/exercises/reorder", "reorderedQuestionGroups", "603,601,602,604");

        // Chapter 302 is an exam, and a pupil has already worked on this exercise.
        Assert.Equal(412, (await backend.Form("PUT /v2/exercises/602", token, "chapterId", "302")).Code);
        var moved = await Ok("PUT /v2/exercises/602", "chapterId", "303", "title", "Order", "index", "9", "enabled", "False");
        // Earlier versions of the authoring tool could switch an exercise off. Today's tool couldn't switch it on again.
        Assert.Equal((0, true), (moved.Int("index"), moved.Flag("enabled")));
        var copy = await Ok("POST /v2/exercises/602/chapters/301/clone");
        Assert.Equal("The farm", copy.GetProperty("questions")[0].GetProperty("situation").Text("title"));
        await Ok("DELETE /v2/exercises/602");
        await Ok("DELETE /v2/exercises/602");
        Assert.Equal([603, 601, 604, Id(copy)], Ids((await Chapter()).GetProperty("exercises")));

        await Ok($"DELETE /v2/exercises/{Id(copy)}");
        // The number of a deleted exercise is not given out again, or a late request for the
        // deleted one would reach the new one.
        Assert.NotEqual(Id(copy), Id(await Ok("POST /v2/exercises", "chapterId", "301", "title", "New", "index", "3")));
        Assert.Equal(404, (await backend.Form("POST /v2/exercises", token, "chapterId", "999")).Code);
        Assert.Equal(404, (await backend.Form("POST /v2/questions", token, "index", "1")).Code);
        // This is the largest int, so an exercise placed after it would have no index left.
        Assert.Equal(422, (await backend.Form("PUT /v2/exercises/601", token, "index", "2147483647")).Code);
    }

    /// <summary>The requests arrive in the order in which an author writes: question, situation, answers. Exercise 603 is empty.</summary>
    [Fact]
    public async Task PupilsSeeAQuestionExactlyWhileItIsComplete()
    {
        var parent = await backend.SignIn();
        // Reads as a parent, so it tests what reaches the pupils instead of what staff see. An
        // exercise that holds no complete question is missing from this list.
        async Task Check(params int[] inExercises) =>
            Assert.Equal(inExercises, Ids((await backend.Send("GET /v3/students/1002/chapters/301", parent)).Data.GetProperty("exercises")));
        async Task<int> Create(string inRecord, params string[] inForm) => Id(await Ok("POST /v2/" + inRecord, inForm));
        var exercise = await Create("exercises", "chapterId", "301");
        var question = await Create("questions", "exerciseId", $"{exercise}", "templateId", "1", "mainQuestion", "Who barks?");
        await Create("situations/-1/update", "questionId", $"{question}", "text", "It is dark.");
        var wrong = await Create("fields", "questionId", $"{question}", "type", "textCheckBox", "textA", "A cat");
        await Check(601, 602);
        var right = await Create("fields", "questionId", $"{question}", "type", "textCheckBox", "textA", "A dog", "toggleA", "True");
        await Check(601, 602, exercise);

        // The copy has fields of its own: emptying the right answer of the first question hides
        // the exercise of that one, but not 603.
        var copy = await Create($"questions/{question}/exercises/603/clone");
        await Check(601, 602, 603, exercise);
        await Ok($"PUT /v2/fields/{right}", "textA", "");
        await Check(601, 602, 603);
        await Ok($"PUT /v2/fields/{right}", "textA", "A dog");
        await Ok($"PUT /v2/questions/{copy}", "templateId", "6");
        await Check(601, 602, exercise);
        // The complete question now makes 603 visible, although the incomplete copy is still in
        // it, and leaves its old exercise empty and hidden.
        await Ok($"PUT /v2/questions/{question}", "exerciseId", "603");
        await Check(601, 602, 603);
        // A right answer alone isn't enough either: without the wrong one the question is
        // incomplete again.
        await Ok($"DELETE /v2/fields/{wrong}");
        await Check(601, 602);
        // The address of this exam paper is stored with a placeholder.
        Assert.True((await Ok("PUT /v2/questions/711", "hint", "Take your time.")).Flag("isComplete"));
    }

    [Fact]
    public async Task QuestionsStandInTheOrderThatWasSavedLast()
    {
        async Task<int> Create() => Id(await Ok("POST /v2/questions", "exerciseId", "601", "templateId", "1", "index", "2"));
        // An update without fields changes nothing and returns the exercise, which makes it a way
        // to read the order.
        async Task<IEnumerable<int>> Order(params string[] inForm) => Ids((await Ok("PUT /v2/exercises/601", inForm)).GetProperty("questions"));
        var (second, third) = (await Create(), await Create());
        Assert.Equal([701, second, third], await Order());
        // 999 and 702 are not questions of this exercise, so both are passed over. The second
        // question isn't named and goes to the end.
        Assert.Equal([third, 701, second], await Order("questions", $"{third},999,702,701"));
        // The author who sends the order may not know the newest question.
        var fourth = await Create();
        Assert.Equal([701, third, second, fourth], await Order("questions", $"701,{third},{second}"));
        // Earlier versions of the authoring tool send the index of each question instead of the whole order.
        await Ok($"PUT /v2/questions/{third}", "index", "3");
        await Ok($"PUT /v2/questions/{second}", "index", "2");
        Assert.Equal([701, second, third, fourth], await Order());
        // A new question comes last, even if an earlier index is free.
        await Ok($"PUT /v2/questions/{fourth}", "index", "9");
        Assert.Equal([701, second, third, fourth, Id(await Ok("POST /v2/questions", "exerciseId", "601", "templateId", "1", "index", "5"))], await Order());
    }

    [Fact]
    public async Task SubjectsAndChaptersAreAddedAndAnUpdateWithoutAPlaceMovesNothing()
    {
        var subject = (await Ok("POST /v3/subjects", "name", "Science", "levels[]", "3,5", "index", "9", "language", "fr")).GetProperty("data");
        // The numbers of the course's own subjects are below 100, so a new subject can't be
        // mistaken for one of them.
        Assert.True(Id(subject) >= 100);
        var chapter = await Ok("POST /v2/chapters", "name", "Water", "index", "1", "levelId", "5", "subjectId", Id(subject).ToString(), "chapterTypeId", "2");
        Assert.Equal((14, "Water", -1), (chapter.Int("language"), chapter.Text("title"), chapter.Int("iconId")));
        // The group has an exam, so the new chapter becomes one, too.
        Assert.Equal((2, 600), (chapter.Int("chapterCategory"), chapter.Int("chapterTime")));
        Assert.Equal(1, (await Ok("POST /v2/chapters", "name", "Air", "levelId", "5", "subjectId", "10", "chapterTypeId", "1")).Int("chapterCategory"));
        // Zeros for the subject and the level count as not given, so the chapter stays where it
        // is, as the groups below show.
        await Ok($"PUT /v2/chapters/{Id(chapter)}", "id", "0", "name", "Water", "index", "1", "subjectId", "0", "levelId", "0", "iconId", "302");
        var groups = await Ok($"GET /v2/levels/5/subjects/{Id(subject)}/chapter-types");
        Assert.Equal([1, 0], groups.EnumerateArray().Select(group => group.GetProperty("chapters").GetArrayLength()));
        // Its questions follow it to another language.
        var exercise = Id(await Ok("POST /v2/exercises", "chapterId", Id(chapter).ToString(), "title", "Rain"));
        await Ok("POST /v2/questions", "exerciseId", exercise.ToString(), "templateId", "1", "languageId", "14");
        await Ok($"PUT /v2/subjects/{Id(subject)}", "language", "en");
        Assert.Equal(10, (await Ok($"GET /v2/levels/5/subjects/{Id(subject)}/chapters/{Id(chapter)}")).GetProperty("exercises")[0].GetProperty("questions")[0].Int("languageId"));
        // Back to fr, because the search for an existing subject below compares the language too.
        await Ok($"PUT /v2/subjects/{Id(subject)}", "language", "fr");
        // In a level without chapters, the types that the subject has elsewhere come first.
        Assert.Equal([2, 1], Ids(await Ok($"GET /v2/levels/3/subjects/{Id(subject)}/chapter-types")));
        Assert.Equal([302], Ids((await Ok($"GET /v2/chapters/{Id(chapter)}/icon")).GetProperty("icons")));
        // A new level gets the subject that has this name elsewhere. In another language, it is a subject of its own.
        var level = $"{Id((await Ok("POST /v3/levels", "name", "Year 4")).GetProperty("data"))}";
        async Task<int> Add(string inLanguage) => Id((await Ok("POST /v3/subjects", "name", "science", "levels[]", level, "language", inLanguage)).GetProperty("data"));
        // The case of the name doesn't matter: "science" finds Science and adds it to the level
        // instead of creating a second subject.
        Assert.Equal(Id(subject), await Add("fr"));
        // The subject in the other language is created while the expected list is evaluated,
        // before the request that reads the level.
        Assert.Equal([Id(subject), await Add("en")], Ids(await Ok($"GET /v2/levels/{level}/subjects")));
        var english = (await Ok("POST /v3/subjects", "name", "English", "levels[]", level, "language", "fr")).GetProperty("data");
        Assert.Equal((301, 14), (english.Int("iconId"), english.Int("language")));
        // A draft that is moved to the children's level comes last there.
        var draft = Id(await Ok("POST /v2/chapters", "name", "Fire", "index", "1", "levelId", "3", "subjectId", "10", "chapterTypeId", "1"));
        await Ok($"PUT /v2/chapters/{draft}", "levelId", "5");
        Assert.Equal(draft, Ids((await Ok("GET /v2/levels/5/subjects/10/chapter-types"))[0].GetProperty("chapters")).Last());
        await Ok("PUT /v2/levels/5", "name", "Year 5", "index", "5", "subjects[0]", "10");
        // The list that was sent replaces the old one, so Science is no longer in level 5.
        Assert.Equal([10], Ids(await Ok("GET /v2/levels/5/subjects")));
    }

    /// <summary>The numbers of three levels have gaps, or are the same. An author types a place for a new level (0) or for one of the three.</summary>
    [Theory]
    [InlineData("4,5,7", 0, 3, "3,5,0,9")]
    [InlineData("1,2,3", 0, 2, "3,0,5,9")]
    [InlineData("2,2,2", 0, 3, "3,5,0,9")]
    [InlineData("0,1,1", 0, 1, "0,3,5,9")]
    [InlineData("1,2,3", 0, -2, "0,3,5,9")]
    [InlineData("1,2,3", 0, 99, "3,5,9,0")]
    [InlineData("1,2,2", 9, 1, "9,3,5")]
    [InlineData("1,1,2", 3, 2, "5,3,9")]
    [InlineData("1,1,1", 5, 2, "3,5,9")]
    public async Task ALevelGetsThePlaceThatItsAuthorTypes(string inNumbers, int inLevel, int inPlace, string inOrder)
    {
        // Sets the numbers in the store itself: with 4,5,7, level 3 gets 4, level 5 gets 5 and
        // level 9 gets 7. The connection is closed before the requests start.
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            foreach (var (id, number) in "3,5,9".Split(',').Zip(inNumbers.Split(',')))
                database.Execute($"UPDATE levels SET [index] = {number} WHERE id = {id}");
        // The first response gets lost, so the request is sent again.
        for (var i = 0; i < 2; i++)
            await Ok(inLevel == 0 ? "POST /v3/levels" : $"PUT /v2/levels/{inLevel}", "name", "Year 4", "index", $"{inPlace}", "number", "a");
        // A place is a position counted from 1, not a stored number: with 4,5,7, place 3 lies
        // between levels 5 and 9, although 3 is below each stored number. A place of -2 becomes
        // the first and 99 the last. A created level has a number that the test doesn't fix, from
        // 100 on, and is shown as 0.
        Assert.Equal(inOrder, string.Join(',', Ids((await Ok("GET /v3/levels")).GetProperty("data")).Select(id => id < 100 ? id : 0)));
    }

    /// <summary>English belongs to the levels 3 and 5. The subjects of level 5 keep their order when one of level 3 needs room.</summary>
    [Fact]
    public async Task ThePlaceOfASubjectCountsInTheOpenLevel()
    {
        async Task<IEnumerable<int>> Order(int inLevel) => Ids(await Ok($"GET /v2/levels/{inLevel}/subjects"));
        var science = Id((await Ok("POST /v3/subjects", "name", "Science", "levels[]", "3", "index", "1")).GetProperty("data"));
        Assert.Equal([science, 10], await Order(3));
        Assert.Equal([10, 1], await Order(5));
        // The levelId says in which level the 2 is to be counted. In level 5, subject 10 goes
        // behind subject 1; in level 3, it stays behind Science as before.
        await Ok("PUT /v2/subjects/10", "index", "2", "levelId", "5");
        Assert.Equal([science, 10], await Order(3));
        Assert.Equal([1, 10], await Order(5));
    }

    /// <summary>In the course, type 1 has only lessons, and type 2 only an exam of ten minutes.</summary>
    [Fact]
    public async Task AChapterOfAnotherTypeBecomesAnExamOrALesson()
    {
        // The pattern matches whatever comes back and serves to name the answer within the
        // expression, so default is never used.
        async Task<(int, int)> Change(int inChapter, params string[] inForm) =>
            await Ok($"PUT /v2/chapters/{inChapter}", inForm) is var chapter ? (chapter.Int("chapterCategory"), chapter.Int("chapterTime")) : default;
        Assert.Equal((1, 0), await Change(302, "chapterTypeId", "1"));
        // Type 2 has no exam now, but it remains a type for exams.
        Assert.Equal((2, 600), await Change(302, "chapterTypeId", "2"));
        Assert.Equal((2, 600), await Change(301, "chapterTypeId", "2"));
        Assert.Equal((1, 0), await Change(302, "chapterTypeId", "1"));
        // It is the only exam of its type now. Without another type it stays one.
        Assert.Equal((2, 600), await Change(301, "name", "Great exam", "chapterTypeId", "2"));
    }

    /// <summary>The authoring tool reports every minute that it has a chapter open. When it was killed, these reports end.</summary>
    [Fact]
    public async Task AChapterStaysInUseWhileTheAuthorsToolReportsIt()
    {
        // The colleague is a copy of the editor's row, so the tests' password opens that account
        // too. The statements stand in one Execute, as Dapper closes the connection after it and
        // the temporary table goes with it.
        using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            database.Execute("""
                CREATE TEMP TABLE hired AS SELECT * FROM users WHERE username = 'editor';
                UPDATE hired SET id = NULL, username = 'nadia';
                INSERT INTO users SELECT * FROM hired;
                """);
        var colleague = (await backend.Form("POST /v2/auth/login/EDITOR", "", "username", "nadia", "password", TestBackend.Password)).Json.GetProperty("token").Text("token")!;
        // Looks at the chapter as the test's own staff member, once by itself and once in the list
        // of its type, and the two have to agree.
        async Task<(bool, bool)> IsFree() =>
            ((await Chapter()).Flag("isAvailableToEdit"), (await Ok("GET /v2/levels/5/subjects/10/chapter-types/1/chapters")).EnumerateArray().First(chapter => Id(chapter) == 301).Flag("isAvailableToEdit"));

        await backend.Send("GET /v2/levels/5/subjects/10/chapters/301", colleague);
        // Ten minutes are twice the time that a chapter stays taken without a report, so having
        // been opened can't be why it is still in use afterwards.
        for (var minute = 0; minute < 10; minute++)
        {
            backend.Time.Pass(TimeSpan.FromMinutes(1));
            await backend.Send("GET /v2/chapter/301/lock", colleague);
        }
        Assert.Equal((false, false), await IsFree());
        backend.Time.Pass(TimeSpan.FromMinutes(6));
        Assert.Equal((true, true), await IsFree());
        // Opening another chapter doesn't release the first one at once, because the author may only look at the other. The first one is released
        // after five minutes without a report.
        await backend.Send("GET /v2/levels/5/subjects/10/chapters/301", colleague);
        // The three looks come 0, 3 and 6 minutes after the colleague last asked for chapter 301,
        // and only the last is beyond the five minutes.
        foreach (var isFree in new[] { false, false, true })
        {
            await backend.Send("GET /v2/levels/5/subjects/10/chapters/302", colleague);
            Assert.Equal((isFree, isFree), await IsFree());
            backend.Time.Pass(TimeSpan.FromMinutes(3));
        }
    }

    [Fact]
    public async Task AQuestionHasOneSituation()
    {
        var made = await Ok("POST /v2/situations/-1/update", "id", "-1", "questionId", "701", "title", "At sea");
        // The id -1 asks for a new situation, but question 701 has one already, so that one is
        // changed and its number comes back.
        var again = await Ok("POST /v2/situations/-1/update", "id", "-1", "questionId", "701", "title", "At the sea");
        Assert.Equal(Id(made), Id(again));
        // Two authors have each written a different part of the situation.
        var whole = await Ok($"POST /v2/situations/{Id(made)}/update", "text", "Waves.");
        Assert.Equal(("At the sea", "Waves.", true, 1), (whole.Text("title"), whole.Text("text"), whole.Flag("hasText"), whole.Int("elements")));
        Assert.Equal([51, Id(made)], Ids(await Ok("GET /v2/chapters/301/situations")));
        Assert.Equal(0, Id(await Ok($"POST /v2/situations/{Id(made)}/delete")));
    }

    /// <summary>An authoring tool that missed the response creates the situation again.</summary>
    [Theory]
    [InlineData("a", false, 200)]
    [InlineData("a", true, 412)]
    [InlineData("b", false, 412)]
    public async Task ARepeatedCreationUpdatesASituationUnlessAnotherToolHasChangedIt(string inNumber, bool inIsRewritten, int inCode)
    {
        var made = await Ok("POST /v2/situations/-1/update", "questionId", "701", "title", "At sea", "number", "a");
        made = await Ok("POST /v2/situations/-1/update", "questionId", "701", "title", "At the sea", "number", "a");
        if (inIsRewritten)
            await Ok($"POST /v2/situations/{Id(made)}/update", "text", "Waves.", "number", "b");
        // Number "a" gets 200 only while "a" was the last to write. After a change by "b", or when
        // "b" itself tries to create, the answer is 412, so that no tool overwrites a text that it
        // hasn't seen.
        var again = await backend.Form("POST /v2/situations/-1/update", token, "questionId", "701", "title", "On land", "text", "", "number", inNumber);
        Assert.Equal(inCode, again.Code);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ANewerCourseReplacesWhatStaffHaveNotChanged(bool inIsEdited)
    {
        var parent = await backend.SignIn();
        var stars = (await backend.Send("GET /v3/students/1002/achievements", parent)).Data.Int("stars");
        if (inIsEdited)
            await Ok("PUT /v2/exercises/601", "title", "Our own title");
        // The function changes the text of the course for the next start, as a newer course would.
        // Were the replaced text not found, the case without an edit would fail, as the title
        // would still be "Words".
        await backend.Restart(course => course.Replace("\"Words\", \"index\": 0", "\"New words\", \"index\": 0"));
        Assert.Equal(inIsEdited ? "Our own title" : "New words", (await Chapter()).GetProperty("exercises")[0].Text("title"));
        Assert.Equal(stars, (await backend.Send("GET /v3/students/1002/achievements", parent)).Data.Int("stars"));
    }
}
