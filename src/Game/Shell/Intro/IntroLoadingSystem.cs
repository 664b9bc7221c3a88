using System.Collections;
using Norvel.App;

namespace Norvel.Shell.Intro;

/// <summary>Gets the next scene ready behind the intro and lets it take over when the intro is over.</summary>
public sealed class IntroLoadingSystem : AppSystem
{
    IntroPanel? panel;
    bool canActivateScene;

    IntroPanel? IntroPanel => panel = panel.OrNull() ?? GetPanel<IntroPanel>();

    public void StartLoading() => IntroPanel?.SetSkipText();

    /// <summary>The intro was skipped or has ended. The next scene follows as soon as it is ready.</summary>
    public void ActivateScene() => canActivateScene = true;

    public void LoadNextScene(PlayerSceneName sceneToLoad)
    {
        var load = Host.Assets.LoadScene(sceneToLoad.ToString(), inHold: true);
        load.OnReady += _ =>
        {
            StartRoutine(Activate(load, sceneToLoad));
            IntroPanel?.AllowSkip();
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
