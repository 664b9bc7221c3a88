using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Play.Hud;
using Norvel.Ui.Keyboard;

namespace Norvel.Play;

/// <summary>Puts a question on the screen and judges its answer.</summary>
public sealed partial class PlayableExerciseSystem : AppSystem, IAssignable, ITick
{
    sealed class Ticking { public Action? OnTemplateTick; public bool CanTick; }

    readonly HashSet<QuestionModel> brokenQuestions = [];
    PlayerModels? playerModels;
    ExerciseModel? currentExercise;
    TemplateMap currentTemplateMap = new();
    Action? whenReady;
    // Counts the questions shown: what arrives for an earlier one comes too late.
    int shown;

    /// <summary>For exercises that move all the time. One list for the whole program, like the switch.</summary>
    public static event Action? OnTemplateTick
    {
        add => GameHost.Current.Service<Ticking>().OnTemplateTick += value;
        remove => GameHost.Current.Service<Ticking>().OnTemplateTick -= value;
    }

    public static void StartTick() => GameHost.Current.Service<Ticking>().CanTick = true;
    public static void StopTick() => GameHost.Current.Service<Ticking>().CanTick = false;

    public QuestionModel? CurrentQuestion { get; private set; }
    public TemplateBase? CurrentPlayableTemplate { get; private set; }
    public int LastQuestionId => currentExercise?.questions.LastOrDefault()?.id ?? 0;

    /// <summary>The question can't be shown: its kind has no screen yet, or its content allows none. The pupil just goes on.</summary>
    public bool IsBroken => CurrentQuestion is { } question && brokenQuestions.Contains(question);

    GameplaySystem? Gameplay => GetSystem<GameplaySystem>();
    ScoreSubmitSystem? Scores => GetSystem<ScoreSubmitSystem>();
    TemplatesTutorialSystem? Tutorials => GetSystem<TemplatesTutorialSystem>();

    public override void Initialize()
    {
        base.Initialize();
        if (Application.Section != AppSection.Player) return;
        playerModels = Application.GetPlayerModel();
        updateData = LoadCachedScores();
    }

    public void Assign()
    {
        if (Gameplay is { } gameplay)
        {
            gameplay.OnQuestionChange += BindData;
            gameplay.OnCorrection += OnCorrectionShown;
        }
        if (Scores is not { } scores) return;
        scores.OnAutoSave += UpdateCurrentExerciseScore;
        scores.OnSaveDataBase += ClearScores;
    }

    public void BindData(ExerciseModel inExercise, int inQuestionIndex)
    {
        if (playerModels == null) return;
        Leave();
        GetSystem<VirtualKeyboardSystem>()?.CloseKeyboardDialog();
        PlayTemplate(inExercise, inQuestionIndex);
    }

    /// <summary>Gives back what plays the question.</summary>
    void Leave()
    {
        shown++;
        whenReady = null;
        Tutorials?.EndTutorial();
        if (CurrentPlayableTemplate is not { } template) return;
        CurrentPlayableTemplate = null;
        template.OnError -= OnTemplateError;
        template.OnReady -= OnTemplateReady;
        if (GetPanel<PlayableExercisePanel>() is { } panel) panel.CurrentTemplate = null;
        if (template.IsAlive()) GetSystem<TemplatesSystem>()?.ResetTemplate(template);
    }

    public void PlayTemplate(ExerciseModel inExercise, int inQuestionIndex)
    {
        GetPanel<InGameHUDPanel>()?.DisableInput();
        currentExercise = inExercise;
        CurrentQuestion = inExercise.questions[inQuestionIndex];
        var templates = GetSystem<TemplatesSystem>()!;
        currentTemplateMap = templates.GetTemplateMap(CurrentQuestion.templateId);
        StartScore(inExercise);
        isJudged = false;
        brokenQuestions.Remove(CurrentQuestion);
        if (GetPanel<PlayableExercisePanel>() is { } panel)
        {
            panel.BindData(CurrentQuestion);
            if (!panel.IsOpen) panel.OpenPanel();
        }
        var mine = shown;
        templates.GetTemplate(currentTemplateMap.reference, template =>
        {
            if (mine == shown) InitializeTemplate(template);
            else template.Object.Destroy();
        }, error =>
        {
            if (mine == shown) GiveUp(error);
        });
    }

    public void InitializeTemplate(TemplateBase inTemplate)
    {
        CurrentPlayableTemplate = inTemplate;
        if (playerModels == null) return;
        GetPanel<PlayableExercisePanel>()?.AttachTemplate(inTemplate);
        inTemplate.OnError += OnTemplateError;
        inTemplate.OnReady += OnTemplateReady;
        try
        {
            inTemplate.Initialize(new TemplateInfo(CurrentQuestion!, AppSection.Player, currentTemplateMap.model));
        }
        catch (Exception error)
        {
            // Content can be wrong in more ways than one can name. It costs this question, not the chapter.
            Host.Log.Exception(error);
            GiveUp(error.Message);
        }
    }

    void OnTemplateReady()
    {
        GetPanel<InGameHUDPanel>()?.EnableInput();
        GetPanel<PlayableExercisePanel>()?.UnlockExercise();
        if (whenReady is { } waiting)
        {
            whenReady = null;
            waiting();
        }
        else if (CurrentQuestion is { state: not QuestionState.Correct } question && Tutorials?.CanPassTutorial(question.templateId) == false)
            CurrentPlayableTemplate?.PlayTutorial();
    }

    public void OnTemplateError(string inErrorMessage)
    {
        if (CurrentPlayableTemplate?.IsReady == true) Host.Log.Error("//0. Template Error: " + inErrorMessage);
        else GiveUp(inErrorMessage);
    }

    void GiveUp(string inError)
    {
        Host.Log.Error("//0. Template Error: " + inError);
        var question = CurrentQuestion!;
        Leave();
        brokenQuestions.Add(question);
        Application.Interactive = true;
        GetPanel<PlayableExercisePanel>()?.ShowBroken();
        if (GetPanel<InGameHUDPanel>() is not { } hud) return;
        hud.UpdateVisuals(true);
        hud.EnableInput();
    }

    /// <summary>Asked for while the question still builds, the answer is shown as soon as it can be.</summary>
    public void ShowCorrectAnswer(Action inShown)
    {
        if (CurrentPlayableTemplate is { IsReady: true } template)
        {
            template.ShowCorrectAnswer();
            inShown();
        }
        else if (!IsBroken) whenReady = () => ShowCorrectAnswer(inShown);
    }

    public void OnCorrectionShown()
    {
        if (CurrentQuestion?.templateId is not (26 or ExamPaper)) GetPanel<PlayableExercisePanel>()?.LockExercise();
    }

    public void RestartQuestion()
    {
        isJudged = false;
        CurrentPlayableTemplate?.RestartTemplate();
        GetPanel<PlayableExercisePanel>()?.UnlockExercise();
    }

    public void NextPhase()
    {
        isJudged = false;
        CurrentPlayableTemplate?.NextPhase();
        Scores?.ContinueTimer();
        GetSystem<InGameHUDSystem>()?.ContinueTimer();
    }

    public void StopTemplateAudio() => CurrentPlayableTemplate?.StopAudioSource();

    public void Tick()
    {
        var ticking = Host.Service<Ticking>();
        if (ticking.CanTick) ticking.OnTemplateTick?.Invoke();
    }

    public override void ReleaseReferences()
    {
        var ticking = Host.Service<Ticking>();
        ticking.OnTemplateTick = null;
        ticking.CanTick = false;
        currentExercise = null;
        CurrentQuestion = null;
        CurrentPlayableTemplate = null;
        currentScore = null;
        whenReady = null;
        brokenQuestions.Clear();
    }
}
