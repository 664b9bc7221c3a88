namespace Norvel.Data;

public enum Gender { None = 0, Male = 1, Female = 2 }

/// <summary>The key for <see cref="FamilyRecords"/>.</summary>
public sealed class Seal
{
    public string key = "";
    /// <summary>The data of users up to this id may not be encrypted yet, because older programs didn't do that. They must not be deleted.</summary>
    public int oldUsers;
}

/// <summary>A parent, a pupil or a member of staff. Each of them uses only some of the fields.</summary>
public sealed class UserModel : AppModel
{
    public int id;
    public int role;
    public int levelId;
    public int avatarId;
    public int xp;
    public int coins;
    /// <summary>The id of the pet that the pupil has chosen; 0 for none.</summary>
    public int tumboId;
    public int parentId;
    public string firstName = "";
    public string lastName = "";
    public string fullName = "";
    public string username = "";
    public string school = "";
    public string phone = "";
    public string address = "";
    public string email = "";
    /// <summary>Always empty: a typed password is sent without being stored here.</summary>
    public string password = "";
    public int stateId;
    public string verifiedAt = "";
    public bool verified;
    public int gender;
    public string birthDate = "";
    /// <summary>Both are true when the pupil's level was chosen in the current school year. The next level isn't offered then.</summary>
    public bool isUpdated, levelUpdated;
    /// <summary>True when the parent must confirm the children's data before the list of children opens.</summary>
    public bool fixStudents;
    public LevelModel? level;
    public List<StudentCompetitionData> previousCompetitions = [];
    public StudentCompetitionData? currentCompetitionData;
    public int editedChapter;
    public int countryId;
    public string locale = "";
    public ConversationModel? conversationModels;
    public int relatedStudentId;
    /// <summary>Sent with the record of the parent or author who signs in. Null if the program has its own back-end.</summary>
    public Seal? seal;

    public UserModel() { }
    public UserModel(int inId) => id = inId;

    public UserModel(string inUsername, int inLevelId, int inParentId)
    {
        username = inUsername;
        levelId = inLevelId;
        parentId = inParentId;
    }

    /// <summary>Creates a copy for the account form, with the user's own data but without linked records such as the level.</summary>
    public UserModel(UserModel newUserModel)
    {
        id = newUserModel.id;
        role = newUserModel.role;
        levelId = newUserModel.levelId;
        avatarId = newUserModel.avatarId;
        xp = newUserModel.xp;
        coins = newUserModel.coins;
        tumboId = newUserModel.tumboId;
        parentId = newUserModel.parentId;
        firstName = newUserModel.firstName;
        lastName = newUserModel.lastName;
        fullName = newUserModel.fullName;
        username = newUserModel.username;
        school = newUserModel.school;
        phone = newUserModel.phone;
        address = newUserModel.address;
        email = newUserModel.email;
        password = newUserModel.password;
        stateId = newUserModel.stateId;
        verifiedAt = newUserModel.verifiedAt;
        verified = newUserModel.verified;
        gender = newUserModel.gender;
        countryId = newUserModel.countryId;
    }

    /// <summary>Returns a copy of all fields. A form changes those that it shows; the others are saved as they are.</summary>
    public UserModel Copy() => (UserModel)MemberwiseClone();

    public Gender Gender { get => (Gender)gender; set => gender = (int)value; }

    /// <summary>Takes over the stored values that pupils and parents can change about a pupil.</summary>
    public void Take(UserModel inStored)
    {
        fullName = inStored.fullName;
        school = inStored.school;
        gender = inStored.gender;
        birthDate = inStored.birthDate;
        avatarId = inStored.avatarId;
    }

    /// <summary>Whether a pupil's data are complete.</summary>
    public bool HasValidData => fullName != "" && gender != 0 && birthDate != "";

    /// <summary>Whether a parent's data are complete.</summary>
    public bool HasValidParentData => fullName != "" && gender != 0 && stateId != 0;

    public override string ToJson() => Json.WriteIndented(this);

    public override Form ToForm() => new()
    {
        { "id", id }, { "role", role }, { "levelId", levelId }, { "avatar", avatarId }, { "xp", xp }, { "coins", coins },
        { "tumboId", tumboId }, { "parentId", parentId }, { "gender", gender }, { "firstName", firstName }, { "lastName", lastName },
        { "fullName", fullName }, { "username", username }, { "school", school }, { "phone", phone }, { "address", address },
        { "email", email }, { "birthDate", birthDate }, { "password", password }, { "stateId", stateId }, { "verifiedAt", verifiedAt },
    };

    public Form ToSignupForm() => new()
    {
        { "fullName", fullName }, { "phone", phone }, { "address", address }, { "email", email },
        { "password", password }, { "stateId", stateId }, { "gender", gender },
    };

    public Form ToStudentForm() => new()
    {
        { "fullName", fullName }, { "levelId", levelId }, { "gender", gender },
        { "school", school }, { "birthDate", birthDate }, { "avatarId", avatarId },
    };

    public Form UpdateParentForm() => new()
    {
        { "fullName", fullName }, { "phone", phone }, { "email", email },
        { "address", address }, { "stateId", stateId }, { "gender", gender },
    };

    public override int GetId() => id;
    public override string GetUri(bool includeBase) => ApiList.User(includeBase);
}
