/*
 * Plays questions as a pupil would, with posted pointer events and a host that draws into a
 * bitmap, and reports opening times, frame times while dragging, and memory. Run, Texts and Hands
 * are the entry points, and each does its work inside Draw, which owns the session and the canvas.
 * Post and Step are the base of the timed parts: one turns a point into an input event, the other
 * advances the host and returns the time that took. In Run, Dragging uses the paragraph that
 * Openings leaves open, so their order must stay.
 */
using System.Diagnostics;
using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Tests;
using SkiaSharp;

namespace Norvel.Bench;

/// <summary>A pupil at work in the whole program, drawn without a graphics card.</summary>
static class PlayBench
{
    const float Frame = 1 / 36f;
    /// <summary>
    /// Pieces must agree with what Paragraph builds from Gaps and Decoys; Openings checks it.
    /// </summary>
    const int Pieces = 60, Gaps = 8, Decoys = 4, Drags = 300, QuestionsInARow = 200, Letters = 13000;
    static readonly SKSizeI window = new(1280, 720);

    public static void Run(Report inReport) => Draw(play =>
    {
        Openings(play, inReport);
        Dragging(play, inReport);
        Memory(play, inReport);
    });

    /// <summary>Stories for the oldest pupils, with a date, a price and words of another language in each sentence.</summary>
    public static void Texts(Report inReport) => Draw(inPlay =>
    {
        Read(inPlay, inReport, "Arabic", "في يوم 12/05/2024 اشترى أحمد 3 كتب بثمن 12,500 د، ثم قرأ «Le petit prince» مع أخته سلمى (10 سنوات). ");
        Read(inPlay, inReport, "French", "Le 12/05/2024, Ahmed (أحمد) a acheté 3 livres à 12,500 DT ; puis il a lu « الأمير الصغير » à sa sœur Selma, 10 ans. ");
    });

    static void Read(PlaySession inPlay, Report inReport, string inLanguage, string inSentence)
    {
        // One repeat more than the division gives makes sure that there is enough to cut. A
        // sentence of 100 letters is repeated 131 times, and 13,100 letters are cut to 13,000.
        var text = string.Concat(Enumerable.Repeat(inSentence, Letters / inSentence.Length + 1))[..Letters];
        inPlay.Open([.. Enumerable.Range(1, 10).Select(i => PlaySession.Exercise(i, Question(58, new QuizFieldModel { type = "text", textA = "Titre" }, new QuizFieldModel { type = "paragraphetext", textA = text })))]);
        var times = OpenAll(inPlay);
        // Index 5 is the sixth of ten sorted times, the upper of the two in the middle.
        inReport.Add($"{inLanguage} text of {Letters} letters, from press to ready, median of ten", times.Order().ElementAt(5), "ms", 400);
    }

    static void Draw(Action<PlaySession> inWork)
    {
        using var play = new PlaySession();
        using var picture = new SKBitmap(window.Width, window.Height, SKColorType.Bgra8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(picture);
        var host = play.Game.Host;
        host.Resize(window.Width, window.Height);
        // Has the host draw to the bitmap whenever it presents, so drawing belongs to the work
        // being measured.
        host.Presenter = () => host.Draw(canvas);
        inWork(play);
    }

    static void Openings(PlaySession inPlay, Report inReport)
    {
        inPlay.Open([.. Enumerable.Range(1, 10).Select(static i => PlaySession.Exercise(i, Paragraph()))]);
        var times = OpenAll(inPlay);
        var pieces = inPlay.Play.CurrentPlayableTemplate!.Object.GetAll<Exercises.BlockBase>().Count();
        // With another number of pieces the times would no longer fit their label, so the run
        // stops.
        if (pieces != Pieces) throw new InvalidOperationException($"The question has {pieces} pieces");
        inReport.Add($"a question with {Pieces} pieces, from press to ready, the first", times[0], "ms", 300);
        inReport.Add("the slowest of nine later ones", times.Skip(1).Max(), "ms", 300);
    }

    /// <summary>
    /// Expects a chapter with Exercise1 to Exercise10 to be open. It goes back to the list before
    /// each one but the first, so the tenth question is still open on return.
    /// </summary>
    static List<double> OpenAll(PlaySession inPlay)
    {
        var times = new List<double>();
        for (var i = 1; i <= 10; i++)
        {
            if (i > 1) inPlay.Game.Tap("List");
            inPlay.Game.Pass(1);
            times.Add(Opening(inPlay, "Exercise" + i));
        }
        return times;
    }

    /// <summary>As the pupil waits: no frame is shorter than the screen shows it, and after a long one everything is that much further.</summary>
    static double Opening(PlaySession inPlay, string inExercise)
    {
        var host = inPlay.Game.Host;
        var tile = inPlay.Game.Find(inExercise)!.Rect;
        Post(host, InputKind.PointerDown, tile.ToWorld(tile.Center));
        Post(host, InputKind.PointerUp, tile.ToWorld(tile.Center));
        double passed = 0, frame = Frame * 1000;
        do
        {
            // The host is told how long the frame before lasted. A step of 50 ms adds 50 and the
            // next one gets 0.05 s; a step of 5 ms still counts as 27.8 ms.
            frame = Math.Max(Frame * 1000, Step(host, (float)frame / 1000));
            passed += frame;
        } while (!TakesAnswers(inPlay));
        return passed;
    }

    /// <summary>The list that the pupil came from fades over the question: only then it can be touched.</summary>
    static bool TakesAnswers(PlaySession inPlay)
    {
        if (inPlay.Play.CurrentPlayableTemplate is not { IsReady: true } template) return false;
        // A template without draggable blocks is tested at its own position. The hit must lie
        // within the touched object: while something else covers it, or nothing is hit, the
        // question does not count as ready.
        var touched = template.Object.GetAll<DraggableParagraphBlock>().FirstOrDefault()?.Rect ?? template.Rect;
        return inPlay.Game.Host.Display.Hit(touched.Position)?.Object.IsWithin(touched.Object) == true;
    }

    static void Dragging(PlaySession inPlay, Report inReport)
    {
        // Comes before the search for the word, so that the pointer goes down on the last slot of
        // a filled paragraph.
        inPlay.Give(true);
        var host = inPlay.Game.Host;
        var paragraph = inPlay.Play.CurrentPlayableTemplate!.Object;
        var word = paragraph.GetAll<SlotParagraphBlock>().Last().Rect;
        Vector2 start = word.ToWorld(word.Center), middle = paragraph.Rect.ToWorld(paragraph.Rect.Center);
        var times = Drag(host, start, middle).times;
        inReport.Add("a word dragged over a full paragraph, one frame", times[Drags / 2], "ms", Frame * 1000);
        inReport.Add("the slowest of these frames", times[^1], "ms");
    }

    /// <summary>Takes what lies there and moves it around, over everything else.</summary>
    /// <returns>The times of all frames and the bytes that each allocates, the least first.</returns>
    static (double[] times, long[] bytes) Drag(GameHost inHost, Vector2 inStart, Vector2 inMiddle)
    {
        var (times, bytes) = (new double[Drags], new long[Drags]);
        // Taking the piece up has a step of its own, outside the measured frames.
        Post(inHost, InputKind.PointerDown, inStart);
        Step(inHost);
        for (var i = 0; i < Drags; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            // The two sines run at different speeds, so the pointer weaves up to 600 units
            // sideways and 150 up or down around the middle instead of following one line.
            Post(inHost, InputKind.PointerMove, inMiddle + new Vector2(600 * MathF.Sin(i * 0.05f), 150 * MathF.Sin(i * 0.11f)));
            times[i] = Step(inHost);
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // The piece is let go at the point where it was taken.
        Post(inHost, InputKind.PointerUp, inStart);
        Step(inHost);
        // Both arrays are sorted on their own, so afterwards the same index no longer means the
        // same frame.
        Array.Sort(times);
        Array.Sort(bytes);
        return (times, bytes);
    }

    /// <summary>The exercises that hands remember, each with as much as it may hold and with the pictures of a real chapter.</summary>
    public static void Hands(Report inReport) => Draw(inPlay =>
    {
        // These are the kinds used below; a new call to Hand with another kind needs its number
        // here too.
        inPlay.Game.Host.Settings.Set(inPlay.Models.playerPrefKeys.templateTutorialKey, """{"Items":[6,7,11,54,60,100,105,124,135]}""");
        // Hand takes its pictures from this chapter and puts its questions into the first
        // exercise, so the chapter must be open first.
        inPlay.Open(326);
        Hand<ConnectImageBlock>(inPlay, inReport, "a line drawn between 8 pairs of pictures", 105, "TxtImgTxtImg", 8);
        Hand<ConnectPhraseBlock>(inPlay, inReport, "a line drawn between 6 pairs of phrases", 6, "textText", 6);
        Hand<ImageConnectBlock>(inPlay, inReport, "one of 6 pictures carried to its text", 7, "textImage", 6);
        Hand<DragImageBlock>(inPlay, inReport, "one of 9 pictures carried into its row", 11, "textImage", 9);
        Hand<PhraseBlock>(inPlay, inReport, "one of 8 phrases carried through its list", 100, "text", 8);
        Hand<ColSelect1ImageBlock>(inPlay, inReport, "one of 12 pictures carried to its column", 124, "checkBox", 14);
        Hand<DragOption>(inPlay, inReport, "one of 24 words carried into a table", 60, "childTextCheckBox", 24, "parentText", 3);
        Hand<DraggableBlock>(inPlay, inReport, "one of 10 labels carried to its part of a picture", 135, "text", 10, "imageCheckBox", 1);
        Hand<DraggableImage>(inPlay, inReport, "one of 15 pictures carried onto a larger one", 54, "childToggleImage", 15, "parentText", 4);
    });

    /// <param name="inHeads">Fields that come first: the columns, the places or the picture.</param>
    static void Hand<T>(PlaySession inPlay, Report inReport, string inWhat, int inKind, string inType, int inFields, string inHead = "", int inHeads = 0) where T : Exercises.BlockBase
    {
        var exercises = inPlay.Models.selectedChapter!.PlayableExercises;
        // At least one picture is needed, because the fields below take indexes modulo this count.
        var icons = exercises.SelectMany(static e => e.questions).SelectMany(static q => q.Fields).Select(static field => field.iconA).Where(static icon => icon > 0).Distinct().ToList();
        // Heads come first and have the ids 1 to inHeads, and the other fields point to them in
        // turn. With 3 heads, the fields at i = 3, 4 and 5 get the parents 1, 2 and 3. Heads, and
        // fields of a question without heads, get -1. iconB runs through the pictures from the
        // end, so the two sides differ where there are enough pictures. xPos alternates between
        // -150 and 150, and yPos grows by 200 after each pair.
        var fields = Enumerable.Range(0, inHeads + inFields).Select(i => new QuizFieldModel(1, inKind, i)
        {
            id = i + 1, type = i < inHeads ? inHead : inType, textA = inKind == 124 ? $"{1 + i % 2}" : $"le chat {i}", textB = $"la souris {i}", iconA = icons[i % icons.Count], iconB = icons[^(1 + i % icons.Count)],
            isParent = inHead == "parentText" && i < inHeads, isChild = inHead == "parentText" && i >= inHeads, parentId = i < inHeads || inHeads == 0 ? -1 : 1 + i % inHeads,
            toggleA = inType == "childToggleImage", xPos = i % 2 * 300 - 150, yPos = i / 2 * 200 - 100
        }).ToList();
        // Goes before the heads. Its id of 100 stays clear of the 19 ids given above.
        if (inKind == 54) fields.Insert(0, new QuizFieldModel(1, inKind, 0) { id = 100, type = "imageStaticText", iconA = icons[0] });
        exercises[0].questions = [Question(inKind, [.. fields])];
        if (inPlay.Play.CurrentPlayableTemplate != null) inPlay.Game.Tap("List");
        inPlay.Game.Pass(1);
        inPlay.Game.Tap("Exercise1");
        // Ready is not enough: the list must be gone too, or the pointer could meet it instead of
        // the piece.
        inPlay.Game.WaitFor(() => inPlay.Play.CurrentPlayableTemplate is { IsReady: true } && inPlay.Game.Find("ExerciseList") == null, "the question");
        inPlay.Game.Pass(1);
        var template = inPlay.Play.CurrentPlayableTemplate!.Object;
        var (times, bytes) = Drag(inPlay.Game.Host, template.GetAll<T>().First().Rect.Position, template.Rect.ToWorld(template.Rect.Center));
        // Index 297 of 300 sorted times, so just the two slowest frames are left out here.
        inReport.Add(inWhat + ", 99 of 100 frames", times[Drags * 99 / 100], "ms", 16);
        inReport.Add("the slowest of these frames", times[^1], "ms", 28);
        // Only frames in which the piece comes to another place may need something.
        inReport.Add("allocated in most of them", bytes[Drags / 2], "bytes", 0);
    }

    static void Memory(PlaySession inPlay, Report inReport)
    {
        const int inOne = 10;
        // The first exercises fill the pools and are not counted.
        inPlay.Open([.. Enumerable.Range(1, 3 + QuestionsInARow / inOne).Select(static i => PlaySession.Exercise(i, [.. Enumerable.Range(0, inOne).Select(static q => q % 5 == 0 ? Paragraph(1) : Phrases())]))]);
        // So many right answers win treasures, which would lie over the questions.
        inPlay.Models.lockedRewards.Clear();
        inPlay.Game.Tap("Exercise1");
        for (var i = 0; i < 2 * inOne; i++) Answer(inPlay);
        // Both readings are taken after an answer and a tap on Continue, so they compare the
        // program in like states.
        var (managed, all) = Used(inPlay);
        for (var i = 0; i < QuestionsInARow; i++) Answer(inPlay);
        var (managedAfter, allAfter) = Used(inPlay);
        inReport.Add($"memory after {QuestionsInARow} questions in a row, more than before", managedAfter - managed, "MB", 0.5);
        inReport.Add("the whole program, back-end included, more than before", allAfter - all, "MB");
    }

    static void Answer(PlaySession inPlay)
    {
        inPlay.Answer(true);
        inPlay.Game.Tap("Continue");
    }

    static (double managed, double all) Used(PlaySession inPlay)
    {
        // The lines the session has gathered would otherwise count as growth.
        inPlay.Game.Lines.Clear();
        using var process = Process.GetCurrentProcess();
        // True makes the collector run first, so garbage that it can free does not count.
        return (GC.GetTotalMemory(true) / 1e6, process.PrivateMemorySize64 / 1e6);
    }

    static void Post(GameHost inHost, InputKind inKind, Vector2 inPoint)
    {
        var scale = inHost.Display.PixelsPerUnit;
        // World points are in units with y upwards, input events in pixels with y downwards. At
        // 0.5 pixels a unit and a height of 720, the point (100, 200) becomes (50, 620).
        inHost.Post(new InputEvent(inKind) { X = inPoint.X * scale, Y = inHost.Display.PixelSize.Height - inPoint.Y * scale });
    }

    /// <summary>
    /// inSeconds is the time the host is told has passed; the result is the real time the step
    /// took, in milliseconds. It includes waiting, unlike MainThread.Worked on Linux.
    /// </summary>
    static double Step(GameHost inHost, float inSeconds = Frame)
    {
        var start = Stopwatch.GetTimestamp();
        inHost.Step(inSeconds);
        return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
    }

    static QuestionModel Phrases() => Question(1,
        new QuizFieldModel { type = "textCheckBox", textA = "Le chat dort sur le toit.", toggleA = true },
        new QuizFieldModel { type = "textCheckBox", textA = "Le toit dort sur le chat." });

    /// <summary>Every gap is two pieces: itself and its word.</summary>
    static QuestionModel Paragraph(int inGaps = Gaps)
    {
        // (60 - 16 - 4) / 8 = 5 words before each gap. With 8 gaps that makes 40 words, 16 pieces
        // for the gaps and 4 decoys, 60 in all. The number is worked out from Gaps, so a paragraph
        // with one gap also has 5 words before it.
        const int fixedWords = (Pieces - 2 * Gaps - Decoys) / Gaps;
        // The first part reads "mot mot mot mot mot&réponse0@": the answer stands between & and @.
        var text = Enumerable.Range(0, inGaps).Select(static gap => $"{string.Join(' ', Enumerable.Repeat("mot", fixedWords))}&réponse{gap}@");
        return Question(31,
            new QuizFieldModel { type = "fieldMaker", textA = string.Concat(text), audioData = "" },
            new QuizFieldModel { type = "WrongfieldMaker", textA = string.Concat(Enumerable.Range(0, Decoys).Select(static i => $"faux{i}&")), audioData = "" });
    }

    static QuestionModel Question(int inKind, params QuizFieldModel[] inFields) =>
        new() { templateId = inKind, mainQuestion = "Complète le texte.", subQuestion = "", successMessage = "", additionalData = "", Fields = [.. inFields] };
}
