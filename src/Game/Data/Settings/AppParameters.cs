namespace Norvel.Data;

/// <summary>The kinds of callers whose debug lines are logged.</summary>
[Flags]
public enum DebugType { None = 0, Systems = 1, Panels = 2, Models = 4, Helpers = 8, Other = 16, All = 31 }

/// <summary>The program's own settings: the back-end's address, debugging, loading, and values for the game and the authoring tool.</summary>
public sealed class AppParameters
{
    public DebugType debuggingType;
    /// <summary>Logs more details, such as the contents of records.</summary>
    public bool enableDebug;
    /// <summary>Whether a chapter's voice clips are loaded as one batch instead of one by one.</summary>
    public bool useBatch = true;
    /// <summary>Whether a subject's chapters are requested group by group, all at the same time.</summary>
    public bool useParallel;
    public bool smartCache;
    public DataBaseParameters database = new();
    public EditorParameters editor = new();
    public PlayerParameters player = new();
}

public sealed class DataBaseParameters
{
    public List<BaseUrlItem> availableBaseUrls = [];
    /// <summary>The timeout in seconds.</summary>
    public int requestTimeOut = 30;
    /// <summary>Must stay 0: a repeated request could buy or send something twice.</summary>
    public int retries;
    public int retriesDelay = 1;
    public bool enableDebug;
    public bool enablePopup = true;
    public bool lockScreen = true;
    /// <summary>Used in place of <see cref="availableBaseUrls"/> if it isn't blank.</summary>
    public string _baseUrl = "";
    /// <summary>The address of the parents' pages, with its scheme. If it is blank, the back-end's own address is used.</summary>
    public string dashboardUrl = "";

    public string DashboardUrl => string.IsNullOrWhiteSpace(dashboardUrl) ? BaseUrl : dashboardUrl;

    public string BaseUrl
    {
        get
        {
            if (!string.IsNullOrWhiteSpace(_baseUrl)) return _baseUrl;
            if (availableBaseUrls.Count > 0) return availableBaseUrls.Find(static u => u.active)?.url ?? "";
            GameHost.Current.Log.Error("Available Base Urls can't be NULL or Empty");
            return "";
        }
    }
}

public sealed record BaseUrlItem(string name, string url, bool active);

public sealed class EditorParameters
{
    public string defaultExerciseName = "Exercise";
    /// <summary>Seconds that a panel takes to fade in or out.</summary>
    public float panelsFadeSpeed = 0.2f;
    public Picture? defaultChapterIcon;
    public FieldContainerParameters fieldsContainer = new();
}

public sealed class FieldContainerParameters
{
    /// <summary>Seconds that a field takes to appear.</summary>
    public float duration = 0.24f;
}

public sealed class PlayerParameters
{
    /// <summary>The names of the rewards' pictures in the picture library.</summary>
    public static readonly IReadOnlyDictionary<RewardTypes, string> RewardPictures = new Dictionary<RewardTypes, string>
    {
        [RewardTypes.Donuts] = "doughnut", [RewardTypes.Cakes] = "shortcake", [RewardTypes.Coins] = "coin"
    };

    Dictionary<RewardTypes, Picture>? rewardsMap;

    public ButtonParameters buttons = new();
    /// <summary>Shown in place of a missing icon.</summary>
    public Picture? notFoundIcon;
    public List<RewardIconsMap> rewards = [];

    public void TakePictures(PictureLibrary inPictures, Picture inNotFound)
    {
        notFoundIcon = inNotFound;
        foreach (var (type, name) in RewardPictures) rewards.Add(new RewardIconsMap(type, inPictures.Get(name)));
    }

    public IReadOnlyDictionary<RewardTypes, Picture> RewardsMap
    {
        get
        {
            if (rewardsMap != null) return rewardsMap;
            rewardsMap = [];
            foreach (var (type, icon) in rewards) rewardsMap.TryAdd(type, icon);
            return rewardsMap;
        }
    }
}

public sealed class ButtonParameters
{
    public EaseType ease = EaseType.SineEaseInOut;
    public float duration = 0.08f;
    public float animScale = 0.96f;
}

public sealed record RewardIconsMap(RewardTypes type, Picture icon);
