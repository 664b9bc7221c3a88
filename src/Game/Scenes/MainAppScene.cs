using Norvel.Accounts;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Rewards.Contests;
using Norvel.Shell.Hub;
using Norvel.Shell.Tour;

namespace Norvel.Scenes;

static class MainAppScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<MainAppEP>(inScene, SoundFiles.Find("Music"));
        plan.System<CommandSystem>();
        plan.System<AtlasLoadingSystem>();
        plan.System<ChatSupportSystem>();
        plan.System<InAppNotificationSystem>();
        plan.System<LobbyAnimationSystem>();
        plan.System<CompetitionsSystem>();
        plan.System<TutorialSystem>();
        // This system must be the last one: its Assign method starts tasks that need all others.
        plan.System<MainAppPrioritiesSystem>();
        var home = plan.Panel(HomePanel.Build);
        plan.Panel(LobbyHUDPanel.Build);
        plan.Panel(LevelUpdatePanel.Build);
        var pupil = plan.Panel(MyProfilePanel.Build);
        var tools = plan.Panel(RightSideButtonPanel.Build, inOpens: true);
        var help = plan.Panel(ChatSupportButton.BuildBelow, inOpens: true);
        foreach (var panel in (AppPanel[])[home, pupil, tools, help]) panel.Object.Add<TabGroup>();
        WaitingSign.Build(inScene);
    }
}

/// <summary>The pupil's hub.</summary>
public sealed class MainAppEP : AppEntry
{
    public override void Execute()
    {
        Host.Log.Info("Execute Main App EP");
        base.Execute();
        Need<LobbyAnimationSystem>().StartAnimation();
        // The pupil may have earned or spent something on another device. After a loading scene the counters are up to date already.
        if (Application.PreviousScene is not (PlayerSceneName.MainLoading or PlayerSceneName.NavigationScene))
            Need<UserProgressTracker>().UpdateAchievements(static _ => IShowsCounts.Update());
    }
}
