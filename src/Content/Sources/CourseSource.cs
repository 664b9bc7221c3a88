namespace Norvel.Content.Sources;

/// <summary>course.json: the school years, the subjects, and the groups for a subject's chapters.</summary>
sealed class CourseSource
{
    public List<YearSource> years = [];
    public List<SubjectSource> subjects = [];
    public List<GroupSource> groups = [];
    public List<TagSource> tags = [];
}

sealed class YearSource
{
    public int id;
    public string name = "";
    /// <summary>Only authors see this year.</summary>
    public bool workshop;
}

sealed class SubjectSource
{
    public int id;
    public string name = "", title = "", about = "", language = "", picture = "", reward = "cakes";
    public bool languageSubject;
    public List<string> years = [];
}

sealed class GroupSource
{
    public int id;
    public string name = "";
}

sealed class TagSource
{
    public int id;
    public string name = "", year = "", subject = "";
}

sealed class TextSource
{
    public string ar = "", fr = "", en = "";
    public int size;
}

/// <summary>program.json: the data besides the lessons that the back-end sends to every client.</summary>
sealed class ProgramSource
{
    public List<Country> countries = [];
    public List<Language> languages = [];
    public RemoteConfig remoteConfig = new();
    public List<IgnoredError> ignoredErrors = [];
    public List<Translation> translations = [];
}

sealed class TreasureSource
{
    public List<AvatarSource> avatars = [];
    public List<RewardCategory> rewardCategories = [];
    public List<PetItemCategory> petItemCategories = [];
    public List<Competition> competitions = [];
    /// <summary>The contest that is held again each year.</summary>
    public Competition? yearlyCompetition;
    public List<string> formerPrizes = [];
    public List<Notification> notifications = [];
}

sealed class AvatarSource
{
    public string picture = "";
    public int requirementType, requiredAmount;
}
