/*
 * Times the back-end on a temporary folder, which is deleted even when a step throws. The first
 * server fills the database and is disposed before a second one starts on the same folder. The
 * second answers the signed-in requests and supplies a chapter, which is stretched to a fixed
 * number of questions and kept as JSON text, so reading it into records is timed without any
 * requests. Results without a limit are only printed.
 */
using System.Diagnostics;
using System.Text.Json;
using Norvel.Backend;
using Norvel.Data;
using Norvel.Server;

namespace Norvel.Bench;

/// <summary>Measures the back-end with the game's requests, and how long it takes to read a long chapter into records.</summary>
static class ServerBench
{
    const int Requests = 1000, Questions = 60;

    public static void Run(Report inReport)
    {
        var folder = Directory.CreateTempSubdirectory("lumora-bench-").FullName;
        // Waits here because a bench is a plain Action. The server is disposed before the folder
        // is deleted.
        try { Run(inReport, folder).GetAwaiter().GetResult(); }
        finally { Directory.Delete(folder, true); }
    }

    static async Task Run(Report inReport, string inFolder)
    {
        var options = new BackendOptions { DataFolder = inFolder };
        var start = Stopwatch.GetTimestamp();
        // The time is taken inside the block, so stopping the server isn't counted.
        await using (await BackendServer.StartAsync(options)) inReport.Add("back-end: first start, with filling its database", Since(start), "ms");
        start = Stopwatch.GetTimestamp();
        await using var server = await BackendServer.StartAsync(options);
        inReport.Add("back-end: later start", Since(start), "ms");

        using var client = new HttpClient(new SocketsHttpHandler { MaxConnectionsPerServer = 1 }) { BaseAddress = new Uri(server.BaseAddress) };
        using var form = new FormUrlEncodedContent([new("phone", "20000001"), new("password", "1234")]);
        using var login = JsonDocument.Parse(await (await client.PostAsync("/v3/auth/login", form)).Content.ReadAsStringAsync());
        client.DefaultRequestHeaders.Add("Authorization", "Bearer " + login.RootElement.GetProperty("data").GetProperty("token").GetProperty("token").GetString());
        // This request isn't timed, so what only the first one costs stays out of the result.
        await client.GetStringAsync("/v3/students");
        start = Stopwatch.GetTimestamp();
        for (var i = 0; i < Requests; i++) await client.GetStringAsync("/v3/students");
        inReport.Add($"{Requests} requests on one connection", Since(start), "ms", 2000);

        var reply = await LongChapter(client);
        var times = new double[50];
        for (var i = 0; i < times.Length; i++)
        {
            start = Stopwatch.GetTimestamp();
            var chapter = Json.Read<GenericResponseFormat<ChapterModel>>(reply).data!;
            times[i] = Since(start);
            if (chapter.exercises.Sum(static e => e.questions.Count) != Questions) throw new InvalidOperationException("Questions were lost");
        }
        // Must come before the sort, which moves the fastest time to index 0. Afterwards index 25
        // of 50 is about the median.
        inReport.Add($"a chapter of {Questions} questions as records, first time", times[0], "ms");
        Array.Sort(times);
        inReport.Add($"a chapter of {Questions} questions as records, once warm", times[25], "ms", 10);
    }

    /// <summary>A real chapter of the course, with its questions repeated until there are enough.</summary>
    static async Task<string> LongChapter(HttpClient inClient)
    {
        var types = Json.Read<GenericResponseFormat<List<ChapterTypeModel>>>(await inClient.GetStringAsync("/v3/students/1002/subjects/15/chapter-types")).data!;
        var id = types.SelectMany(static t => t.chapters).First(static c => c is { isUnlocked: true, isComingSoon: false }).id;
        var chapter = Json.Read<GenericResponseFormat<ChapterModel>>(await inClient.GetStringAsync($"/v3/students/1002/chapters/{id}"));
        // Collected from all exercises before the next line drops all but the first.
        var questions = chapter.data!.exercises.SelectMany(static e => e.questions).ToArray();
        chapter.data.exercises = [chapter.data.exercises[0]];
        // Starts over at the end of the list: 7 questions would give eight rounds and then the
        // first 4. A chapter without questions fails here with a division by zero.
        chapter.data.exercises[0].questions = [.. Enumerable.Range(0, Questions).Select(i => questions[i % questions.Length])];
        return Json.Write(chapter);
    }

    static double Since(long inStart) => Stopwatch.GetElapsedTime(inStart).TotalMilliseconds;
}
