using Norvel.App;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>Shows one pop-up at a time. For most kinds the screen behind it is dimmed.</summary>
public abstract class PopupsView : AppPanel
{
    const float RetryDelay = 0.3f;

    readonly List<PopupParameters> waiting = [];
    PopupBase? currentPopup;
    Toast? toast;
    Box? background;
    Tween? fade;
    Action? unanswered;
    bool isScreenLocked;
    string shown = "";

    public List<PopupMap> popups = [];
    /// <summary>Seconds.</summary>
    public float fadeSpeed = 0.15f;
    public float backgroundOpacity = Look.Scrim.Alpha / 255f;
    public bool enablePopupIcon = true;

    /// <summary>True while a pop-up for pupils, parents or authors is open.</summary>
    public static bool IsSpeaking
    {
        get
        {
            // The clock of play calls this in each frame, so it must not allocate memory.
            var panels = Application.Panels;
            for (var i = 0; i < panels.Count; i++)
                if (panels[i] is PopupsView { IsOpen: true } view && view.IsAlive()) return true;
            return false;
        }
    }

    /// <summary>True while the screen lights up again after a pop-up. Meanwhile, requests for other pop-ups wait.</summary>
    public bool InCloseTransition { get; set; }

    /// <summary>Whether a new pop-up replaces the current one while the screen stays dimmed, even if the current one is still opening.</summary>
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
            // Covers the screen until the next pop-up appears, so that the user can't open something else in between.
            if (popups.Exists(row => row.type == inRequest.popupType && row.lockScreen)) Background.Enabled = true;
            if (present.IsClosing) unanswered = null;
            LeaveUnanswered();
            // Skips closing the view, so that after several quick presses the message for the last one appears at once.
            if (Replaces || present == toast && inRequest.popupType == PopupList.Toast) present.SkipClose();
            present.Close(() =>
            {
                // An earlier request may have opened the same pop-up again.
                if (!present.IsOpen)
                {
                    if (toast == present) toast = null;
                    if (currentPopup == present && !InCloseTransition) currentPopup = null;
                }
                OpenPopup(inRequest);
            });
            return;
        }
        // Another pop-up is about to open.
        if (currentPopup != null && !Replaces) return;
        // A pop-up that is still opening is replaced unanswered.
        LeaveUnanswered();
        CancelCall(nameof(Appear));
        Appear(inRequest, true);
    }

    /// <summary>
    /// True if the request has to wait. Authors must answer a question before another pop-up opens. A question that is asked while another
    /// pop-up is opening comes next.
    /// </summary>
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
                // An empty view that stays open would keep the screen dark and refuse every later request.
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
                ((QuickPopup)inPopup).Prepare(inRequest.figure);
                // In the authoring tool the button of a message has no action.
                ((QuickPopup)inPopup).Open(inRequest.message, icon, Replaces ? inRequest.action1 : null, inRequest.YesText);
                break;
            case PopupList.YesOrNoPopup:
                var question = (YesOrNoPopup)inPopup;
                question.RemoveEvents();
                question.OnClickYes += inRequest.action1;
                question.OnClickNo += inRequest.action2;
                question.isSettled = inRequest.isSettled;
                (question.form, question.news, question.bothChange) = (inRequest.form, inRequest.news, inRequest.bothChange);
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
            // A failed request often has two messages for authors, a general and a specific one. Only the first is shown.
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
            fade?.Kill();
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
        fade?.Kill();
        fade = Background.FadeTo(inOpacity, fadeSpeed).Ease(EaseType.Linear).OnComplete(inDone);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        // A question that disappears with its scene is unanswered, unless its answer was already carried out.
        if (!InCloseTransition) LeaveUnanswered();
        fade?.Kill();
        waiting.Clear();
        popups = [];
        currentPopup = toast = null;
        background = null;
    }
}
