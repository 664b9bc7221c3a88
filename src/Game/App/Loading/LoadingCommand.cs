using Norvel.Data;
using Norvel.Engine;
using Norvel.Server;

namespace Norvel.App.Loading;

/// <summary>Fetches one record, or one list of records, and hands it to its callback. A failure is logged and counts as done.</summary>
public sealed class LoadingCommand<T> : ICommand where T : notnull
{
    readonly string uri;
    readonly bool isCollection, skipLock, isGeneric;
    Form queryParams = [];

    public event Action<T?>? OnComplete;
    public event Action<List<T>?>? OnCompleteList;
    public event Action<string>? OnError;

    LoadingCommand(string inUri, AddressableScenesList inTarget, bool inCollection, bool inSkipLock, bool inGeneric) =>
        (uri, Target, isCollection, skipLock, isGeneric) = (inUri, inTarget, inCollection, inSkipLock, inGeneric);

    /// <param name="inGeneric">The reply comes in the envelope of the newer endpoints.</param>
    public LoadingCommand(string inUri, Action<T?> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true, bool inGeneric = true)
        : this(inUri, inTarget, false, inSkipLock, inGeneric) => OnComplete = inCallback;

    public LoadingCommand(string inUri, Action<List<T>?> inCallback, AddressableScenesList inTarget = default, bool inSkipLock = true, bool inGeneric = true)
        : this(inUri, inTarget, true, inSkipLock, inGeneric) => OnCompleteList = inCallback;

    public AddressableScenesList Target { get; }
    public bool IsDone { get; private set; }

    public LoadingCommand<T> AddParams(Form inParams)
    {
        queryParams = inParams;
        return this;
    }

    public void Execute()
    {
        IsDone = false;
        GameHost.Current.Log.Info("Command Uri : " + uri);
        var request = DataBaseManager.CreateGetRequest(uri);
        request.queryParams = queryParams;
        request.isBackground = true;
        if (!isGeneric) DataBaseManager.SendRequest(request, Completed, Failed, skipLock);
        else if (isCollection) DataBaseManager.SendRequestGeneric<List<T>>(request, reply => Deliver(reply.data), (message, _) => Failed(message), skipLock);
        else DataBaseManager.SendRequestGeneric<T>(request, reply => Deliver(reply.data), (message, _) => Failed(message), skipLock);
    }

    void Completed(string inJson)
    {
        // Nothing is read when nobody listens any more.
        if (string.IsNullOrEmpty(inJson)) GameHost.Current.Log.Info("//. JSON Result is Null/Empty");
        else if (isCollection && OnCompleteList != null) OnCompleteList(Json.ReadList<T>(inJson));
        else if (!isCollection && OnComplete != null) OnComplete(Json.Read<T>(inJson));
        IsDone = true;
    }

    void Deliver(T? inRecord)
    {
        if (inRecord is null) GameHost.Current.Log.Info("//.  Result is Null/Empty");
        OnComplete?.Invoke(inRecord);
        IsDone = true;
    }

    void Deliver(List<T>? inRecords)
    {
        if (inRecords is null or []) GameHost.Current.Log.Info("//.  Result is Null/Empty");
        OnCompleteList?.Invoke(inRecords);
        IsDone = true;
    }

    void Failed(string inMessage)
    {
        GameHost.Current.Log.Error("Loading " + uri + " Failed ! => " + inMessage);
        OnError?.Invoke(inMessage);
        IsDone = true;
    }

    public void Dispose()
    {
        OnComplete = null;
        OnCompleteList = null;
        OnError = null;
    }
}
