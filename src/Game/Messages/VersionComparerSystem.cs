using System.Globalization;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Messages;

/// <summary>Blocks versions of the program that are too old for the back-end, and announces each new version once.</summary>
public sealed class VersionComparerSystem : AppSystem
{
    /// <summary>The download page for new versions. A sample address until there is a store.</summary>
    public string androidURL = "https://example.org/lumora/download";

    /// <summary>The version of this program.</summary>
    public string currentVersion = DataBaseManager.Version;

    /// <summary>Checks the version each time the parent's home opens.</summary>
    public void SetData()
    {
        if (Application.GetPlayerModel()?.remoteConfig is not { versionParams: var versions }) return;
        if (IsOutDated(currentVersion, versions.minSupportedAndroidVersion))
        {
            OpenStorePage(versions.outDatedMessage, true);
            return;
        }
        var latest = versions.lastUploadedAndroidVersion;
        // The version is used as the name of a setting, so it must be valid.
        if (Parts(latest) == null) return;
        if (Host.Settings.Has(latest))
        {
            Log("VersionCheckKey exists! " + latest);
            return;
        }
        if (IsOutDated(currentVersion, latest)) OpenStorePage(WithVersion(versions.upgradableMessage, latest), false);
        Host.Settings.Set(latest, "0");
    }

    // Adds the version to the first line, which is the title.
    static string WithVersion(string inMessage, string inVersion)
    {
        var lines = inMessage.Split('\n', 2);
        lines[0] += $" ({inVersion})";
        return string.Join('\n', lines);
    }

    /// <summary>True if the first version is older. A shorter one with the same beginning counts as older. False if one of the two isn't a valid version.</summary>
    public static bool IsOutDated(string inVersion, string inOther)
    {
        if (Parts(inVersion) is not { } own || Parts(inOther) is not { } other) return false;
        for (var i = 0; i < Math.Min(own.Length, other.Length); i++)
            if (own[i] != other[i]) return own[i] < other[i];
        return own.Length < other.Length;
    }

    static int[]? Parts(string inVersion)
    {
        var texts = inVersion.Split('.');
        var numbers = new int[texts.Length];
        for (var i = 0; i < texts.Length; i++)
            if (!int.TryParse(texts[i], NumberStyles.None, CultureInfo.InvariantCulture, out numbers[i])) return null;
        return numbers;
    }

    void OpenStorePage(string inMessage, bool inIsOutdated)
    {
        if (androidURL.Length == 0)
        {
            Host.Log.Error("Store URL not available for the current platform.");
            return;
        }
        AddressableScenesSystem.OpenScene(AddressableScenesList.VersionComparer, () => Need<VersionComparerPanel>().OpenStorePanel(androidURL, inMessage, inIsOutdated));
    }

    public override void ReleaseReferences() { }
}
