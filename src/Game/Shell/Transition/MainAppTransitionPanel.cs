using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Shell.Transition;

/// <summary>The curtain, in the colours of the pupil's pet. Only <see cref="MainAppTransitionSystem"/> opens and closes it.</summary>
public sealed partial class MainAppTransitionPanel : AppPanel
{
    Curtain curtain = null!;
    Button cancelButton = null!;
    TurningRing loadingBar = null!;
    Box night = null!;
    Text caption = null!;
    bool isResetWanted;

    public event Action? OnReadyToLoad, OnResetComplete;

    /// <summary>False while the pupil waits behind the curtain. Panels delay their opening animations until it is true, when the curtain begins to open.</summary>
    public bool isLoadingCompleted = true;

    public void PlayTransition(int inPet, string inTextId)
    {
        Need<AsyncBackgroundLoader>().ResumeLoading();
        isLoadingCompleted = isResetWanted = false;
        curtain.Variant = inPet;
        // The lamps need a dark ground, because the curtain of one pet is as yellow as they are.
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

    /// <summary>Changes the screen behind the curtain: at once, or when the curtain has closed if it is still closing.</summary>
    public void UnderCover(Action inChange)
    {
        if (curtain.IsClosing) OnReadyToLoad += inChange;
        else inChange();
    }

    /// <summary>Opens the curtain. If it is still closing, it opens once it has closed completely.</summary>
    public void ResetTransition()
    {
        isResetWanted = true;
        if (!curtain.IsClosed) return;
        isResetWanted = false;
        isLoadingCompleted = true;
        curtain.Open(() =>
        {
            loadingBar.Rest();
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
        // The next screen is already appearing.
        if (isLoadingCompleted) return;
        var loader = Need<AsyncBackgroundLoader>();
        loader.PauseLoading();
        Need<PlayerPopUpsSystem>().OpenPopup(new()
        {
            popupType = PopupList.YesOrNoPopup, message = UiTexts.Get("LoadingLeaveQuestion"), popupIcon = PopUpIconType.Info,
            // When the curtain opens by itself, the question goes with it.
            isSettled = () => isLoadingCompleted,
            action1 = () =>
            {
                if (isLoadingCompleted) loader.ResumeLoading();
                else StopWaiting();
            },
            action2 = loader.ResumeLoading, unanswered = loader.ResumeLoading
        });
    }

    /// <summary>
    /// Opens the curtain although data are still missing. They are loaded all the same, because the hub needs them sooner or later.
    /// </summary>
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
