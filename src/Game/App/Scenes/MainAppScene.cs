/*
 * Lays out the main scene of the app around MainAppEP: first the systems, whose order matters at
 * the end, then the panels, then the waiting sign.
 */
using Norvel.Accounts;
using Norvel.App.Loading;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Presentation;
using Norvel.Rewards.Contests;
using Norvel.Shell.EntryPoints;
using Norvel.Shell.Hub;
using Norvel.Shell.Tour;

namespace Norvel.App.Scenes;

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
        // Last: it starts its tasks as soon as it is wired.
        plan.System<MainAppPrioritiesSystem>();
        // The next four panels do not ask to be opened here, unlike the two after them.
        plan.Panel(HomePanel.Build);
        plan.Panel(LobbyHUDPanel.Build);
        plan.Panel(LevelUpdatePanel.Build);
        plan.Panel(MyProfilePanel.Build);
        plan.Panel(RightSideButtonPanel.Build, inOpens: true);
        plan.Panel(ChatSupportButton.BuildBelow, inOpens: true);
        // Built straight on the scene and not through the plan, so it is no panel of the plan.
        WaitingSign.Build(inScene);
    }
}
