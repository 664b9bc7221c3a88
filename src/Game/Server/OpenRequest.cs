using System.Diagnostics;
using Norvel.App;
using Norvel.App.Loading;

namespace Norvel.Server;

/// <summary>One request, from its caller's call until they have heard of it, however often it goes out.</summary>
sealed class OpenRequest(RestRequest inRequest, bool inSkipLock, Action<WebReply> inSuccess, Action<string>? inFailure)
{
    /// <summary>The failure text when somebody else than the back-end has answered.</summary>
    const string StrangeAnswer = "The answer is not from the server";
    /// <summary>So many refusals are no accident.</summary>
    const int Few = 3;
    /// <summary>Seconds until an answer begins to what a screen will need. Then it goes out again, and has all the time that others have.</summary>
    const float AheadPatience = 5;

    /// <summary>Its place among those that wait for a connection.</summary>
    readonly long turn = Gate?.NextTurn() ?? 0;
    readonly int person = State.Person;
    // Who was there when it last set out.
    AccessToken? token;
    int pupil;

    /// <summary>How often it went out again because an answer got lost.</summary>
    int repeats;
    int refusals;
    /// <summary>Why nobody knows what has become of an earlier try. A later one that finds no connection changes nothing about that.</summary>
    string? unheard;
    bool hasLeft, wasBusy, isGivenUp;

    static ServerState State => ServerState.Current;
    static GameHost Host => GameHost.Current;
    static InternetCheckSystem? Gate => Application.GetSystem<InternetCheckSystem>();
    static bool IsByStaff => Application.Section == AppSection.Editor;

    public RestRequest Request => inRequest;
    RequestSort Sort => inRequest.sort;
    /// <summary>What it changes.</summary>
    public object Subject => inRequest.subject ?? (inRequest.method == "POST" ? (object)this : inRequest.uri);
    /// <summary>It still goes out by itself, but its author should know.</summary>
    public bool IsRefused => refusals >= Few;

    /// <summary>Somebody has changed something and has it nowhere else.</summary>
    bool IsChange => inRequest.method != "GET" && Sort == RequestSort.Awaited;
    /// <summary>Staff have changed something, and nobody has heard what has become of that.</summary>
    bool MayHaveArrived => IsByStaff && unheard != null;
    // Done later, what a family has waited for would come behind the back of whoever has gone on since.
    bool IsNowOrNever => inRequest.isNowOrNever || !inSkipLock && !IsByStaff;
    /// <summary>Nobody wants it any more, or somebody else may be here. A sign-in is for whoever comes next, and what families load is nobody's.</summary>
    bool IsOver => isGivenUp || inRequest.isWanted?.Invoke() == false || person != State.Person && (IsChange || IsByStaff && Sort != RequestSort.SignIn);

    int MostRepeats => Sort == RequestSort.Ahead ? 1 : inRequest.isHarmlessTwice || IsChange && IsByStaff ? 2 : 0;

    public void Begin()
    {
        if (!IsChange)
        {
            SetOut();
            return;
        }
        var earlier = State.Changes.FindLast(change => change.Subject.Equals(Subject));
        State.Changes.Add(this);
        State.OnChange?.Invoke();
        if (earlier == null) SetOut();
        else State.OnChange += Follow;

        // What has to go out again must not replace what its author has done since.
        void Follow()
        {
            if (State.Changes.Contains(earlier)) return;
            State.OnChange -= Follow;
            if (State.Changes.Contains(this)) SetOutAgain();
        }
    }

    /// <summary>Whoever asked for it hears nothing more, and it goes out no more, either.</summary>
    public void GiveUp() => isGivenUp = true;

    /// <returns>Not when the back-end may have heard of it.</returns>
    public bool TakeBack()
    {
        if (hasLeft) return false;
        GiveUp();
        End();
        return true;
    }

    /// <summary>Its author would rather not wait for the next try, and reads that it goes on until it is refused once more.</summary>
    public void ForgiveRefusals() => refusals = Math.Min(refusals, Few - 1);

    void End()
    {
        if (State.Changes.Remove(this)) State.OnChange?.Invoke();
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

    // The next try may begin before the last step of this one: what belongs to one try stays in here.
    void Leave(Action inEndTurn)
    {
        if (IsOver || inRequest.ToCall(Sort == RequestSort.Ahead && repeats == 0 ? AheadPatience : 0) is not { } call)
        {
            End();
            inEndTurn();
            return;
        }
        // Staff go on while it is repeated: that may take long.
        var locks = State.Settings.lockScreen && !inSkipLock && !MayHaveArrived;
        if (locks) Application.Interactive = false;
        call.Stop = locks ? State.Patience.Token : inRequest.stop;
        var (waits, isHeard, start) = (false, false, Stopwatch.GetTimestamp());
        hasLeft = true;

        // Before anybody hears of the answer: what follows from it may lock anew.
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
            // Nothing has reached the server: the request waits with the others until it is back.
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
    /// A network that wants a sign-in of its own, as in hotels and schools, answers every request with a page. Nothing has
    /// reached the back-end then.
    /// </summary>
    bool IsOurs(WebReply inReply)
    {
        if (inReply.StatusCode == 204) return true;
        var text = inReply.Text.AsSpan().TrimStart();
        return inRequest.uri.Contains("/v3/", StringComparison.Ordinal)
            ? text.StartsWith("{") && text.Contains("\"isV3\"", StringComparison.Ordinal)
            : text.IsEmpty || text[0] is '{' or '[';
    }

    /// <summary>Decides what follows from a try that brought no answer, or none that can be used.</summary>
    /// <param name="inIsHeard">There was an answer, but whoever asked could not use it.</param>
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
        else if (isLost && inMessage != DataBaseManager.GivenUp && repeats++ < MostRepeats) SetOutAgain();
        else if (IsChange && MayHaveArrived && !inIsHeard && !status.StartsWith('4')) StayOpen(status);
        else if (isBusy && Sort != RequestSort.Silent && pupil == DataBaseManager.Pupil) AskUser(inMessage);
        else Report(inMessage == Web.NoConnection ? unheard ?? inMessage : inMessage, status);
    }

    /// <summary>The back-end no longer knows who is signed in here.</summary>
    bool IsUnknownUser(string inStatus) => inStatus == DataBaseManager.UnknownUserStatus && Sort != RequestSort.SignIn && token != null;

    void WaitForSignIn()
    {
        // Somebody may have signed in again while it was under way.
        if (token != State.Token) SetOutAgain();
        else DataBaseManager.EndSession(SetOutAgain);
    }

    /// <summary>
    /// Nobody knows yet what has become of a change that staff have made. All of these do no harm twice, so they go out until
    /// that is known. A back-end that breaks then says nothing of the tries before; when it does so again and again, their author reads that.
    /// </summary>
    void StayOpen(string inStatus)
    {
        if (inStatus.Length > 0 && ++refusals == Few) State.OnChange?.Invoke();
        DataBaseManager.Refuse(new RefusedRequest(pupil, IsBackground: true, Group: null, IsBusy: false, () => !IsOver, SetOutAgain, static () => { }));
    }

    /// <summary>A family decides whether an overloaded server is asked again.</summary>
    void AskUser(string inMessage)
    {
        wasBusy = true;
        DataBaseManager.Refuse(new RefusedRequest(pupil, Sort == RequestSort.Ahead, inRequest.group, IsBusy: true, () => !IsOver, SetOutAgain, () => Tell(() => inFailure?.Invoke(inMessage))));
    }

    void Report(string inMessage, string inStatus)
    {
        var isSessionOver = IsUnknownUser(inStatus);
        // What staff send silently lies on the device, and waits for nobody.
        if (isSessionOver && IsByStaff) DataBaseManager.EndSession(null);
        Tell(() => inFailure?.Invoke(inMessage));
        if (Sort is not (RequestSort.Silent or RequestSort.SignIn) && inRequest.seesTo?.Invoke(inMessage) != true) DataBaseManager.RequestFailed(inMessage);
        // A parent's wrong password has the same answer as a device that the server no longer knows.
        if (isSessionOver && !IsByStaff && token == State.Token) DataBaseManager.CheckSession();
    }

    void Tell(Action inTell)
    {
        // First, for the next change may follow from the answer.
        try
        {
            if (!IsOver) inTell();
        }
        finally { End(); }
    }
}
