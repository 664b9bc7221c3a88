/*
 * Shows the support chat as a list of pooled bubbles and hands what the user types to a
 * SupportChat, which does the sending and loading. Initialize connects the input field and the
 * chat's events to the panel, so it has to run before OpenPanel starts the chat. OnHistory then
 * rebuilds the whole list, while OnAnswer and OnMarked add or change single bubbles. The
 * SupportChat outlives the panel, so ReleaseReferences has to detach the two.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages.Chat;

/// <summary>The chat with support. Its connection stays open after the panel was closed, until the scene ends.</summary>
public sealed partial class ContactusChatSupportPanel : CardScreen
{
    const string Bubble = "TextMessage";

    readonly Dictionary<UnsentMessage, MessageItem> own = [];
    SupportChat? chat;

    static ChatSupportSystem Support => Need<ChatSupportSystem>();

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        sendButton.OnClick += () => Send(inputField.Value);
        contactUsButton.OnClick += OpenContactPanel;
        inputField.OnSubmitted += Send;
        inputField.OnChanged += text => sendButton.Interactable = !string.IsNullOrWhiteSpace(text);
        sendButton.Interactable = false;
        // Without a talker, chat stays null: the panel still opens and leads to the contacts, but
        // Send does nothing.
        if (Support.Talker is not { } talker) return;
        chat = SupportChat.Of(Host, talker);
        inputField.Value = chat.Begun;
        // Attached after the draft was put in, so restoring it can't write it back to the
        // settings.
        inputField.OnChanged += text => chat?.Begun = text;
        chat.OnHistory += ShowHistory;
        chat.OnAnswer += answer =>
        {
            Add(answer);
            Support.SetNotification();
        };
        chat.OnTyping += ShowTyping;
        chat.OnMarked += message =>
        {
            // A message stored earlier has no bubble until the history arrives, yet sending it may
            // already fail. Its mark is then read when the bubble is added.
            if (own.TryGetValue(message, out var item)) item.Mark(message.IsNotSent);
            customVerticalLayoutChat.UpdateLayout();
        };
    }

    /// <summary>Opens the chat from any scene that has a button for it.</summary>
    public static void Open() => AddressableScenesSystem.OpenScene(AddressableScenesList.ChatSupport, static () => Need<ContactusChatSupportPanel>().OpenPanel());

    public override void OpenPanel(Action? callback = null)
    {
        base.OpenPanel(callback);
        Support.IsTalking = true;
        Support.SetNotification();
        chat?.Open();
        ShowGreeting();
        customVerticalLayoutChat.SetScrollToBottom();
        inputField.Focus();
    }

    public void CloseSupportPanel()
    {
        Support.MarkSeen();
        Support.IsTalking = false;
        ClosePanel();
    }

    static void OpenContactPanel() => AddressableScenesSystem.OpenScene(AddressableScenesList.ContactUs, static () => Need<ContactUsPanel>().OpenPanel());

    void Send(string inText)
    {
        inputField.Focus();
        if (chat == null || string.IsNullOrWhiteSpace(inText)) return;
        // The field is cleared at once: what is typed from now on belongs to the next message.
        inputField.Value = "";
        Add(chat.Send(inText));
    }

    void ShowHistory()
    {
        var pool = Need<PoolSystem>();
        foreach (var item in contentRoot.GetAll<MessageItem>(true).ToArray()) pool.Despawn(item.Object);
        // The bubbles went back to the pool and may soon show other messages, so an old entry
        // would mark the wrong one.
        own.Clear();
        foreach (var message in chat!.Messages) Add(message);
        foreach (var message in chat.Unsent) Add(message);
        ShowGreeting();
        Support.SetNotification();
    }

    void Add(MessagesModel inMessage) => Place(Need<PoolSystem>().Spawn<MessageItem>(Bubble, contentRoot), inMessage, chat!.IsOwn(inMessage));

    void Add(UnsentMessage inMessage)
    {
        var item = own[inMessage] = Need<PoolSystem>().Spawn<MessageItem>(Bubble, contentRoot);
        Place(item, new MessagesModel { message = inMessage.text, seenAt = inMessage.time, sentTime = inMessage.time }, true);
        // Has to follow Place, because BindData clears this callback and hides the button.
        // Pressing it retries all unsent messages, not just this one.
        item.OnSendAgain = chat!.Synchronize;
        item.Mark(inMessage.IsNotSent);
        // Place has already done a layout, but Mark may have made the bubble higher since.
        customVerticalLayoutChat.UpdateLayout();
    }

    void Place(MessageItem inItem, MessagesModel inMessage, bool inIsOwn)
    {
        // Binding fixes the height of the bubble, which UpdateLayout needs to stack the lines.
        inItem.BindData(inMessage, inIsOwn);
        // The dots that show support typing stay below the last message.
        animationTyping.Object.SiblingIndex = int.MaxValue;
        ShowGreeting();
        customVerticalLayoutChat.UpdateLayout();
    }

    void ShowTyping(bool inIsTyping)
    {
        if (inIsTyping) animationTyping.MoveUpAnimationGroup();
        else animationTyping.DisableAnimation();
        customVerticalLayoutChat.UpdateLayout();
    }

    public override void ReleaseReferences()
    {
        // Close also drops the handlers from Initialize, so they needn't be removed one by one.
        chat?.Close();
        chat = null;
        own.Clear();
        base.ReleaseReferences();
    }
}
