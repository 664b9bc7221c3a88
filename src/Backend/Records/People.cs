using System.Text.Json.Serialization;

namespace Norvel.Backend.Records;

static class Role
{
    public const int Parent = 1, Pupil = 2, Staff = 3, Support = 4;
}

sealed class User
{
    public int id;
    public int role;
    public string fullName = "", firstName = "", lastName = "", username = "";
    public string phone = "", email = "", address = "";
    /// <summary>The phone in international form; see <see cref="Phone"/>.</summary>
    [JsonIgnore] public string fullPhone = "";
    public int stateId, countryId;
    public bool verified;
    public string verifiedAt = "";
    public bool fixStudents;
    public int gender;
    public string birthDate = "", school = "";
    public int parentId, levelId;
    public Level? level;
    public int avatarId, tumboId;
    /// <summary>When the level was last chosen. The two flags below follow from it: they are true until the school year ends.</summary>
    [JsonIgnore] public string yearChosenAt = "";
    public bool isUpdated, levelUpdated;
    public Conversation? conversationModels;
    public int relatedStudentId, xp, coins, editedChapter;
    public string locale = "";
    /// <summary>Only a common back-end sends it, and only with the record of the parent or author who signs in or is signed in.</summary>
    public Seal? seal;
}

/// <summary>The key with which devices encrypt what they have stored for a family or an author, while that user is signed out.</summary>
sealed class Seal
{
    public string key = "";
    /// <summary>Devices may store unencrypted data of users up to this id, because older programs didn't encrypt them.</summary>
    public int oldUsers;
}

sealed class Token
{
    public string type = "Bearer", token = "";
}

sealed class LoginResult
{
    public int status = 200;
    public Token? token;
    public User? parent;
    public string accessCode = "";
    public int resendSmsCount;
    /// <summary>True when the parent has been sent a code to confirm the phone.</summary>
    public bool codeSent;
}

sealed class Registration
{
    public User? parent, student;
    public Token? token;
}

sealed class PhoneCheck
{
    /// <summary>The phone as the account stores it; empty when there is no account.</summary>
    public string phone = "";
    /// <summary>The country of the account's phone.</summary>
    public int countryId;
    public string accessCode = "";
    public int resendSmsCount;
}

/// <summary>The response to a change of the parent's settings.</summary>
sealed class SettingsResult
{
    public const int InvalidPhone = 1001, UsedPhone = 1002;
    public int errorCode;
    public bool updatePhone;
}
