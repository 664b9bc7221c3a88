using System.Globalization;

namespace Norvel.Data;

/// <summary>
/// The keys of the program's settings on this device. Keys for one pupil's data end in the pupil's id, and are empty until a pupil is chosen.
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
    /// <summary>The code of the country whose phone number was last used to sign in.</summary>
    public string lastCountryKey = "lastCountry";
    public string serverUnavailableKey = "serverUnavailable";

    /// <summary>Messages to support that a pupil or parent has sent but that haven't arrived, under the user's id.</summary>
    public const string UnsentMessages = "unsentMessages";
    /// <summary>The message to support that a user has begun to write, under their id.</summary>
    public const string BegunMessage = "begunMessage";
    /// <summary>Messages that a pupil has seen without the back-end knowing it yet, under the pupil's id.</summary>
    public const string SeenMessages = "seenMessages";
    /// <summary>The ids of the pupils whose data are stored on this device, under their parent's id.</summary>
    public const string Pupils = "pupils";

    /// <summary>An author's changes of a chapter that the back-end may not have, under the author's id, a "-" and the chapter's id.</summary>
    public const string Unsaved = "Unsaved";
    /// <summary>The unsaved situation of a question, under the author's id, a "-" and the question's id.</summary>
    public const string SituationDraft = "SituationDraft";
    /// <summary>Texts of an author that can't be saved any more, under the author's id.</summary>
    public const string LostWords = "LostWords";
    /// <summary>The answer to a family that an author has begun to write, under the author's id, a "-" and the conversation's id.</summary>
    public const string BegunAnswer = "BegunAnswer";

    public string scoreKey = "", achievementsKey = "", tumboKey = "", wornKey = "", tutorialSkipKey = "", templateTutorialKey = "";
    public string tumboTutorialKey = "", tumboShopTutorialKey = "", tumboSelectorTutorialKey = "";

    /// <summary>Returns the keys for any pupil, who needn't be the one who plays.</summary>
    public static PlayerPrefKeys For(int inStudentId)
    {
        var keys = new PlayerPrefKeys();
        keys.SetKeys(inStudentId);
        return keys;
    }

    public void SetKeys(int inStudentId) => SetKeys(name => $"{name}{inStudentId}");
    public void ClearKeys() => SetKeys(_ => "");

    /// <summary>Returns all keys under which data of this pupil or parent are stored.</summary>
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

    /// <summary>Returns the id of the pupil, parent or author whose data are stored under this key; 0 if it is a setting of the program itself.</summary>
    public static int UserOf(string inKey)
    {
        var owner = inKey.Split('-')[0];
        var name = owner.AsSpan().TrimEnd("0123456789");
        return int.TryParse(owner.AsSpan(name.Length), NumberStyles.None, CultureInfo.InvariantCulture, out var id)
            && (name is Unsaved or SituationDraft or LostWords or BegunAnswer || Of(id).Contains(inKey)) ? id : 0;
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
