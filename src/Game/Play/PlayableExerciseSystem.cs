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

    PlayerModels? playerModels;
    ExerciseModel? currentExercise;

    /// <summary>For exercises that move all the time. One list for the whole program, like the switch.</summary>
    public static event Action? OnTemplateTick
    {
        add => GameHost.Current.Service<Ticking>().OnTemplateTick += value;
        remove => GameHost.Current.Service<Ticking>().OnTemplateTick -= value;
    }

    public static void StartTick() => GameHost.Current.Service<Ticking>().CanTick = true;
    public static void StopTick() => GameHost.Current.Service<Ticking>().CanTick = false;

    public int LastQuestionId => currentExercise?.questions.LastOrDefault()?.id ?? 0;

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
        currentExercise = inExercise;
        isJudged = false;
        StartScore(inExercise, inExercise.questions[inQuestionIndex]);
        PlayTemplate(inExercise, inQuestionIndex);
    }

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
        ForgetStage();
        currentExercise = null;
        currentScore = null;
    }
}
