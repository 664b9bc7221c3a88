using Norvel.Accounts;
using Norvel.App;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Pet.Home;
using Norvel.Pet.Shop;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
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

/// <summary>Tumbo's home. While it is open, changes of Tumbo's mood are shown at once. When the pupil leaves, the mood is sent to the back-end.</summary>
public sealed class TumboHomeEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        var pets = Need<TumboManager>();
        // This also loads the pupil's counters, which another device may have changed.
        pets.UpdateTumboServerData();
        pets.WakePet();
        if (pets.Pet is not { } pet) return;
        pets.updateState = true;
        Need<TumboMainPanel>().AssignTumbo(pet, pets);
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
