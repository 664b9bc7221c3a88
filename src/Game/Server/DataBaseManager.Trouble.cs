using Norvel.App;

namespace Norvel.Server;

/// <summary>A request that the server refused or never answered. It stays open until it is sent again or given up.</summary>
/// <param name="Pupil">The id of the pupil who was playing when the request was sent; 0 before a pupil was chosen.</param>
/// <param name="IsBusy">True when the server was overloaded, false when the request failed for another reason.</param>
/// <param name="Group">The screen or group of data that needs the response. If it is null, the request counts for every waiting screen.</param>
/// <param name="IsMissed">Returns false once the data have arrived in another way, or are no longer needed.</param>
sealed record RefusedRequest(int Pupil, bool IsBackground, AddressableScenesList? Group, bool IsBusy, Func<bool> IsMissed, Action Resend, Action GiveUp)
{
    public bool IsFor(Predicate<AddressableScenesList> inIsAwaited) => Group is not { } group || inIsAwaited(group);

    /// <summary>
    /// True when the request belongs to the signed-in user. Data that load in the background
    /// for families belong to no user: their loading command decides how long they are needed.
    /// </summary>
    public bool IsPersonal => !IsBackground || Application.Section == AppSection.Editor;
}

public static partial class DataBaseManager
{
    /// <summary>The HTTP status of an overloaded server.</summary>
    public const string BusyStatus = "503";

    /// <summary>The HTTP status when the server doesn't know the user, or no longer does.</summary>
    internal const string UnknownUserStatus = "401";

    /// <summary>
    /// Raised when the user must sign in again. Requests of staff that were refused for that reason wait for <see cref="ResumeSession"/>.
    /// </summary>
    public static event Action OnSessionEnded
    {
        add => State.OnSessionEnded += value;
        remove => State.OnSessionEnded -= value;
    }

    public static bool HasSessionEnded { get => State.HasSessionEnded; private set => State.HasSessionEnded = value; }

    /// <summary>Whether a request failed because its record doesn't exist any more.</summary>
    public static bool IsGone(string inError) => GetStatusCode(inError) == "404";

    /// <summary>Whether the back-end refused a change because the question has another template by now.</summary>
    public static bool IsOutdated(string inError) => GetStatusCode(inError) == "409";

    /// <summary>Whether a colleague was first: with a change of the same value, or by adding the last field or situation that a question can have.</summary>
    public static bool IsTaken(string inError) => GetStatusCode(inError) == "412";

    /// <summary>Whether the back-end will always refuse this request, so that a retry can't help.</summary>
    internal static bool IsRefusal(string inError) => GetStatusCode(inError) is ['4', ..] and not UnknownUserStatus;

    /// <summary>Asks the back-end whether this device is still signed in.</summary>
    public static void CheckSession()
    {
        if (HasSessionEnded || State.Token is not { } token) return;
        var request = CreateGetRequest(ApiList.GetUser());
        request.sort = RequestSort.Silent;
        request.isNowOrNever = true;
        Send(request, static _ => { }, message =>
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

    /// <summary>
    /// Ends the session if the error says that the parent was signed out, as by a
    /// new password on another device. Returns true then: a retry would not help.
    /// </summary>
    internal static bool EndsSession(string inError)
    {
        if (Application.Section != AppSection.Player || State.Token == null || GetStatusCode(inError) != UnknownUserStatus) return false;
        EndSession(null);
        return true;
    }

    /// <summary>Ends the wait for a new sign-in, and sends the requests that waited for it, in order. After a sign-out, no requests are left to send.</summary>
    public static void ResumeSession()
    {
        HasSessionEnded = false;
        Action[] waiting = [.. State.Unauthorized];
        State.Unauthorized.Clear();
        foreach (var resend in waiting) Host.Guard(resend);
    }

    /// <summary>Raised when a request was refused and waits for <see cref="SendRefused()"/> or <see cref="GiveUpRefused"/>.</summary>
    public static event Action OnRefused
    {
        add => State.OnRefused += value;
        remove => State.OnRefused -= value;
    }

    /// <summary>Raised when a request failed, with its error text. The request's caller has been notified already.</summary>
    public static event Action<string> OnFailed
    {
        add => State.OnFailed += value;
        remove => State.OnFailed -= value;
    }

    static IEnumerable<RefusedRequest> Missed => State.Refused.Where(static r => r.IsMissed());

    public static bool HasRefused => Missed.Any();
    /// <summary>Whether the user waits for a refused request of their own, not only for data that load in the background.</summary>
    public static bool IsUserWaiting => Missed.Any(static r => !r.IsBackground);

    /// <summary>Whether a refused request loads data that the caller's screen is waiting for.</summary>
    public static bool Misses(Predicate<AddressableScenesList> inIsAwaited) => Missed.Any(r => r.IsFor(inIsAwaited));

    public static bool IsServerBusy => Missed.Any(static r => r.IsBusy);

    internal static string OutageKey => Application.GetPlayerModel()!.playerPrefKeys.serverUnavailableKey;
    internal static int Pupil => Application.Section == AppSection.Player ? Application.GetPlayerModel()?.currentStudent?.id ?? 0 : 0;

    internal static void AddRefused(RefusedRequest inRequest)
    {
        State.Refused.Add(inRequest);
        State.OnRefused?.Invoke();
    }

    /// <summary>Adds a failed download to the refused requests. The retry waits until the connection is back.</summary>
    /// <param name="inIsMissed">Returns whether the data are still needed and haven't arrived yet.</param>
    internal static void DownloadFailed(Action inTryAgain, Func<bool> inIsMissed, AddressableScenesList? inGroup = null) =>
        AddRefused(new RefusedRequest(Pupil, true, inGroup, false, inIsMissed, () => Application.GetSystem<InternetCheckSystem>()?.StartInternetCheck(() =>
        {
            if (inIsMissed()) inTryAgain();
        }), static () => { }));

    /// <summary>Sends all refused requests again, in their order. Those of another pupil are given up.</summary>
    public static void SendRefused() => SendRefused(static _ => true);

    internal static void SendRefused(Predicate<RefusedRequest> inWhich)
    {
        foreach (var request in Take(inWhich)) Host.Guard(request.IsPersonal && request.Pupil != Pupil ? request.GiveUp : request.Resend);
    }

    /// <summary>Sends the changes of staff again at once. The authoring tool shows them as under way until they are refused once more.</summary>
    internal static void TryChangesAgain()
    {
        foreach (var change in State.Changes) change.ForgiveRefusals();
        State.OnChange?.Invoke();
        SendRefused();
    }

    /// <summary>
    /// Gives up the refused requests that the user waits for, and notifies their callers. Data that load in the background are still needed and stay.
    /// </summary>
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
