using System.Diagnostics;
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
    /// <summary>The failure text when somebody else than the back-end has answered.</summary>
    const string StrangeAnswer = "The answer is not from the server";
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
    public static DateTime Now => Host.Clock.Now.ToUniversalTime() + State.Ahead;
    internal static void SetClock(DateTimeOffset? inNow) => State.Ahead = inNow - Host.Clock.Now.ToUniversalTime() ?? State.Ahead;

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
            request.person = state.Person;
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
        SendAndCount(inRequest, skipLock, reply => inSuccess?.Invoke(reply.Text), inError);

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
                if (!inRequest.isSilent) RequestFailed(error.Message);
                return;
            }
            inSuccess(answer);
        }, inError, skipLock);

    /// <summary>The reply in its envelope, else the error text and its status.</summary>
    public static void SendRequestGeneric<T>(RestRequest inRequest, Action<GenericResponseFormat<T>>? inSuccess, Action<string, string>? inError, bool skipLock = false) =>
        SendAndCount(inRequest, skipLock, reply => inSuccess?.Invoke(Envelope<T>(reply)), message => inError?.Invoke(message, GetStatusCode(message)));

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
    /// A network that wants a sign-in of its own, as in hotels and schools, answers every request with a page. Nothing has
    /// reached the back-end then.
    /// </summary>
    static bool IsOurs(RestRequest inRequest, WebReply inReply)
    {
        if (inReply.StatusCode == 204) return true;
        var text = inReply.Text.AsSpan().TrimStart();
        return inRequest.uri.Contains("/v3/", StringComparison.Ordinal)
            ? text.StartsWith("{") && text.Contains("\"isV3\"", StringComparison.Ordinal)
            : text.IsEmpty || text[0] is '{' or '[';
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
    internal static IReadOnlyList<RestRequest> Changes => State.Changes;

    /// <summary>There is one more of them, or one less.</summary>
    internal static event Action OnChange
    {
        add => State.OnChange += value;
        remove => State.OnChange -= value;
    }

    /// <summary>Whoever asked for this change would rather have all as it was. Nobody hears of the request any more.</summary>
    /// <returns>Not when the back-end may have heard of it.</returns>
    internal static bool TakeBack(RestRequest inRequest)
    {
        if (inRequest.hasLeft) return false;
        inRequest.mayLeave = static () => false;
        if (State.Changes.Remove(inRequest)) State.OnChange?.Invoke();
        return true;
    }

    /// <summary>Whoever asked for these has gone without waiting. They must not come later behind their back.</summary>
    internal static void GiveUpChanges(Func<RestRequest, bool> inWhich)
    {
        foreach (var change in State.Changes.Where(inWhich)) change.isGivenUp = true;
        State.Changes.RemoveAll(static change => change.isGivenUp);
    }

    static void SendAndCount(RestRequest inRequest, bool inSkipLock, Action<WebReply> inSuccess, Action<string>? inFailure)
    {
        if (!inRequest.IsChange)
        {
            Send(inRequest, inSkipLock, inSuccess, inFailure);
            return;
        }
        var earlier = State.Changes.FindLast(change => change.mayHaveArrived && change.Subject.Equals(inRequest.Subject));
        State.Changes.Add(inRequest);
        State.OnChange?.Invoke();
        if (earlier == null) Go();
        else State.OnChange += Follow;

        // What goes out again must not replace what its author has done since.
        void Follow()
        {
            if (State.Changes.Contains(earlier)) return;
            State.OnChange -= Follow;
            if (State.Changes.Contains(inRequest)) Go();
        }

        void Go() => Send(inRequest, inSkipLock, reply => End(() => inSuccess(reply)), error => End(() => inFailure?.Invoke(error)));

        void End(Action inTell)
        {
            // First, for the next change may follow from the answer.
            try { inTell(); }
            finally
            {
                if (State.Changes.Remove(inRequest)) State.OnChange?.Invoke();
            }
        }
    }

    /// <summary>Whoever asked has gone on. Then it is over, whatever the answer says.</summary>
    static bool IsUnwanted(RestRequest inRequest)
    {
        if (inRequest.isWanted?.Invoke() != false) return false;
        if (State.Changes.Remove(inRequest.First)) State.OnChange?.Invoke();
        return true;
    }

    static void Send(RestRequest inRequest, bool inSkipLock, Action<WebReply> inSuccess, Action<string>? inFailure)
    {
        if (!State.IsInitialized)
        {
            Host.Log.Error("Database Manager must be initialized before start sending requests!");
            return;
        }
        Host.Log.Info($"<color=#54BAB9> {Debugger.Masked(inRequest.uri)} </color>");
        var gate = Application.GetSystem<InternetCheckSystem>();
        var turn = gate?.NextTurn() ?? 0;
        var pupil = Pupil;
        var token = State.Token;
        // Done later, what a family has waited for would come behind the back of whoever has gone on since.
        var isImpatient = inRequest.isImpatient || inRequest.method != "GET" && !inSkipLock && Application.Section == AppSection.Player;
        if (gate == null || isImpatient) Go(static () => { });
        else gate.Pass(turn, Go);

        void Go(Action inEnd)
        {
            // Families' requests say themselves whose they are, and a sign-in is for whoever comes next.
            var isOver = inRequest.First.isGivenUp || Application.Section == AppSection.Editor && !inRequest.isSignIn && inRequest.person is { } person && person != State.Person;
            if (isOver || IsUnwanted(inRequest) || inRequest.mayLeave?.Invoke() == false)
            {
                inEnd();
                return;
            }
            var locks = State.Settings.lockScreen && !inSkipLock;
            if (locks) Application.Interactive = false;
            var (waits, isHeard) = (false, false);
            var (call, start) = (inRequest.ToCall(), Stopwatch.GetTimestamp());
            call.Stop = locks ? State.Patience.Token : inRequest.stop;
            inRequest.hasLeft = true;

            // Before anybody hears of the answer: what follows from it may lock anew.
            void Unlock()
            {
                if (locks) Application.Interactive = true;
                locks = false;
            }

            Host.Web.Send(call, reply =>
            {
                Unlock();
                if (!IsOurs(inRequest, reply))
                {
                    Fail(StrangeAnswer);
                    return;
                }
                if (inRequest.isAgain && Application.Section == AppSection.Player) Host.Settings.Delete(OutageKey);
                isHeard = true;
                if (!IsUnwanted(inRequest)) inSuccess(reply);
            }, message =>
            {
                Unlock();
                // Nothing has reached the server: the request waits with the others until it is back.
                waits = message == Web.NoConnection && gate.IsAlive() && !isImpatient;
                inRequest.hasLeft = !waits || inRequest.mayHaveArrived;
                // Nor does whoever gave up wait for another try.
                if (call.Stop.IsCancellationRequested) inRequest.repeats = 0;
                if (!waits) Fail(call.Stop.IsCancellationRequested && GetStatusCode(message).Length == 0 ? GivenUp : message, isHeard);
            }, () =>
            {
                Application.GetSystem<BenchmarkSystem>()?.AddApiTime(inRequest.uri, BenchmarkSystem.SecondsSince(start));
                if (waits) gate!.ConnectionLost(turn, Go);
                inEnd();
            });
        }

        // An answer that can't be used is one, too.
        void Fail(string inMessage, bool inIsHeard = false)
        {
            Host.Log.Info($"{inRequest.method} {Debugger.Masked(inRequest.uri)} failed: {inMessage}");
            if (IsUnwanted(inRequest)) return;
            if (IsSessionOver(inRequest, inMessage))
            {
                // Whoever asked has logged out.
                if (State.Token == null) return;
                void Resend() => Send(inRequest.Renewed(), inSkipLock, inSuccess, inFailure);
                // Somebody signed in again while it was under way.
                if (token != State.Token)
                {
                    Resend();
                    return;
                }
                EndSession(inRequest.isSilent ? null : Resend);
                if (!inRequest.isSilent) return;
            }
            inRequest.mayHaveArrived |= !inIsHeard && Application.Section == AppSection.Editor && GetStatusCode(inMessage).Length == 0;
            if (inRequest.repeats > 0 && inMessage != Web.NoConnection && GetStatusCode(inMessage).Length == 0)
            {
                var again = inRequest.Renewed();
                again.repeats--;
                again.unheard ??= inMessage;
                // Staff go on meanwhile: it may take long.
                Send(again, inSkipLock || Application.Section == AppSection.Editor, inSuccess, inFailure);
                return;
            }
            if (inMessage == Web.NoConnection) inMessage = inRequest.unheard ?? inMessage;
            if (!inIsHeard && IsOpen(inRequest, inMessage))
            {
                if (GetStatusCode(inMessage).Length > 0 && ++inRequest.First.refusals == RestRequest.Few) State.OnChange?.Invoke();
                // Whoever asked has logged out.
                if (State.Token != null) Refuse(new RefusedRequest(pupil, true, null, false, inRequest.IsMissed, () => Send(inRequest.Renewed(), true, inSuccess, inFailure), static () => { }));
                return;
            }
            if (IsOutage(inMessage))
            {
                Host.Settings.Set(OutageKey, "1");
                if (!inRequest.isSilent && pupil == Pupil)
                {
                    Refuse(new RefusedRequest(pupil, inRequest.isBackground, inRequest.group, true, inRequest.IsMissed, () =>
                    {
                        var again = inRequest.Renewed();
                        again.isAgain = true;
                        Send(again, inSkipLock, inSuccess, inFailure);
                    }, () =>
                    {
                        if (!IsUnwanted(inRequest)) inFailure?.Invoke(inMessage);
                    }));
                    return;
                }
            }
            inFailure?.Invoke(inMessage);
            if (!inRequest.isSilent && !inRequest.isSignIn && !inRequest.First.isGivenUp && inRequest.seesTo?.Invoke(inMessage) != true) RequestFailed(inMessage);
            if (token != null && token == State.Token && MayBeOver(inRequest, inMessage)) CheckSession();
        }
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
