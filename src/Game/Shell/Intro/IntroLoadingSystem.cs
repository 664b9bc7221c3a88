using System.Collections;
using Norvel.App;

namespace Norvel.Shell.Intro;

/// <summary>Loads the next scene while the intro plays, and opens it when the intro has ended.</summary>
public sealed class IntroLoadingSystem : AppSystem
{
    IntroPanel? panel;
    bool canActivateScene;

    IntroPanel? IntroPanel => panel = panel.OrNull() ?? GetPanel<IntroPanel>();

    public void StartLoading() => IntroPanel?.SetSkipText();

    /// <summary>Called when the intro was skipped or has ended. The next scene opens as soon as it is loaded.</summary>
    public void ActivateScene() => canActivateScene = true;

    public void LoadNextScene(PlayerSceneName sceneToLoad)
    {
        var load = Host.Assets.LoadScene(sceneToLoad.ToString(), inHold: true);
        load.OnReady += _ =>
        {
            // An intro that the user has seen before ends at this call, so the routine below needn't wait for a frame.
            IntroPanel?.AllowSkip();
            StartRoutine(Activate(load, sceneToLoad));
        };
        load.Operation.OnCompleted += done =>
        {
            if (done.Status == AssetStatus.Succeeded) return;
            Host.Log.Error($"Failed to load scene {sceneToLoad}: {done.Error}");
            GetSystem<PlayerPopUpsSystem>()?.QuickError(Norvel.Ui.UiTexts.Get("SomethingWrongText"), () => LoadNextScene(sceneToLoad));
        };
    }

    IEnumerator Activate(SceneLoad inLoad, PlayerSceneName inScene)
    {
        while (!canActivateScene) yield return null;
        Application.CurrentScene = inScene;
        IntroPanel?.GiveWay();
        inLoad.Activate();
    }

    public override void ReleaseReferences() => panel = null;
}
