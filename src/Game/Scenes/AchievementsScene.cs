/*
 * Builds the trophy scene over gold play scenery and starts it. The side panel and the counters
 * above open with the scene, while the categories wait for AchievementsEP, which first has
 * UserProgressTracker check the progress. History adds its panel as an additive scene.
 */
using Norvel.Accounts;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Rewards;
using Norvel.Rewards.Trophies;
using Norvel.Shell.Hub;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Scenes;

static class AchievementsScene
{
    /// <summary>The background of play, in gold.</summary>
    static readonly SubjectLook gold = new(Look.Sun, Look.SunLip, new SKColor(0xFFFFF1CF), new SKColor(0xFFFBDF9F), "trophy");

    public static void Build(Builder inScene)
    {
        inScene.Scenery(SceneryKind.Play, gold, Reading.Program.FromRight);
        var plan = PlayerScene.Begin<AchievementsEP>(inScene, SoundFiles.Find("Music"));
        plan.System<UserAchievementsSystem>();
        plan.Panel(AchievementCategoriesPanel.Build);
        plan.Panel(static scene => LobbyHUDPanel.Build(scene, 48), inOpens: true);
        plan.Panel(static scene => NavigationSidePanel.Build(scene, AchievementCategoriesPanel.TilesTop, 700), inOpens: true);
        WaitingSign.Build(inScene);
    }

    public static void History(Builder inScene) => ScenePlan.Additive(inScene, [AchievementHistoryPanel.Build]);
}

/// <summary>Checks what the pupil has reached, and opens the categories of trophies.</summary>
public sealed class AchievementsEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        // Called without a callback, the check counts a finished chapter and saves the counters if
        // they are loaded. New rewards are requested a moment later, so the categories open
        // without waiting for that.
        Need<UserProgressTracker>().CheckProgress();
        Need<AchievementCategoriesPanel>().OpenPanel();
    }
}
