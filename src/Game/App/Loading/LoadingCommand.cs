using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>
/// Fetches one record, or one list of records, and hands it to its callback. As long as it doesn't come, whoever waits for it is
/// asked to try again; behind an open screen that happens in silence.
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

    /// <param name="inUri">Asked for once it is this command's turn: what came before may have changed it.</param>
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

    /// <summary>Nothing is missing without it, or the screen says so itself: a failure counts as done.</summary>
    public LoadingCommand<T> Optional()
    {
        isOptional = true;
        return this;
    }

    /// <summary>It doesn't wait for the main commands of its list.</summary>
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
        request.sort = RequestSort.Ahead;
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
        }, Fail, skipLock);
    }

    /// <summary>The newer endpoints send an envelope, the older ones the bare record. Nothing is read when nobody listens any more.</summary>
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

    /// <param name="inIsSamePerson">Nobody has signed out or in since.</param>
    void Failed(string inMessage, bool inIsSamePerson)
    {
        OnError?.Invoke(inMessage);
        // Nobody gets any further without signing in again.
        if (inIsSamePerson && DataBaseManager.EndsSession(inMessage)) return;
        // Behind an open screen nobody learns that something doesn't exist any more: another try would bring nothing.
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
