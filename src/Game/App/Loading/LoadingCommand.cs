using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>
/// Loads one record, or one list of records, and passes it to its callback. After a failure, the command
/// is retried later. If the user is waiting for the data, a message offers to retry at once.
/// </summary>
public sealed class LoadingCommand<T> : ICommand where T : notnull
{
    readonly Func<string> address;
    readonly bool isCollection, skipLock;
    Form queryParams = [];
    bool isOptional;

    public event Action<T>? OnComplete;
    public event Action<List<T>>? OnCompleteList;
    public event Action<string>? OnError;

    LoadingCommand(Func<string> inUri, AddressableScenesList inTarget, bool inCollection, bool inSkipLock) =>
        (address, Target, isCollection, skipLock) = (inUri, inTarget, inCollection, inSkipLock);

    public LoadingCommand(string inUri, Action<T> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true)
        : this(() => inUri, inCallback, inTarget, inSkipLock) { }

    /// <param name="inUri">Called when the command starts, because earlier commands may change the address.</param>
    public LoadingCommand(Func<string> inUri, Action<T> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true)
        : this(inUri, inTarget, false, inSkipLock) => OnComplete = inCallback;

    public LoadingCommand(string inUri, Action<List<T>> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true)
        : this(() => inUri, inTarget, true, inSkipLock) => OnCompleteList = inCallback;

    public AddressableScenesList Target { get; }
    public bool IsDone { get; private set; }
    public bool StartsAtOnce { get; private set; }
    bool IsMissed => !IsDone && (OnComplete != null || OnCompleteList != null);

    public LoadingCommand<T> AddParams(Form inParams)
    {
        queryParams = inParams;
        return this;
    }

    /// <summary>A failure counts as done: no screen needs these data, or the screen reports their absence itself.</summary>
    public LoadingCommand<T> Optional()
    {
        isOptional = true;
        return this;
    }

    /// <summary>Lets the command start without waiting for the main commands of its list.</summary>
    public LoadingCommand<T> AtOnce()
    {
        StartsAtOnce = true;
        return this;
    }

    public void Execute()
    {
        IsDone = false;
        var uri = address();
        GameHost.Current.Log.Info("Command Uri : " + uri);
        var request = DataBaseManager.CreateGetRequest(uri);
        request.queryParams = queryParams;
        request.sort = skipLock ? RequestSort.Ahead : RequestSort.Awaited;
        request.group = Target;
        request.isWanted = () => IsMissed;
        var token = DataBaseManager.GetToken();
        void Fail(string inMessage)
        {
            GameHost.Current.Log.Error("Loading " + uri + " Failed ! => " + inMessage);
            Failed(inMessage, token == DataBaseManager.GetToken());
        }
        DataBaseManager.SendRequest(request, reply =>
        {
            if (isCollection ? Deliver(reply, Json.ReadList<T>, OnCompleteList) : Deliver(reply, Json.Read<T>, OnComplete)) IsDone = true;
            else Fail("The answer is empty");
        }, Fail);
    }

    /// <summary>
    /// Passes the record in the response to the callback. The newer endpoints send it in an envelope,
    /// the older ones without. If there is no callback any more, the response isn't read.
    /// </summary>
    static bool Deliver<TResult>(string inJson, Func<string, TResult> inRead, Action<TResult>? inCallback)
    {
        if (inCallback == null) return true;
        if (inJson.Length == 0) return false;
        var result = inJson.Contains("\"isV3\"", StringComparison.Ordinal) && DataBaseManager.IsNewResponseFormat<TResult>(inJson) is (true, { } envelope)
            ? envelope.data : inRead(inJson);
        if (result is null) return false;
        inCallback(result);
        return true;
    }

    /// <param name="inIsSamePerson">True when the same user is still signed in.</param>
    void Failed(string inMessage, bool inIsSamePerson)
    {
        OnError?.Invoke(inMessage);
        // The session has ended: a retry can only help after a new sign-in.
        if (inIsSamePerson && DataBaseManager.EndsSession(inMessage)) return;
        // In the background, a record that no longer exists counts as done: a retry would not help, and the next scene doesn't wait for it.
        if (isOptional || Application.GetSystem<AsyncBackgroundLoader>() is { IsInBackground: true } && DataBaseManager.GetStatusCode(inMessage) == "404") IsDone = true;
        else DataBaseManager.DownloadFailed(Execute, () => IsMissed, Target);
    }

    public void Dispose()
    {
        isOptional = true;
        OnComplete = null;
        OnCompleteList = null;
        OnError = null;
    }
}
