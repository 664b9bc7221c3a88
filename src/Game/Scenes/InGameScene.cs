using Norvel.App;
using Norvel.Exercises;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Play;
using Norvel.Play.Exam;
using Norvel.Play.Feedback;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Play.OwnJudgement;
using Norvel.Play.Situation;
using Norvel.Play.Zoom;
using Norvel.Presentation;
using Norvel.Rewards;
using Norvel.Rewards.AfterPlay;
using Norvel.Ui;
using Norvel.Ui.Keyboard;
using Norvel.Ui.Scenery;

namespace Norvel.Scenes;

/// <summary>The scene in which a chapter is played.</summary>
static class InGameScene
{
    public static void Build(Builder inScene)
    {
        inScene.Scenery(SceneryKind.Play, PlayLanguage.Subject, Reading.Chapter.FromRight);
        var plan = PlayerScene.Begin<InGameEP>(inScene);
        ExerciseSystems(plan);
        plan.System<GameplaySystem>();
        plan.System<ScoreSubmitSystem>();
        // The systems get a new question in this order: first the one that plays it, then those around it.
        plan.System<PlayableExerciseSystem>();
        plan.System<InGameHUDSystem>();
        plan.System<ZoomSystem>();
        plan.System<InGameSituationSystem>();
        plan.System<QuestionBubblesSystem>();
        plan.System<ChatSupportSystem>();
        plan.System<SelectExerciseSystem>();
        plan.System<UserAchievementsSystem>();
        plan.Panel(SelectExercisePanel.Build);
        plan.Panel(InGameControlPanel.Build);
        plan.Panel(InGameHUDPanel.Build);
        plan.Panel(QuestionBubblesPanel.Build);
        plan.Panel(static scene => ChatSupportButton.Build(scene, 48, Reading.Chapter), inOpens: true).Canvas.Order = 6;
    }

    /// <summary>Adds the systems that every exercise kind needs, in play and in the authoring tool.</summary>
    public static void ExerciseSystems(ScenePlan inPlan)
    {
        inPlan.System<FontSystem>();
        inPlan.System<BlocksSystem>();
        inPlan.System<TemplatesSystem>();
        inPlan.System<VirtualKeyboardSystem>();
        inPlan.System<TemplatesTutorialSystem>();
    }

    public static void PlayableExercise(Builder inScene) => ScenePlan.Additive(inScene, [PlayableExercisePanel.Build], null, AddressableScenesList.AnswersTransition);

    public static void ExamResult(Builder inScene) => ScenePlan.Additive(inScene, [ExamResultPanel.Build]);

    public static void UnlockReward(Builder inScene) =>
        ScenePlan.Additive(inScene, [UnlockedRewardsPanel.Build], null, AddressableScenesList.AnswersTransition, AddressableScenesList.PlayableExercise);

    public static void ManualAnswer(Builder inScene) =>
        ScenePlan.Additive(inScene, [ManualAnswerPanel.Build], [static () => new ManualAnswerSystem()], AddressableScenesList.PlayableExercise);

    public static void Situation(Builder inScene) => ScenePlan.Additive(inScene, [InGameSituationPanel.Build], null, AddressableScenesList.PlayableExercise);
    public static void Zoom(Builder inScene) => ScenePlan.Additive(inScene, [ZoomPanel.Build], null, AddressableScenesList.PlayableExercise, AddressableScenesList.Situation);
    public static void ImagesZoom(Builder inScene) => ScenePlan.Additive(inScene, [ImageZoomPanel.Build], null, AddressableScenesList.PlayableExercise, AddressableScenesList.Situation);

    public static void AnswersTransition(Builder inScene) =>
        ScenePlan.Additive(inScene, [AnswersTransitionPanel.Build], [static () => new AnswersTransitionSystem()], AddressableScenesList.PlayableExercise);
}

/// <summary>Starts the chapter that was chosen.</summary>
public sealed class InGameEP : AppEntry
{
    /// <summary>A fraction of the user's own volume. With the usual volume of 0.5, music in play has 0.2.</summary>
    const float MusicInPlay = 0.4f;

    bool isExecuted;

    public override void Execute()
    {
        if (isExecuted) return;
        isExecuted = true;
        if (Application.GetPlayerModel()?.selectedChapter is { } chapter) Need<MLSystem>().ChangeLanguage(chapter.language);
        AudioSystem.SoftenMusic(MusicInPlay);
        base.Execute();
        Need<SelectExerciseSystem>().Execute();
    }

    /// <summary>Stops all voices and restores the volume of the music, however the pupil leaves play.</summary>
    public override void ReleaseReferences()
    {
        AudioSystem.StopAllAudio();
        AudioSystem.SoftenMusic(1);
        base.ReleaseReferences();
    }
}
