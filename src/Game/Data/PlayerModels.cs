namespace Norvel.Data;

/// <summary>The records of pupils and parents.</summary>
public sealed class PlayerModels : ModelHolder
{
    public readonly PlayerPrefKeys playerPrefKeys = new();

    public TumboModel? tumbo;
    public List<TumboItemCategoryModel> itemCategories = [];
    public List<TumboItemModel> tumboItems = [];
    public List<NotificationModel> notifications = [];
    public List<RewardCategoryModel> rewardCategories = [];
    /// <summary>The rewards that the pupil hasn't reached yet. <see cref="unclaimedRewards"/> always stays empty.</summary>
    public List<RewardModel> lockedRewards = [], unclaimedRewards = [];

    public readonly IconModelHolder rewardIconsHolder = new(Release);
    public readonly IconModelHolder avatarIconHolder = new(Release);
    public readonly IconModelHolder giftsIconsHolder = new(Release);

    public LevelModel? selectedLevel;
    public SubjectModel? selectedSubject;
    public ChapterTypeModel? selectedChapterGroup;
    public ChapterModel? selectedChapter;

    public UserModel? parentUser;
    public UserModel? currentStudent;
    /// <summary>The id of the current pupil, or 0 if there is none.</summary>
    public int PupilId => currentStudent?.id ?? 0;
    /// <summary>Null until the children are loaded.</summary>
    public List<UserModel>? parentChildren;
    public AchievementsModel? achievements;
    public Spending spending = new();
    public RewardCategoryModel? selectedRewardCategory;

    public RemoteConfigModel? remoteConfig;
    public List<Country> availableCountries = [];
    public List<LanguageModel> availableLanguages = [];
    public Country country = new();
    /// <summary>The program's texts in the chosen language.</summary>
    public LanguagesDataContainer? appLanguagesData;

    public CompetitionModel? currentCompetition, nextCompetition;
    public ConversationModel? parentConversation, deviceConversation;

    public List<IgnoredError> ignoredLogs = [];
    /// <summary>Errors, each with the user's last step, that still have to be sent.</summary>
    public List<LogsModel> logs = [];
    public List<Reports> reportsLogs = [];
    public readonly BackgroundLoaderModules loadedModules = new();

    public Dictionary<int, TumboItemModel> TumboItemsMap => AppModel.MapById(tumboItems);

    /// <summary>The language in which the hub's data were loaded, such as the names of the subjects.</summary>
    public string namesLanguage = "";

    /// <summary>The phone number that the signed-in parent's last confirmation code was sent to; empty if none was sent.</summary>
    public (string phone, int country) codeSentTo;

    /// <summary>Must be called before the parent's access token is stored.</summary>
    /// <param name="inHasCode">
    /// True when the parent was sent a code at the sign-in, because their phone number isn't confirmed. None is sent after too many codes.
    /// </param>
    public void SignIn(UserModel? inParent, bool inHasCode)
    {
        if (inParent != null) GameHost.Current.Settings.UnlockFamily(inParent, inIsNew: true);
        parentUser = inParent;
        if (availableCountries.Find(country => country.id == inParent?.countryId).countryCode is { Length: > 0 } code) GameHost.Current.Settings.Set(playerPrefKeys.lastCountryKey, code);
        codeSentTo = inHasCode ? (inParent?.phone ?? "", inParent?.countryId ?? 0) : default;
    }

    public void AssignDataContainer(LanguagesDataContainer data) => appLanguagesData = data;

    public void ClearUsers()
    {
        parentChildren = null;
        parentUser = null;
        parentConversation = deviceConversation = null;
    }

    /// <summary>Replaces the record of the pupil with the same id.</summary>
    public void UpdateUser(UserModel inUser)
    {
        var place = parentChildren?.FindIndex(pupil => pupil.id == inUser.id) ?? -1;
        if (place >= 0) parentChildren![place] = inUser;
    }

    public void ClearLevels() => levels.ForEach(level => level.Clear());

    public void ClearLogsError()
    {
        logs.Clear();
        ignoredLogs.Clear();
    }
}

/// <summary>Tells which optional data are loaded for the current pupil.</summary>
public sealed class BackgroundLoaderModules
{
    public bool isTumboShopLoaded;
    public bool isAvatarSelectorDataLoaded;
}
