using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Shell.Transition;

/// <summary>
/// Covers the screen with a curtain while a pupil waits for data or for another scene. The curtain outlives scenes: it closes over the old
/// one and opens over the new one. For a pupil without a pet there is no curtain, and loading begins at once.
/// </summary>
public sealed class MainAppTransitionSystem : AppSystem, IWaitingScreen, ITick
{
    // The data that these screens need. They may still be loading when the hub is already open.
    static readonly Dictionary<PlayerSceneName, AddressableScenesList> loadGroups = new()
    {
        [PlayerSceneName.SubjectChapterSelection] = AddressableScenesList.SubjectMenuSelection,
        [PlayerSceneName.Achievements] = AddressableScenesList.Achievements
    };

    MainAppTransitionPanel? panel;
    // Opens the next screen once this group of data is loaded.
    (AddressableScenesList group, Action<Action?> go)? next;
    Scene? coveredScene;
    bool inTransition, isOpening;

    /// <summary>Created when it is first used, because the program doesn't need it at its start.</summary>
    public MainAppTransitionPanel transitionPanel => panel ??= Host.Build(Object, MainAppTransitionPanel.Build);

    public bool IsWaiting => inTransition;
    public bool WaitsFor(AddressableScenesList inGroup) => next is { } awaited ? awaited.group == inGroup : Need<AsyncBackgroundLoader>().IsAwaited(inGroup);
    public Action? GoBack => transitionPanel.StopWaiting;

    static int Pet => Application.GetPlayerModel()?.tumbo?.id ?? 0;

    /// <summary>Returns the group of data that must be loaded before a pupil can open this scene.</summary>
    public static AddressableScenesList GroupOf(PlayerSceneName inTarget) => loadGroups.GetValueOrDefault(inTarget, AddressableScenesList.MainApp);

    /// <summary>Opens another of the pupil's scenes. The curtain closes if its data are still being loaded.</summary>
    /// <param name="inOnTheWay">Called when the change begins, after the user has agreed to lose unsaved input.</param>
    public void LeadTo(PlayerSceneName inTarget, Action? inOnTheWay = null) => UnsavedForms.Leave(() =>
    {
        LeadTo(GroupOf(inTarget), then => Application.LoadPlayerSceneAnyway(inTarget, then));
        inOnTheWay?.Invoke();
    });

    /// <param name="inGroup">The group of data that must be loaded first.</param>
    /// <param name="inGo">Opens the screen, and calls back when it can be seen.</param>
    public void LeadTo(AddressableScenesList inGroup, Action<Action?> inGo)
    {
        if (!inTransition && !Need<AsyncBackgroundLoader>().IsBusy(inGroup))
        {
            inGo(null);
            return;
        }
        coveredScene = Host.Scenes.Active;
        PlayLoadTransition(inTextId: "LoadingReady");
        // If the pupil presses another button meanwhile, the last press counts.
        next = (inGroup, inGo);
        Need<AsyncBackgroundLoader>().LoadFirst(inGroup);
    }

    /// <param name="inLoadingCallback">Called when the screen is covered. If another transition is running, it is never called.</param>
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
        Application.GetSystem<AsyncBackgroundLoader>()?.LoadFirst(null);
        transitionPanel.OnResetComplete += () => inTransition = false;
        transitionPanel.ResetTransition();
    }

    public void Tick()
    {
        if (Host.Scenes.Active != coveredScene)
        {
            // The code that would have opened the curtain was destroyed with its scene. The screen that was to follow isn't wanted any more either.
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
