using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Server;

/// <summary>The one gateway to the back-end. By default, an awaited request locks the screen until its response arrives. Callbacks run on the main thread.</summary>
public static partial class DataBaseManager
{
    /// <summary>The failure text of a request that was cancelled because the user or the program no longer waits for its response.</summary>
    public const string GivenUp = "Nobody waits for the answer any more";

    /// <summary>The key of the secret number by which a common back-end recognises this device.</summary>
    const string DeviceKey = "signInDevice";

    static ServerState State => ServerState.Current;
    static GameHost Host => GameHost.Current;

    public static bool IsInitialized => State.IsInitialized;

    /// <summary>Reads the settings again at every scene start. The access token stays.</summary>
    public static void Initialize(Application inApplication)
    {
        var state = State;
        state.Settings = inApplication.parameters.database;
        state.Version = typeof(DataBaseManager).Assembly.GetName().Version?.ToString(3) ?? "1.0.0";
        state.IsInitialized = true;
        // With the token, a common back-end knows who downloads: otherwise strangers at the same network address could end the download.
        Host.Web.Authorize = address => state.Token is { } token && IsBackEnd(state, address) ? $"{token.type} {token.token}" : null;
        if (inApplication.section == AppSection.Player && Application.GetPlayerModel() is { } store)
            state.Language = Host.Settings.Get(store.playerPrefKeys.languageSettingsKey);
    }

    public static void SetToken(string inToken, string inType) => State.Token = new AccessToken { token = inToken, type = inType };
    public static void SetToken(AccessToken inToken) => SetToken(inToken.token, inToken.type);
    /// <summary>The version of this program.</summary>
    public static string Version => State.Version;
    public static string? GetToken() => State.Token?.token;
    /// <summary>Returns a function that is true until the user signs out. A newer token of the same family doesn't change that.</summary>
    public static Func<bool> IsSamePerson()
    {
        var (state, person) = (State, State.Person);
        return () => state.Person == person;
    }
    public static void SetLanguage(string? inCode) => State.Language = inCode ?? "";
    internal static string Language => State.Language;

    /// <summary>The back-end's time, in UTC. It decides when an exercise can earn stars again, even if this device's clock is wrong.</summary>
    public static DateTime Now => Host.Clock.Now.ToUniversalTime() + State.ClockLead;
    internal static void SetClock(DateTimeOffset? inNow) => State.ClockLead = inNow - Host.Clock.Now.ToUniversalTime() ?? State.ClockLead;

    public static void RemoveToken()
    {
        Host.Log.Info("//. Remove Token!!");
        State.Token = null;
        State.Person++;
        // Changes and refused requests of the user who has signed out are no longer needed.
        State.Changes.Clear();
        State.Unauthorized.Clear();
        State.Refused.RemoveAll(static request => request.IsPersonal);
    }

    public static RestRequest CreateGetRequest(string? inAddress) => Create("GET", inAddress, "application/json");
    public static RestRequest CreatePostRequest(string inAddress) => Create("POST", inAddress);
    public static RestRequest CreatePutRequest(string inAddress) => Create("PUT", inAddress);
    public static RestRequest CreateDeleteRequest(string inAddress) => Create("DELETE", inAddress);

    static RestRequest Create(string inMethod, string? inAddress, string inContentType = "application/x-www-form-urlencoded")
    {
        var state = State;
        var request = new RestRequest
        {
            method = inMethod,
            uri = inAddress ?? "",
            contentType = inContentType,
            timeout = state.Settings.requestTimeOut,
            retries = state.Settings.retries,
            retryDelay = state.Settings.retriesDelay
        };
        if (state.Token is { } token)
        {
            // Records may name any address, but only the back-end may get the token.
            if (IsBackEnd(state, request.uri)) request.headers.Add("Authorization", token.type + " " + token.token);
            request.headers.Add("X-APP-VERSION", state.Version + " ");
        }
        request.headers.Add("Lumora-locale", state.Language + " ");
        request.headers.Add("Lumora-platform", Platform);
        request.headers.Add("Accept", "application/json");
        // The program's own back-end doesn't need the number, and reading it would delay the start.
        if (request.uri.StartsWith("https:", StringComparison.OrdinalIgnoreCase) && IsBackEnd(state, request.uri)) request.headers.Add("Lumora-device", Host.Settings.GetOwnNumber(DeviceKey));
        return request;
    }

    static bool IsBackEnd(ServerState inState, string inAddress) =>
        Uri.TryCreate(inState.Settings.BaseUrl, UriKind.Absolute, out var own) && Uri.TryCreate(inAddress, UriKind.Absolute, out var asked)
        && Uri.Compare(own, asked, UriComponents.SchemeAndServer, UriFormat.Unescaped, StringComparison.OrdinalIgnoreCase) == 0;

    static string Platform => RuntimeInformation.IsOSPlatform(OSPlatform.Windows) ? "Windows" : RuntimeInformation.IsOSPlatform(OSPlatform.OSX) ? "macOS" : "Linux";

    /// <summary>
    /// Sends a request and passes on the response as text. When an overloaded server
    /// refuses a family's request, the caller is notified only after the user has decided about a retry.
    /// </summary>
    /// <param name="skipLock">True if the user needn't wait for the response. Only needed for <see cref="RequestSort.Awaited"/>.</param>
    public static void SendRequest(RestRequest inRequest, Action<string>? inSuccess, Action<string>? inError, bool skipLock = false) =>
        Send(inRequest, reply => inSuccess?.Invoke(reply.Text), inError, skipLock);

    /// <summary>
    /// Sends a request and passes on the response as <paramref name="inRead"/> returns it. A response
    /// that can't be read is a failure like any other: the caller and the user are notified.
    /// </summary>
    public static void SendRequest<T>(RestRequest inRequest, Func<string, T> inRead, Action<T> inSuccess, Action<string> inError, bool skipLock = false) =>
        SendRequest(inRequest, reply =>
        {
            T answer;
            try { answer = inRead(reply); }
            catch (JsonException error)
            {
                Host.Log.Info($"The answer to {inRequest.method} {Debugger.Masked(inRequest.uri)} can't be read: {error.Message}");
                inError(error.Message);
                if (inRequest.sort != RequestSort.Silent) RequestFailed(error.Message);
                return;
            }
            inSuccess(answer);
        }, inError, skipLock);

    /// <summary>Sends a request and passes on the response in its envelope, or the error text and its HTTP status.</summary>
    public static void SendRequestGeneric<T>(RestRequest inRequest, Action<GenericResponseFormat<T>>? inSuccess, Action<string, string>? inError, bool skipLock = false) =>
        Send(inRequest, reply => inSuccess?.Invoke(Envelope<T>(reply)), message => inError?.Invoke(message, GetStatusCode(message)), skipLock);

    static GenericResponseFormat<T> Envelope<T>(WebReply inReply)
    {
        var (isNew, envelope) = IsNewResponseFormat<T>(inReply.Text);
        if (!isNew) return new GenericResponseFormat<T> { dataString = inReply.Text };
        envelope!.status = inReply.StatusCode;
        return envelope;
    }

    public static (bool isNew, GenericResponseFormat<T>? envelope) IsNewResponseFormat<T>(string inText)
    {
        if (inText.Length <= 6 || inText[0] != '{') return (false, null);
        var envelope = Json.Read<GenericResponseFormat<T>>(inText);
        return (envelope.isV3, envelope);
    }

    /// <summary>
    /// Cancels the requests that lock the screen, because the user no longer wants to wait. Their callers get the failure <see cref="GivenUp"/>.
    /// </summary>
    public static void StopWaiting()
    {
        var waiting = State.Patience;
        State.Patience = new();
        waiting.Cancel();
    }

    /// <summary>
    /// True when the user needs no message about this failure: they already know that the server is overloaded, or have stopped waiting themselves.
    /// </summary>
    public static bool IsKnown(string inError) => inError == GivenUp || GetStatusCode(inError) == BusyStatus;

    /// <summary>The users' changes that have no response yet, except those that are sent silently.</summary>
    internal static IReadOnlyList<OpenRequest> Changes => State.Changes;

    /// <summary>Raised when <see cref="Changes"/> gains or loses a request, or when one of them begins or ceases to count as refused.</summary>
    internal static event Action OnChange
    {
        add => State.OnChange += value;
        remove => State.OnChange -= value;
    }

    /// <summary>Withdraws a change that its author has undone. The request's callbacks no longer run.</summary>
    /// <returns>False when the back-end may already have received the request.</returns>
    internal static bool TakeBack(RestRequest inRequest) => State.Changes.Find(change => change.Request == inRequest)?.TakeBack() == true;

    /// <summary>Cancels the matching changes. The chapter is being closed or reloaded: they must not be sent afterwards.</summary>
    internal static void GiveUpChanges(Predicate<RestRequest> inWhich)
    {
        var given = State.Changes.FindAll(change => inWhich(change.Request));
        given.ForEach(static change => change.GiveUp());
        given.ForEach(static change => change.End());
    }

    static void Send(RestRequest inRequest, Action<WebReply> inSuccess, Action<string>? inFailure, bool inSkipLock = false)
    {
        if (State.IsInitialized) new OpenRequest(inRequest, inSkipLock, inSuccess, inFailure).Begin();
        else Host.Log.Error("Database Manager must be initialized before start sending requests!");
    }

    [GeneratedRegex(@"HTTP\/\d+\.\d+ (\d+)")]
    private static partial Regex StatusCodeRegex();

    /// <summary>Returns the HTTP status code that an error text contains; empty when there is none.</summary>
    public static string GetStatusCode(string inError) => StatusCodeRegex().Match(inError) is { Success: true } match ? match.Groups[1].Value : "";

    /// <summary>Logs the fields of a request's form, with the secret ones masked.</summary>
    public static void LogRequestBody(RestRequest inRequest)
    {
        if (inRequest.form.Count == 0)
        {
            Host.Log.Info("Rest Client - Request Body \n Empty");
            return;
        }
        var text = new StringBuilder("Rest Client - Request Body \n");
        foreach (var (key, value) in inRequest.form) text.Append($"{key}, {Debugger.Masked(key, value)} \n ");
        Host.Log.Info($"<color=#54BAB9> {text}End. </color>");
    }
}
