using Norvel.App;
using Norvel.Presentation.Extensions;
using Norvel.Server;

namespace Norvel.Messages.Chat;

/// <summary>Knows who talks with support in this scene, and how many answers wait to be read.</summary>
public sealed class ChatSupportSystem : AppSystem, IAssignable
{
    /// <summary>The count of unread answers, as text, once all have been read.</summary>
    const string DefaultChatCount = "0";

    ChatTalker? talker;

    public ChatUser ChatUser { get; private set; }
    /// <summary>The chat lies over the screen.</summary>
    public bool IsTalking { get; internal set; }

    static PlayerModels Models => Application.GetPlayerModel()!;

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

    /// <summary>Answers may have come since the last scene, or the last start. Who has never asked waits for none.</summary>
    public void Assign()
    {
        if (ChatUser == ChatUser.Device && !ChatTalker.HasDeviceTalked) return;
        SetNotification();
        if (Talker is not { } reader) return;
        if (Host.Settings.Has(reader.UnsentKey)) SupportChat.Of(Host, reader).Renew();
        if (ChatUser == ChatUser.Student && reader.Conversation is not { pagination.total: > 0 }) return;
        var request = DataBaseManager.CreateGetRequest(reader.Address);
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequestGeneric<ConversationModel>(request, reply =>
        {
            if (IsDestroyed || !reader.IsStillHere || reply.data == null) return;
            reader.Conversation ??= reply.data;
            reader.Conversation.unSeenMessagesCount = reply.data.unSeenMessagesCount;
            SetNotification();
        }, (error, _) => Host.Log.Warning("The talk with support could not be read: " + error), skipLock: true);
    }

    /// <summary>Shows how many answers wait. What comes while the chat is open is read there.</summary>
    public void SetNotification()
    {
        if (Talker?.Conversation is not { } conversation) return;
        var count = IsTalking ? 0 : CountOf(conversation);
        foreach (var place in Application.Panels.OfType<IChatEntry>()) place.UpdateNotificationsChatSupport(count);
    }

    /// <summary>The hub's start task. It never keeps the others waiting.</summary>
    public void Execute(Action inCallbackAction)
    {
        SetNotification();
        Log("//. Mark ChatSupport System Task As Done");
        inCallbackAction();
    }

    /// <summary>Whoever closes the chat has read what stands in it.</summary>
    public void MarkSeen()
    {
        if (Talker is not { Conversation: { } conversation } reader || CountOf(conversation) < 1) return;
        var request = DataBaseManager.CreatePostRequest(reader.MarkSeenAddress(conversation.id));
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, _ =>
        {
            if (!reader.IsStillHere) return;
            reader.Conversation?.unSeenMessagesCount = DefaultChatCount;
            if (!IsDestroyed) SetNotification();
        }, error => Host.Log.Error("The answers could not be marked as read: " + error), skipLock: true);
    }

    public override void ReleaseReferences() => talker = null;
}

/// <summary>A panel with a way into the chat.</summary>
interface IChatEntry
{
    void UpdateNotificationsChatSupport(int inCount);
}
