/*
 * Connects the chapter's question flow to the stage that plays a question. Each question change
 * reaches BindData, which resets the judging state, starts the score, opens the panel and hands
 * the question to Stage. Stage answers through Ready, where OnReady decides about the tutorial.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Play.Hud;
using Norvel.Play.List;

namespace Norvel.Play;

/// <summary>Shows the pupil's questions, judges the answers and keeps the results.</summary>
public sealed partial class PlayableExerciseSystem : AppSystem, IAssignable, IQuestionHost
{
    PlayerModels? playerModels;
    ExerciseModel? currentExercise;

    public QuestionStage Stage { get; } = new(static () => GetPanel<PlayableExercisePanel>()?.card);
    public QuestionModel? CurrentQuestion => Stage.Question;
    public TemplateBase? CurrentPlayableTemplate => Stage.Template;
    /// <summary>
    /// Falls back to 0 when no exercise is bound or it has no questions.
    /// </summary>
    public int LastQuestionId => currentExercise?.questions.LastOrDefault()?.id ?? 0;

    static GameplaySystem Gameplay => Need<GameplaySystem>();
    static ScoreSubmitSystem Scores => Need<ScoreSubmitSystem>();

    public override void Initialize()
    {
        base.Initialize();
        Stage.Ready += OnReady;
        playerModels = Application.GetPlayerModel();
    }

    public void Assign()
    {
        Gameplay.OnQuestionChange += BindData;
        // Raised only in exams: every 10 seconds by default while AutoSave is on, and once more
        // when time runs out, just before OnExamEnd.
        Scores.OnAutoSave += UpdateCurrentExerciseScore;
    }

    public void BindData(ExerciseModel inExercise, int inQuestionIndex)
    {
        currentExercise = inExercise;
        isJudged = false;
        var question = inExercise.questions[inQuestionIndex];
        StartScore(inExercise, question);
        if (Need<PlayableExercisePanel>() is { IsOpen: false } panel) panel.OpenPanel();
        // Stays last: Ready can fire inside this call, and Stage skips attaching the template to a
        // card it can't find.
        Stage.Show(question, AppSection.Player);
    }

    void OnReady()
    {
        this.LetScriptGoOn();
        // A question already solved plays no tutorial, even if its kind's tutorial hasn't been
        // passed.
        if (CurrentQuestion is { state: not QuestionState.Correct } question && !Need<TemplatesTutorialSystem>().CanPassTutorial(question.templateId))
            CurrentPlayableTemplate?.PlayTutorial();
    }

    /// <summary>
    /// Returns how a question was answered. A page counts as solved once it was opened, and so does an exam paper among questions. Any other paper must be
    /// compared with the correction.
    /// </summary>
    public QuestionState StateOf(QuestionModel inQuestion) =>
        readPages.Contains(inQuestion) && (!TemplatesSystem.KindOf(inQuestion).IsPaper || TemplatesSystem.IsPaperAmongQuestions(inQuestion, Gameplay.CurrentExercise!))
            ? QuestionState.Correct : inQuestion.state;

    public void OpenExerciseList()
    {
        Need<SelectExerciseSystem>().ShowExerciseList();
        AskForNextStars();
    }

    public override void ReleaseReferences()
    {
        // Unlike Clear, this doesn't hand the template back for reuse.
        Stage.DropReferences();
        currentExercise = null;
        currentScore = null;
    }
}
