using System.Globalization;
using System.Runtime.InteropServices;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Server;

/// <summary>
/// The one gateway to the back-end. A request waits for connectivity, locks input while it is out when the parameters say so,
/// and reports on the main thread.
/// </summary>
public static partial class DataBaseManager
{
    /// <summary>The failure text for whoever would rather do something else than wait.</summary>
    public const string GivenUp = "Nobody waits for the answer any more";

    static ServerState State => ServerState.Current;
    static GameHost Host => GameHost.Current;

    public static bool IsInitialized => State.IsInitialized;

    /// <summary>Takes the settings anew at every scene start. The token stays.</summary>
    public static void Initialize(Application inApplication)
    {
        var state = State;
        state.Settings = inApplication.parameters.database;
        state.Version = typeof(DataBaseManager).Assembly.GetName().Version?.ToString(3) ?? "1.0.0";
        state.IsInitialized = true;
        if (inApplication.section == AppSection.Player && Application.GetPlayerModel() is { } store)
            state.Language = Host.Settings.Get(store.playerPrefKeys.languageSettingsKey);
    }

    public static void SetToken(string inToken, string inType) => State.Token = new AccessToken { token = inToken, type = inType };
    public static void SetToken(AccessToken inToken) => SetToken(inToken.token, inToken.type);
    /// <summary>The version of this program.</summary>
    public static string Version => State.Version;
    public static string? GetToken() => State.Token?.token;
    /// <summary>Tells from now on whether nobody has signed out here since. A newer token of the same family changes nothing about that.</summary>
    public static Func<bool> IsSamePerson()
    {
        var (state, person) = (State, State.Person);
        return () => state.Person == person;
    }
    public static void SetLanguage(string? inCode) => State.Language = inCode ?? "";
    internal static string Language => State.Language;

    /// <summary>The time at the back-end, in UTC: what it opens and closes goes by that, however wrong this device's clock is.</summary>
    public static DateTime Now => Host.Clock.Now.ToUniversalTime() + State.ClockLead;
    internal static void SetClock(DateTimeOffset? inNow) => State.ClockLead = inNow - Host.Clock.Now.ToUniversalTime() ?? State.ClockLead;

    public static void RemoveToken()
    {
        Host.Log.Info("//. Remove Token!!");
        State.Token = null;
        State.Person++;
        // What waited for that person, or for them to sign in again, has lost its meaning.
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
            // Nobody but the back-end sees the token, whatever address a record names.
            if (IsBackEnd(request.uri)) request.headers.Add("Authorization", token.type + " " + token.token);
            request.headers.Add("X-APP-VERSION", state.Version + " ");
        }
        request.headers.Add("Lumora-locale", state.Language + " ");
        request.headers.Add("Lumora-platform", Platform);
        request.headers.Add("Accept", "application/json");
        return request;
    }

    static bool IsBackEnd(string inAddress) =>
        Uri.TryCreate(State.Settings.BaseUrl, UriKind.Absolute, out var own) && Uri.TryCreate(inAddress, UriKind.Absolute, out var asked)
        && Uri.Compare(own, asked, UriComponents.SchemeAndServer, UriFormat.Unescaped, StringComparison.OrdinalIgnoreCase) == 0;

    static string Platform => RuntimeInformation.IsOSPlatform(OSPlatform.Windows) ? "Windows" : RuntimeInformation.IsOSPlatform(OSPlatform.OSX) ? "macOS" : "Linux";

    /// <summary>The reply as text. When an overloaded server refuses, the caller hears nothing until the user has decided.</summary>
    public static void SendRequest(RestRequest inRequest, Action<string>? inSuccess, Action<string>? inError, bool skipLock = false) =>
        Send(inRequest, skipLock, reply => inSuccess?.Invoke(reply.Text), inError);

    /// <summary>The reply as the caller reads it. One that can't be read is a failure like any other: the caller hears of it, and the user, too.</summary>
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

    /// <summary>The reply in its envelope, else the error text and its status.</summary>
    public static void SendRequestGeneric<T>(RestRequest inRequest, Action<GenericResponseFormat<T>>? inSuccess, Action<string, string>? inError, bool skipLock = false) =>
        Send(inRequest, skipLock, reply => inSuccess?.Invoke(Envelope<T>(reply)), message => inError?.Invoke(message, GetStatusCode(message)));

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

    /// <summary>Somebody would rather do something else than wait for what locks the screen. For whoever sent it, its time is over.</summary>
    public static void StopWaiting()
    {
        var waiting = State.Patience;
        State.Patience = new();
        waiting.Cancel();
    }

    /// <summary>Whoever waited for the answer needs no word about a failure: they were told that the server is busy, or have given up.</summary>
    public static bool IsKnown(string inError) => inError == GivenUp || GetStatusCode(inError) == BusyStatus;

    /// <summary>Changes that have no answer yet.</summary>
    internal static IReadOnlyList<OpenRequest> Changes => State.Changes;

    /// <summary>There is one more of them, or one less.</summary>
    internal static event Action OnChange
    {
        add => State.OnChange += value;
        remove => State.OnChange -= value;
    }

    /// <summary>Whoever asked for this change would rather have all as it was. Nobody hears of the request any more.</summary>
    /// <returns>Not when the back-end may have heard of it.</returns>
    internal static bool TakeBack(RestRequest inRequest) => State.Changes.Find(change => change.Request == inRequest)?.TakeBack() == true;

    /// <summary>Whoever asked for these has gone without waiting. They must not come later behind their back.</summary>
    internal static void GiveUpChanges(Predicate<RestRequest> inWhich)
    {
        var given = State.Changes.FindAll(change => inWhich(change.Request));
        given.ForEach(static change => change.GiveUp());
        State.Changes.RemoveAll(given.Contains);
        State.OnChange?.Invoke();
    }

    static void Send(RestRequest inRequest, bool inSkipLock, Action<WebReply> inSuccess, Action<string>? inFailure)
    {
        if (State.IsInitialized) new OpenRequest(inRequest, inSkipLock, inSuccess, inFailure).Begin();
        else Host.Log.Error("Database Manager must be initialized before start sending requests!");
    }

    [GeneratedRegex(@"HTTP\/\d+\.\d+ (\d+)")]
    private static partial Regex StatusCodeRegex();

    /// <summary>The digits of the status line in an error text; empty when it holds none.</summary>
    public static string GetStatusCode(string inError) => StatusCodeRegex().Match(inError) is { Success: true } match ? match.Groups[1].Value : "";

    /// <summary>Shows what a form holds, without its secrets.</summary>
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
