using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.Situation;
using Norvel.Pupil;

namespace Norvel.Tests;

/// <summary>A session in which a pupil plays chapters of the sample course.</summary>
sealed class PlaySession : IDisposable
{
    /// <param name="inKnowsAll">True when the pupil knows the usual exercise kinds, so that no hand explains them.</param>
    public PlaySession(string inLanguage = "fr", bool inKnowsAll = true)
    {
        Game = new GameSession(inParent: "20000001", inLanguage: inLanguage);
        Enter();
        if (inKnowsAll) KnowAll();
    }

    /// <summary>Continues a session whose program is already running.</summary>
    public PlaySession(GameSession inGame, int inLevel = 3)
    {
        Game = inGame;
        Enter(inLevel);
        KnowAll();
    }

    void KnowAll() => Game.Host.Settings.Set(Models.playerPrefKeys.templateTutorialKey, """{"Items":[1,4,31,58,1001]}""");

    public GameSession Game { get; }
    public PlayerModels Models => Game.Models;
    public PlayableExerciseSystem Play => Application.GetSystem<PlayableExerciseSystem>()!;
    public ScoreModel Score(int inExercise) => Models.selectedChapter!.PlayableExercises[inExercise - 1].score!;

    /// <summary>Goes from the intro to the hub.</summary>
    public void Enter(int inLevel = 3)
    {
        Game.LeaveIntro();
        Game.WaitForScene(PlayerSceneName.ParentHome);
        Models.Enter(Models.parentChildren!.First(pupil => pupil.levelId == inLevel));
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        Game.WaitForScene(PlayerSceneName.MainApp);
    }

    /// <summary>Kills the program, starts it again and returns to the hub.</summary>
    /// <param name="inLevel">The pupil's school year, which is different for each child of the sample family.</param>
    public void KillAndReturn(int inLevel = 3)
    {
        Game.Restart(inIsKilled: true);
        Enter(inLevel);
    }

    /// <summary>Returns the subject of a chapter: Arabic for the numbers from 301 on, French from 321 on.</summary>
    SubjectModel SubjectOf(int inChapter) => Game.WaitForSubjects().First(s => s.id == (inChapter < 320 ? 1 : 15));

    /// <summary>Takes every step from the hub to the exercise list with the pointer.</summary>
    public void WalkTo(int inChapter)
    {
        Game.Tap("Learn");
        Game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        Game.Tap(SubjectOf(inChapter).title);
        Game.Tap("Go");
        Game.WaitFor(() => Models.selectedSubject?.ChapterTypes.Count > 0, "the chapters");
        var group = Models.selectedSubject!.ChapterTypes.First(g => g.chapters.Exists(c => c.id == inChapter));
        Game.Tap(group.name);
        Start(group.chapters.Find(c => c.id == inChapter)!);
    }

    /// <summary>Opens a chapter from the list of its subject.</summary>
    public void Start(ChapterModel inChapter)
    {
        Game.Tap(inChapter.title);
        Game.Tap("Go");
        Game.WaitFor(() => Game.Find("Exercise1") != null, "the exercise list");
    }

    /// <summary>Opens a chapter of the course without the screens that lead there.</summary>
    public void Open(int inChapter)
    {
        var subject = SubjectOf(inChapter);
        Models.selectedSubject = subject;
        Models.selectedChapter = new ChapterModel(inChapter) { language = subject.language };
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        Game.WaitForScene(PlayerSceneName.InGame);
        WaitForList();
    }

    public static ExerciseModel Exercise(int inId, params QuestionModel[] inQuestions)
    {
        for (var i = 0; i < inQuestions.Length; i++) (inQuestions[i].id, inQuestions[i].index) = (100 * inId + i, i + 1);
        return new ExerciseModel(inId) { enabled = true, questions = [.. inQuestions] };
    }

    /// <summary>Opens a chapter that exists only in this test.</summary>
    public void Open(params ExerciseModel[] inExercises)
    {
        Models.selectedSubject = SubjectOf(321);
        Models.selectedChapter = new ChapterModel(9) { language = (int)ContentLanguage.French, exercises = [.. inExercises] };
        Application.GetSystem<Presentation.MLSystem>()!.ChangeLanguage(Models.selectedChapter.language);
        Application.LoadPlayerScene(PlayerSceneName.InGame);
        Game.WaitForScene(PlayerSceneName.InGame);
        WaitForList();
    }

    // Stories and exam papers begin at once, without a list.
    void WaitForList() => Game.WaitFor(() => Game.Find("Exercise1") != null || Play.CurrentPlayableTemplate != null, "the exercise list");

    /// <summary>Answers the question with the pointer and presses the button that checks the answer.</summary>
    public void Answer(bool inRight)
    {
        Give(inRight);
        Game.Tap("Validate");
    }

    /// <summary>Opens an exercise from the list and solves it without a mistake.</summary>
    public void Solve(int inExercise = 1, int inQuestions = 3)
    {
        Game.Tap("Exercise" + inExercise);
        for (var i = 0; i < inQuestions; i++)
        {
            Answer(true);
            Game.Tap("Continue");
        }
    }

    /// <summary>Closes the situation that comes before the present question, if there is one.</summary>
    public static void ReadSituation(GameSession inGame)
    {
        if (Application.GetSystem<InGameSituationSystem>() is not { ComesFirst: true }) return;
        inGame.WaitFor(() => inGame.Find("SituationScreen") != null, "the situation");
        if (Application.GetSystem<TemplatesTutorialSystem>()!.IsSituationTutorialPlaying) inGame.Tap("SkipTour");
        inGame.Tap("CloseSituation");
        inGame.WaitFor(() => inGame.Find("SituationScreen") == null, "the end of the situation");
    }

    public void Give(bool inRight)
    {
        Game.WaitFor(() => Play.CurrentPlayableTemplate is { IsReady: true } && Game.Find("AnswersTransition") == null && Game.Find("ExerciseList") == null, "a question to answer");
        Give(Game, Play.CurrentPlayableTemplate!.Object, inRight);
    }

    /// <summary>Answers a question, for a pupil or for an author who tries it out: phrases are tapped, words are dragged into their gaps.</summary>
    internal static void Give(GameSession inGame, SceneObject inTemplate, bool inRight)
    {
        ReadSituation(inGame);
        foreach (var phrase in inTemplate.GetAll<SelectablePhraseBlock>().ToList())
        {
            if (phrase.IsSelected == (phrase.IsToggle == inRight)) continue;
            inGame.Tap(phrase);
            if (!inRight) break;
        }
        var gaps = inTemplate.GetAll<SlotParagraphBlock>().ToList();
        // The words of an earlier attempt may still be moving back.
        if (gaps.Count > 0) inGame.Pass(0.5f);
        foreach (var gap in gaps)
        {
            var words = inTemplate.GetAll<DraggableParagraphBlock>().Where(static w => w.Object.GetUpwards<SlotParagraphBlock>() == null);
            inGame.Carry(words.First(w => w.Content == gap.CorrectSentence == inRight), gap);
            inGame.Pass(0.5f);
        }
    }

    public void Dispose() => Game.Dispose();
}
