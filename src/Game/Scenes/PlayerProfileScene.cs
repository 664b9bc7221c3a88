using Norvel.Accounts;
using Norvel.Accounts.Children;
using Norvel.Accounts.Profile;
using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Presentation;
using Norvel.Rewards.Contests;
using Norvel.Shell.Hub;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Scenes;

static class PlayerProfileScene
{
    /// <summary>The background of play, in a pale blue.</summary>
    static readonly SubjectLook sky = new(Look.Lagoon, Look.LagoonLip, Look.LagoonPale, new SKColor(0xFFB7DEE8), "");

    public static void Build(Builder inScene)
    {
        inScene.Scenery(SceneryKind.Play, sky, Reading.Program.FromRight);
        var plan = PlayerScene.Begin<PlayerProfileEP>(inScene, SoundFiles.Find("Music"));
        plan.System<ChatSupportSystem>();
        plan.System<InAppNotificationSystem>();
        plan.System<CompetitionsSystem>();
        plan.System<EditStudentSystem>();
        plan.Panel(PlayerProfilePanel.Build);
        plan.Panel(RightSideButtonPanel.BuildWithContests);
        // Beside the cards, which are in the middle of a high window.
        plan.Panel(static scene => NavigationSidePanel.Build(scene, PlayerProfilePanel.Top, PlayerProfilePanel.Height).Edge(Anchor.Center, 1080), inOpens: true);
        WaitingSign.Build(inScene);
    }
}

/// <summary>Opens the profile after the systems that fill the lists in its form have started, and lets its side buttons slide in.</summary>
public sealed class PlayerProfileEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        Need<PlayerProfilePanel>().OpenPanel();
        Need<RightSideButtonPanel>().AnimateButtons();
    }
}
