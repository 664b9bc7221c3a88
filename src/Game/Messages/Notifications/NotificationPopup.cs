using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>A message that slides in by itself. Its button closes it. If the button leads away from the hub, there is also a close button.</summary>
public sealed class NotificationPopup : SceneBehaviour
{
    const float Width = 1000, Height = 560, TextTop = 154, TextHeight = 150;
    /// <summary>How much a long text may enlarge the card: while Tumbo is shown, and without him.</summary>
    const float Growth = 180, WholeGrowth = 440;

    Text title = null!, description = null!;
    TumboFigure tumbo = null!;
    Button mainButton = null!, closeButton = null!;
    RewardAnimation flying = null!;
    InAppNotificationPanel _parent = null!;
    NotificationModel? _data;
    // Whether this device gets the present on the card; null until the back-end has responded.
    bool? isOurs;
    Vector2 _closePosition;

    public float animationDuration = 0.4f;
    public EaseType animationEase = EaseType.BackEaseOut;

    static InAppNotificationSystem Messages => Need<InAppNotificationSystem>();

    public static NotificationPopup Build(Builder inPanel)
    {
        var card = inPanel.Card("Message", 48).At(Anchor.Center, 0, -70).Size(Width, Height);
        card.Shadow = Look.Lifted;
        var popup = card.Object.Add<NotificationPopup>();
        var inside = card.Inside();
        popup.tumbo = inside.Tumbo("Tumbo").Size(240, 252).At(Anchor.Top, 0, 226);
        popup.tumbo.TakesTaps = false;
        popup.tumbo.Object.Find("shadow")!.Active = false;
        popup.title = inside.Text("Title", "", 60, 800, Look.Ink).Edge(Anchor.Top, 84, 136, 136, 62);
        popup.description = inside.Text("Text", "", 38, 500, Look.InkSoft).Edge(Anchor.Top, TextHeight, 100, 100, TextTop);
        popup.title.Overflow = popup.description.Overflow = TextOverflow.Shrink;
        popup.mainButton = inside.Push("Answer", "", Look.Primary, Look.Huge).At(Anchor.Bottom, 0, 64).Width(560);
        popup.mainButton.TakesEnter = true;
        popup.closeButton = inside.Tool("Close message", "close").LeadsOut().Framed().At(Reading.Program, Anchor.UpperRight, -32, -32);
        return popup;
    }

    /// <summary>Builds the animation of a present, which flies above everything else.</summary>
    public void BuildFlight(Builder inPanel) => flying = RewardAnimation.Build(inPanel);

    public void Initialize(InAppNotificationPanel inParent)
    {
        _parent = inParent;
        mainButton.OnClick += ApplyModelAction;
        closeButton.OnClick += StayHere;
        Object.Active = false;
    }

    Vector2 Hidden => _closePosition - new Vector2(0, Host.Display.ScreenSize.Y);

    public void BindData(NotificationModel inNotification)
    {
        (_data, isOurs) = (inNotification, null);
        title.Value = inNotification.title;
        description.Value = inNotification.body;
        Arrange();
        mainButton.Dress().Label!.Value = inNotification.actionLabel.Length > 0 ? inNotification.actionLabel : UiTexts.Get("ButtonOk");
        closeButton.Object.Active = inNotification.ActionType is NotificationAction.Navigation or NotificationAction.Extern;
        mainButton.IsWayOut = !closeButton.Object.Active;
        tumbo.LookLikePet();
        tumbo.Play(inNotification.ActionType == NotificationAction.CollectReward ? TumboState.RightAnswer : TumboState.Happy);
        OpenPopUp();
    }

    void Arrange()
    {
        description.Overflow = TextOverflow.Overflow;
        var more = Math.Clamp(description.PreferredHeight - TextHeight, 0, WholeGrowth);
        tumbo.Object.Active = more <= Growth;
        _closePosition = new Vector2(0, tumbo.Object.Active ? -70 : 0);
        Rect.Height = Height + more;
        description.Edge(Anchor.Top, TextHeight + more, 100, 100, TextTop).PreferLines();
    }

    void OpenPopUp()
    {
        Object.Active = true;
        Rect.AnchoredPosition = Hidden;
        Host.Tweens.Kill(Rect);
        Rect.MoveTo(_closePosition, animationDuration).Ease(animationEase).OnComplete(() => mainButton.Interactable = true);
    }

    void ClosePopUp()
    {
        Host.Tweens.Kill(Rect);
        Rect.MoveTo(Hidden, animationDuration).Ease(EaseType.SineEaseIn).OnComplete(() =>
        {
            Object.Active = false;
            flying.Clear();
            IShowsCounts.Update();
            _parent.ClosePanelImmediately();
            Messages.ShowNotification();
        });
    }

    /// <summary>Called when it is known whether this device gets the present. The card may be closed by then.</summary>
    public void ShowOwner(NotificationModel inGift, bool? inIsOurs)
    {
        if (Object.Active && _data == inGift) isOurs = inIsOurs;
        else IShowsCounts.Update();
    }

    /// <summary>The present is already in the pupil's counters, but the old number is shown until it lands.</summary>
    void FlyToCounter(RewardTypes inType)
    {
        var target = Need<LobbyHUDPanel>().GetTarget(inType);
        flying.Fly([inType], mainButton.Rect.Position, _ => target.IconPosition, _ =>
        {
            UiSounds.Play(AudioList.MoneyPayment);
            target.TweenAnimation();
            ClosePopUp();
            IShowsCounts.Update();
        });
    }

    void StayHere()
    {
        // The pupil has already pressed a button, or the card is still sliding in.
        if (!mainButton.Interactable) return;
        mainButton.Interactable = false;
        ClosePopUp();
    }

    /// <summary>Does what the button says. It can be pressed once, and is enabled again with the next message.</summary>
    void ApplyModelAction()
    {
        if (_data is not { } message) return;
        mainButton.Interactable = false;
        switch (message.ActionType)
        {
            case NotificationAction.CollectReward when isOurs == true && message.type != RewardTypes.None: FlyToCounter(message.type); break;
            case NotificationAction.CollectReward when isOurs == false:
                Need<PlayerPopUpsSystem>().Toast(UiTexts.Get("MessagesGiftTaken"));
                ClosePopUp();
                break;
            case NotificationAction.Navigation when Messages.OpenTarget(message):
                // A pupil who stops waiting for the other screen is still in the hub, where the next message appears.
                Messages.ShowSoon();
                break;
            case NotificationAction.Extern:
                Messages.OpenTarget(message);
                ClosePopUp();
                break;
            default: ClosePopUp(); break;
        }
    }

    public override void ReleaseReferences() => _data = null;
}
