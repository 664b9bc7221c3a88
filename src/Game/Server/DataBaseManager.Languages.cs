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
    /// <param name="inPatience">Seconds until the file must begin to arrive, for whoever can do without it.</param>
    public static void DownloadLanguage(string inAddress, string inSavePath, Action<string>? onFileDownloaded, Action<string>? onFailure, float inPatience = float.MaxValue)
    {
        if (Application.Instance.OrNull() is { } application) application.StartRoutine(Download(inAddress, inSavePath, onFileDownloaded, onFailure, inPatience));
    }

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
