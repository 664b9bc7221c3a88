using System.Text.Json;
using System.Text.Json.Nodes;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.Tests;

public class JsonTests
{
    const string Chapter = """
        {"id":301,"index":1,"subjectId":10,"levelId":5,"iconId":131,"title":"At home","longTitle":"At home: words and sentences","chapterCategory":1,"language":10,"isUnlocked":true,"totalStars":6,"collectedStars":3,"doneExercises":1,"totalTime":74,"nbMistakes":0,"progress":50,"exercises":[
        {"id":601,"chapterId":301,"title":"Words","index":0,"enabled":true,"displayIndex":1,"score":{"id":901,"exerciseId":601,"score":30,"time":74,"isDone":true,"stars":3,"canUpdate":false,"attemptTime":74,"nextTimeResetAt":"2026-09-02T08:00:00Z"},"questions":[
        {"id":701,"chapterId":301,"exerciseId":601,"index":1,"templateId":1,"languageId":10,"mainQuestion":"Which sentence is true?","mainQuestionVocalId":205,"difficultyLevel":"easy","situationId":-1,"additionalData":"{\"height\":100,\"fontSize\":50,\"fontSecondSize\":50}","tags":[{"id":41,"levelId":5,"subjectId":10,"label":"animals"}],"fields":[
        {"id":801,"questionId":701,"templateId":1,"parentId":-1,"index":0,"type":"textCheckBox","textA":"A cat barks","iconA":-1,"iconB":-1},
        {"id":802,"questionId":701,"templateId":1,"parentId":-1,"index":1,"type":"textCheckBox","textA":"A dog barks","iconA":-1,"iconB":-1,"toggleA":true}]}]},
        {"id":602,"chapterId":301,"title":"Order","index":1,"enabled":true,"displayIndex":2,"score":{"exerciseId":602,"canUpdate":true},"questions":[
        {"id":702,"chapterId":301,"exerciseId":602,"index":1,"templateId":6,"languageId":10,"mainQuestion":"Who says what?","difficultyLevel":"medium","situationId":51,"situation":{"id":51,"questionId":702,"title":"The farm","text":"Every animal has its own voice.","iconId":111,"vocalNameId":209,"elements":21,"hasIcon":true,"hasText":true,"hasAudio":true},"fields":[
        {"id":803,"questionId":702,"templateId":6,"parentId":-1,"index":0,"type":"textText","textA":"cat","textB":"meows","textAVocal":201,"iconA":-1,"iconB":-1},
        {"id":804,"questionId":702,"templateId":6,"parentId":-1,"index":1,"type":"textText","textA":"dog","textB":"barks","textAVocal":202,"iconA":-1,"iconB":-1}]}]}]}
        """;

    [Fact]
    public void AChapterBecomesRecordsAndIsWrittenBackUnchanged()
    {
        var chapter = Json.Read<ChapterModel>(Chapter);

        var (words, order) = (chapter.Exercises[0], chapter.Exercises[1]);
        Assert.Equal((301, 50f, ChapterCategories.Normal, true), (chapter.id, chapter.progress, chapter.ChapterCategory, chapter.isUnlocked));
        Assert.True(words.IsDone);
        Assert.False(words.Score!.canUpdate);
        Assert.True(order.Score!.canUpdate);
        Assert.Equal("A dog barks", words.Questions[0].GetFieldsByType(QuizFieldsType.ToggleText).Single(field => field.toggleA).textA);
        Assert.Equal("{\"height\":100,\"fontSize\":50,\"fontSecondSize\":50}", words.Questions[0].additionalData);
        Assert.Equal("animals", words.Questions[0].Tags[0].label);
        Assert.True(order.Questions[0].HasSituation);

        AssertHolds(JsonNode.Parse(Chapter), JsonNode.Parse(Json.Write(chapter)), "chapter");
        AssertHolds(JsonNode.Parse(Chapter), JsonNode.Parse(Json.WriteIndented(chapter)), "chapter");
    }

    /// <summary>Checks that everything that was read is written again. Keys that the example lacks may be added.</summary>
    static void AssertHolds(JsonNode? inExpected, JsonNode? inActual, string inPlace)
    {
        if (inExpected is JsonObject record)
            foreach (var (key, value) in record) AssertHolds(value, inActual![key], $"{inPlace}.{key}");
        else if (inExpected is JsonArray list)
            for (var i = 0; i < list.Count; i++) AssertHolds(list[i], inActual![i], $"{inPlace}[{i}]");
        else Assert.True(JsonNode.DeepEquals(inExpected, inActual), $"{inPlace}: {inExpected} became {inActual}");
    }

    [Fact]
    public void AbsentKeysAndNullKeepWhatTheConstructorGave()
    {
        var score = Json.Read<ScoreModel>("""{"id":null,"canUpdate":null,"nextTimeResetAt":null,"Stars":3,"other":{"stars":[2]}}""");
        Assert.Equal((0, true, "", 0), (score.id, score.canUpdate, score.nextTimeResetAt, score.stars));
        Assert.Equal("Bearer", Json.Read<AccessToken>("""{"token":"x"}""").type);

        // Records that are structs are never null, nor are their lists and texts, whatever the back-end left out.
        Assert.Empty(Json.Read<IconData>("null").icons);
        Assert.Empty(Json.Read<Country>("{}").states);
        Assert.Equal("", Json.Read<StudentCompetitionData>("""{"gift":null}""").gift.giftName);
    }

    [Fact]
    public void RunTimeStateIsNotWritten()
    {
        var pet = new TumboModel { id = 3, happiness = 55.5f, TumboItemMap = { [1] = new TumboItemModel() } };
        pet.equippedItems.Add(new TumboItemModel { id = 71, IsSelected = true, tumboScale = float.NaN });
        var written = JsonNode.Parse(pet.ToJson())!.AsObject();
        Assert.False(written.ContainsKey("TumboItemMap"));
        Assert.False(written.ContainsKey("IsHappy"));
        Assert.False(written["equippedItems"]![0]!.AsObject().ContainsKey("IsSelected"));
        Assert.Equal(55.5f, Json.Read<TumboModel>(pet.ToJson()).happiness);
    }

    [Fact]
    public void StoredListsAreWrittenUnderTheKeyItems()
    {
        var stored = Json.WriteList([7, 54]);
        Assert.Equal("""{"Items":[7,54]}""", stored);
        Assert.Equal([7, 54], Json.ReadList<int>(stored));
        Assert.Equal([7, 54], Json.ReadList<int>(" [7,54]"));
        Assert.Empty(Json.ReadList<int>("{}"));
    }

    [Theory]
    [InlineData("")]
    [InlineData("{\"id\":")]
    [InlineData("{\"id\":\"x\"}")]
    [InlineData("{\"title\":[5]}")]
    [InlineData("{} {}")]
    [InlineData("<html>")]
    public void JsonThatIsNoRecordIsRefused(string inText) => Assert.ThrowsAny<JsonException>(() => Json.Read<ChapterModel>(inText));

    [Fact]
    public void APrintedRecordShowsNeitherPasswordNorName()
    {
        using var host = new GameHost();
        host.Service<AppParameters>().enableDebug = true;
        var lines = new List<string>();
        host.Log.OnEntry += entry => lines.Add(entry.Text);
        new UserModel { levelId = 5, fullName = "Salma", password = "12\"34" }.PrintJson();
        Assert.Contains("\"levelId\": 5", lines.Single());
        Assert.DoesNotMatch("34|Salma", lines.Single());
    }
}
