using Norvel.App;
using Norvel.Presentation.Extensions;
using Norvel.Server;

namespace Norvel.Shell.Loading;

/// <summary>Where a message lands that leads to one of a pupil's screens: that one opens when everything is there.</summary>
public sealed class NavigationSceneEp : LoadingEntry
{
    public override void Execute()
    {
        base.Execute();
        var push = GetSystem<PushNotificationsSystem>();
        var pupilId = push?._studentId.ToInt() ?? 0;
        var target = TargetOf(push?._redirectTo);
        PupilReport.Send(pupilId, () =>
        {
            if (Loader.IsBusy()) Loader.ClearLoader();
            WhenCatalogueIsReady(() =>
            {
                Loader.LoadCommands(NewNavigationSyst.GetCommands(pupilId), AddressableScenesList.MainApp, null, () => Application.LoadPlayerScene(target));
                ShowProgress(OnProgress);
            });
        });
    }

    /// <summary>The hub stands in for what can't be opened, for the intro, which would lead here again, and for play, which needs a chapter.</summary>
    PlayerSceneName TargetOf(string? inRedirectTo)
    {
        var scene = (PlayerSceneName)inRedirectTo.ToInt((int)PlayerSceneName.MainApp);
        var isUsable = Host.Assets.Has(scene.ToString()) && scene is not (PlayerSceneName.Intro or PlayerSceneName.NavigationScene)
            && (scene is not (PlayerSceneName.InGame or PlayerSceneName.GameLoading) || Application.GetPlayerModel()?.selectedChapter != null);
        return isUsable ? scene : PlayerSceneName.MainApp;
    }
}
