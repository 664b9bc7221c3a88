using System.Diagnostics;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Server;

/// <summary>One request, from the call until its caller is notified, however often it has to be sent.</summary>
/// <remarks>
/// A request that isn't being sent waits in one of four places:
/// behind an earlier change of the same queue, whose <see cref="End"/> sends it;
/// in <see cref="InternetCheckSystem"/>, until there is a connection;
/// among the refused requests, until <see cref="DataBaseManager.SendRefused()"/> sends them again;
/// for the next sign-in, after which <see cref="DataBaseManager.ResumeSession"/> sends it.
/// </remarks>
sealed class OpenRequest(RestRequest inRequest, bool inSkipLock, Action<WebReply> inSuccess, Action<string>? inFailure)
{
    /// <summary>The failure text when the response didn't come from the back-end.</summary>
    const string StrangeAnswer = "The answer is not from the server";
    /// <summary>The number of refusals after which the author is told.</summary>
    const int Few = 3;
    /// <summary>
    /// Seconds that a request of the sort <see cref="RequestSort.Ahead"/> waits
    /// for the first byte. Then it is sent once more, with the usual timeout.
    /// </summary>
    const float AheadPatience = 5;

    /// <summary>The request's position among those that wait for a connection.</summary>
    readonly long turn = Gate?.NextTurn() ?? 0;
    readonly int person = State.Person;
    // The access token and the pupil at the time when the request was last sent.
    AccessToken? token;
    int pupil;

    /// <summary>How often the request was sent again because its response got lost.</summary>
    int repeats;
    int refusals;
    /// <summary>The failure of the first attempt that may have reached the back-end. Later attempts don't clear it.</summary>
    string? unheard;
    /// <summary>True while the request waits for an earlier change of the same queue.</summary>
    bool isBehind;
    bool hasLeft, wasBusy, isGivenUp;

    static ServerState State => ServerState.Current;
    static GameHost Host => GameHost.Current;
    static InternetCheckSystem? Gate => Application.GetSystem<InternetCheckSystem>();
    static bool IsByStaff => Application.Section == AppSection.Editor;

    public RestRequest Request => inRequest;
    RequestSort Sort => inRequest.sort;
    /// <summary>Identifies what the request changes.</summary>
    public object Subject => inRequest.subject ?? (inRequest.method == "POST" ? (object)this : inRequest.uri);
    object Queue => inRequest.queue ?? Subject;
    OpenRequest? FirstInQueue => State.Changes.Find(change => change.Queue.Equals(Queue));
    /// <summary>True after several refusals. The request is still retried automatically, but its author should know.</summary>
    public bool IsRefused => refusals >= Few;

    /// <summary>True when the request contains a user's change and isn't sent silently.</summary>
    bool IsChange => inRequest.method != "GET" && Sort == RequestSort.Awaited;
    /// <summary>True when a request of staff may have reached the back-end, though no response says so.</summary>
    bool MayHaveArrived => IsByStaff && unheard != null;
    bool LocksScreen => Sort == RequestSort.Awaited && !inSkipLock;
    // If a family has waited for a request on a locked screen, it must not be carried out later, when they are doing something else.
    bool IsNowOrNever => inRequest.isNowOrNever || LocksScreen && !IsByStaff;
    /// <summary>
    /// True when no caller needs the response any more, or the user who asked has signed out.
    /// Sign-ins belong to no user, and neither does what families load or send silently.
    /// </summary>
    bool IsOver => isGivenUp || inRequest.isWanted?.Invoke() == false || person != State.Person && (IsChange || IsByStaff && Sort != RequestSort.SignIn);

    int MostRepeats => Sort == RequestSort.Ahead ? 1 : inRequest.isHarmlessTwice || IsChange && IsByStaff ? 2 : 0;

    public void Begin()
    {
        if (IsChange)
        {
            // A change waits for earlier ones of its queue: if one of them were retried afterwards, it would overwrite this change.
            isBehind = FirstInQueue != null;
            State.Changes.Add(this);
            State.OnChange?.Invoke();
        }
        if (!isBehind) SetOut();
    }

    /// <summary>Stops the request: it isn't sent again, and its callbacks no longer run.</summary>
    public void GiveUp() => isGivenUp = true;

    /// <returns>False when the back-end may already have received the request.</returns>
    public bool TakeBack()
    {
        if (hasLeft) return false;
        GiveUp();
        End();
        return true;
    }

    /// <summary>Called when the author asks for a retry: the request no longer counts as refused until the back-end refuses it once more.</summary>
    public void ForgiveRefusals() => refusals = Math.Min(refusals, Few - 1);

    /// <summary>Removes the request from the open changes, and sends the next change of the same queue.</summary>
    public void End()
    {
        if (!State.Changes.Remove(this)) return;
        State.OnChange?.Invoke();
        if (FirstInQueue is not { isBehind: true } next) return;
        next.isBehind = false;
        next.SetOutAgain();
    }

    void SetOut()
    {
        Host.Log.Info($"<color=#54BAB9> {Debugger.Masked(inRequest.uri)} </color>");
        (token, pupil) = (State.Token, DataBaseManager.Pupil);
        if (Gate is { } gate && !IsNowOrNever) gate.Pass(turn, Leave);
        else Leave(static () => { });
    }

    void SetOutAgain()
    {
        inRequest.headers = DataBaseManager.CreateGetRequest(inRequest.uri).headers;
        SetOut();
    }

    // The next attempt may begin before the last callback of this one. So the state of each attempt stays in local variables.
    void Leave(Action inEndTurn)
    {
        if (IsOver || inRequest.ToCall(Sort == RequestSort.Ahead && repeats == 0 ? AheadPatience : 0) is not { } call)
        {
            End();
            inEndTurn();
            return;
        }
        // Repeating a change may take long, so the screen of staff isn't locked meanwhile.
        var locks = State.Settings.lockScreen && LocksScreen && !MayHaveArrived;
        if (locks) Application.Interactive = false;
        call.Stop = locks ? State.Patience.Token : inRequest.stop;
        var (waits, isHeard, start) = (false, false, Stopwatch.GetTimestamp());
        hasLeft = true;

        // Called before the request's callbacks, because these may lock the screen again.
        void Unlock()
        {
            if (locks) Application.Interactive = true;
            locks = false;
        }

        Host.Web.Send(call, reply =>
        {
            Unlock();
            if (!IsOurs(reply))
            {
                Fail(StrangeAnswer, false);
                return;
            }
            if (wasBusy) Host.Settings.Delete(DataBaseManager.OutageKey);
            isHeard = true;
            Tell(() => inSuccess(reply));
        }, message =>
        {
            Unlock();
            // The server has received nothing: the request waits with the others until the connection is back.
            waits = message == Web.NoConnection && Gate.IsAlive() && !IsNowOrNever;
            hasLeft = !waits || MayHaveArrived;
            if (!waits) Fail(call.Stop.IsCancellationRequested && DataBaseManager.GetStatusCode(message).Length == 0 ? DataBaseManager.GivenUp : message, isHeard);
        }, () =>
        {
            Application.GetSystem<BenchmarkSystem>()?.AddApiTime(inRequest.uri, BenchmarkSystem.SecondsSince(start));
            if (waits) Gate!.ConnectionLost(turn, Leave);
            inEndTurn();
        });
    }

    /// <summary>
    /// Whether the response comes from the back-end. A network with a sign-in page of its own, as in
    /// hotels and schools, answers every request with that page. Then the back-end has received nothing.
    /// </summary>
    bool IsOurs(WebReply inReply)
    {
        if (inReply.StatusCode == 204) return true;
        var text = inReply.Text.AsSpan().TrimStart();
        return inRequest.uri.Contains("/v3/", StringComparison.Ordinal)
            ? text.StartsWith("{") && text.Contains("\"isV3\"", StringComparison.Ordinal)
            : text.IsEmpty || text[0] is '{' or '[';
    }

    /// <summary>Decides what follows a failed attempt.</summary>
    /// <param name="inIsHeard">True when a response came, but the caller's callback threw an exception.</param>
    void Fail(string inMessage, bool inIsHeard)
    {
        Host.Log.Info($"{inRequest.method} {Debugger.Masked(inRequest.uri)} failed: {inMessage}");
        var status = DataBaseManager.GetStatusCode(inMessage);
        var isLost = status.Length == 0 && inMessage != Web.NoConnection;
        if (isLost) unheard ??= inMessage;
        var isBusy = !IsByStaff && status == DataBaseManager.BusyStatus;
        if (isBusy) Host.Settings.Set(DataBaseManager.OutageKey, "1");

        if (IsOver) End();
        else if (IsByStaff && IsUnknownUser(status) && (Sort != RequestSort.Silent || token != State.Token)) WaitForSignIn();
        else if (isLost && !inIsHeard && inMessage != DataBaseManager.GivenUp && repeats++ < MostRepeats) SetOutAgain();
        else if (IsChange && (MayHaveArrived || IsByStaff && inRequest.isHarmlessTwice) && !inIsHeard && !status.StartsWith('4')) StayOpen(status);
        else if (isBusy && Sort != RequestSort.Silent && !IsSeenTo(inMessage) && pupil == DataBaseManager.Pupil) AskUser(inMessage);
        else Report(inMessage == Web.NoConnection ? unheard ?? inMessage : inMessage, status);
    }

    bool IsSeenTo(string inMessage) => inRequest.seesTo?.Invoke(inMessage) == true;

    /// <summary>Whether the back-end no longer knows the signed-in user.</summary>
    bool IsUnknownUser(string inStatus) => inStatus == DataBaseManager.UnknownUserStatus && Sort != RequestSort.SignIn && token != null;

    void WaitForSignIn()
    {
        // The user may have signed in again while the request was under way.
        if (token != State.Token) SetOutAgain();
        else DataBaseManager.EndSession(SetOutAgain);
    }

    /// <summary>
    /// Keeps a change of staff open while it isn't known whether the back-end has stored it, or if the request is
    /// marked as harmless when it arrives twice. Such changes can safely be sent twice, so they are retried until the result is known.
    /// A back-end that answers with an error says nothing about earlier attempts; after several such errors the author is told.
    /// </summary>
    void StayOpen(string inStatus)
    {
        if (inStatus.Length > 0 && ++refusals == Few) State.OnChange?.Invoke();
        DataBaseManager.AddRefused(new RefusedRequest(pupil, IsBackground: true, Group: null, IsBusy: false, () => !IsOver, SetOutAgain, static () => { }));
    }

    /// <summary>Lets the family decide whether the request to an overloaded server is sent again.</summary>
    void AskUser(string inMessage)
    {
        wasBusy = true;
        DataBaseManager.AddRefused(new RefusedRequest(pupil, Sort == RequestSort.Ahead, inRequest.group, IsBusy: true, () => !IsOver, SetOutAgain, () => Tell(() => inFailure?.Invoke(inMessage))));
    }

    void Report(string inMessage, string inStatus)
    {
        var isSessionOver = IsUnknownUser(inStatus);
        // What staff send silently is stored on this device, so it needn't wait for the next sign-in.
        if (isSessionOver && IsByStaff) DataBaseManager.EndSession(null);
        Tell(() => inFailure?.Invoke(inMessage));
        if (Sort is not (RequestSort.Silent or RequestSort.SignIn) && !IsSeenTo(inMessage)) DataBaseManager.RequestFailed(inMessage);
        // A parent's wrong password has the same status as an ended session, so this asks the back-end which of them it is.
        if (isSessionOver && !IsByStaff && token == State.Token) DataBaseManager.CheckSession();
    }

    void Tell(Action inTell)
    {
        // The callback runs before End(), which sends the next change: that one may depend on this response.
        try
        {
            if (!IsOver) inTell();
        }
        finally { End(); }
    }
}
