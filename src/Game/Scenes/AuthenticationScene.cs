/*
 * Lays out the sign-in. Build makes the base scene, where the phone section and the chat button
 * open at once, and the later steps come as additive scenes with their own panels. AuthEP runs the
 * common start and then may begin loading the catalogue in the background.
 */
using Norvel.Accounts;
using Norvel.Accounts.SignIn;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Server;
using Norvel.Shell.Loading;

namespace Norvel.Scenes;

static class AuthenticationScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<AuthEP>(inScene, SoundFiles.Find("Music"));
        plan.System<ChatSupportSystem>();
        plan.System<SignInSystem>();
        plan.System<SelectLevelSystem>();
        plan.Panel(SignInPicture.Build);
        plan.Panel(PhoneSectionPanel.Build, inOpens: true);
        plan.Panel(static scene => ChatSupportButton.Build(scene, 48), inOpens: true);
        WaitingSign.Build(inScene);
    }

    public static void Password(Builder inScene) => ScenePlan.Additive(inScene, [PasswordSectionPanel.Build]);
    public static void Code(Builder inScene) => ScenePlan.Additive(inScene, [EnterCodeSectionPanel.Build, PolicyDialog.Build]);
    public static void CodeCards(Builder inScene) => ScenePlan.Additive(inScene, [AccessCodePopUpPanel.Build, SavePasswordPanel.Build]);
    public static void Levels(Builder inScene) => ScenePlan.Additive(inScene, [SelectLevelPanel.Build]);
}

/// <summary>The sign-in. Its systems and panels start by themselves.</summary>
public sealed class AuthEP : AppEntry
{
    /// <summary>
    /// Without a common server nothing is loaded here. ParentHomeEP makes up for it: it loads the
    /// same group when the faces are missing and the loader isn't already busy with them.
    /// </summary>
    public override void Execute()
    {
        base.Execute();
        // The catalogue arrives while the parent is typing. The program's own back-end is so fast that this would only take memory.
        if (Host.Service<ProgramSettings>().HasCommonServer) Need<CatalogLoaderSystem>().LoadCatalog(LoadParentHome.FaceGroup);
    }
}
