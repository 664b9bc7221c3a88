using System.Collections;
using Norvel.App;

namespace Norvel.Server;

public static partial class DataBaseManager
{
    /// <summary>How much of a language file has arrived, 0 to 1.</summary>
    public static event Action<float> OnDownloadProgress
    {
        add => State.OnDownloadProgress += value;
        remove => State.OnDownloadProgress -= value;
    }

    /// <summary>Stores the reply byte for byte. It neither waits for connectivity nor locks input.</summary>
    public static void DownloadLanguage(string inAddress, string inSavePath, Action<string>? onFileDownloaded, Action<string>? onFailure)
    {
        if (Application.Instance.OrNull() is { } application) application.StartRoutine(Download(inAddress, inSavePath, onFileDownloaded, onFailure));
    }

    static IEnumerator Download(string inAddress, string inSavePath, Action<string>? onFileDownloaded, Action<string>? onFailure)
    {
        var download = Host.Web.Download(inAddress, inSavePath);
        try
        {
            while (!download.IsDone)
            {
                if (download.HasHeaders) State.OnDownloadProgress?.Invoke(download.Fraction);
                yield return null;
            }
            if (download.Error == null)
            {
                State.OnDownloadProgress?.Invoke(1);
                onFileDownloaded?.Invoke(inSavePath);
            }
            else
            {
                onFailure?.Invoke(download.Error);
                Host.Log.Error("Download failed: " + download.Error);
            }
        }
        finally { download.Stop(); }
    }
}
