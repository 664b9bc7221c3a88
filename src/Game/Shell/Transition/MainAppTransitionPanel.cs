using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Shell.Transition;

/// <summary>The curtain in the look of the pupil's pet. Only its system moves it.</summary>
public sealed partial class MainAppTransitionPanel : AppPanel
{
    Curtain curtain = null!;
    Button cancelButton = null!;
    TurningRing loadingBar = null!;
    Box night = null!;
    Text caption = null!;
    bool isResetWanted;

    public event Action? OnReadyToLoad, OnResetComplete;

    /// <summary>False while somebody waits behind the curtain. Panels time their entrance by it.</summary>
    public bool isLoadingCompleted = true;

    public void PlayTransition(int inPet, string inTextId)
    {
        Need<AsyncBackgroundLoader>().ResumeLoading();
        isLoadingCompleted = isResetWanted = false;
        curtain.Variant = inPet;
        // One pet is as yellow as the lamps.
        night.Color = TumboColours.Get(inPet).Dark.WithAlpha(140);
        caption.Value = UiTexts.Get(inTextId);
        cancelButton.At(Reading.Program, Anchor.UpperLeft, 48, -36);
        loadingBar.Turn();
        curtain.Close(() =>
        {
            var ready = OnReadyToLoad;
            OnReadyToLoad = null;
            ready?.Invoke();
            if (isResetWanted) ResetTransition();
        });
    }

    /// <summary>Does it at once, but never before the eyes of the pupil while the curtain still closes.</summary>
    public void UnderCover(Action inChange)
    {
        if (curtain.IsClosing) OnReadyToLoad += inChange;
        else inChange();
    }

    /// <summary>Uncovers the screen, at the earliest when it was covered.</summary>
    public void ResetTransition()
    {
        isResetWanted = true;
        if (!curtain.IsClosed) return;
        isResetWanted = false;
        curtain.Open(() =>
        {
            loadingBar.Rest();
            isLoadingCompleted = true;
            ClosePanelImmediately();
            var done = OnResetComplete;
            RemoveEvents();
            done?.Invoke();
        });
    }

    public void RemoveEvents()
    {
        OnReadyToLoad = null;
        OnResetComplete = null;
    }

    void CancelLoading()
    {
        var loader = Need<AsyncBackgroundLoader>();
        loader.PauseLoading();
        Need<PlayerPopUpsSystem>().QuickChoice(UiTexts.Get("LoadingLeaveQuestion"), StopWaiting, loader.ResumeLoading, null, null, inUnanswered: loader.ResumeLoading);
    }

    /// <summary>Nobody waits any more, but the data still come: the hub needs them sooner or later.</summary>
    public void StopWaiting()
    {
        var loader = Need<AsyncBackgroundLoader>();
        loader.ResetEvents();
        loader.ResumeLoading();
        Need<MainAppTransitionSystem>().PlayResetTransition();
    }

    public override void ReleaseReferences()
    {
        RemoveEvents();
        base.ReleaseReferences();
    }
}
