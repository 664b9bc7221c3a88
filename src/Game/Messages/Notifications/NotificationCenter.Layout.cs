/*
 * Builds the controls of the message centre and fits them to the number of messages, the reading
 * direction and the length of the text. Build creates the controls, and Arrange places them
 * whenever the centre is opened or renewed. ShowDetails then switches between the list and one
 * message, so it has to run after Arrange, which turns the list on again. ShowText and SetAction
 * prepare the text and the button of the selected message.
 */
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Figure;
using Norvel.Server;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Messages.Notifications;

partial class NotificationCenter
{
    const float Width = 1300, Height = 960, EmptyWidth = 840, EmptyHeight = 860, TextTop = 490, TextHeight = 220;
    /// <summary>A text that is longer than its area by more than this factor also gets Tumbo's area.</summary>
    const float Crowd = 1.25f;
    /// <summary>Tumbo stands below up to this many messages. If there are more, it stands beside the title.</summary>
    const int Few = 3;
    /// <summary>Seconds between two checks whether the messages are loaded.</summary>
    const float Glance = 0.25f;

    PageNotificationViewer pageNotificationViewer = null!;
    EmptyNote emptyNotifications = null!;
    Text title = null!, messageTitle = null!, description = null!, buttonLabel = null!;
    Button actionBtn = null!, exitBtn = null!, returnToListBtn = null!, outside = null!;
    CanvasGroup notificationDetails = null!, group = null!;
    TumboFigure tumbo = null!, host = null!;
    Box card = null!;

    /// <summary>
    /// The order of creation matters: the button that covers the whole area comes before the card,
    /// so the card lies above it and a press beside the card closes the centre.
    /// </summary>
    public static NotificationCenter Build(Builder inPanel)
    {
        var center = inPanel.Add<NotificationCenter>("Center").Fill();
        center.group = center.Object.Add<CanvasGroup>();
        center.outside = center.Inside().Button("Outside", SKColors.Transparent).Fill();
        center.card = center.Inside().Card("Card", 48).Size(Width, Height);
        center.card.Shadow = Look.Lifted;
        var inside = center.card.Inside();
        center.host = inside.Tumbo("Host");
        center.host.IsStill = true;
        center.host.Object.Find("shadow")!.Active = false;
        center.title = inside.Text("Title", "", 60, 800, Look.Ink);
        center.title.Overflow = TextOverflow.Shrink;
        center.pageNotificationViewer = PageNotificationViewer.Build(inside, center);
        center.emptyNotifications = EmptyNote.Build(inside, "Empty", TumboState.Asleep, "").Scaled(0.78f);
        center.notificationDetails = inside.Group("Details").Fill();
        var details = center.notificationDetails.Inside();
        center.messageTitle = details.Text("MessageTitle", "", 60, 800, Look.Ink).Edge(Anchor.Top, 84, 160, 160, 38);
        center.messageTitle.Overflow = TextOverflow.Shrink;
        center.tumbo = details.Tumbo("Tumbo").Size(330, 347).At(Anchor.Top, 0, -128);
        center.description = details.Text("Text", "", 44, 600, Look.Ink).Edge(Anchor.Top, TextHeight, 150, 150, TextTop);
        center.actionBtn = details.Push("Action", "", Look.Primary, Look.Huge).At(Anchor.Bottom, 0, 72).Width(560);
        center.actionBtn.TakesEnter = true;
        center.buttonLabel = center.actionBtn.Dress().Label!;
        center.returnToListBtn = details.Tool("Back to the list", "back").Framed();
        center.exitBtn = inside.Tool("Close", "close").LeadsOut().Framed();
        return center;
    }

    void Arrange()
    {
        var reading = Reading.Program;
        var count = Application.GetPlayerModel()!.notifications.Count;
        var isEmpty = count == 0;
        // The card gets its size first, because the width of the title is taken from it: 1300 -
        // 370 = 930 with messages, and 840 - 370 = 470 without.
        card.Size(isEmpty ? EmptyWidth : Width, isEmpty ? EmptyHeight : Height);
        emptyNotifications.Object.Active = isEmpty;
        pageNotificationViewer.Object.Active = host.Object.Active = !isEmpty;
        title.Value = UiTexts.Get("MessagesTitle");
        title.Anchor = reading.Start;
        title.Size(card.Rect.Width - 370, 84).At(reading, Anchor.UpperLeft, count <= Few ? 48 : 212, -38);
        // Three rows end at 172 + 3 * 120 + 2 * 12 = 556, and the large figure begins at 960 - 44
        // - 320 = 596. A fourth row would end at 688 and run into it, so the figure shrinks and
        // moves to the title, which then starts at 212 to clear it.
        if (count <= Few) host.Size(304, 320).At(Anchor.Bottom, 0, 44);
        else host.Size(116, 122).At(reading, Anchor.UpperLeft, 56, -36);
        exitBtn.At(reading, Anchor.UpperRight, -44, -40);
        returnToListBtn.At(reading, Anchor.UpperLeft, 44, -40).Dress().SetGlyph(reading.Back);
        if (!isEmpty)
        {
            host.LookLikePet();
            return;
        }
        SayWhyEmpty();
        emptyNotifications.Tumbo.LookLikePet();
        emptyNotifications.At(Anchor.Bottom, 0, -130);
    }

    /// <summary>Says whether there are no messages or they are still being loaded. While they are, it checks again after a moment.</summary>
    void SayWhyEmpty()
    {
        // Arrange may come here while a check is still waiting. Cancelling that one first keeps a
        // single chain of checks.
        CancelCall(nameof(SayWhyEmpty));
        const AddressableScenesList messages = AddressableScenesList.InAppNotification;
        var isLoading = Need<AsyncBackgroundLoader>().IsBusy(messages);
        // A stuck download still counts as loading, so the checks go on and the text changes back
        // if the download recovers.
        var isStuck = isLoading && DataBaseManager.Misses(static group => group == messages);
        emptyNotifications.Title.Value = UiTexts.Get(isStuck ? "SomethingWrongTitle" : isLoading ? "LoadingReady" : "MessagesNone");
        emptyNotifications.Message.Value = UiTexts.Get(isStuck ? "SomethingWrongText" : "MessagesNoneText");
        // The checks end when loading ends or the panel closes. The panel must therefore be open
        // before OpenCenter runs, or no check is planned. The list itself is brought in by Renew,
        // not from here.
        if (isLoading && Panel.IsOpen) CallLater(nameof(SayWhyEmpty), SayWhyEmpty, Glance);
    }

    void ShowText(string inText)
    {
        description.Value = inText;
        // The text is measured in the normal area, even if the message before it had enlarged the
        // area. The limit is 220 * 1.25 = 275: at a height of 260 Tumbo stays, at 300 he goes.
        description.Edge(Anchor.Top, TextHeight, 150, 150, TextTop).Overflow = TextOverflow.Overflow;
        tumbo.Object.Active = description.PreferredHeight <= TextHeight * Crowd;
        // The area now starts at 150 instead of 490 and is 220 + 490 - 150 = 560 high, so its
        // lower edge stays at 710, above the button.
        if (!tumbo.Object.Active) description.Edge(Anchor.Top, TextHeight + TextTop - 150, 150, 150, 150);
        description.PreferLines();
    }

    void ShowDetails(bool inAreShown)
    {
        notificationDetails.Object.Active = inAreShown;
        // Without messages, Arrange has already hidden the list and the host. Going on would show
        // them again beside the note that says why the list is empty.
        if (Application.GetPlayerModel()!.notifications.Count == 0) return;
        pageNotificationViewer.Object.Active = title.Object.Active = host.Object.Active = !inAreShown;
        // The message may have been marked as seen while it was open, so the dots of the rows are
        // updated on the way back.
        if (!inAreShown) pageNotificationViewer.UpdateIndicator();
    }

    /// <param name="inIsGift">A present that was taken gets a tick.</param>
    void SetAction(bool inIsOpen, bool inIsGift)
    {
        // While a present is being collected, the button is disabled but gets no tick, because
        // ApplyModelAction passes isSeen, which is still false. The tick follows with the
        // response.
        actionBtn.Interactable = inIsOpen;
        if (!inIsOpen && inIsGift) actionBtn.Dress().ShowGlyph("check", inIsBehind: true);
        else actionBtn.Dress().HideGlyph();
    }
}
