using Norvel.App;
using Norvel.Presentation.Extensions;
using Norvel.Server;

namespace Norvel.Messages.Chat;

/// <summary>Knows which user chats with support in this scene, and how many answers are unread.</summary>
public sealed class ChatSupportSystem : AppSystem, IAssignable
{
    /// <summary>The number of unread answers when all have been read.</summary>
    const string DefaultChatCount = "0";

    ChatTalker? talker;

    public ChatUser ChatUser { get; private set; }
    /// <summary>True while the chat covers the screen.</summary>
    public bool IsTalking { get; internal set; }

    internal ChatTalker? Talker => talker ??= ChatTalker.Of(ChatUser, Models);

    internal static int CountOf(ConversationModel? inConversation) => (inConversation?.unSeenMessagesCount).ToInt();

    public override void Initialize()
    {
        base.Initialize();
        CheckCurrentUserType();
    }

    public ChatUser CheckCurrentUserType() => ChatUser = Application.CurrentScene switch
    {
        PlayerSceneName.ParentHome => ChatUser.Parent,
        PlayerSceneName.Intro or PlayerSceneName.Authentication => ChatUser.Device,
        _ => ChatUser.Student
    };

    /// <summary>
    /// Sends the user's messages that haven't arrived, and loads the number of unread answers, which may have changed since the last scene or
    /// the last start. A device that never used the chat has neither.
    /// </summary>
    public void Assign()
    {
        if (ChatUser == ChatUser.Device && !ChatTalker.HasDeviceTalked) return;
        SetNotification();
        if (Talker is not { } reader) return;
        if (Host.Settings.Has(reader.UnsentKey)) SupportChat.Of(Host, reader).Synchronize();
        if (ChatUser == ChatUser.Student && reader.Conversation is not { pagination.total: > 0 }) return;
        var request = DataBaseManager.CreateGetRequest(reader.Address);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequestGeneric<ConversationModel>(request, reply =>
        {
            if (IsDestroyed || !reader.IsStillHere || reply.data == null) return;
            reader.Conversation ??= reply.data;
            reader.Conversation.unSeenMessagesCount = reply.data.unSeenMessagesCount;
            SetNotification();
        }, (error, _) => Host.Log.Warning("The talk with support could not be read: " + error));
    }

    /// <summary>Shows the number of unread answers. While the chat is open it is 0, because new answers are read there.</summary>
    public void SetNotification()
    {
        if (Talker?.Conversation is not { } conversation) return;
        var count = IsTalking ? 0 : CountOf(conversation);
        foreach (var place in Application.Panels.OfType<IChatEntry>()) place.UpdateNotificationsChatSupport(count);
    }

    /// <summary>A task of the hub's start. It ends at once, so the next task never has to wait.</summary>
    public void Execute(Action inCallbackAction)
    {
        SetNotification();
        Log("//. Mark ChatSupport System Task As Done");
        inCallbackAction();
    }

    /// <summary>Marks all answers as read when the chat is closed.</summary>
    public void MarkSeen()
    {
        if (Talker is not { Conversation: { } conversation } reader || CountOf(conversation) < 1) return;
        var request = DataBaseManager.CreatePostRequest(reader.MarkSeenAddress(conversation.id));
        // Sent later, the request would also mark answers that the user hasn't seen.
        (request.sort, request.isNowOrNever) = (RequestSort.Silent, true);
        DataBaseManager.SendRequest(request, _ =>
        {
            if (!reader.IsStillHere) return;
            reader.Conversation?.unSeenMessagesCount = DefaultChatCount;
            if (!IsDestroyed) SetNotification();
        }, error => Host.Log.Error("The answers could not be marked as read: " + error));
    }

    public override void ReleaseReferences() => talker = null;
}

/// <summary>A panel with a button that opens the chat.</summary>
interface IChatEntry
{
    void UpdateNotificationsChatSupport(int inCount);
}
