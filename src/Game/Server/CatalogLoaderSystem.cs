using System.Collections;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Server;

/// <summary>
/// Keeps the catalogue of picture sheets and clips up to date for all scenes. A new catalogue replaces
/// the older one only after it could be read. When there is none at all, the user is asked to retry.
/// </summary>
public sealed class CatalogLoaderSystem : AppSystem
{
    /// <summary>Seconds after which a failed comparison with the back-end counts as slow. The next scenes then don't wait for another one.</summary>
    const float Patience = 5;
    /// <summary>Seconds until the catalogue is compared with the back-end's again.</summary>
    const float Interval = 600;

    bool isLoading, isSlow;
    double nextCheck;
    AddressableScenesList? group;

    /// <summary>The address to which <c>Android/</c> and the catalogue's name are added. Ends with a slash; empty for the catalogue on the back-end.</summary>
    public string baseUrl = "";
    public string catalogName = "catalog_ExternalRemoteCatalog";
    /// <summary>Loading scenes wait until this is true before they request pictures and clips.</summary>
    public bool catalogLoadedSuccessfully;

    /// <summary>Raised with the downloaded part of a new catalogue, 0 to 1, while scenes wait for it.</summary>
    public event Action<float>? OnProgress;
    /// <summary>Raised when no usable catalogue could be loaded. Without a listener, the download is retried.</summary>
    public event Action? OnFailed;

    string Address => (baseUrl.Length > 0 ? baseUrl : Application.Parameters.database.BaseUrl + "/resources/V13/prod/") + "Android/";
    string Folder => Path.Combine(Host.Options.DataFolder, catalogName + "_extracted");
    string CatalogPath => Path.Combine(Folder, catalogName + ".json");

    /// <summary>Loads the back-end's catalogue, unless that is being done already or was done a short time ago.</summary>
    /// <param name="inGroup">The screen or group of data that needs the catalogue. If loading fails, the user is told when that screen is waiting.</param>
    public void LoadCatalog(AddressableScenesList? inGroup = null)
    {
        group = inGroup;
        if (isLoading || catalogLoadedSuccessfully && Host.Clock.Seconds < nextCheck) return;
        isLoading = true;
        catalogLoadedSuccessfully &= isSlow;
        StartRoutine(CheckAndUpdateCatalog());
    }

    IEnumerator CheckAndUpdateCatalog()
    {
        var (remote, start) = (Host.Remote, Host.Clock.Seconds);
        remote.Address = Address;
        var hash = Host.Web.Download(Address + catalogName + ".hash");
        while (!hash.IsDone) yield return null;
        if (hash.Error != null) Host.Log.Error("Failed to download remote hash: " + hash.Error);
        if (remote.Hash == "" && File.Exists(CatalogPath)) yield return Run(() => remote.Load(CatalogPath), "Failed to load the catalogue: ");
        // The catalogue is new, or the copy on this device is missing, damaged or changed.
        if (remote.Hash == "" || hash.Error == null && hash.Text != remote.Hash) yield return DownloadAndExtractZip();
        isLoading = false;
        catalogLoadedSuccessfully = remote.Hash != "";
        // Without a connection, the stored catalogue may be an older one, so the next scene compares it again.
        var isCurrent = hash.Text == remote.Hash;
        if (isCurrent) nextCheck = Host.Clock.Seconds + Interval;
        isSlow = !isCurrent && Host.Clock.Seconds > start + Patience;
        if (catalogLoadedSuccessfully) yield break;
        if (OnFailed != null) OnFailed();
        else DataBaseManager.DownloadFailed(() => LoadCatalog(group), () => !catalogLoadedSuccessfully, group);
    }

    IEnumerator DownloadAndExtractZip()
    {
        var download = Host.Web.Download(Address + catalogName + ".zip");
        while (!download.IsDone)
        {
            if (!catalogLoadedSuccessfully) OnProgress?.Invoke(download.Fraction);
            yield return null;
        }
        if (download.Error != null) Host.Log.Error("Error downloading ZIP: " + download.Error);
        else yield return Run(() => Install(Archive.Read(download.Content, catalogName + ".json")), "Failed to extract ZIP: ");
    }

    void Install(byte[] inCatalogue)
    {
        Host.Remote.Load(inCatalogue);
        // The catalogue is in use now. If it can't be stored, the next start downloads it again.
        try
        {
            Directory.CreateDirectory(Folder);
            PrivateFile.Write(CatalogPath, inCatalogue);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { Host.Log.Error("Failed to store the catalogue: " + error.Message); }
    }

    IEnumerator Run(Action inWork, string inFailure)
    {
        var work = RemoteAssets.RunInBackground(Host, catalogName, () => Task.Run(() =>
        {
            inWork();
            return this;
        }));
        while (!work.IsDone) yield return null;
        if (work.Result!.Error is { } error) Host.Log.Error(inFailure + error.Message);
    }

    public override void ReleaseReferences()
    {
        OnProgress = null;
        OnFailed = null;
    }
}
