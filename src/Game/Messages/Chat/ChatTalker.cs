using System.Globalization;
using Norvel.Server;

namespace Norvel.Messages.Chat;

/// <summary>The kind of user who chats with support.</summary>
public enum ChatUser
{
    None = 0,
    /// <summary>A device on which no user is signed in.</summary>
    Device = 1,
    Parent = 2,
    Student = 3
}

/// <summary>
/// A user of the support chat: the address of the conversation, and the id that marks the user's own messages. Most
/// differences between pupils, parents and devices are handled here.
/// </summary>
sealed class ChatTalker
{
    const string DeviceKey = "deviceId";

    readonly PlayerModels models;
    readonly ChatUser user;

    ChatTalker(PlayerModels inModels, ChatUser inUser, string inId, string inAddress)
    {
        (models, user, Id, Address) = (inModels, inUser, inId, inAddress);
        Token = DataBaseManager.GetToken() ?? "";
    }

    /// <summary>Null while the user isn't known.</summary>
    public static ChatTalker? Of(ChatUser inUser, PlayerModels inModels) => inUser switch
    {
        ChatUser.Student when inModels.currentStudent is { } pupil => new(inModels, inUser, Text(pupil.id), ApiList.UserConversations(pupil.id)),
        ChatUser.Parent when inModels.parentUser is { } parent => new(inModels, inUser, Text(parent.id), ApiList.GetParentConversation()),
        ChatUser.Device => new(inModels, inUser, DeviceId(GameHost.Current.Settings), ApiList.GetDeviceConversation(DeviceId(GameHost.Current.Settings))),
        _ => null
    };

    /// <summary>True if the chat has been opened on this device while no user was signed in.</summary>
    public static bool HasDeviceTalked => GameHost.Current.Settings.Has(DeviceKey);

    /// <summary>Deletes what this device has stored of its conversation, so that the next user who isn't signed in begins a new one.</summary>
    public static void ForgetDevice()
    {
        var settings = GameHost.Current.Settings;
        if (!HasDeviceTalked) return;
        var id = DeviceId(settings);
        foreach (var key in (string[])[PlayerPrefKeys.UnsentMessages + id, PlayerPrefKeys.BegunMessage + id, DeviceKey]) settings.Delete(key);
    }

    static string DeviceId(SettingsStore inSettings) => inSettings.GetOwnNumber(DeviceKey);

    /// <summary>The sender's id in the user's own messages.</summary>
    public string Id { get; }
    public string Address { get; }
    string Token { get; }

    /// <summary>The conversation as it was last loaded. A pupil's is part of the pupil's record.</summary>
    public ConversationModel? Conversation
    {
        get => user switch
        {
            ChatUser.Student => IsStillHere ? models.currentStudent!.conversationModels : null,
            ChatUser.Parent => models.parentConversation,
            _ => models.deviceConversation
        };
        set
        {
            if (user == ChatUser.Parent) models.parentConversation = value;
            else if (user == ChatUser.Device) models.deviceConversation = value;
            else if (IsStillHere) models.currentStudent!.conversationModels = value;
        }
    }

    /// <summary>True while this is still the current user. Late responses must not reach another one.</summary>
    public bool IsStillHere => user switch
    {
        ChatUser.Student => models.currentStudent is { } pupil && Text(pupil.id) == Id,
        ChatUser.Parent => models.parentUser is { } parent && Text(parent.id) == Id,
        _ => true
    };

    public string MarkSeenAddress(int inConversation) => user switch
    {
        ChatUser.Student => ApiList.MarkSeenConversation(models.currentStudent!.id, inConversation),
        ChatUser.Parent => ApiList.MarkSeenParentConversation(inConversation),
        _ => ApiList.MarkSeenDeviceConversation(Id)
    };

    /// <summary>The id and token for the real-time chat. For a device both are its room number, so this is null until its conversation is loaded.</summary>
    public (string id, string token)? Greeting
    {
        get
        {
            if (user != ChatUser.Device) return (Id, Token);
            return Conversation is { roomId: > 0 and var room } ? (Text(room), Text(room)) : null;
        }
    }

    /// <summary>The settings key of messages that were written but haven't arrived.</summary>
    public string UnsentKey => PlayerPrefKeys.UnsentMessages + Id;
    /// <summary>The settings key of the text that is still in the input field.</summary>
    public string BegunKey => PlayerPrefKeys.BegunMessage + Id;

    static string Text(int inNumber) => inNumber.ToString(CultureInfo.InvariantCulture);
}
