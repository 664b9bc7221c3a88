using System.Net.Http.Headers;
using System.Text.Json.Nodes;
using Norvel.Backend;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>The back-end and the game's records must agree on every key. Otherwise data are lost unnoticed.</summary>
public sealed class ContractTests : IAsyncDisposable
{
    /// <summary>Fields that only the game stores.</summary>
    static readonly HashSet<string> ofDevice = ["password", "previousCompetitions", "spending", "spentDonuts", "spentCakes", "toldMood"];
    /// <summary>The small course has only some of the settings, so missing ones aren't reported.</summary>
    const string Settings = "/v2/getConfig";

    readonly string folder = Directory.CreateTempSubdirectory("contract-").FullName;
    readonly HttpClient client = new(new SocketsHttpHandler { UseProxy = false });
    readonly List<string> lost = [];
    BackendServer server = null!;

    /// <param name="inCourse">The folder of the course; null for the course that is delivered with the program.</param>
    async Task Start(string? inCourse = null) => server = await BackendServer.StartAsync(new() { DataFolder = folder, ContentFolder = inCourse });

    public async ValueTask DisposeAsync()
    {
        client.Dispose();
        await server.DisposeAsync();
        Directory.Delete(folder, recursive: true);
    }

    [Fact]
    public async Task EveryKeyHasItsFieldInTheGameAndInTheBackEnd()
    {
        await Start(Repository.PathOf("tests/Backend.Tests/small-course"));
        await SignIn("/v3/auth/login", "phone", "20000001");
        await Check<UserModel>("/v3/auth/parent");
        await Check<List<Country>>("/v3/countries");
        await Check<List<LevelModel>>("/v3/levels");
        await Check<List<LanguageModel>>("/v3/languages");
        await Check<List<IgnoredError>>("/v3/crash-reports/exceptions/ignored");
        await Check<RemoteConfigModel>(Settings);

        var pupil = (await Check<List<UserModel>>("/v3/students"))[0];
        var student = $"students/{pupil.id}";
        await Check<UserModel>($"/v3/{student}");
        var subjects = await Check<List<SubjectModel>>($"/v3/{student}/subjects");
        foreach (var each in subjects)
            each.ChapterTypes = await Check<List<ChapterTypeModel>>($"/v3/{student}/subjects/{each.id}/chapter-types");
        var subject = subjects.First(each => each.ChapterTypes.Count > 0);
        var chapter = await Check<ChapterModel>($"/v3/{student}/chapters/{subject.ChapterTypes[0].chapters[0].id}");
        Assert.NotEmpty(chapter.Exercises[0].Questions[0].Fields);
        await Check<IconData>($"/v2/icons/level/{pupil.levelId}");
        await Check<IconData>($"/v2/icons/avatars/{pupil.id}");
        await Check<AudioData>($"/v2/chapters/{chapter.id}/vocals");
        await Check<TumboModel>($"/v3/{student}/tumbo?happiness=-1&energy-1");
        await Check<List<TumboItemCategoryModel>>($"/v2/{student}/item-categories");
        await Check<AchievementsModel>($"/v3/{student}/achievements");
        await Check<List<RewardCategoryModel>>($"/v2/{student}/reward-categories");
        await Check<List<NotificationModel>>($"/v2/{student}/in-app-notifications");
        await Check<ConversationModel>($"/v3/{student}/support/conversation");
        using var question = new FormUrlEncodedContent([new("message", "Hello")]);
        await client.PostAsync($"{server.BaseAddress}/v3/{student}/support/conversation", question);
        var competitions = await Get($"/v2/{student}/competitions");
        Compare<CompetitionModel>(competitions["currentCompetition"]!, "currentCompetition");
        Compare<List<StudentCompetitionData>>(competitions["previousCompetitions"]!, "previousCompetitions");

        await SignIn("/v2/auth/login/EDITOR", "username", "editor");
        await Check<ChapterModel>($"/v2/levels/{pupil.levelId}/subjects/{subject.id}/chapters/{chapter.id}");
        await Check<List<SituationModel>>($"/v2/chapters/{chapter.id}/situations");
        await Check<List<LabelModel>>($"/v2/labels/levels/{pupil.levelId}/subjects/{subject.id}");
        await Check<List<CategoryModel>>("/v2/chapter-types");
        await Check<ConversationModel>($"/v3/support/conversations/{(await Check<List<Talk>>("/v3/support/conversations"))[0].id}");
        await Check<List<TemplateCounter>>($"/v2/levels/{pupil.levelId}/templates/questionGroups/count");

        Assert.True(lost.Count == 0, string.Join("\n", lost));
    }

    /// <summary>
    /// Saving an unchanged question must change nothing in the back-end, although the tool converts older questions after loading them. Checks one
    /// question of each kind, with all its fields.
    /// </summary>
    [Fact]
    public async Task QuestionsOfEveryKindAreStoredBackAsTheyCame()
    {
        await Start();
        await SignIn("/v2/auth/login/EDITOR", "username", "editor");
        var kinds = new HashSet<int>();
        foreach (var address in await Chapters())
        {
            var before = await Get(address);
            var chapter = Json.Read<ChapterModel>(before.ToJsonString());
            var fresh = chapter.exercises.SelectMany(static exercise => exercise.questions).Where(question => kinds.Add(question.templateId)).ToList();
            new ConvertOldDataToNew().Fix(chapter, RepairTests.Everything, static (_, _) => { });
            foreach (var question in fresh)
            {
                await Save($"/v2/questions/{question.id}", question);
                foreach (var field in question.fields) await Save($"/v2/fields/{field.id}", field);
            }
            if (fresh.Count > 0) Assert.Equal(before.ToJsonString(), (await Get(address)).ToJsonString());
        }
        // The course has a question of every playable kind, except the one that is only for testing.
        var playable = TemplateTable.Read(Path.Combine(AppContext.BaseDirectory, "assets", "templates.json")).templates
            .Where(static kind => ExerciseAssets.References.Contains(kind.reference) && kind.reference != nameof(ForTestingTemplate));
        Assert.Equal([], playable.Where(kind => !kinds.Contains(kind.model.id)).Select(static kind => $"{kind.name} stands in no chapter"));
    }

    /// <summary>
    /// A value that was chosen before the tool was killed is stored later, unless a colleague has chosen another one since. Checks all values of one
    /// question of each kind, and of its fields.
    /// </summary>
    [Fact]
    public async Task WhatIsKeptOfAnyValueLeavesWhatAColleagueHasChosen()
    {
        // Keys that refer to other records.
        HashSet<string> links = ["id", "questionId", "templateId", "exerciseId", "chapterId", "parentId", "situationId", "tags"];
        await Start();
        await SignIn("/v2/auth/login/EDITOR", "username", "editor");
        var kinds = new HashSet<int>();
        foreach (var address in await Chapters())
        {
            var chapter = Json.Read<ChapterModel>((await Get(address)).ToJsonString());
            new ConvertOldDataToNew().Fix(chapter, RepairTests.Everything, static (_, _) => { });
            foreach (var question in chapter.exercises.SelectMany(static exercise => exercise.questions).Where(question => kinds.Add(question.templateId)).ToList())
            {
                await Check($"/v2/questions/{question.id}", question);
                foreach (var field in question.fields) await Check($"/v2/fields/{field.id}", field);
            }
        }
        Assert.Empty(lost);

        async Task Check(string inPath, AppModel inRecord)
        {
            foreach (var (key, seen) in inRecord.Stored!.Where(entry => !links.Contains(entry.Key)))
            {
                var (mine, theirs) = (Other(seen), Other(Other(seen)));
                if (await Send(inPath, key, mine, seen) != 200) lost.Add($"{inPath} {key} {seen}: refused");
                // Two authors who change a switch choose the same value, because it has only two. So there is no conflict.
                if (theirs != seen && await Send(inPath, key, theirs, seen) != 412) lost.Add($"{inPath} {key} {seen}: replaced");
            }
        }
        async Task<int> Send(string inPath, string inKey, string inValue, string inSeen)
        {
            using var form = new FormUrlEncodedContent([new(inKey, inValue), new($"seen[{inKey}]", inSeen)]);
            using var reply = await client.PutAsync(server.BaseAddress + inPath, form);
            return (int)reply.StatusCode;
        }
        static string Other(string inValue) => inValue is "True" or "False" ? inValue == "True" ? "False" : "True" : inValue + "1";
    }

    /// <summary>Returns the addresses from which staff load the chapters of the course.</summary>
    async Task<List<string>> Chapters()
    {
        var addresses = new List<string>();
        foreach (var level in Json.Read<List<LevelModel>>((await Get("/v3/levels")).ToJsonString()))
            foreach (var subject in Json.Read<List<SubjectModel>>((await Get($"/v2/levels/{level.id}/subjects")).ToJsonString()))
            {
                var path = $"/v2/levels/{level.id}/subjects/{subject.id}";
                var groups = Json.Read<List<ChapterTypeModel>>((await Get(path + "/chapter-types")).ToJsonString());
                addresses.AddRange(groups.SelectMany(static group => group.chapters).Select(chapter => $"{path}/chapters/{chapter.id}"));
            }
        return addresses;
    }

    async Task Save(string inPath, AppModel inRecord)
    {
        using var form = new FormUrlEncodedContent(inRecord.ToForm());
        using var reply = await client.PutAsync(server.BaseAddress + inPath, form);
        Assert.True(reply.IsSuccessStatusCode, $"{inPath}: {reply.StatusCode}");
    }

    async Task SignIn(string inPath, string inKey, string inName)
    {
        var form = new FormUrlEncodedContent([new(inKey, inName), new("password", "1234")]);
        var reply = await client.PostAsync(server.BaseAddress + inPath, form);
        var record = JsonNode.Parse(await reply.Content.ReadAsStringAsync())!;
        var token = Json.Read<AccessToken>((record["data"] ?? record)["token"]!.ToJsonString());
        client.DefaultRequestHeaders.Authorization = new AuthenticationHeaderValue(token.type, token.token);
    }

    async Task<JsonNode> Get(string inPath)
    {
        var reply = JsonNode.Parse(await client.GetStringAsync(server.BaseAddress + inPath))!;
        return inPath.StartsWith("/v3/", StringComparison.Ordinal) ? reply["data"]! : reply;
    }

    async Task<T> Check<T>(string inPath) => Compare<T>(await Get(inPath), inPath);

    T Compare<T>(JsonNode inSent, string inPlace)
    {
        var record = Json.Read<T>(inSent.ToJsonString());
        Compare(inSent, JsonNode.Parse(Json.Write(record)), inPlace);
        return record;
    }

    void Compare(JsonNode? inSent, JsonNode? inKept, string inPlace)
    {
        if (inSent is JsonObject record)
        {
            foreach (var (key, value) in record) Compare(value, inKept?[key], $"{inPlace} {key}");
            if (inPlace != Settings && inKept is JsonObject kept)
                lost.AddRange(kept.Select(static field => field.Key).Where(key => !record.ContainsKey(key) && !ofDevice.Contains(key)).Select(key => $"{inPlace} {key}: not sent"));
        }
        else if (inSent is JsonArray list)
            for (var i = 0; i < list.Count; i++) Compare(list[i], inKept?[i], inPlace);
        else if (!JsonNode.DeepEquals(inSent, inKept)) lost.Add($"{inPlace}: {inSent} became {inKept}");
    }
}
