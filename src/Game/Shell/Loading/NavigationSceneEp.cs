using System.Collections;
using Norvel.App;
using Norvel.Messages;
using Norvel.Presentation.Extensions;
using Norvel.Pupil;
using Norvel.Pupil.Pet;
using Norvel.Server;
using Norvel.Shell.Transition;
using Norvel.Ui;

namespace Norvel.Shell.Loading;

/// <summary>The loading screen after a push message that leads to one of a pupil's screens, which opens once its data are loaded.</summary>
public sealed class NavigationSceneEp : LoadingEntry
{
    const AddressableScenesList Main = AddressableScenesList.MainApp;

    public override void Execute()
    {
        base.Execute();
        var message = GetSystem<PushNotificationsSystem>()?.Followed;
        var (pupilId, redirectTo) = (message?.studentId.ToInt() ?? 0, message?.redirectTo);
        // The push message has signed in the parent to whom it was sent. The children in memory may be those of another family.
        Load([LoadParentHome.Children(Main)], Main, () =>
        {
            if (Models.parentChildren?.Find(child => child.id == pupilId) is { } pupil) Enter(pupil, redirectTo);
            else
            {
                Application.OnPlayerSceneChange += SayWhy;
                Leave();
            }
        });
    }

    /// <summary>Explains, once the parent's home is open, why the message has led there. The home may have to be loaded first.</summary>
    static void SayWhy(PlayerSceneName inScene)
    {
        if (inScene == PlayerSceneName.ParentHomeLoading) return;
        Application.OnPlayerSceneChange -= SayWhy;
        if (inScene == PlayerSceneName.ParentHome) Application.GetSystem<PlayerPopUpsSystem>()?.QuickInfo(UiTexts.Get("MessageWithoutChild"));
    }

    void Enter(UserModel inPupil, string? inRedirectTo)
    {
        Models.Enter(inPupil);
        if (LeadsToYear(inPupil)) return;
        // A pupil without a pet chooses one in the hub.
        var target = inPupil.tumboId == 0 ? PlayerSceneName.MainApp : PupilScenes.Find(inRedirectTo) ?? PlayerSceneName.MainApp;
        Need<MainLoadingView>().pet.Variant = inPupil.tumboId;
        Load([Welcome(inPupil, Main), .. NewNavigationSyst.GetCommands()], Main, () => StartRoutine(Open(target)));
    }

    IEnumerator Open(PlayerSceneName inTarget)
    {
        var view = Need<MainLoadingView>();
        view.awaited = MainAppTransitionSystem.GroupOf(inTarget);
        while (Loader.IsBusy(view.awaited.Value)) yield return null;
        Need<TumboManager>().WakePet();
        Application.LoadPlayerScene(inTarget);
    }
}
