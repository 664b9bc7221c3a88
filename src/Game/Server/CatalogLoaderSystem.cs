using System.Collections;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Engine;
using Norvel.Shell;

namespace Norvel.Server;

/// <summary>
/// Keeps the catalogue of picture sheets and clips up to date. A new one takes the older one's place only when it has
/// proved readable; without any the user is asked to try again.
/// </summary>
public sealed class CatalogLoaderSystem : AppSystem
{
    /// <summary>Where the catalogue lies, with a slash at the end; empty: on the back-end.</summary>
    public string baseUrl = "";
    public string catalogName = "catalog_ExternalRemoteCatalog";
    /// <summary>Loading scenes wait for this before they ask for pictures and clips.</summary>
    public bool catalogLoadedSuccessfully;

    string Address => (baseUrl.Length > 0 ? baseUrl : Application.Parameters.database.BaseUrl + "/resources/V13/prod/") + "Android/";
    string Folder => Path.Combine(Host.Options.DataFolder, catalogName + "_extracted");
    string HashPath => Path.Combine(Folder, catalogName + ".hash");
    string CatalogPath => Path.Combine(Folder, catalogName + ".json");

    public void LoadCatalog() => StartRoutine(CheckAndUpdateCatalog());

    IEnumerator CheckAndUpdateCatalog()
    {
        Host.Remote.Address = Address;
        var hash = Host.Web.Download(Address + catalogName + ".hash");
        while (!hash.IsDone) yield return null;
        if (hash.Error != null) Host.Log.Error("Failed to download remote hash: " + hash.Error);
        var isCurrent = File.Exists(CatalogPath) && (hash.Error != null || hash.Text == ReadHash());
        if (!isCurrent)
        {
            yield return DownloadAndExtractZip(hash.Text);
            if (catalogLoadedSuccessfully) yield break;
        }
        if (File.Exists(CatalogPath))
        {
            yield return Wait(() => Host.Remote.LoadAsync(CatalogPath), "The catalogue can't be read: ");
            if (catalogLoadedSuccessfully) yield break;
            // It was damaged on the device.
            if (isCurrent) yield return DownloadAndExtractZip(hash.Text);
        }
        if (!catalogLoadedSuccessfully) GetSystem<PlayerPopUpsSystem>()?.QuickError(UiText("DownloadFailedText"), LoadCatalog);
    }

    string ReadHash() => File.Exists(HashPath) ? File.ReadAllText(HashPath) : "";

    IEnumerator DownloadAndExtractZip(string inHash)
    {
        var archive = Path.Combine(Host.Options.DataFolder, catalogName + ".zip");
        var download = Host.Web.Download(Address + catalogName + ".zip", archive);
        while (!download.IsDone)
        {
            UpdateProgression(download.Fraction);
            yield return null;
        }
        if (download.Error != null)
        {
            Host.Log.Error("Error downloading ZIP: " + download.Error);
            yield break;
        }
        yield return Wait(() => Install(archive, inHash), "Failed to extract ZIP: ");
    }

    async Task Install(string inArchive, string inHash)
    {
        var trial = Folder + ".trial";
        try
        {
            await Task.Run(() => Archive.Extract(inArchive, trial));
            await Host.Remote.LoadAsync(Path.Combine(trial, catalogName + ".json"));
            await Task.Run(() => Archive.Extract(inArchive, Folder));
            // Last: until then the next start tries again.
            await File.WriteAllTextAsync(HashPath, inHash);
        }
        finally
        {
            File.Delete(inArchive);
            if (Directory.Exists(trial)) Directory.Delete(trial, recursive: true);
        }
    }

    IEnumerator Wait(Func<Task> inWork, string inFailure)
    {
        var work = RemoteAssets.Follow(Host, catalogName, async () => { await inWork(); return this; });
        while (!work.IsDone) yield return null;
        if (work.Result!.Error is { } error) Host.Log.Error(inFailure + error.Message);
        else catalogLoadedSuccessfully = true;
    }

    void UpdateProgression(float progress) { }

    public override void ReleaseReferences() { }
}
