/*
 * Wraps an AssetLoader so that a queue can run it and watch IsDone. The loader reports before
 * Instantiate returns, so the command normally finishes within Execute.
 */
namespace Norvel.App.Loading;

/// <summary>Creates one object from the asset catalogue, as a command of a loading queue.</summary>
public sealed class AssetCommand<T>(string reference, AddressableScenesList targetName) : ICommand where T : class
{
    public event Action<T>? OnComplete;
    public event Action<string>? OnError;

    public AddressableScenesList Target => targetName;
    public bool IsDone { get; private set; }

    public void Execute()
    {
        IsDone = false;
        var loader = new AssetLoader<T>();
        loader.OnComplete += loaded =>
        {
            // Set before the listeners run, so the command counts as done even if one of them
            // throws.
            IsDone = true;
            OnComplete?.Invoke(loaded);
        };
        loader.OnFailed += error =>
        {
            GameHost.Current.Log.Error($"Load Asset {reference} Failed ! => {error}");
            OnError?.Invoke(error);
            IsDone = true;
        };
        loader.Instantiate(reference, null);
    }

    /// <summary>
    /// Only detaches the listeners; a created object isn't destroyed, and IsDone keeps its value.
    /// </summary>
    public void Dispose()
    {
        OnComplete = null;
        OnError = null;
    }
}
