/*
 * Times how long a question takes from the press on its exercise until it can be used, once for
 * each template found in two levels of the course, and then for a PDF. Fullest picks the
 * questions, and Measure restarts the session for each level, opens the chapters and hands each
 * question to Open. Open puts it alone into the first exercise of the chapter that is loaded, so a
 * chapter must be selected before. OpenPaper does the same with a document that WritePaper makes
 * and a local web server delivers.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Templates;
using Norvel.Tests;
using SkiaSharp;

namespace Norvel.Bench;

/// <summary>How long pupils wait for a question of each kind, and for a long document.</summary>
static class OpeningBench
{
    const int Paper = 39, Story = 70, Pages = 20, Limit = 300;

    sealed class CourseFile
    {
        public List<ChapterModel> chapters = [];
    }

    /// <summary>
    /// Blocks until the asynchronous part is done; GetResult throws a failure as it is, not wrapped
    /// in an AggregateException.
    /// </summary>
    public static void Run(Report inReport) => Measure(inReport).GetAwaiter().GetResult();

    static async Task Measure(Report inReport)
    {
        using var play = new PlaySession();
        var times = new List<(double time, string name)>();
        // Fullest weighs a question by 20 for each field plus the letters of its two texts: three
        // fields with 10 letters each weigh 90. On a tie the first one wins.
        foreach (var level in Fullest().GroupBy(static q => q.chapter.levelId))
        {
            play.KillAndReturn(level.Key);
            play.Game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, $$"""{"Items":[{{string.Join(',', Enumerable.Range(1, 200))}}]}""");
            // Made after the restart and inside the loop, so that it watches the game of this
            // level.
            using var watch = new Watch(play.Game);
            // False sorts before true, so chapters with a story come last, when another chapter is
            // already loaded for them to use.
            foreach (var chapter in level.GroupBy(static q => q.chapter.id, static q => q.question).OrderBy(static c => c.Any(BeginsAtOnce)))
            {
                if (!chapter.Any(BeginsAtOnce))
                {
                    if (play.Game.Scene != nameof(PlayerSceneName.MainApp)) play.Game.Open(PlayerSceneName.MainApp);
                    play.Open(chapter.Key);
                }
                // Must be collected before the first Open, which replaces the questions of the
                // first exercise.
                var loaded = play.Models.selectedChapter!.exercises.SelectMany(static e => e.questions).ToList();
                var icon = loaded.SelectMany(static q => q.Fields).Select(static field => field.iconA).FirstOrDefault(static icon => icon > 0);
                foreach (var question in chapter)
                {
                    // A story has no list to be pressed in: it comes into the chapter before, and takes a picture from there.
                    if (BeginsAtOnce(question))
                        foreach (var field in question.Fields.Where(static field => field.iconA > 0)) field.iconA = icon;
                    // The loaded copy of the question is preferred. A story from a chapter that
                    // was not opened is not found there, so the one read from the course file is
                    // used.
                    times.Add((Open(play, watch, loaded.Find(q => q.id == question.id) ?? question), $"{Application.GetSystem<TemplatesSystem>()!.GetTemplateMap(question.templateId).reference} ({question.id})"));
                }
            }
        }
        var paper = await OpenPaper(play);
        // Tuples sort by time first, which puts the slowest at the end.
        times.Sort();
        inReport.Add($"the fullest question of {times.Count} kinds, from press to ready, slowest", times[^1].time, "ms", Limit);
        // Distinct drops the slowest if it is already listed for being over the limit; if none is
        // over, it alone is printed.
        foreach (var (time, name) in times.Where(static t => t.time > Limit).Append(times[^1]).Distinct()) Console.WriteLine($"      {time:0} ms {name}");
        inReport.Add($"a paper of {Pages} pages, from press to its first page", paper, "ms", 500);
    }

    static async Task<double> OpenPaper(PlaySession inPlay)
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        await using var server = builder.Build();
        // Port 0 lets the system choose a free one. The real address is known only after
        // StartAsync, so the question is built after that.
        server.Urls.Add("http://127.0.0.1:0");
        var paper = WritePaper();
        server.MapGet("/paper.pdf", () => Results.Bytes(paper, "application/pdf"));
        await server.StartAsync();
        using var watch = new Watch(inPlay.Game);
        var question = new QuestionModel { templateId = Paper, mainQuestion = "", subQuestion = "", successMessage = "", additionalData = "" };
        question.Fields.Add(new QuizFieldModel(1, Paper, 0) { id = 1, type = "text", textA = server.Urls.First() + "/paper.pdf" });
        // A ready template may still lack its page, hence the extra condition. Open runs
        // synchronously, so the server stays up until the page is there.
        return Open(inPlay, watch, question, () => inPlay.Play.CurrentPlayableTemplate!.Object.GetAll<DocumentView>().Any(static view => view.PagesInMemory > 0));
    }

    static byte[] WritePaper()
    {
        using var stream = new MemoryStream();
        // The document must be closed before ToArray, because closing it writes the end of the
        // PDF.
        using (var document = SKDocument.CreatePdf(stream))
        using (var font = new SKFont(Fonts.Get(null, 500), 12))
        using (var ink = new SKPaint())
            for (var page = 1; page <= Pages; page++)
            {
                var canvas = document.BeginPage(595, 842);
                for (var line = 1; line <= 50; line++) canvas.DrawText($"{page}.{line} Le renard a faim. Il marche dans la forêt et sent une bonne odeur.", 50, 15 * line + 30, SKTextAlign.Left, font, ink);
                document.EndPage();
            }
        return stream.ToArray();
    }

    static bool BeginsAtOnce(QuestionModel inQuestion) => inQuestion.templateId == Story;

    /// <summary>Of each kind the question of the course with the most to build. A paper of the course has no address before a back-end gives it one.</summary>
    static List<(ChapterModel chapter, QuestionModel question)> Fullest() =>
    [
        .. from chapter in Json.Read<CourseFile>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "course", "course.json"))).chapters
           where chapter.levelId is 3 or 5
           from exercise in chapter.exercises
           from question in exercise.questions
           where question.templateId != Paper
           group (chapter, question) by question.templateId into kind
           select kind.MaxBy(static q => q.question.Fields.Sum(static field => 20 + field.textA.Length + field.textB.Length))
    ];

    static double Open(PlaySession inPlay, Watch inWatch, QuestionModel inQuestion, Func<bool>? inIsThere = null)
    {
        var game = inPlay.Game;
        game.Pass(0.5f);
        if (inPlay.Play.CurrentPlayableTemplate != null) game.Tap("List");
        game.Pass(0.5f);
        // Nobody reads it here, and it would lie over the way to the next one.
        inQuestion.situation = null;
        inPlay.Models.selectedChapter!.PlayableExercises[0].questions = [inQuestion];
        // Without inIsThere the comparison is null != false, which is true, so the other two
        // conditions decide.
        return inWatch.Press(game.Find("Exercise1")!, () => inPlay.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null && inIsThere?.Invoke() != false).time;
    }
}
