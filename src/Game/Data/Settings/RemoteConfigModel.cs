namespace Norvel.Data;

/// <summary>Settings that the back-end provides.</summary>
public sealed class RemoteConfigModel : AppModel
{
    public string phoneCustomerService = "";
    public string phoneSales = "";
    public string lumoraEmail = "";
    public string messengerUrl = "";
    public string facebookUrl = "";
    public string youtubeUrl = "";
    /// <summary>The school's part of the privacy policy, such as who is responsible.</summary>
    public string privacyText = "";
    /// <summary>Whether loaded chapters are repaired before they are played. The repairs are listed in <see cref="inGameParams"/>.</summary>
    public bool fixData;
    public bool btnNextYear;
    public string updateLevelMessage = "";
    public List<InGameParams> inGameParams = [];
    /// <summary>Seconds until another code can be requested.</summary>
    public int smsTimeDown;
    public string feedTumboMessage = "";
    public string interactTumboMessage = "";
    public string chatSupportTitle = "";
    public VersionParams versionParams = new();
    public bool reportFailedServer;

    public override string ToJson() => Json.Write(this);
    public override Form ToForm() => new()
    {
        { "CustomerService", phoneCustomerService }, { "SalesService", phoneSales }, { "lumoraMessengerUrl", messengerUrl },
        { "lumoraFbUrl", facebookUrl }, { "lumoraEmail", lumoraEmail }, { "youtubeTutorial", youtubeUrl }, { "fixData", fixData },
        { "updateLevelMessage", updateLevelMessage }, { "smsTimeDown", smsTimeDown }, { "feedTumboMessage", feedTumboMessage },
        { "interactTumboMessage", interactTumboMessage }, { "chatSupportTitle", chatSupportTitle },
    };
    public override int GetId() => 0;
    public override string GetUri(bool includeBase) => ApiList.RemoteConfig(includeBase);
}

/// <summary>Switches one kind of content repair on or off, for some kinds only for the listed templates.</summary>
public struct InGameParams
{
    public string key = "";
    public bool toFix;
    public List<int> ids = [];

    public InGameParams() { }
}

public struct VersionParams
{
    public string minSupportedIosVersion = "";
    public string minSupportedAndroidVersion = "";
    public string lastUploadedAndroidVersion = "";
    public string lastUploadedIosVersion = "";
    public string upgradableMessage = "";
    public string outDatedMessage = "";

    public VersionParams() { }
}
