/*
 * Holds the settings that program.json passes on to clients as remoteConfig, with a default for
 * each, so that a setting left out of the file still has a value. ProgramSource creates one even
 * if the whole block is absent.
 */
namespace Norvel.Content.Sources;

sealed class RemoteConfig
{
    public string phoneSales = "", phoneCustomerService = "", lumoraEmail = "", messengerUrl = "", facebookUrl = "", youtubeUrl = "";
    public bool fixData = true;
    public List<InGameParam> inGameParams = [];
    public bool btnNextYear;
    public string updateLevelMessage = "", feedTumboMessage = "", interactTumboMessage = "", chatSupportTitle = "";
    public int smsTimeDown = 50;
    public VersionParams versionParams = new();
    public bool reportFailedServer = true;
}

sealed class InGameParam
{
    public string key = "";
    public bool toFix;
    public List<int> ids = [];
}

sealed class VersionParams
{
    /// <summary>
    /// Versions are text: compared as such, "1.10.0" would come before "1.9.0", so compare them
    /// number by number.
    /// </summary>
    public string minSupportedIosVersion = "1.0.0", minSupportedAndroidVersion = "1.0.0";
    public string lastUploadedAndroidVersion = "1.0.0", lastUploadedIosVersion = "1.0.0";
    public string outDatedMessage = "", upgradableMessage = "";
}
