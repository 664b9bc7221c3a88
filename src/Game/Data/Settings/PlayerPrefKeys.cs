namespace Norvel.Data;

/// <summary>
/// Where the program keeps its settings on the device. What belongs to one pupil lies under keys that end in the pupil's
/// id; they are empty until a pupil is chosen.
/// </summary>
public sealed class PlayerPrefKeys
{
    public string accessToken = "accessToken";
    public string audioSettingsKey = "audioSettings";
    public string languageSettingsKey = "language";
    public string skipTextKey = "skipIntroText";
    public string introSeenKey = "introSeen";
    public string logsKey = "logs";
    public string lastStudentKey = "lastStudent";
    public string serverUnavailableKey = "serverUnavailable";

    /// <summary>What a pupil or a parent wrote to support and hasn't arrived, under their id.</summary>
    public const string UnsentMessages = "unsentMessages";
    /// <summary>What they haven't sent yet.</summary>
    public const string BegunMessage = "begunMessage";
    /// <summary>Messages that a pupil has seen and of which the back-end hasn't heard, under the pupil's id.</summary>
    public const string SeenMessages = "seenMessages";
    /// <summary>The ids of the pupils whose data are kept here, under their parent's id.</summary>
    public const string Pupils = "pupils";

    public string scoreKey = "", achievementsKey = "", tumboKey = "", wornKey = "", tutorialSkipKey = "", templateTutorialKey = "";
    public string tumboTutorialKey = "", tumboShopTutorialKey = "", tumboSelectorTutorialKey = "";

    /// <summary>Those of a pupil who may not be the one who plays.</summary>
    public static PlayerPrefKeys For(int inStudentId)
    {
        var keys = new PlayerPrefKeys();
        keys.SetKeys(inStudentId);
        return keys;
    }

    public void SetKeys(int inStudentId) => SetKeys(name => $"{name}{inStudentId}");
    public void ClearKeys() => SetKeys(_ => "");

    /// <summary>Everything that is kept for one pupil.</summary>
    public static List<string> Of(int inStudentId)
    {
        List<string> keys = [UnsentMessages + inStudentId, BegunMessage + inStudentId, SeenMessages + inStudentId, Pupils + inStudentId];
        new PlayerPrefKeys().SetKeys(name =>
        {
            keys.Add($"{name}{inStudentId}");
            return "";
        });
        return keys;
    }

    void SetKeys(Func<string, string> inKeyOf)
    {
        scoreKey = inKeyOf("score");
        achievementsKey = inKeyOf("achievements");
        tumboKey = inKeyOf("tumbo");
        wornKey = inKeyOf("worn");
        tutorialSkipKey = inKeyOf("tutorialSkip");
        templateTutorialKey = inKeyOf("templateTutorialSkip");
        tumboTutorialKey = inKeyOf("tumboTutorialKey");
        tumboShopTutorialKey = inKeyOf("tumboShopTutorialKey");
        tumboSelectorTutorialKey = inKeyOf("tumboSelectorTutorialKey");
    }
}
