using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Pupil.Unsent;

namespace Norvel.Tests;

/// <summary>Exams, which are chapters with one time limit for all exercises, and the result at their end.</summary>
public class ExamTests
{
    const int Exam = 329, Seconds = 600;

    static ScoreSubmitSystem Scores => Application.GetSystem<ScoreSubmitSystem>()!;

    /// <summary>Sets the seconds that the pupil has already spent in the exam.</summary>
    static void Spend(PlaySession inPlay, int inSeconds)
    {
        inPlay.Models.selectedChapter!.totalTime = inSeconds;
        Scores.Assign();
    }

    /// <summary>Picks up a piece and doesn't drop it.</summary>
    static void Hold(GameSession inGame, Component inPiece)
    {
        var at = inPiece.Rect.ToWorld(inPiece.Rect.Center) * inGame.Host.Display.PixelsPerUnit;
        for (var way = 0; way <= 200; way += 20)
        {
            inGame.Host.Post(new InputEvent(way == 0 ? InputKind.PointerDown : InputKind.PointerMove) { X = at.X, Y = inGame.Host.Display.PixelSize.Height - at.Y - way });
            inGame.Step();
        }
    }

    static void WaitForResult(GameSession inGame)
    {
        inGame.WaitFor(() => inGame.Find("ExamResult") != null, "the result");
        inGame.Pass(1.5f);
    }

    [Fact]
    public void TheTimeEndsWhileAWordIsHeldAndTheExamIsTakenAgain()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        Spend(play, Seconds - 12);
        game.Picture("exam-list");
        game.Tap("Exercise2");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");

        // The time stands still while the program asks whether to leave the exam.
        var before = Scores.TotalChapterTime;
        game.Tap("Leave");
        game.Pass(20);
        game.Tap("No");
        game.Pass(1);
        // The computer sleeps for a night, which takes no time of the exam.
        game.Host.Step(9 * 3600);
        Assert.InRange(Scores.TotalChapterTime, before, before + 3);
        Assert.Null(game.Find("ExamResult"));
        var word = play.Play.CurrentPlayableTemplate!.Object.GetAll<DraggableParagraphBlock>().First();
        Hold(game, word);
        game.Pass(1);
        game.Picture("exam-held");
        WaitForResult(game);
        game.Picture("exam-over");
        Assert.True(game.Sees("00:10:00") && game.Sees("0/") && game.Sees("Le temps est écoulé"));
        Assert.Null(game.Find("Validate"));
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.Contains("/scores scores")), "the result at the back-end");

        game.Server.Fault("/v2/students/*/scores/chapters/*/reset", "pass", inDelayMs: 1500);
        // The results have arrived. The next exam must not wait for other requests of this device.
        game.Server.Fault("/v2/students/**", "pass", inDelayMs: 60_000, inTimes: -1);
        // The pupil has no star in this exam, so there is nothing to ask.
        game.Tap("ExamAgain", inTimes: 3, inApart: 0.1f);
        game.Picture("exam-waits");
        Assert.Null(game.Find("Yes"));
        Assert.NotNull(game.Find("ExamResult"));
        game.WaitFor(() => game.Find("ExamResult") == null, "the new exam");
        game.Server.EndFaults();
        Assert.Single(game.Server.Requests(), static r => r.Contains("/reset"));
        Assert.Equal((0, 0, Seconds), (Scores.TotalChapterTime, play.Models.selectedChapter!.exercises.Sum(static e => e.score!.time), play.Models.selectedChapter.chapterTime));
        Assert.Empty(PendingScores.Read(play.Models.PupilId));
        game.Pass(1);
        game.Picture("exam-again");
        game.Tap("Exercise2");
        play.Answer(true);
        game.WaitFor(() => game.Find("Continue") != null, "the praise");
    }

    [Fact]
    public void TreasuresComeBeforeTheResultWhenTheTimeIsOver()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        Spend(play, Seconds - 2);
        play.Models.achievements!.bestQuestionCombo = 5;
        game.Tap("Exercise2");
        game.WaitFor(() => game.Find("Treasures") != null, "the treasure");
        game.Pass(1);
        game.Picture("exam-treasure");
        Assert.Null(game.Find("ExamResult"));
        game.Tap("Go on");
        WaitForResult(game);
        Assert.Null(game.Find("Treasures"));
    }

    [Fact]
    public void AnExamThatWasLeftGoesOnAndEndsWithItsLastAnswer()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        play.Solve(3, 2);
        game.Tap("Exercise2");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        game.Pass(40);
        game.Tap("Leave");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection, 60);
        game.Server.EndFaults();
        play.Open(Exam);
        game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        Assert.InRange(Scores.TotalChapterTime, 40, 80);
        // The exercise that ends the exam isn't the last one in the list.
        play.Solve(2, 1);
        game.Tap("List");
        game.Tap("Exercise1");
        PlaySession.ReadSituation(game);
        // The button that checks the answer to this question works only after ten seconds.
        game.Pass(11);
        play.Answer(true);
        game.Tap("Continue");
        play.Answer(true);
        game.Tap("Continue");
        // The first finished chapter wins a treasure, which appears before the result.
        game.Tap("Go on");
        WaitForResult(game);
        game.Picture("exam-done");
        Assert.True(game.Sees("100%") && game.Sees("9/9") && game.Sees("3/3"));
        game.Tap("ExamFinish");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection, 60);
        // On a slow connection the pupil doesn't wait long for the upload, and the last results may follow later.
        game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the results at the back-end", 90);
    }

    [Fact]
    public void AnExamTakenAgainTakesNothingAwayAndCountsOnce()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var (finished, asked) = (play.Models.achievements!.finishedChapters, 0);
        play.Open(Exam);
        for (var i = 0; i < 2; i++)
        {
            play.Solve(3, 2);
            play.Solve(2, 1);
            game.Tap("List");
            game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
            game.Tap("Exercise1");
            PlaySession.ReadSituation(game);
            game.Pass(11);
            for (var question = 0; question < 2; question++)
            {
                play.Answer(true);
                game.Tap("Continue");
            }
            game.WaitFor(() => game.Find("Treasures") != null || game.Find("ExamResult") != null, "the end");
            if (game.Find("Treasures") != null) game.Tap("Go on");
            WaitForResult(game);
            Assert.Equal(finished + 1, play.Models.achievements!.finishedChapters);
            // The back-end has not stored the result yet. A new exam would delete it, so the program refuses to begin one.
            game.Tap("ExamAgain");
            game.Tap("Yes");
            game.WaitFor(() => game.Sees("Touche encore une fois"), "the refusal");
            Assert.DoesNotContain(game.Server.Requests().Skip(asked), static r => r.Contains("/reset"));
            game.Server.EndFaults();
            game.Tap("Ok");
            game.Tap("ExamAgain");
            game.Tap("Yes");
            game.WaitFor(() => !play.Models.selectedChapter!.exercises.Exists(static exercise => exercise.IsDone), "the new exam");
            // The game subtracts what the old exam has added, before the back-end's counters arrive.
            var counted = Counts(play.Models.achievements!);
            Assert.Equal(Counts(game.Booked()), counted);
            game.WaitFor(() => game.Find("ExamResult") == null, "the exercises");
            asked = game.Server.Requests().Count;
        }
        var now = game.Booked();
        Assert.Equal((finished + 1, true), (now.finishedChapters, now.mostQuestions > now.totalQuestions));

        static (int, int, int) Counts(AchievementsModel inCounters) => (inCounters.stars, inCounters.totalExercises, inCounters.totalQuestions);
    }

    [Fact]
    public void WithoutAConnectionTheResultIsSeenAndSentLater()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        play.Solve(2, 1);
        game.Tap("List");
        Spend(play, Seconds - 3);
        game.Tap("Exercise3");
        game.Server.Stop();
        // The message about the connection stops the time. Once the pupil has closed it, no other one interrupts the exam for a minute.
        for (var frames = 0; game.Find("ExamResult") == null; frames++)
        {
            Assert.True(frames < 3600, "The exam doesn't end");
            if (game.Find("Retry") != null) game.Press(Key.Enter);
            else game.Step();
        }
        game.Pass(20);
        game.Picture("exam-offline");
        Assert.Null(game.Find("Retry"));
        Assert.True(game.Sees("1/3") && game.Sees("3/9"));
        Assert.NotEmpty(PendingScores.Read(play.Models.PupilId));

        // Only the next exam needs the back-end. A pupil who would rather leave can do so, and the result of this one is kept.
        game.Tap("ExamAgain");
        game.Tap("Yes");
        game.WaitFor(() => game.Find("Retry") != null, "the message");
        game.Pass(1);
        game.Tap("Retry");
        game.Pass(1);
        game.Tap("ExamFinish");
        game.WaitFor(() => game.Find("ExamResult") == null, "the way out");
        game.Server.Start();
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection, 60);
        game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the upload");
        game.Pass(3);
        Assert.DoesNotContain(game.Server.Requests(), static r => r.Contains("/reset"));
        play.Open(Exam);
        Assert.Equal(1, play.Models.selectedChapter!.exercises.Count(static e => e.IsDone));
        Spend(play, Seconds - 3);
        game.Tap("Exercise3");
        WaitForResult(game);

        game.Server.Fault("/v2/students/*/scores/chapters/*/reset", inStatus: 500);
        game.Tap("ExamAgain");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Touche encore une fois"), "the refusal");
        game.Tap("Ok");
        game.Server.Fault("/v2/students/*/scores/chapters/*/reset", "pass", inDelayMs: 60_000);
        game.Tap("ExamAgain");
        game.Tap("Yes");
        game.WaitFor(() => game.Server.HasFaulted, "the request");
        // The screen isn't locked while the back-end doesn't respond.
        Assert.True(Application.Interactive);
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("ExamResult") == null, "the new exam");
        Assert.Equal(0, play.Models.selectedChapter!.exercises.Count(static e => e.IsDone));

        // A pupil who closes the program gets back only the few seconds since the time was last stored.
        game.Tap("Exercise2");
        game.Pass(26);
        play.KillAndReturn();
        play.Open(Exam);
        Assert.Equal(0, play.Models.selectedChapter!.exercises.Count(static e => e.IsDone));
        Assert.InRange(Scores.TotalChapterTime, 18, 26);
    }

    /// <summary>Time in a finished exercise isn't stored. If the exam counted it, the pupil would have more time left after a restart.</summary>
    [Fact]
    public void AFinishedExerciseTakesNoTimeOfAnExam()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        // Solves exercise 2. After that the next exercise is open, and its time counts.
        play.Solve(2, 1);
        game.Pass(5);
        game.Tap("PreviousExercise");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && play.Play.CurrentQuestion == play.Models.selectedChapter!.PlayableExercises[1].questions[0], "the finished exercise");
        var before = Scores.TotalChapterTime;
        Assert.InRange(before, 5, 60);
        game.Pass(20);
        Assert.Equal(before, Scores.TotalChapterTime);
        play.KillAndReturn();
        play.Open(Exam);
        Assert.Equal(before, Scores.TotalChapterTime);
        game.Tap("Exercise2");
        play.Answer(false);
        game.Tap("TryAgain");
        game.Pass(20);
        Assert.Equal(before, Scores.TotalChapterTime);
    }

    /// <summary>
    /// The exam was left open on this device and begun again on another one. The time that passes here doesn't count for the new exam.
    /// </summary>
    [Fact]
    public void AnExamRestartedOnAnotherDeviceHasItsFullTime()
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.PupilId);
        play.Open(Exam);
        Spend(play, Seconds / 2);
        game.Tap("Exercise2");
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
        game.Pass(60);
        // The last results from here are uploaded only after the new exam has begun.
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        game.Pass(30);
        game.Restart(inIsKilled: true);
        Assert.NotEmpty(PendingScores.Read(pupil));
        play.Enter();
        play.Open(Exam);
        Assert.Equal(0, Scores.TotalChapterTime);
        game.Server.EndFaults();
        game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload", 90);
        play.KillAndReturn();
        play.Open(Exam);
        Assert.Equal(0, Scores.TotalChapterTime);
    }

    /// <summary>
    /// The exam was restarted on another device, which has finished one exercise since. A restart here continues that exam. If the other device then
    /// restarts it once more, an exercise that is finished here afterwards still counts.
    /// </summary>
    [Fact]
    public void ARestartJoinsTheExamThatWasRestartedOnAnotherDevice()
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.currentStudent!.id);
        void BeginElsewhere() => game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
        play.Open(Exam);
        Spend(play, Seconds - 3);
        game.Tap("Exercise3");
        WaitForResult(game);
        BeginElsewhere();
        game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{pupil}/scores", ("scores[0]", $$"""{"exerciseId":{{play.Models.selectedChapter!.exercises[0].id}},"stars":3,"isDone":true,"canUpdate":false,"payment":"there"}"""));
        game.Tap("ExamAgain");
        game.WaitFor(() => game.Find("ExamResult") == null, "the exam that goes on");
        Assert.Equal(1, play.Models.selectedChapter!.exercises.Count(static e => e.IsDone));

        BeginElsewhere();
        play.Solve(2, 1);
        game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the upload", 90);
        play.KillAndReturn();
        play.Open(Exam);
        Assert.Equal((1, 0), (play.Models.selectedChapter!.exercises.Count(static e => e.IsDone), Scores.TotalChapterTime));
    }

    /// <summary>
    /// Two of three exercises are done here when another device begins the exam again. The third one is finished here after that and belongs to
    /// the new exam.
    /// </summary>
    [Fact]
    public void ThePupilContinuesInAnExamThatWasRestartedOnAnotherDevice()
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.PupilId);
        play.Open(Exam);
        play.Solve(3, 2);
        play.Solve(2, 1);
        game.Tap("List");
        game.WaitFor(() => play.Score(2).nextTimeResetAt != "", "what the back-end knows");
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
        game.Pass(3);
        game.Tap("Exercise1");
        PlaySession.ReadSituation(game);
        game.Pass(11);
        for (var i = 0; i < 2; i++)
        {
            play.Answer(true);
            game.Tap("Continue");
        }
        game.WaitFor(() => game.Find("Treasures") != null || game.Sees("autre appareil"), "the end");
        if (game.Find("Treasures") != null) game.Tap("Go on");
        game.WaitFor(() => game.Sees("autre appareil"), "the word about the new exam");
        game.Pass(1);
        game.Picture("exam-elsewhere");
        game.Tap("Ok");
        game.Pass(1);
        game.Picture("exam-elsewhere-list");
        Assert.Null(game.Find("ExamResult"));
        Assert.True(game.Sees("1/3") && game.Sees("3/9"));
        Assert.Equal((true, false, false), (play.Score(1).isDone, play.Score(2).isDone, play.Score(3).isDone));
        play.Solve(2, 1);
        game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload", 90);
        play.KillAndReturn();
        play.Open(Exam);
        Assert.Equal(2, play.Models.selectedChapter!.exercises.Count(static e => e.IsDone));
    }

    /// <summary>
    /// The back-end's response about the new exam arrives late. Meanwhile the pupil has finished an exercise here, whose result was uploaded but
    /// is missing in the response.
    /// </summary>
    [Fact]
    public void AnExerciseFinishedDuringARequestCountsInTheNewExam()
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.PupilId);
        play.Open(Exam);
        play.Solve(2, 1);
        game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload");
        game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
        game.Server.PassTime(TimeSpan.FromMinutes(5));
        // Within this time the program checks the connection and gets the back-end's clock.
        game.Pass(11);
        game.Server.Fault("/v3/students/*/chapters/*", "late", inDelayMs: 60_000);
        game.Tap("List");
        game.WaitFor(() => game.Server.HasFaulted, "the question to the back-end");
        play.Solve(3, 2);
        game.WaitFor(() => game.Find("ExerciseList") != null && PendingScores.Read(pupil).Count == 0, "the upload");
        game.Server.EndFaults();
        game.WaitFor(() => game.Sees("autre appareil"), "the word about the new exam");
        Assert.True(game.Sees("1/3") && play.Score(3).isDone);
    }

    /// <summary>The back-end's response is slow, and the pupil begins the next exercise meanwhile. The response must not interrupt it.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TheListShowsWhatIsDoneElsewhere(bool inIsBegunAnew)
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.currentStudent!.id);
        play.Open(Exam);
        game.Tap("Exercise2");
        play.Answer(false);
        game.Tap("TryAgain");
        play.Answer(true);
        game.Tap("Continue");
        if (inIsBegunAnew) game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
        foreach (var there in new[] { 1, 2 })
            game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{pupil}/scores",
                ("scores[0]", $$"""{"exerciseId":{{play.Score(there).exerciseId}},"stars":3,"isDone":true,"canUpdate":false,"payment":"there{{there}}","time":20}"""));
        game.Server.Fault("/v3/students/*/chapters/*", "pass", inDelayMs: 60_000);
        game.Tap("List");
        game.Tap("Exercise3");
        game.WaitFor(() => game.Find("ExerciseList") == null, "the next exercise");
        game.Server.EndFaults();
        game.WaitFor(() => play.Score(2).nextTimeResetAt != "", "the answer");
        Assert.False(game.Sees("autre appareil") || play.Score(1).isDone);
        Assert.Null(game.Find("ExerciseList"));
        game.Tap("List");
        game.WaitFor(() => play.Score(1).isDone, "what is done elsewhere");
        game.Pass(2);
        game.Picture($"exam-done-elsewhere-{inIsBegunAnew}");
        Assert.Equal(inIsBegunAnew, game.Sees("autre appareil"));
        Assert.Equal((3, 3, false), (play.Score(1).stars, play.Score(2).stars, play.Score(3).isDone));
    }

    /// <summary>The exam ends on another device. Nothing is left to play here either, and the open list shows the result.</summary>
    /// <param name="inTimeThere">Seconds that were spent on the other device.</param>
    [Theory]
    [InlineData(false, 20)]
    [InlineData(true, 20)]
    [InlineData(false, Seconds)]
    public void AnExamThatEndsElsewhereShowsItsResult(bool inIsBegunAnew, int inTimeThere)
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.currentStudent!.id);
        play.Open(Exam);
        play.Solve(2, 1);
        if (inIsBegunAnew) game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
        var isDone = inTimeThere < Seconds;
        foreach (var there in isDone ? [1, 2, 3] : new[] { 1 })
            game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{pupil}/scores",
                ("scores[0]", Json.Write(new ScoreModel { exerciseId = play.Score(there).exerciseId, stars = isDone ? 3 : 0, isDone = isDone, canUpdate = !isDone, payment = $"there{there}", time = inTimeThere })));
        game.Tap("List");
        WaitForResult(game);
        game.Picture($"exam-ends-elsewhere-{inIsBegunAnew}-{inTimeThere}");
        Assert.True(game.Sees(isDone ? "3/3" : "Le temps est écoulé"));
        Assert.False(game.Sees("autre appareil"));
    }

    [Fact]
    public void LeavingBeforeTheRestartKeepsTheExam()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        play.Solve(2, 1);
        game.Tap("List");
        Spend(play, Seconds - 3);
        game.Server.Fault("/v3/students/*/scores", "pass", inDelayMs: 60_000, inTimes: -1);
        game.Tap("Exercise3");
        WaitForResult(game);
        // One press alone doesn't delete the stars.
        game.Tap("ExamAgain", inTimes: 3, inApart: 0.1f);
        game.Pass(0.5f);
        game.Picture("exam-question");
        game.Tap("No");
        game.Pass(5);
        Assert.DoesNotContain(game.Server.Requests(), static r => r.Contains("/reset"));
        game.Tap("ExamAgain");
        game.Tap("Yes");
        game.Tap("ExamFinish");
        game.Server.EndFaults();
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection, 60);
        game.Pass(3);
        Assert.DoesNotContain(game.Server.Requests(), static r => r.Contains("/reset"));
    }

    /// <summary>
    /// The back-end has begun the exam again, but its responses were lost. The response to an earlier request must not look like news from another
    /// device.
    /// </summary>
    [Fact]
    public void RestartingAnExamReportsNoOtherDevice()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exam);
        play.Solve(2, 1);
        game.Server.Fault("/v3/students/*/chapters/*", "pass", inDelayMs: 60_000);
        game.Tap("List");
        game.WaitFor(() => game.Server.HasFaulted, "the question");
        Spend(play, Seconds - 3);
        game.Tap("Exercise3");
        WaitForResult(game);
        game.Server.Fault("/v2/students/*/scores/chapters/*/reset", "lose", inTimes: 3);
        game.Tap("ExamAgain");
        game.Tap("Yes");
        game.WaitFor(() => game.Sees("Touche encore une fois"), "the refusal");
        game.Tap("Ok");
        game.Server.EndFaults();
        game.WaitFor(() => game.Find("ExamResult") == null, "the new exam");
        game.Pass(1);
        Assert.False(game.Sees("autre appareil"));
        Assert.True(game.Sees("0/3"));
    }

    /// <summary>
    /// The exam is open here, and nothing can be uploaded, while another device plays the exam or begins it again. An hour passes between two
    /// steps. Before the results are uploaded, the list already shows what the back-end will count afterwards.
    /// </summary>
    /// <param name="inSteps">
    /// "2": exercise 2 is finished here. "2?": it is only begun here. "there2": it is finished on the other device. "reset": the other device
    /// begins the exam again. "up": the results are uploaded.
    /// </param>
    /// <param name="inDone">The exercises that count in the end.</param>
    [Theory]
    [InlineData("2 reset", "")]
    [InlineData("reset 2", "2")]
    [InlineData("reset 2 reset 3", "3")]
    [InlineData("2 up reset 3", "3")]
    [InlineData("reset 2 up 3", "2 3")]
    [InlineData("reset there2 3", "2 3")]
    [InlineData("3? there3", "3")]
    public void TwoDevicesAgreeOnWhatCountsInAnExam(string inSteps, string inDone)
    {
        using var play = new PlaySession();
        var (game, pupil) = (play.Game, play.Models.PupilId);
        play.Open(Exam);
        LetNothingUp();
        foreach (var step in inSteps.Split(' '))
        {
            if (step == "reset") game.Server.Elsewhere(HttpMethod.Post, $"/v2/students/{pupil}/scores/chapters/{Exam}/reset");
            else if (step == "up")
            {
                LetUp();
                // With the response to its upload, the program learns that the exam was begun again.
                if (inSteps.StartsWith("reset", StringComparison.Ordinal)) game.Tap("Ok");
                LetNothingUp();
            }
            else if (step.StartsWith("there", StringComparison.Ordinal))
            {
                EndFaults();
                game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{pupil}/scores",
                    ("scores[0]", $$"""{"exerciseId":{{play.Score(step[^1] - '0').exerciseId}},"stars":3,"isDone":true,"canUpdate":false,"payment":"there","time":20}"""));
                LetNothingUp();
            }
            else if (step.EndsWith('?'))
            {
                game.Tap("Exercise" + step[0]);
                game.Pass(15);
                game.Tap("List");
            }
            else if (step == "3") play.Solve(3, 2);
            else
            {
                play.Solve(2, 1);
                game.Tap("List");
            }
            game.Server.PassTime(TimeSpan.FromHours(1));
            var kept = PendingScores.Read(pupil);
            kept.ForEach(static score => score.endedAt -= 3600);
            PendingScores.Write(pupil, kept);
        }
        EndFaults();
        KeepResults();
        var before = Shown();
        Assert.NotEmpty(PendingScores.Read(pupil));
        LetUp();
        Assert.Equal(before, Shown());
        Assert.Equal(inDone, string.Join(' ', before.Split('\n').Where(static line => line.Contains("done")).Select(static line => line[0])));

        void KeepResults() => game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        void LetNothingUp()
        {
            KeepResults();
            // The responses that would tell the program about the other device are delayed, too.
            game.Server.Fault("/v3/students/*/chapters/*", "pass", inTimes: -1, inDelayMs: 600_000);
        }
        void EndFaults()
        {
            // Waits for an upload that is under way: it was created before the last hour passed, and must fail like the others.
            var isOver = false;
            Outbox.Send(pupil, _ => isOver = true);
            game.WaitFor(() => isOver, "the end of an upload");
            game.Server.EndFaults();
        }
        void LetUp()
        {
            EndFaults();
            game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload", 90);
        }
        string Shown()
        {
            play.KillAndReturn();
            play.Open(Exam);
            return string.Join('\n', play.Models.selectedChapter!.PlayableExercises.Select(static (exercise, i) =>
                exercise.score is { } score ? $"{i + 1}: {(score.isDone ? "done, " : "")}{score.stars} stars, open: {score.canUpdate}, {score.totalMistakes} mistakes, {score.time} s" : "")) + $"\n{Scores.TotalChapterTime} s";
        }
    }

    [Fact]
    public void AFinishedArabicExamShowsItsResultAgain()
    {
        using var play = new PlaySession("ar");
        var game = play.Game;
        play.Open(303);
        var chapter = play.Models.selectedChapter!;
        (chapter.ChapterCategory, chapter.chapterTime, chapter.totalTime) = (ChapterCategories.Exam, Seconds, Seconds + 15);
        Application.LoadPlayerScene(PlayerSceneName.InGame);
        WaitForResult(game);
        game.Picture("exam-arabic");
        Assert.True(game.Sees("00:10:15"));
        game.Press(Key.Escape);
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }
}
