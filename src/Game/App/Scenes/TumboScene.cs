/*
 * Lays out the pet's home around TumboHomeEP, with the systems for chat, notifications and the
 * shop before the panels.
 */
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Pet.Home;
using Norvel.Pet.Shop;
using Norvel.Presentation;
using Norvel.Shell.Hub;

namespace Norvel.App.Scenes;

static class TumboScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<TumboHomeEP>(inScene, SoundFiles.Find("Music"));
        plan.System<ChatSupportSystem>();
        plan.System<InAppNotificationSystem>();
        plan.System<TumboShopSystem>();
        plan.Panel(TumboMainPanel.Build, inOpens: true);
        // WidthOfAll belongs to the buttons that BuildAll makes below, so change the two together.
        plan.Panel(static scene => LobbyHUDPanel.Build(scene, RightSideButtonPanel.WidthOfAll));
        plan.Panel(RightSideButtonPanel.BuildAll, inOpens: true);
    }
}
