using Norvel.App;
using Norvel.Presentation.Tweens;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>Shows one pop-up at a time, over a dimmed screen where its kind asks for that.</summary>
public abstract class PopupsView : AppPanel
{
    const float RetryDelay = 0.3f;

    readonly List<PopupParameters> waiting = [];
    PopupBase? currentPopup;
    Toast? toast;
    Box? background;
    ITweenJob? fade;
    Action? unanswered;
    bool isScreenLocked;
    string shown = "";

    public List<PopupMap> popups = [];
    /// <summary>Seconds.</summary>
    public float fadeSpeed = 0.15f;
    public float backgroundOpacity = Look.Scrim.Alpha / 255f;
    public bool enablePopupIcon = true;

    /// <summary>Whether something is being said, to pupils, parents or staff.</summary>
    public static bool IsSpeaking
    {
        get
        {
            // The clock of play asks in each frame: this makes no garbage.
            var panels = Application.Panels;
            for (var i = 0; i < panels.Count; i++)
                if (panels[i] is PopupsView { IsOpen: true } view && view.IsAlive()) return true;
            return false;
        }
    }

    /// <summary>While the screen lights up again after a pop-up; requests wait.</summary>
    public bool InCloseTransition { get; set; }

    /// <summary>A new pop-up takes the place of the present one over the same dimmed screen, also while that one is only coming.</summary>
    protected abstract bool Replaces { get; }
    protected abstract string PopupWord { get; }

    Box Background => background ??= Get<Box>() ?? throw new NullReferenceException(ExceptionHandler.NullReference("Image _background"));

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        foreach (var row in popups) row.popup.Initialize(OnPopupClose);
    }

    public void OpenPopup(PopupParameters inRequest)
    {
        if (popups.Count == 0) return;
        if (InCloseTransition || MustWait(inRequest))
        {
            if (!Replaces) waiting.RemoveAll(earlier => earlier.message == inRequest.message);
            waiting.Add(inRequest);
            return;
        }
        if ((toast ?? currentPopup) is { IsOpen: true } present)
        {
            if (inRequest.popupType == PopupList.Toast && toast is { IsClosing: false } && toast.messageTxt.Value == inRequest.message) return;
            // Nobody goes elsewhere while the next one is on its way.
            if (popups.Exists(row => row.type == inRequest.popupType && row.lockScreen)) Background.Enabled = true;
            if (present.IsClosing) unanswered = null;
            LeaveUnanswered();
            // Whoever taps here and there reads at once what the last tap says.
            if (Replaces || present == toast && inRequest.popupType == PopupList.Toast) present.SkipClose();
            present.Close(() =>
            {
                // Whoever waited before may have opened the same one again.
                if (!present.IsOpen)
                {
                    if (toast == present) toast = null;
                    if (currentPopup == present && !InCloseTransition) currentPopup = null;
                }
                OpenPopup(inRequest);
            });
            return;
        }
        // Another one is on its way in.
        if (currentPopup != null && !Replaces) return;
        // The present one may still be on its way in.
        LeaveUnanswered();
        CancelCall(nameof(Appear));
        Appear(inRequest, true);
    }

    /// <summary>Staff answer every question: it stays until then, and one that is asked while something else appears comes next.</summary>
    bool MustWait(PopupParameters inRequest) =>
        !Replaces && currentPopup is { IsClosing: false } present && inRequest.message != shown
        && (present.IsOpen ? present is YesOrNoPopup : inRequest.popupType == PopupList.YesOrNoPopup);

    void LeaveUnanswered()
    {
        var left = unanswered;
        unanswered = null;
        if (left != null) Host.Guard(left);
    }

    void Appear(PopupParameters inRequest, bool inMayRetry)
    {
        unanswered = inRequest.unanswered;
        var row = popups.Find(entry => entry.type == inRequest.popupType);
        if (row?.popup is not { } popup) throw new NullReferenceException(ExceptionHandler.NullReference(PopupWord));
        currentPopup = popup;
        shown = inRequest.message;
        isScreenLocked = row.lockScreen;
        FadeIn(() =>
        {
            try { Show(popup, inRequest); }
            catch (Exception error) when (error is InvalidCastException or NullReferenceException or InvalidOperationException or ArgumentException)
            {
                Host.Log.Exception(error);
                if (!inMayRetry) LeaveUnanswered();
                // Left open, the empty view would keep the screen dark and turn every later request away.
                CloseView();
                if (!inMayRetry) return;
                Log("Re-Call");
                CallLater(nameof(Appear), () => Appear(inRequest, false), RetryDelay);
            }
        });
    }

    void Show(PopupBase inPopup, PopupParameters inRequest)
    {
        var icon = enablePopupIcon ? inRequest.popupIcon : PopUpIconType.None;
        switch (inRequest.popupType)
        {
            case PopupList.QuickPopup:
                // In the authoring tool such a message is only read.
                ((QuickPopup)inPopup).Prepare(inRequest.figure);
                ((QuickPopup)inPopup).Open(inRequest.message, icon, Replaces ? inRequest.action1 : null, inRequest.YesText);
                break;
            case PopupList.YesOrNoPopup:
                var question = (YesOrNoPopup)inPopup;
                question.RemoveEvents();
                question.OnClickYes += inRequest.action1;
                question.OnClickNo += inRequest.action2;
                question.isSettled = inRequest.isSettled;
                (question.form, question.news) = (inRequest.form, inRequest.news);
                question.Prepare(inRequest.figure);
                question.Open(inRequest.message, inRequest.YesText, inRequest.NoText, icon, null, inRequest.yesIsNextStep, inRequest.yesIsHarmless);
                break;
            case PopupList.Toast:
                toast = (Toast)inPopup;
                currentPopup = null;
                toast.Open(inRequest.message, inRequest.image);
                break;
            case PopupList.DetailsPopup:
                ((DetailsPopup)inPopup).Open(inRequest.message, inRequest.extraText, icon, inRequest.image, inRequest.action1);
                break;
        }
    }

    void OnPopupClose()
    {
        if (toast != null)
        {
            CloseView();
            return;
        }
        if (currentPopup == null) return;
        InCloseTransition = true;
        FadeOut(() =>
        {
            CloseView();
            InCloseTransition = false;
            PopupParameters[] next = [.. waiting];
            waiting.Clear();
            foreach (var request in next) Host.Guard(() => OpenPopup(request));
        });
    }

    void CloseView()
    {
        Background.Enabled = false;
        ClosePanelImmediately();
        currentPopup = toast = null;
        unanswered = null;
        Log("-- PopUp is Closed !");
    }

    void FadeIn(Action inDone)
    {
        OpenPanelImmediately();
        Background.Enabled = isScreenLocked;
        if (isScreenLocked) Fade(backgroundOpacity, inDone);
        else
        {
            StopFade();
            inDone();
        }
    }

    void FadeOut(Action inDone)
    {
        if (!isScreenLocked)
        {
            Background.Enabled = false;
            inDone();
            return;
        }
        isScreenLocked = false;
        Fade(0, inDone);
    }

    void Fade(float inOpacity, Action inDone)
    {
        StopFade();
        fade = Background.TweenOpacity(inOpacity, fadeSpeed);
        fade.OnComplete(() => { fade = null; inDone(); });
        fade.Play();
    }

    void StopFade()
    {
        var running = fade;
        fade = null;
        running?.Kill();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        StopFade();
        waiting.Clear();
        popups = [];
        currentPopup = toast = null;
        background = null;
    }
}
