using Norvel.Accounts;
using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Pet;
using Norvel.Pet.Home;
using Norvel.Pet.Shop;
using Norvel.Presentation;
using Norvel.Shell.Hub;

namespace Norvel.Scenes;

static class TumboScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<TumboHomeEP>(inScene, SoundFiles.Find("Music"));
        plan.System<ChatSupportSystem>();
        plan.System<InAppNotificationSystem>();
        plan.System<TumboShopSystem>();
        plan.Panel(TumboMainPanel.Build, inOpens: true);
        plan.Panel(static scene => LobbyHUDPanel.Build(scene, RightSideButtonPanel.WidthOfAll));
        plan.Panel(RightSideButtonPanel.BuildAll, inOpens: true);
        WaitingSign.Build(inScene);
    }
}

/// <summary>Tumbo's home. While he is there his mood shows at once; whoever leaves tells the back-end how he is.</summary>
public sealed class TumboHomeEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        var pets = Need<TumboManager>();
        // What is only shown on a first visit must not be what the back-end hears.
        pets.UpdateTumboServerData();
        pets.WakePet(() =>
        {
            // Somebody may have gone on meanwhile.
            if (IsDestroyed || pets.Pet is not { } pet) return;
            pets.updateState = true;
            Need<TumboMainPanel>().AssignTumbo(pet, pets);
        });
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        if (GetSystem<TumboManager>() is not { } pets || !pets.IsAlive()) return;
        pets.EndShow();
        pets.updateState = false;
        pets.UpdateTumboLocalData();
        pets.UpdateTumboServerData();
    }
}
