using System.Collections;
using Norvel.App;

namespace Norvel.Server;

public static partial class DataBaseManager
{
    /// <summary>Raised with the downloaded part of a language file, 0 to 1.</summary>
    public static event Action<float> OnDownloadProgress
    {
        add => State.OnDownloadProgress += value;
        remove => State.OnDownloadProgress -= value;
    }

    /// <summary>Downloads a language file and stores it byte for byte. The download neither waits for the connection nor locks input.</summary>
    /// <param name="inPatience">Seconds until the first byte must arrive, for callers that can do without the file.</param>
    /// <returns>The routine that downloads the file. Stopping it cancels the download, and neither callback runs.</returns>
    public static Routine? DownloadLanguage(string inAddress, string inSavePath, Action<string>? onFileDownloaded, Action<string>? onFailure, float inPatience = float.MaxValue) =>
        Application.Instance.OrNull()?.StartRoutine(Download(inAddress, inSavePath, onFileDownloaded, onFailure, inPatience));

    static IEnumerator Download(string inAddress, string inSavePath, Action<string>? onFileDownloaded, Action<string>? onFailure, float inPatience)
    {
        var download = Host.Web.Download(inAddress, inSavePath);
        var end = Host.Clock.Seconds + inPatience;
        try
        {
            while (!download.IsDone)
            {
                if (download.HasHeaders) State.OnDownloadProgress?.Invoke(download.Fraction);
                else if (Host.Clock.Seconds > end) download.Stop();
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
