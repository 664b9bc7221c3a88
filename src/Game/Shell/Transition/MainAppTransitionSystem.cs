using Norvel.Accounts;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Transition;

/// <summary>
/// Covers the screen while a pupil waits for data or for another scene. It outlives scenes: what covers the old one
/// uncovers the new one. Without a pet there is no curtain, and loading begins at once.
/// </summary>
public sealed class MainAppTransitionSystem : AppSystem, IWaitingScreen, ITick
{
    // What a screen can't do without, which may still be loading behind the open hub.
    static readonly Dictionary<PlayerSceneName, AddressableScenesList> loadGroups = new()
    {
        [PlayerSceneName.SubjectChapterSelection] = AddressableScenesList.SubjectMenuSelection,
        [PlayerSceneName.Achievements] = AddressableScenesList.Achievements
    };

    MainAppTransitionPanel? panel;
    // Where to go once nothing of this group is left to load.
    (AddressableScenesList group, Action<Action?> go)? next;
    Scene? coveredScene;
    bool inTransition, isOpening;

    /// <summary>Made when it is first asked for: the start of the program has no use for it.</summary>
    public MainAppTransitionPanel transitionPanel => panel ??= Host.Build(Object, MainAppTransitionPanel.Build);

    public bool IsWaiting => inTransition;
    public bool WaitsFor(AddressableScenesList inGroup) => next is { } awaited ? awaited.group == inGroup : Need<AsyncBackgroundLoader>().IsAwaited(inGroup);
    public Action? GoBack => transitionPanel.StopWaiting;

    static int Pet => Application.GetPlayerModel()?.tumbo?.id ?? 0;

    /// <summary>The commands that a screen needs which pupils open from another.</summary>
    public static AddressableScenesList GroupOf(PlayerSceneName inTarget) => loadGroups.GetValueOrDefault(inTarget, AddressableScenesList.MainApp);

    /// <summary>Opens another of the pupil's scenes, behind the curtain as long as its data are on their way.</summary>
    /// <param name="inOnTheWay">Runs once nothing that is typed here holds anybody back.</param>
    public void LeadTo(PlayerSceneName inTarget, Action? inOnTheWay = null) => UnsavedForms.Leave(() =>
    {
        LeadTo(GroupOf(inTarget), then => Application.LoadPlayerSceneAnyway(inTarget, then));
        inOnTheWay?.Invoke();
    });

    /// <param name="inGroup">What is needed there.</param>
    /// <param name="inGo">Opens it, and calls back when it can be seen.</param>
    public void LeadTo(AddressableScenesList inGroup, Action<Action?> inGo)
    {
        if (!inTransition && !Need<AsyncBackgroundLoader>().IsBusy(inGroup))
        {
            inGo(null);
            return;
        }
        coveredScene = Host.Scenes.Active;
        PlayLoadTransition(inTextId: "LoadingReady");
        // Pressed again meanwhile, the last press counts.
        next = (inGroup, inGo);
    }

    /// <param name="inLoadingCallback">The screen is covered. Never called when another transition is under way.</param>
    public void PlayLoadTransition(Action? inLoadingCallback = null, string inTextId = "LoadingLessons")
    {
        if (inTransition) return;
        if (Pet == 0)
        {
            inLoadingCallback?.Invoke();
            return;
        }
        inTransition = true;
        isOpening = false;
        coveredScene = Host.Scenes.Active;
        transitionPanel.RemoveEvents();
        if (inLoadingCallback != null) transitionPanel.OnReadyToLoad += inLoadingCallback;
        transitionPanel.OpenPanelImmediately();
        transitionPanel.PlayTransition(Pet, inTextId);
    }

    public void PlayResetTransition()
    {
        if (!inTransition || isOpening) return;
        isOpening = true;
        next = null;
        transitionPanel.OnResetComplete += () => inTransition = false;
        transitionPanel.ResetTransition();
    }

    public void Tick()
    {
        if (Host.Scenes.Active != coveredScene)
        {
            // Whoever was to uncover the screen has gone with its scene, and so has who wanted to go elsewhere.
            next = null;
            PlayResetTransition();
        }
        if (next is { } awaited && !Need<AsyncBackgroundLoader>().IsBusy(awaited.group)) Go(awaited.go);
    }

    void Go(Action<Action?> inWay)
    {
        next = null;
        transitionPanel.UnderCover(() => inWay(PlayResetTransition));
    }

    public override void ReleaseReferences() => panel = null;
}
