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
    /// <summary>See <see cref="Phone"/>.</summary>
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
    /// <summary>When the level was chosen last. The two flags below follow from it: they hold for one school year.</summary>
    [JsonIgnore] public string yearChosenAt = "";
    public bool isUpdated, levelUpdated;
    public Conversation? conversationModels;
    public int relatedStudentId, xp, coins, editedChapter;
    public string locale = "";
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
    /// <summary>A code to confirm the phone is with the parent, or on its way there.</summary>
    public bool codeSent;
}

sealed class Registration
{
    public User? parent, student;
    public Token? token;
}

sealed class PhoneCheck
{
    /// <summary>As the account has it; empty when there is none.</summary>
    public string phone = "";
    /// <summary>Where the account is.</summary>
    public int countryId;
    public string accessCode = "";
    public int resendSmsCount;
}

/// <summary>The answer to a change of the parent's settings.</summary>
sealed class SettingsResult
{
    public const int InvalidPhone = 1001, UsedPhone = 1002;
    public int errorCode;
    public bool updatePhone;
}
