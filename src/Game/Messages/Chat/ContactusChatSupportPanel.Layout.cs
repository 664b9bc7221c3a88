/*
 * Lays out the support chat as a card with a header, a scrolling page of messages and a row for
 * writing. Build creates the controls once and keeps in fields those that the rest of the class
 * needs. ShowGreeting then chooses what the page shows besides messages, from the state of the
 * chat: the busy lamps, the greeting or neither. It doesn't watch that state, so it has to be
 * called again when the history arrives or the first message appears.
 */
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Messages.Chat;

partial class ContactusChatSupportPanel
{
    /// <summary>
    /// Above and Below are kept free for the header and the writing row, which leaves the messages
    /// 1008 - 144 - 152 = 712 units of height.
    /// </summary>
    const float Width = 1240, Height = 1008, Above = 144, Below = 152, Edge = 40;

    Button contactUsButton = null!, sendButton = null!;
    InputField inputField = null!;
    SceneObject contentRoot = null!;
    CustomGridLayoutChat customVerticalLayoutChat = null!;
    ChatAnimationsBall animationTyping = null!;
    BusyLamps busy = null!;
    CanvasGroup greeting = null!;

    public static ContactusChatSupportPanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<ContactusChatSupportPanel>("Chat", 14, Width, Height);
        var (inside, reading) = (panel.Card.Inside(), Reading.Program);
        var page = inside.Box("Page", Look.Sand).Fill(0, Above, 0, Below);
        panel.greeting = BuildGreeting(page.Inside());
        panel.busy = page.Inside().BusyLamps();
        var scroll = page.Inside().Scroll("Messages", reading.FromRight).Fill();
        panel.contentRoot = scroll.Content.Object;
        // The scroll bar is in the margin of the messages, so they get the whole width.
        panel.contentRoot.Get<CanvasGroup>()!.Edge(Anchor.Top, 0).Pivot(0.5f, 1);
        panel.customVerticalLayoutChat = scroll.Content.Object.Add(new CustomGridLayoutChat { scrollRect = scroll });
        // The typing dots are inside the scrolled content, so they move with the messages.
        panel.animationTyping = ChatAnimationsBall.Build(scroll.Content.Object.Inside());
        var entry = inside.Entry("Question", "").Size(1026, 88).At(reading, Anchor.LowerLeft, Edge, 32);
        entry.Reading = reading;
        panel.inputField = entry.Field;
        panel.inputField.Limit = ChatLimits.MessageLength;
        panel.inputField.EndsOnEscape = false;
        panel.inputField.Placeholder!.Overflow = TextOverflow.Shrink;
        panel.sendButton = inside.Tool("Send", "send", Look.Adult).Size(112, 92).At(reading, Anchor.LowerRight, -Edge, 28);
        panel.sendButton.Dress().Picture!.Mirrored = reading.FromRight;
        panel.contactUsButton = inside.Push("Contact us", UiTexts.Get("ContactTitle"), Look.White, Look.Medium with { TextSize = 32 }).Framed();
        var contact = panel.contactUsButton.Dress();
        // The button grows with its translated label up to 420, and the title gets the rest of the
        // row: a label of 200 makes the button 330 wide and leaves the title 694.
        var width = MathF.Min(420, contact.Label!.PreferredWidth + 130);
        panel.contactUsButton.Width(width).At(reading, Anchor.UpperRight, -Edge - 104, -28);
        contact.ShowGlyph("user");
        panel.Head(UiTexts.Get("ChatTitle"), 48);
        panel.Title.At(reading, Anchor.UpperLeft, 48, -(Above - 84) / 2).Width(Width - 48 - Edge - 104 - width - 24);
        panel.CloseWith(panel.CloseSupportPanel).At(reading, Anchor.UpperRight, -Edge, -28);
        return panel;
    }

    /// <summary>The greeting that is shown while the conversation has no messages.</summary>
    static CanvasGroup BuildGreeting(Builder inPage)
    {
        var group = inPage.Group("Greeting").Fill().Hidden();
        var tumbo = group.Inside().Tumbo("Tumbo").At(Anchor.Center, 0, 120).Size(300, 315);
        tumbo.Play(TumboState.Happy);
        var bubble = group.Inside().Box("Bubble", Look.Paper, 36).At(Anchor.Center, 0, -172).Size(700, 176).Untouchable();
        // ShowGreeting reuses the last line of the device's text as the placeholder, so that line
        // must make sense by itself.
        var hello = UiTexts.Get(Support.ChatUser == ChatUser.Device ? "ChatWelcomeDevice" : "ChatWelcome");
        bubble.Inside().Text("Hello", hello, 38, 700, Look.Ink).Fill(40, 8, 40, 8).Overflow = TextOverflow.Shrink;
        return group;
    }

    void ShowGreeting()
    {
        // Without a chat both the lamps and the greeting stay hidden; until its history is there,
        // only the lamps show.
        busy.Object.Active = chat is { HasHistory: false };
        // Only message items count, so the typing dots in the same content don't hide the
        // greeting.
        greeting.Object.Active = chat is { HasHistory: true } && !contentRoot.GetAll<MessageItem>().Any();
        if (greeting.Object.Active) greeting.Object.Find("Tumbo")!.Get<TumboFigure>()!.LookLikePet();
        // Without the greeting, the field itself says that the next person on this device can read the messages.
        inputField.Placeholder!.Value = Support.ChatUser == ChatUser.Device && !greeting.Object.Active ? UiTexts.Get("ChatWelcomeDevice").Split('\n')[^1] : UiTexts.Get("ChatPlaceholder");
    }
}
