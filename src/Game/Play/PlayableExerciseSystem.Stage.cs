using Norvel.App;
using Norvel.App.Tools;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Play.Hud;

namespace Norvel.Play;

// The stage: one question at a time, until it can be answered or has turned out broken. It doesn't care who answers, and what for.
partial class PlayableExerciseSystem
{
    readonly HashSet<QuestionModel> brokenQuestions = [];
    TemplateMap currentTemplateMap = new();
    Action? whenReady;
    // Counts the questions shown: what arrives for an earlier one comes too late.
    int shown;

    public QuestionModel? CurrentQuestion { get; private set; }
    public TemplateBase? CurrentPlayableTemplate { get; private set; }

    /// <summary>The question can't be shown: its kind has no screen yet, or its content allows none. The pupil just goes on.</summary>
    public bool IsBroken => CurrentQuestion is { } question && brokenQuestions.Contains(question);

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
        CurrentQuestion = inExercise.questions[inQuestionIndex];
        var templates = GetSystem<TemplatesSystem>()!;
        currentTemplateMap = templates.GetTemplateMap(CurrentQuestion.templateId);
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
        this.LetScriptGoOn();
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

    public void StopTemplateAudio() => CurrentPlayableTemplate?.StopAudioSource();

    void ForgetStage()
    {
        CurrentQuestion = null;
        CurrentPlayableTemplate = null;
        whenReady = null;
        brokenQuestions.Clear();
    }
}
