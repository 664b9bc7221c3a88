using System.Collections;
using Norvel.Accounts;
using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Server;
using Norvel.Shell.Intro;
using Norvel.Shell.Loading;

namespace Norvel.Scenes;

static class ParentHomeScene
{
    public static void Build(Builder inScene)
    {
        var plan = PlayerScene.Begin<ParentHomeEP>(inScene, SoundFiles.Find("Music"));
        plan.System<GlowStarsSystem>();
        plan.System<EditStudentSystem>();
        plan.System<VersionComparerSystem>();
        plan.System<ChatSupportSystem>();
        plan.System<StudentListSystem>();
        plan.System<ParentAccountSettingsSystem>();
        plan.System<ParentHomeSystem>();
        // This system must be the last one: its Assign method opens the home, which needs all others.
        plan.System<AccountVerificationSystem>();
        plan.Panel(ParentHomePanel.Build);
        plan.Panel(StudentListPanel.Build);
        // In the header of the home, beside the buttons that leave it.
        var help = plan.Panel(static scene => ChatSupportButton.Build(scene, 256), inOpens: true);
        help.Canvas.Order = ParentHomePanel.HeadOrder;
        help.Object.Add(ParentHomePanel.HeadTabs);
        WaitingSign.Build(inScene);
    }

    public static void AddChild(Builder inScene) => ScenePlan.Additive(inScene, [AddStudentPanel.Build, AlertPopUp.Build], [static () => new AddStudentSystem()]);
}

/// <summary>Registers this device for the parent's push messages, and uploads what the children have done here that the back-end doesn't know yet.</summary>
public sealed class ParentHomeEP : AppEntry
{
    public override void Execute()
    {
        base.Execute();
        GetSystem<UserProgressTracker>()?.SendKeptSoon();
        // Teachers may have added a school year since the program was started.
        AppDataLoader.Years.Optional().Execute();
        if (!LoadParentHome.HasFaces && !Need<AsyncBackgroundLoader>().IsBusy(LoadParentHome.FaceGroup)) StartRoutine(BringFaces());
        GetSystem<PushNotificationsSystem>()?.GetTokenAsync(SetParentToken, _ => Host.Log.Error("//. Failed To Receive Token..."));
    }

    /// <summary>Loads the children's pictures now, if the parent didn't wait for them in the loading scene.</summary>
    IEnumerator BringFaces()
    {
        var catalogue = Need<CatalogLoaderSystem>();
        catalogue.LoadCatalog(LoadParentHome.FaceGroup);
        while (!catalogue.catalogLoadedSuccessfully) yield return null;
        Need<AsyncBackgroundLoader>().LoadBeforeOthers([LoadParentHome.Faces], LoadParentHome.FaceGroup, null, null);
    }

    void SetParentToken(string inResult)
    {
        Host.Log.Info("Push token received");
        if (string.IsNullOrEmpty(inResult)) return;
        var request = DataBaseManager.CreatePostRequest(ApiList.PushNotificationSubscribe());
        request.form.Add("token", inResult);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, _ => Host.Log.Info("Registered User Token Successfully"), _ => Host.Log.Error("Failed to Register Token"));
    }
}
