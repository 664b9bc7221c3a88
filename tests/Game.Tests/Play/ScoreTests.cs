using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Play;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Pupil.Unsent;
using Norvel.Templates;
using Norvel.Ui;
using static Norvel.Tests.PlaySession;

namespace Norvel.Tests;

/// <summary>What a pupil earns with an exercise, and when the exercise is done.</summary>
public class ScoreTests
{
    static QuestionModel Ask() => QuestionTests.Phrases("A|right", "B");

    /// <summary>Creates a page of a story, which is played with the screen for phrases. Nothing on it is judged.</summary>
    static QuestionModel Page(int inTemplate = 58)
    {
        var page = Ask();
        page.templateId = inTemplate;
        return page;
    }

    /// <param name="inKind">P for a paper with its correction, p for one without.</param>
    static QuestionModel Paper(char inKind) =>
        ExerciseApp.Question(39, (int)ContentLanguage.French, ["text|http://127.0.0.1:9/exam", .. inKind == 'P' ? ["text|http://127.0.0.1:9/correction"] : Array.Empty<string>()]);

    static void LetPagesBePlayed(int inTemplate, TemplateVerificationType inVerification)
    {
        var templates = Application.GetSystem<TemplatesSystem>()!;
        var tile = templates.TileOf(inTemplate);
        templates.templatesMapping.RemoveAll(map => map.model.id == inTemplate);
        var model = Json.Read<TemplateModel>(Json.Write(templates.GetTemplateMap(1).model));
        (model.id, model.verificationType, model.tile) = (inTemplate, inVerification, tile);
        templates.templatesMapping.Add(new TemplateMap { reference = templates.GetTemplateMap(1).reference, model = model });
    }

    static void WaitForResult(GameSession inGame)
    {
        inGame.WaitFor(() => inGame.Find("Window") is { Rect.Scale.X: > 0.9f } && inGame.Find("Replay") != null, "the result");
        inGame.Pass(1);
    }

    /// <summary>The device has no room for the result, and the back-end can't be reached either.</summary>
    [Fact]
    public void AResultIsStoredOnceTheDeviceHasRoom()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        game.Server.Fault("/v2/students/*/achievements", "cut", inTimes: -1);
        play.Open(321);
        var file = Path.Combine(game.Host.Options.DataFolder, "settings.json");
        // Settings can't be written while this folder exists.
        Directory.CreateDirectory(file + ".new");
        game.Tap("Exercise1");
        play.Answer(true);
        game.WaitFor(() => game.Sees("plus de place"), "the message");
        game.Tap("Ok");
        for (var i = 0; i < 2; i++)
        {
            game.Tap("Continue");
            play.Answer(true);
        }
        game.Pass(2);
        bool IsKept() => File.ReadAllText(file).Contains("payment", StringComparison.Ordinal);
        Assert.False(IsKept());
        Directory.Delete(file + ".new");
        game.WaitFor(IsKept, "the result on the disk", 35);
    }

    [Fact]
    public void AMissedStarIsWonBackADayLater()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.WalkTo(321);
        void PlayFirst(params bool[] inAnswers)
        {
            game.Tap("Exercise1");
            foreach (var isRight in inAnswers)
            {
                play.Answer(isRight);
                if (isRight) game.Tap("Continue");
                else game.Tap("TryAgain");
            }
            WaitForResult(game);
        }
        void Return()
        {
            game.Tap("Continue");
            game.Tap("Leave");
            game.Tap("Yes");
            game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
            play.Start(play.Models.selectedChapter!);
        }
        PlayFirst(false, true, true, true);
        Assert.True(game.Sees("une seule erreur"));
        var count = play.Models.achievements!.totalExercises;
        Return();
        // It is too early to improve the result: the pupil reads how it went, but gets no reward.
        PlayFirst(true, false, true, false, true);
        Assert.True(game.Sees("2 erreurs"));
        Assert.Null(game.Find("Collect"));
        game.Picture("replay");
        Return();
        Assert.Equal((2, 1), (play.Score(1).stars, play.Score(1).totalMistakes));

        game.Server.PassTime(TimeSpan.FromHours(25));
        game.Tap("Back");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        play.Start(play.Models.selectedChapter!);
        Assert.Equal((true, 1), (play.Score(1).canUpdate, play.Score(1).totalMistakes));
        // A look at the exercise doesn't change what the list shows, but the new attempt begins without mistakes.
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        ReadSituation(game);
        game.Tap("List");
        game.WaitFor(() => game.Find("Exercise1") != null, "the exercise list");
        Assert.Equal(1, play.Score(1).totalMistakes);
        PlayFirst(true, true, true);
        Assert.True(game.Sees("aucune erreur"));
        Assert.NotNull(game.Find("Collect"));
        Assert.Equal((3, 0), (play.Score(1).stars, play.Score(1).totalMistakes));
        // The exercise adds one to the run of solved ones, but not to the number of exercises, which already contains it.
        Assert.Equal((count, 1), (play.Models.achievements!.totalExercises, play.Models.achievements.currentExercisesCombo));

        // Played once more at once, the exercise earns nothing, and the result says when it will again.
        game.Tap("Replay");
        for (var i = 0; i < 3; i++)
        {
            play.Answer(true);
            game.Tap("Continue");
        }
        WaitForResult(game);
        game.Pass(1);
        game.Picture("replay-at-once");
        Assert.NotNull(game.Find("NewStars"));
        Assert.Null(game.Find("Collect"));
    }

    /// <summary>The computer sleeps for a night. The pupil goes on from the list, from the result or in the middle of the exercise.</summary>
    [Theory]
    [InlineData("on the list")]
    [InlineData("on the result")]
    [InlineData("in another play")]
    public void AChapterThatStaysOpenOverNightPaysAgain(string inWhere)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        game.Tap("Exercise1");
        play.Answer(false);
        game.Tap("TryAgain");
        Answer(3);
        WaitForResult(game);
        // The result must arrive before the back-end's clock is set forward. Otherwise it would count as a result of the next day.
        Send();
        if (inWhere == "on the list")
        {
            game.Tap("Continue");
            play.Give(true);
            game.Tap("List");
        }
        if (inWhere == "in another play")
        {
            Replay();
            Answer(1);
            play.Give(true);
        }
        game.Server.PassTime(TimeSpan.FromHours(25));
        // Within this time the program checks the connection and gets the back-end's clock.
        game.Pass(11);

        if (inWhere == "on the list") game.Tap("Exercise1");
        if (inWhere == "on the result") Replay();
        var cakes = play.Models.achievements!.cakes;
        // Questions that were solved yesterday are asked again.
        Answer(3);
        WaitForResult(game);
        Assert.NotNull(game.Find("Collect"));
        Assert.Equal((3, 0, cakes + 3), (play.Score(1).stars, play.Score(1).totalMistakes, play.Models.achievements.cakes));
        Send();
        Assert.Equal(cakes + 3, play.Models.achievements.cakes);

        void Send()
        {
            Outbox.Send(play.Models.currentStudent!.id);
            game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the upload");
            game.Pass(1);
        }

        void Replay()
        {
            game.Tap("Replay");
            // Until the exercise is open again, the last question is still there and would take the next answer.
            game.WaitFor(() => play.Play.CurrentQuestion == play.Models.selectedChapter!.PlayableExercises[0].questions[0], "the first question");
        }

        void Answer(int inTimes)
        {
            for (var i = 0; i < inTimes; i++)
            {
                play.Answer(true);
                game.Tap("Continue");
            }
        }
    }

    /// <summary>
    /// Exercise 1 can be rewarded a second time. A response that says so arrives only after the exercise was played again, and must not offer a
    /// third reward.
    /// </summary>
    [Fact]
    public void AnOldAnswerDoesNotOfferAnotherReward()
    {
        using var play = new PlaySession();
        GameSession.NeverGiveUp();
        var (game, pupil) = (play.Game, play.Models.PupilId);
        play.Open(321);
        SolveAndReturn(1);
        game.WaitFor(() => play.Score(1).nextTimeResetAt != "", "when it pays again");
        game.Server.PassTime(TimeSpan.FromHours(25));
        // Within this time the program checks the connection and gets the back-end's clock.
        game.Pass(11);
        game.Server.Fault("/v3/students/*/chapters/*", "late", inDelayMs: 60_000);
        SolveAndReturn(2);
        game.WaitFor(() => game.Server.HasFaulted, "the question to the back-end");
        SolveAndReturn(1);
        game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload");
        game.Server.EndFaults();
        game.WaitFor(() => play.Score(2).nextTimeResetAt != "", "the answer");
        Assert.Equal((false, ""), (play.Score(1).canUpdate, play.Score(1).nextTimeResetAt));

        void SolveAndReturn(int inExercise)
        {
            // Prevents the treasure for a run of right answers, which would open first.
            play.Models.achievements!.currentQuestionsCombo = 0;
            play.Solve(inExercise);
            // After exercise 1 a message comes before the result.
            if (inExercise == 1) game.Tap("Continue");
            game.Tap("List");
        }
    }

    /// <summary>The back-end has the unfinished exercise, but its response arrives only after the pupil has finished it.</summary>
    [Fact]
    public void AResultThatIsImprovedWhileItIsSentStaysTheBetterOne()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        game.Tap("Exercise1");
        play.Answer(true);
        game.Server.Fault("/v3/students/*/scores", "late", inDelayMs: 60000, inMethod: "POST");
        Outbox.Send(play.Models.currentStudent!.id);
        game.WaitFor(() => game.Server.HasFaulted, "the unfinished result");
        for (var i = 0; i < 2; i++)
        {
            game.Tap("Continue");
            play.Answer(true);
        }
        game.Server.EndFaults();
        game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the upload", 60);
        play.KillAndReturn();
        play.Open(321);
        Assert.Equal((true, 3), (play.Score(1).isDone, play.Score(1).stars));
    }

    /// <summary>
    /// When the pupil leaves the chapter, only the results of finished exercises are kept, neither solved questions nor their mistakes.
    /// </summary>
    [Fact]
    public void AnUnfinishedExerciseBeginsAgainWithoutEarlierMistakes()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.WalkTo(321);
        game.Tap("Exercise1");
        play.Answer(false);
        game.Tap("TryAgain");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => game.Find("AnswersTransition") == null && play.Play.CurrentPlayableTemplate is { IsReady: true }, "the next question");
        // Going back to the list loses nothing. Leaving the chapter from there does, so the program warns the pupil.
        game.Tap("List");
        game.Tap("Back");
        game.WaitFor(() => game.Sees("recommenceront"), "what will happen");
        game.Pass(0.5f);
        game.Picture("leave-half-way");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        play.Start(play.Models.selectedChapter!);
        game.Tap("Back");
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        Assert.False(game.Sees("recommenceront"));
        game.Tap("No");
        play.Solve();
        Assert.Equal((3, 0), (play.Score(1).stars, play.Score(1).totalMistakes));
    }

    [Fact]
    public void AQuestionWhoseAnswerWasShownIsAskedAgain()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(), Ask()), Exercise(2, Ask()));
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        play.Answer(false);
        game.Tap("TryAgain");
        play.Answer(false);
        game.Tap("ShowAnswer");
        game.WaitFor(() => game.Sees("Je réessaie") && game.Find("AnswersTransition") == null, "the answer");
        game.Tap("Validate");
        play.Answer(true);
        WaitForResult(game);
        Assert.Equal((true, 2), (play.Score(1).isDone, play.Score(1).stars));
    }

    /// <summary>In an exam, the result is stored every ten seconds. If only the last page is left to read, this already completes the exercise.</summary>
    [Theory]
    [InlineData("page ask page", false)]
    [InlineData("ask page ask", false)]
    [InlineData("page ask page", true)]
    [InlineData("ask page ask", true)]
    [InlineData("ask broken", true)]
    public void PagesThatAreOnlyReadHoldNothingUp(string inQuestions, bool inIsExam)
    {
        using var play = new PlaySession();
        var game = play.Game;
        var kinds = inQuestions.Split(' ');
        play.Open(Exercise(1, [.. kinds.Select(static kind => kind switch { "page" => Page(), "broken" => Broken(), _ => Ask() })]), Exercise(2, Ask()));
        LetPagesBePlayed(58, TemplateVerificationType.Skip);
        if (inIsExam) BeginExam(play);
        var cakes = play.Models.achievements!.cakes;
        game.Tap("Exercise1");
        foreach (var (kind, place) in kinds.Select(static (kind, i) => (kind, i)))
        {
            game.WaitFor(() => play.Play.CurrentQuestion?.index == place && play.Play.Stage.IsShown && game.Find("AnswersTransition") == null, "question " + place);
            Assert.False(play.Score(1).isDone);
            if (kind == "ask") play.Answer(true);
            else
            {
                if (inIsExam) game.Pass(12);
                game.Tap("Validate");
            }
            if (kind == "ask" && place < kinds.Length - 1) game.Tap("Continue");
        }
        WaitForResult(game);
        Assert.Equal((true, 3, cakes + 3), (play.Score(1).isDone, play.Score(1).stars, play.Models.achievements.cakes));
        var spent = Scores.TotalChapterTime;
        game.Pass(5);
        Assert.Equal(spent, Scores.TotalChapterTime);
        game.Tap("Collect");
        game.Tap("Continue");
        play.Answer(true);
    }

    static ScoreSubmitSystem Scores => Application.GetSystem<ScoreSubmitSystem>()!;

    static QuestionModel Broken() => ExerciseApp.Question(4711, (int)ContentLanguage.French, "textCheckBox|A|right");

    /// <summary>Turns the open chapter into an exam, of whose time the given seconds are spent.</summary>
    static void BeginExam(PlaySession inPlay, int inSpent = 0)
    {
        (inPlay.Models.selectedChapter!.ChapterCategory, inPlay.Models.selectedChapter.totalTime) = (ChapterCategories.Exam, inSpent);
        Scores.Assign();
    }

    [Fact]
    public void RepeatingAFinishedExerciseLeavesTheTimeOfTheChapterAsItWas()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask()), Exercise(2, Ask()));
        play.Models.selectedChapter!.totalTime = 300;
        Scores.Assign();
        play.Models.selectedChapter.PlayableExercises[0].score = new() { exerciseId = 1, isDone = true, canUpdate = true };
        game.Tap("Exercise1");
        foreach (var isRight in new[] { false, true })
        {
            play.Give(isRight);
            game.Pass(30);
            game.Tap("Validate");
            if (!isRight) game.Tap("TryAgain");
        }
        game.Pass(1);
        Assert.InRange(Scores.TotalChapterTime, 297, 303);
    }

    [Fact]
    public void TheTimeOfAnExamEndsOnAPageAndWhatWasSolvedIsPaid()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(), Page()), Exercise(2, Ask()));
        LetPagesBePlayed(58, TemplateVerificationType.Skip);
        BeginExam(play, 590);
        var cakes = play.Models.achievements!.cakes;
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => game.Find("ExamResult") != null, "the end of the exam");
        Assert.Equal((1, 3, cakes + 3), (play.Play.CurrentQuestion!.index, play.Score(1).stars, play.Models.achievements.cakes));
    }

    /// <summary>The exam stores the result on the last page. The pupil then reads the text again and still sees the result, with one mistake.</summary>
    [Fact]
    public void ATextCanBeReadAgainFromAnyLaterQuestion()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Page(), Ask(), Ask(), Page()), Exercise(2, Ask()));
        LetPagesBePlayed(58, TemplateVerificationType.Skip);
        BeginExam(play);
        game.Tap("Exercise1");
        WaitFor(0);
        game.Tap("Validate");
        WaitFor(1);
        // The text is shown again, because the pupil may have left it half read.
        Return(0);
        game.Tap("Validate");
        play.Answer(false);
        game.Tap("TryAgain");
        play.Answer(true);
        game.Tap("Continue");
        WaitFor(2);
        Return(2);
        GoTo(0);
        GoTo(2);
        game.Picture("text-was-read");
        Assert.Equal([LanternState.Right, LanternState.Right, LanternState.Now, LanternState.ToCome], Lanterns().Select(static lantern => lantern.Get<Lantern>()!.State));
        play.Answer(true);
        game.Tap("Continue");
        WaitFor(3);
        game.Pass(12);
        // The pupil leaves the last page and opens the exercise again.
        Return(3);
        GoTo(0);
        GoTo(3);
        game.Tap("Validate");
        WaitForResult(game);
        Assert.True(game.Sees("une seule erreur") && game.Sees("×2"));
        game.Picture("result-after-page");
        // A replayed exercise also begins with its text and ends with a result.
        game.Tap("Replay");
        WaitFor(0);
        game.Tap("Validate");
        for (var i = 0; i < 2; i++)
        {
            play.Answer(i == 1);
            if (i == 0) game.Tap("TryAgain");
            if (i == 0) play.Answer(true);
            game.Tap("Continue");
        }
        WaitFor(3);
        game.Tap("Validate");
        WaitForResult(game);
        Assert.Null(game.Find("Collect"));

        void WaitFor(int inPlace) =>
            game.WaitFor(() => play.Play.CurrentQuestion?.index == inPlace && play.Play.Stage.IsShown && game.Find("AnswersTransition") == null && game.Find("ExerciseList") == null, "question " + inPlace);

        List<BubbleItem> Lanterns() => [.. game.Host.Scenes.Active.GetAll<BubbleItem>().OrderBy(static lantern => lantern.Place)];

        void GoTo(int inPlace)
        {
            game.Tap(Lanterns()[inPlace]);
            WaitFor(inPlace);
        }

        void Return(int inPlace)
        {
            game.Tap("List");
            game.Tap("Exercise1");
            WaitFor(inPlace);
        }
    }

    [Fact]
    public void WhereEverythingIsOnlyReadThereAreNoStarsAndNoPageIsSkipped()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Page(), Page()), Exercise(2, Ask()));
        LetPagesBePlayed(58, TemplateVerificationType.Skip);
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the first page");
        TapSecondLantern();
        Assert.Equal(0, play.Play.CurrentQuestion!.index);
        play.Give(true);
        game.Tap("List");
        game.WaitFor(() => game.Find("ExerciseList") != null, "the list");
        Assert.False(play.Score(1).isDone);
        game.Tap("Exercise1");
        game.Pass(1);
        play.Give(true);
        game.Picture("badge-of-pages");
        TapSecondLantern();
        Assert.Equal(1, play.Play.CurrentQuestion!.index);
        play.Give(true);
        game.Tap("List");
        game.WaitFor(() => game.Find("ExerciseList") != null, "the list");
        game.Pass(1);
        game.Picture("list-of-pages");
        Assert.True(play.Score(1).isDone);
        Assert.Equal([false, true], game.Host.Scenes.Active.GetAll<ExerciseButton>().OrderBy(static tile => tile.Name).Select(static tile => tile.stars.Object.Active));

        void TapSecondLantern()
        {
            game.Tap(game.Host.Scenes.Active.GetAll<BubbleItem>().First(static lantern => lantern.Place == 1));
            game.Pass(1);
        }
    }

    /// <summary>Every question is solved, and only a page to read is left.</summary>
    [Theory]
    [InlineData("List")]
    [InlineData("Next")]
    public void LeavingACompleteExerciseIsRewarded(string inWay)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(), Page()), Exercise(2, Ask()));
        LetPagesBePlayed(58, TemplateVerificationType.Skip);
        var cakes = play.Models.achievements!.cakes;
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => play.Play.CurrentQuestion?.index == 1 && play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("AnswersTransition") == null, "the page");
        game.Tap(inWay == "List" ? inWay : "Validate");
        game.Pass(1);
        Assert.Equal((false, 3, cakes + 3), (play.Score(1).canUpdate, play.Score(1).stars, play.Models.achievements.cakes));
        play.KillAndReturn();
        game.WaitFor(() => play.Models.achievements!.cakes == cakes + 3, "the reward");
    }

    /// <summary>Leaving stores the result and, for a repeated exercise, subtracts its time from the chapter's. After "No", neither may happen.</summary>
    [Fact]
    public void CancellingTheWayOutChangesNothing()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var exercise = Exercise(1, Ask(), Page());
        exercise.score = new ScoreModel { exerciseId = 1, isDone = true, stars = 1 };
        play.Open(exercise, Exercise(2, Ask()));
        LetPagesBePlayed(58, TemplateVerificationType.Skip);
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => play.Play.CurrentQuestion?.index == 1 && play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("AnswersTransition") == null, "the page");
        game.Pass(5);
        var (time, kept) = (Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime, game.Host.Settings.Get(play.Models.playerPrefKeys.scoreKey));
        for (var press = 0; press < 2; press++)
        {
            game.Tap("Leave");
            game.WaitFor(() => game.Find("No") != null, "the question");
            // The exercise is complete, so the question about leaving mentions no unfinished one.
            Assert.False(game.Sees("recommenceront"));
            game.Tap("No");
            game.Pass(0.5f);
        }
        Assert.InRange(Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime, time, time + 4);
        Assert.Equal(kept, game.Host.Settings.Get(play.Models.playerPrefKeys.scoreKey));
        // Closing the window would lose the result.
        Assert.False(game.Host.MayClose!());
        game.WaitFor(() => game.Sees("recommenceront"), "the question");
        game.Tap("No");
        game.Tap("Validate");
        WaitForResult(game);
        Assert.Equal((false, 3), (play.Score(1).canUpdate, play.Score(1).stars));
    }

    [Fact]
    public void AnExamPaperIsDoneWithoutBeingRight()
    {
        using var play = new PlaySession();
        var game = play.Game;
        QuestionModel Paper() => ExerciseApp.Question(39, (int)ContentLanguage.French, "text|http://127.0.0.1:9/exam", "text|http://127.0.0.1:9/correction");
        play.Open(Exercise(1, Ask(), Paper(), Ask()), Exercise(2, Paper()));
        void BeDone(string inThen)
        {
            game.WaitFor(() => play.Play.CurrentPlayableTemplate is ViewPDFTemplate { IsReady: true } && game.Find("AnswersTransition") == null, "the paper");
            game.Tap("Validate");
            game.Tap(inThen);
        }
        play.Answer(true);
        game.Tap("Continue");
        BeDone("PlayAgain");
        BeDone("ShowCorrection");
        game.WaitFor(() => game.Sees("correction") && game.Find("AnswersTransition") == null, "the correction");
        game.Pass(1);
        game.Picture("paper-corrected");
        Assert.True(game.Sees("Suivant"));
        game.Tap("Validate");
        play.Answer(true);
        WaitForResult(game);
        Assert.Equal((true, false, 3), (play.Score(1).isDone, play.Score(1).canUpdate, play.Score(1).stars));

        // An exercise that consists only of an exam paper earns nothing, and is done once the pupil has compared the paper with the correction.
        game.Tap("Continue");
        BeDone("PlayAgain");
        Assert.False(play.Score(2).isDone);
        game.WaitFor(() => game.Find("AnswersTransition") == null, "the paper");
        game.Tap("Validate");
        game.Pass(1);
        // The highlighted button goes on to the correction, not back to the paper.
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("AnswersTransition") == null && game.Sees("correction"), "the correction");
        // After the last exercise, the pupil returns to the list.
        game.Tap("Validate");
        game.WaitFor(() => game.Find("ExerciseList") != null, "the list");
        game.Tap("Exercise2");
        BeDone("ShowCorrection");
        // Everything is played, so the pupil leaves without a question.
        game.Tap("Leave");
        game.WaitFor(() => game.Scene != nameof(PlayerSceneName.InGame), "the way out");
        Assert.Equal((true, true, 0), (play.Score(2).isDone, play.Score(2).canUpdate, play.Score(2).stars));
    }

    /// <summary>The program can't judge a paper. Among questions it is no mistake, wherever it stands.</summary>
    /// <param name="inOrder">P is a paper with its correction, p one without, and q a question.</param>
    [Theory]
    [InlineData("Pq")]
    [InlineData("pq")]
    [InlineData("qpPq")]
    [InlineData("qP")]
    [InlineData("qp")]
    public void AnExamPaperAmongQuestionsIsNoMistake(string inOrder)
    {
        using var play = new PlaySession();
        var (game, asked) = (play.Game, inOrder.Count(static kind => kind == 'q'));
        play.Open(Exercise(1, [.. inOrder.Select(static kind => kind == 'q' ? Ask() : Paper(kind))]), Exercise(2, Ask()));
        var before = play.Models.achievements!.currentQuestionsCombo;
        // The second round repeats an exercise that can't earn stars at present.
        for (var round = 1; round <= 2; round++)
        {
            foreach (var (place, kind) in inOrder.Index())
            {
                game.WaitFor(() => play.Play.CurrentQuestion?.index == place && play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("AnswersTransition") == null, "the next question");
                if (kind == 'q')
                {
                    play.Answer(true);
                    if (place < inOrder.Length - 1) game.Tap("Continue");
                    continue;
                }
                game.Tap("Validate");
                if (kind == 'p') continue;
                game.Tap("ShowCorrection");
                game.WaitFor(() => game.Find("AnswersTransition") == null, "the correction");
                game.Tap("Validate");
            }
            WaitForResult(game);
            Assert.Equal((true, false, 3, 0), (play.Score(1).isDone, play.Score(1).canUpdate, play.Score(1).stars, play.Score(1).totalMistakes));
            Assert.Equal(before + round * asked, play.Models.achievements.currentQuestionsCombo);
            Assert.All(play.Models.selectedChapter!.exercises[0].questions, question => Assert.Equal(QuestionState.Correct, play.Play.StateOf(question)));
            game.Tap("Replay");
        }
        game.WaitFor(() => game.Booked().stars == play.Models.achievements.stars, "the upload");
    }

    /// <param name="inPapers">P is a paper with its correction, p one without.</param>
    [Theory]
    [InlineData("p")]
    [InlineData("P")]
    [InlineData("pp")]
    [InlineData("Pp")]
    [InlineData("pP")]
    public void EveryExamPaperLeadsOn(string inPapers)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, [.. inPapers.Select(Paper)]), Exercise(2, Ask()));
        foreach (var (place, kind) in inPapers.Index())
        {
            game.WaitFor(() => play.Play.CurrentQuestion?.index == place && play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("AnswersTransition") == null, "the next paper");
            game.Tap("Validate");
            if (kind == 'p') continue;
            game.Tap("ShowCorrection");
            game.WaitFor(() => game.Find("AnswersTransition") == null && game.Sees("correction"), "the correction");
            game.Tap("Validate");
        }
        if (inPapers[^1] == 'p') game.Tap("Continue");
        game.WaitFor(() => play.Play.CurrentQuestion?.id == 200, "the next exercise");
        Assert.True(play.Score(1).isDone);
        // The list opens the paper again, not its correction.
        game.Tap("List");
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentQuestion?.id < 200 && play.Play.CurrentPlayableTemplate is { IsReady: true }, "the paper");
        Assert.False(game.Sees("correction"));
    }

    /// <summary>The better result of a closed exercise isn't shown, so the exercise doesn't wait for it either.</summary>
    [Fact]
    public void AClosedExerciseThatWasRepeatedBeginsAtItsFirstQuestion()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(), Ask()), Exercise(2, Ask()));
        game.Tap("Exercise1");
        play.Answer(false);
        game.Tap("TryAgain");
        foreach (var next in (string[])["Continue", "Replay", "Continue", "Continue"])
        {
            play.Answer(true);
            game.Tap(next);
        }
        game.WaitFor(() => play.Play.CurrentQuestion?.id == 200, "the next exercise");
        game.Tap("List");
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentQuestion?.id < 200, "the exercise");
        Assert.Equal(100, play.Play.CurrentQuestion!.id);
    }

    /// <summary>After the answer was shown, the button says whether another question is left to go on to.</summary>
    /// <param name="inIsHasty">True if the pupil goes on before the answer is shown. It must not appear in the next question.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AfterItsAnswerWasSeenTheLastOpenQuestionIsTriedAgain(bool inIsHasty)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(), Ask()));
        game.Tap("Exercise1");
        SeeAnswer("Suivant");
        SeeAnswer("Suivant");
        play.Answer(true);
        game.Tap("Continue");
        SeeAnswer("Je réessaie");
        play.Answer(true);
        WaitForResult(game);

        void SeeAnswer(string inThen)
        {
            play.Answer(false);
            game.Tap("TryAgain");
            play.Answer(false);
            game.Tap("ShowAnswer");
            if (inIsHasty)
            {
                game.Press(Key.Enter);
                game.Pass(1);
                return;
            }
            game.WaitFor(() => game.Find("AnswersTransition") == null, "the answer");
            Assert.True(game.Sees(inThen));
            game.Tap("Validate");
        }
    }

    [Fact]
    public void TheResultOfAnExerciseWithoutANumberNamesNone()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(), Ask()), Exercise(2, Page(4)));
        LetPagesBePlayed(4, TemplateVerificationType.Auto);
        game.Tap("Exercise2");
        play.Give(true);
        Assert.NotNull(game.Find("Kind"));
        game.Picture("badge");
        game.Tap("Validate");
        WaitForResult(game);
        Assert.True(game.Sees("Exercice terminé sans aucune erreur"));
    }

    [Fact]
    public void AFinishedChapterCountsWithItsLastAnswer()
    {
        using var play = new PlaySession();
        var game = play.Game;
        // The back-end doesn't know these exercises, so nothing is uploaded.
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        // An exercise that can't be played doesn't keep the chapter unfinished.
        play.Open(Exercise(1, Ask()), Exercise(2, ExerciseApp.Question(4711, (int)ContentLanguage.French, "textCheckBox|A|right")));
        var finished = play.Models.achievements!.finishedChapters;
        game.Tap("Exercise2");
        game.WaitFor(() => game.Sees("en réparation"), "the kind word");
        game.Tap("Validate");
        Assert.Equal((true, true, 0), (play.Score(2).isDone, play.Score(2).canUpdate, play.Score(2).stars));
        game.Tap("Exercise1");
        play.Answer(true);
        Assert.Equal(finished + 1, play.Models.achievements.finishedChapters);
        game.Tap("Replay");
        play.Answer(true);
        WaitForResult(game);
        Assert.Equal(finished + 1, play.Models.achievements.finishedChapters);
    }

    [Fact]
    public void ResultsThatAFullDeviceCannotStoreAreUploadedAtOnce()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        var cakes = play.Models.achievements!.cakes;
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        play.Answer(true);
        game.Tap("Continue");
        play.Give(true);
        // Settings can't be written while this folder exists.
        var inTheWay = Directory.CreateDirectory(Path.Combine(game.Host.Options.DataFolder, "settings.json.new"));
        game.Tap("Validate");
        game.WaitFor(() => game.Sees("plus de place"), "the message");
        game.Picture("full");
        game.WaitFor(() => game.Server.Requests().Exists(static r => r.Contains("/scores scores")), "the result at the back-end");
        game.Pass(1);
        inTheWay.Delete();
        play.KillAndReturn();
        play.Open(321);
        Assert.Equal((true, 3), (play.Score(1).isDone, play.Score(1).stars));
        game.WaitFor(() => play.Models.achievements!.cakes == cakes + 3, "the reward");
    }

    [Fact]
    public void WhatAnotherDeviceHasEarnedForAnExerciseIsNotEarnedAgain()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        var cakes = play.Models.achievements!.cakes;
        // Both devices have the exercise open.
        var result = new ScoreModel { exerciseId = play.Models.selectedChapter!.PlayableExercises[0].id, isDone = true, canUpdate = false, stars = 3, payment = "there" };
        game.Server.Elsewhere(HttpMethod.Post, $"/v3/students/{play.Models.currentStudent!.id}/scores", ("scores[0]", Json.Write(result)));
        game.Server.EarnElsewhere(play.Models.currentStudent!.id, 3, inNumber: result.payment);
        play.Solve();
        game.Tap("Collect");
        game.WaitFor(() => play.Models.achievements!.cakes == cakes + 3, "the reward");
        game.Tap("Continue");
        game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the upload");
        game.Pass(2);
        Assert.Equal((cakes + 3, cakes + 3), (play.Models.achievements!.cakes, game.Booked().cakes));
    }

    [Fact]
    public void APageThatIsOnlyReadAsksForNoCheck()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, ExerciseApp.Question(129, (int)ContentLanguage.French, "text|La ferme", "textImage|La vache donne du lait."), Ask()), Exercise(2, Ask()));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is CreateSummaryTemplate { IsReady: true }, "the summary");
        game.Pass(1);
        game.Picture("summary");
        Assert.True(game.Sees("Suivant"));
        Assert.False(game.Sees("Valider"));
        game.Tap("Validate");
        game.Tap("Continue");
        game.WaitFor(() => game.Sees("Valider"), "the question");
    }

    [Fact]
    public void TheEscapeKeyClosesTheStoryBeforeTheExercise()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, ExerciseApp.Question(70, (int)ContentLanguage.French, "text|Le chat", "paragraphetext|Il dort."), Ask()), Exercise(2, Ask()));
        game.Tap("Read");
        game.Pass(1);
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.NotNull(game.Find("Read"));
        Assert.Null(game.Find("Yes"));
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Yes") != null, "the question");
        game.Tap("No");
        // A story that was left open doesn't take the Escape key away from the next question.
        game.Tap("Read");
        game.Tap("Validate");
        game.WaitFor(() => game.Sees("Valider"), "the next question");
        game.Press(Key.Escape);
        game.WaitFor(() => game.Find("Yes") != null, "the question");
    }

    [Fact]
    public void AChapterCanBeLeftWithoutAServer()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => game.Find("AnswersTransition") == null && play.Play.CurrentPlayableTemplate is { IsReady: true }, "the next question");
        game.Server.Stop();
        game.Tap("Leave");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.GameLoading);
    }
}
