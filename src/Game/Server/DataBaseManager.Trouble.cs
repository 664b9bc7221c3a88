using Norvel.App;

namespace Norvel.Server;

/// <summary>What the server refused, or never answered, stays open until it is sent again or given up.</summary>
/// <param name="Pupil">The one who was there; 0 before a pupil was chosen.</param>
/// <param name="IsBusy">The server has too much to do; else something broke on the way.</param>
/// <param name="Group">What it was to load for; null when whoever waits at all waits for it.</param>
/// <param name="IsMissed">No once it has come another way, or whoever wanted it has gone.</param>
sealed record RefusedRequest(int Pupil, bool IsBackground, AddressableScenesList? Group, bool IsBusy, Func<bool> IsMissed, Action Resend, Action GiveUp)
{
    public bool IsFor(Predicate<AddressableScenesList> inIsAwaited) => Group is not { } group || inIsAwaited(group);

    /// <summary>It goes with whoever was there. What loads behind families' screens is nobody's: its command knows until when it is wanted.</summary>
    public bool IsPersonal => !IsBackground || Application.Section == AppSection.Editor;
}

public static partial class DataBaseManager
{
    /// <summary>The status of a server that has too much to do.</summary>
    public const string BusyStatus = "503";

    /// <summary>The status for somebody whom the server doesn't know, or no longer.</summary>
    internal const string UnknownUserStatus = "401";

    /// <summary>Somebody must sign in again. What staff were refused for that waits for <see cref="ResumeSession"/>.</summary>
    public static event Action OnSessionEnded
    {
        add => State.OnSessionEnded += value;
        remove => State.OnSessionEnded -= value;
    }

    public static bool HasSessionEnded { get => State.HasSessionEnded; private set => State.HasSessionEnded = value; }

    /// <summary>Whether a request failed because its record doesn't exist any more.</summary>
    public static bool IsGone(string inError) => GetStatusCode(inError) == "404";

    /// <summary>The back-end refused what was made for another template than the question has by now.</summary>
    public static bool IsOutdated(string inError) => GetStatusCode(inError) == "409";

    /// <summary>A colleague was first: in the same place, or to make what there can be only one of.</summary>
    public static bool IsTaken(string inError) => GetStatusCode(inError) == "412";

    /// <summary>The back-end will never take it as it is.</summary>
    internal static bool IsRefusal(string inError) => GetStatusCode(inError) is ['4', ..] and not UnknownUserStatus;

    /// <summary>Asks whether this device is still known.</summary>
    public static void CheckSession()
    {
        if (HasSessionEnded || State.Token is not { } token) return;
        var request = CreateGetRequest(ApiList.GetUser());
        request.sort = RequestSort.Silent;
        request.isNowOrNever = true;
        Send(request, true, static _ => { }, message =>
        {
            if (token == State.Token && GetStatusCode(message) == UnknownUserStatus) EndSession(null);
        });
    }

    internal static void EndSession(Action? inResend)
    {
        if (inResend != null) State.Unauthorized.Add(inResend);
        if (HasSessionEnded) return;
        HasSessionEnded = true;
        State.OnSessionEnded?.Invoke();
    }

    /// <summary>Data were refused because the parent was signed out, by a new password on another device. No other try would help.</summary>
    internal static bool EndsSession(string inError)
    {
        if (Application.Section != AppSection.Player || State.Token == null || GetStatusCode(inError) != UnknownUserStatus) return false;
        EndSession(null);
        return true;
    }

    /// <summary>Somebody has signed in: what waited for that goes out again, in its order.</summary>
    public static void ResumeSession()
    {
        HasSessionEnded = false;
        Action[] waiting = [.. State.Unauthorized];
        State.Unauthorized.Clear();
        foreach (var resend in waiting) Host.Guard(resend);
    }

    /// <summary>A request was refused and waits for <see cref="SendRefused"/> or <see cref="GiveUpRefused"/>.</summary>
    public static event Action OnRefused
    {
        add => State.OnRefused += value;
        remove => State.OnRefused -= value;
    }

    /// <summary>A request failed, with its error text. Its caller knows already.</summary>
    public static event Action<string> OnFailed
    {
        add => State.OnFailed += value;
        remove => State.OnFailed -= value;
    }

    static IEnumerable<RefusedRequest> Missed => State.Refused.Where(static r => r.IsMissed());

    public static bool HasRefused => Missed.Any();
    /// <summary>Whether the user did something that can't go on, other than waiting for data.</summary>
    public static bool IsUserWaiting => Missed.Any(static r => !r.IsBackground);

    /// <summary>Whether anything was refused that somebody waits for.</summary>
    public static bool Misses(Predicate<AddressableScenesList> inIsAwaited) => Missed.Any(r => r.IsFor(inIsAwaited));

    public static bool IsServerBusy => Missed.Any(static r => r.IsBusy);

    internal static string OutageKey => Application.GetPlayerModel()!.playerPrefKeys.serverUnavailableKey;
    internal static int Pupil => Application.Section == AppSection.Player ? Application.GetPlayerModel()?.currentStudent?.id ?? 0 : 0;

    internal static void Refuse(RefusedRequest inRequest)
    {
        State.Refused.Add(inRequest);
        State.OnRefused?.Invoke();
    }

    /// <summary>For downloads, which no gate keeps back: the next try waits for the connection.</summary>
    /// <param name="inIsMissed">Whether somebody still wants it, and doesn't have it yet.</param>
    internal static void DownloadFailed(Action inTryAgain, Func<bool> inIsMissed, AddressableScenesList? inGroup = null) =>
        Refuse(new RefusedRequest(Pupil, true, inGroup, false, inIsMissed, () => Application.GetSystem<InternetCheckSystem>()?.StartInternetCheck(() =>
        {
            if (inIsMissed()) inTryAgain();
        }), static () => { }));

    /// <summary>All that was refused goes out again, in its order. What another pupil asked for has lost its meaning.</summary>
    public static void SendRefused() => SendRefused(static _ => true);

    internal static void SendRefused(Predicate<RefusedRequest> inWhich)
    {
        foreach (var request in Take(inWhich)) Host.Guard(request.IsPersonal && request.Pupil != Pupil ? request.GiveUp : request.Resend);
    }

    /// <summary>Staff would rather not wait for the next try. They read that it goes on, until it is refused once more.</summary>
    internal static void TryChangesAgain()
    {
        foreach (var change in State.Changes) change.ForgiveRefusals();
        State.OnChange?.Invoke();
        SendRefused();
    }

    /// <summary>The callers hear of the failure. Data that load in the background are still wanted and stay.</summary>
    public static void GiveUpRefused()
    {
        foreach (var request in Take(static r => !r.IsBackground)) Host.Guard(request.GiveUp);
    }

    static List<RefusedRequest> Take(Predicate<RefusedRequest> inWhich)
    {
        var taken = State.Refused.FindAll(inWhich);
        State.Refused.RemoveAll(inWhich);
        return taken;
    }

    public static void RequestFailed(string inError) => State.OnFailed?.Invoke(inError);
}
