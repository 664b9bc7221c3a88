using System.Globalization;
using Norvel.Server;

namespace Norvel.Messages.Chat;

/// <summary>Who talks with support.</summary>
public enum ChatUser
{
    None = 0,
    /// <summary>Nobody has signed in yet.</summary>
    Device = 1,
    Parent = 2,
    Student = 3
}

/// <summary>Where a talk is kept and how its own messages are known. Pupils, parents and devices differ in nothing else.</summary>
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

    /// <summary>None while the one who would talk isn't known.</summary>
    public static ChatTalker? Of(ChatUser inUser, PlayerModels inModels) => inUser switch
    {
        ChatUser.Student when inModels.currentStudent is { } pupil => new(inModels, inUser, Text(pupil.id), ApiList.UserConversations(pupil.id)),
        ChatUser.Parent when inModels.parentUser is { } parent => new(inModels, inUser, Text(parent.id), ApiList.GetParentConversation()),
        ChatUser.Device => new(inModels, inUser, DeviceId(GameHost.Current.Settings), ApiList.GetDeviceConversation(DeviceId(GameHost.Current.Settings))),
        _ => null
    };

    /// <summary>Somebody has asked for help here before signing in.</summary>
    public static bool HasDeviceTalked => GameHost.Current.Settings.Has(DeviceKey);

    static string DeviceId(SettingsStore inSettings) => inSettings.GetOwnNumber(DeviceKey);

    /// <summary>The sender of the talk's own messages, as they are stored.</summary>
    public string Id { get; }
    public string Address { get; }
    string Token { get; }

    /// <summary>What is known of the talk. A pupil's comes with the pupil's record, and goes with it.</summary>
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

    /// <summary>Late answers must not land with somebody else.</summary>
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

    /// <summary>What the realtime endpoint lets this talker in with. A device is known there by its room, which its first history names.</summary>
    public (string id, string token)? Greeting
    {
        get
        {
            if (user != ChatUser.Device) return (Id, Token);
            return Conversation is { roomId: > 0 and var room } ? (Text(room), Text(room)) : null;
        }
    }

    /// <summary>Keeps what was written and hasn't arrived.</summary>
    public string UnsentKey => PlayerPrefKeys.UnsentMessages + Id;
    /// <summary>Keeps what stands in the field.</summary>
    public string BegunKey => PlayerPrefKeys.BegunMessage + Id;

    static string Text(int inNumber) => inNumber.ToString(CultureInfo.InvariantCulture);
}
