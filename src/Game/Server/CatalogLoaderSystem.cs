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
    /// <summary>Seconds to wait for the hash of a newer catalogue while an older one is stored on this device.</summary>
    const float Patience = 5;
    /// <summary>Seconds until the catalogue is compared with the back-end's again.</summary>
    const float Interval = 600;

    bool isLoading;
    double nextCheck;
    AddressableScenesList? group;
    /// <summary>The back-end's hash, if it hadn't arrived when the last scene stopped waiting for it.</summary>
    WebDownload? late;

    /// <summary>The address to which <c>Android/</c> and the catalogue's name are added. Ends with a slash; empty for the catalogue on the back-end.</summary>
    public string baseUrl = "";
    public string catalogName = "catalog_ExternalRemoteCatalog";
    /// <summary>Loading scenes wait until this is true before they request pictures and clips.</summary>
    public bool catalogLoadedSuccessfully;

    /// <summary>Raised with the downloaded part of a new catalogue, 0 to 1.</summary>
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
        catalogLoadedSuccessfully = false;
        StartRoutine(CheckAndUpdateCatalog());
    }

    IEnumerator CheckAndUpdateCatalog()
    {
        var isLoaded = false;
        Host.Remote.Address = Address;
        var hash = late ?? Host.Web.Download(Address + catalogName + ".hash");
        // On a slow line, only one scene waits for the hash.
        var end = Host.Clock.Seconds + (late == null ? Patience : 0);
        while (!hash.IsDone && (Host.Clock.Seconds < end || !File.Exists(CatalogPath))) yield return null;
        late = hash.IsDone ? null : hash;
        if (hash.Error != null) Host.Log.Error("Failed to download remote hash: " + hash.Error);
        if (File.Exists(CatalogPath)) yield return Run(() => Host.Remote.LoadAsync(CatalogPath), "Failed to load the catalogue: ", () => isLoaded = true);
        var isCurrent = isLoaded && late == null && hash.Text == Host.Remote.Hash;
        // The catalogue is new, or the copy on this device is missing, damaged or changed.
        if (!isLoaded || late == null && hash.Error == null && !isCurrent) yield return DownloadAndExtractZip(() => isLoaded = isCurrent = true);
        isLoading = false;
        catalogLoadedSuccessfully = isLoaded;
        // Without a connection, the stored catalogue may be an older one, so the next scene compares it again.
        if (isCurrent) nextCheck = Host.Clock.Seconds + Interval;
        if (isLoaded) yield break;
        if (OnFailed != null) OnFailed();
        else DataBaseManager.DownloadFailed(() => LoadCatalog(group), () => !catalogLoadedSuccessfully, group);
    }

    IEnumerator DownloadAndExtractZip(Action inDone)
    {
        // A new name, because other users of a shared computer could put a folder with a known name in the way.
        var archive = Path.Combine(Path.GetTempPath(), $"{catalogName}-{Guid.NewGuid():N}.zip");
        var download = Host.Web.Download(Address + catalogName + ".zip", archive);
        while (!download.IsDone)
        {
            OnProgress?.Invoke(download.Fraction);
            yield return null;
        }
        if (download.Error != null) Host.Log.Error("Error downloading ZIP: " + download.Error);
        else yield return Run(() => Install(archive), "Failed to extract ZIP: ", inDone);
    }

    async Task Install(string inArchive)
    {
        var trial = inArchive + ".trial";
        try
        {
            await Task.Run(() => Archive.Extract(inArchive, trial));
            await Host.Remote.LoadAsync(Path.Combine(trial, catalogName + ".json"));
            // The catalogue is in use now. If it can't be stored, the next start downloads it again.
            try { await Task.Run(() => Archive.Extract(inArchive, Folder)); }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { Host.Log.Error("Failed to store the catalogue: " + error.Message); }
        }
        finally
        {
            File.Delete(inArchive);
            if (Directory.Exists(trial)) Directory.Delete(trial, recursive: true);
        }
    }

    IEnumerator Run(Func<Task> inWork, string inFailure, Action inDone)
    {
        var work = RemoteAssets.RunInBackground(Host, catalogName, async () =>
        {
            await inWork();
            return this;
        });
        while (!work.IsDone) yield return null;
        if (work.Result!.Error is { } error) Host.Log.Error(inFailure + error.Message);
        else inDone();
    }

    public override void ReleaseReferences()
    {
        OnProgress = null;
        OnFailed = null;
    }
}
