using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.PopUps;

/// <summary>
/// Slides in when there is a problem between the program and its back-end. The panel outlives the scenes, so it adapts its look to the
/// current scene each time it opens.
/// </summary>
public sealed partial class InternetLostPanel : CardScreen
{
    static readonly Vector2 hidden = new(0, -471), raised = new(0, 300);

    Tween? moving;
    Control? before;
    TumboFigure tumbo = null!;
    Text message = null!;

    public Button retryBtn = null!, laterBtn = null!;
    /// <summary>Seconds.</summary>
    public float dropRiseDuration = 0.45f;
    public EaseType riseEase = EaseType.BackEaseOut, dropEase = EaseType.BackEaseIn;

    /// <summary>True after the user has answered, while the card slides out.</summary>
    public bool IsAnswered { get; private set; }

    /// <summary>True while the user is pressing one of the buttons.</summary>
    public bool IsPressed => (retryBtn.State | laterBtn.State).HasFlag(ControlState.Pressed);

    public void Initialize(Action? inRetryAction, Action? inLaterAction)
    {
        ClosePanelImmediately();
        retryBtn.OnClick += () => ClosePopup(inRetryAction);
        laterBtn.OnClick += () => ClosePopup(inLaterAction);
    }

    public void OpenPopup() => OpenPopup(false);

    /// <param name="inSignsOut">Whether the second button signs the family out.</param>
    public void OpenPopup(bool inMayWait, bool inSignsOut = false) =>
        OpenPopup("ConnectionLostTitle", PopupStyle.IsForChildren ? "ConnectionLostText" : "ConnectionLostTextAdult", inMayWait, inSignsOut);

    /// <summary>Says that the back-end's data can't be used, and in which folder they are. The only button closes the program.</summary>
    public void OpenBroken()
    {
        var settings = Host.Service<ProgramSettings>();
        var (title, text) = settings.HasOtherData ? ("DataOtherTitle", "DataOtherText") : ("DataBrokenTitle", "DataBrokenText");
        OpenPopup(title, text, false);
        SpeakOfFolder(settings.ServerFolder);
        Host.Log.Info($"The window says: {Title.Value}. {message.Value}");
    }

    /// <param name="inMayWait">Whether a second button lets the user continue without a retry, or leave a screen that waits for data.</param>
    public void OpenPopup(string inTitleId, string inTextId, bool inMayWait, bool inSignsOut = false)
    {
        Speak(inTitleId, inTextId, inMayWait);
        laterBtn.Dress().Label!.Value = Say(inSignsOut ? "SignOutButton" : "ButtonLater");
        // The Escape key closes messages, but must not sign out.
        laterBtn.IsWayOut = !inSignsOut;
        if (IsOpen) return;
        IsAnswered = false;
        before = Host.Keyboard.Focused as InputField ?? before;
        OpenPanelImmediately();
        // A card that is still sliding out slides back in from its present position.
        if (moving == null) Card.Rect.AnchoredPosition = hidden;
        Ground.FadeTo(Look.Scrim.Alpha / 255f, dropRiseDuration);
        Move(raised, riseEase, () =>
        {
            LetPress(true);
            retryBtn.AwaitAnswer();
        });
    }

    public void ClosePopup(Action? inAction = null)
    {
        if (!IsOpen)
        {
            inAction?.Invoke();
            return;
        }
        IsOpen = false;
        IsAnswered = inAction != null;
        LetPress(false);
        Ground.FadeTo(0, dropRiseDuration);
        Move(hidden, dropEase, () =>
        {
            ClosePanelImmediately();
            before.TakeKeyboardBack();
            before = null;
            IsAnswered = false;
            inAction?.Invoke();
        });
    }

    void Move(Vector2 inPlace, EaseType inEase, Action inDone)
    {
        moving?.Kill();
        moving = Card.Rect.MoveTo(inPlace, dropRiseDuration).Ease(inEase).OnComplete(() => { moving = null; inDone(); });
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        moving = null;
        before = null;
    }
}
