using System.Collections;
using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>
/// Fetches one record, or one list of records, and hands it to its callback. A failure is logged and counts as done, unless the
/// record is <see cref="Needed"/>.
/// </summary>
public sealed class LoadingCommand<T> : ICommand where T : notnull
{
    readonly string uri;
    readonly bool isCollection, skipLock;
    Form queryParams = [];
    bool isNeeded;

    public event Action<T?>? OnComplete;
    public event Action<List<T>?>? OnCompleteList;
    public event Action<string>? OnError;

    LoadingCommand(string inUri, AddressableScenesList inTarget, bool inCollection, bool inSkipLock) =>
        (uri, Target, isCollection, skipLock) = (inUri, inTarget, inCollection, inSkipLock);

    public LoadingCommand(string inUri, Action<T?> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true)
        : this(inUri, inTarget, false, inSkipLock) => OnComplete = inCallback;

    public LoadingCommand(string inUri, Action<List<T>?> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true)
        : this(inUri, inTarget, true, inSkipLock) => OnCompleteList = inCallback;

    public AddressableScenesList Target { get; }
    public bool IsDone { get; private set; }

    public LoadingCommand<T> AddParams(Form inParams)
    {
        queryParams = inParams;
        return this;
    }

    /// <summary>The screen can't do without it: the user is asked to try again, for as long as it doesn't come.</summary>
    public LoadingCommand<T> Needed()
    {
        isNeeded = true;
        return this;
    }

    public void Execute()
    {
        IsDone = false;
        GameHost.Current.Log.Info("Command Uri : " + uri);
        var request = DataBaseManager.CreateGetRequest(uri);
        request.queryParams = queryParams;
        request.isBackground = true;
        var token = DataBaseManager.GetToken();
        DataBaseManager.SendRequest(request, Completed, message => Failed(message, token == DataBaseManager.GetToken()), skipLock);
    }

    void Completed(string inJson)
    {
        // Nothing is read when nobody listens any more.
        if (inJson.Length == 0) GameHost.Current.Log.Info("//. JSON Result is Null/Empty");
        else if (isCollection) Deliver(inJson, Json.ReadList<T>, OnCompleteList);
        else Deliver(inJson, Json.Read<T>, OnComplete);
        IsDone = true;
    }

    /// <summary>The newer endpoints send an envelope, the older ones the bare record.</summary>
    static void Deliver<TResult>(string inJson, Func<string, TResult> inRead, Action<TResult?>? inCallback)
    {
        if (inCallback == null) return;
        var result = inJson.Contains("\"isV3\"", StringComparison.Ordinal) && DataBaseManager.IsNewResponseFormat<TResult>(inJson) is (true, { } envelope)
            ? envelope.data : inRead(inJson);
        if (result is null or ICollection { Count: 0 }) GameHost.Current.Log.Info("//.  Result is Null/Empty");
        inCallback(result);
    }

    /// <param name="inIsSamePerson">Nobody has signed out or in since.</param>
    void Failed(string inMessage, bool inIsSamePerson)
    {
        GameHost.Current.Log.Error("Loading " + uri + " Failed ! => " + inMessage);
        OnError?.Invoke(inMessage);
        // Nobody gets any further without signing in again.
        if (inIsSamePerson && DataBaseManager.EndsSession(inMessage)) return;
        if (isNeeded) DataBaseManager.DownloadFailed(TryAgain);
        else IsDone = true;
    }

    void TryAgain()
    {
        // Whoever waited for it may have gone.
        if (isNeeded) Execute();
    }

    public void Dispose()
    {
        isNeeded = false;
        OnComplete = null;
        OnCompleteList = null;
        OnError = null;
    }
}
