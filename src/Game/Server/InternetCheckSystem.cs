using System.Collections;
using Norvel.App;

namespace Norvel.Server;

/// <summary>The result of the last connection check. Only <see cref="Connected"/> counts as online.</summary>
public enum ConnectionStatus { Pending = 0, NoConnection = 1, WalledGarden = 2, Connected = 3 }

/// <summary>
/// Checks the connection regularly. While the back-end can't be reached, requests wait here, and are then sent in their order. They don't wait
/// for the first check.
/// </summary>
public sealed class InternetCheckSystem : AppSystem
{
    const float TimeOut = 10, Interval = 10, IntervalWhenLost = 5;

    // The waiting requests by their turn. Each gets an action to call at its end, which sends the next one.
    readonly SortedList<long, Action<Action>> waiting = [];
    long lastTurn;
    bool probeNow, isSendingWaiting, hasBegun;

    /// <summary>Raised after every connection check.</summary>
    public event Action? OnChecked;

    public ConnectionStatus Status { get; private set; }

    bool CanSend => Status == ConnectionStatus.Connected || Status == ConnectionStatus.Pending && hasBegun;

    public override void Initialize()
    {
        StartRoutine(KeepChecking());
    }

    /// <summary>Runs the action now, or once the back-end can be reached if the last check has failed.</summary>
    public void StartInternetCheck(Action? inOnCompleteCallback) => Pass(NextTurn(), end =>
    {
        inOnCompleteCallback?.Invoke();
        end();
    });

    internal long NextTurn() => ++lastTurn;

    /// <summary>Sends a request now, or at its turn once the back-end can be reached. While other requests wait, a new one waits, too.</summary>
    internal void Pass(long inTurn, Action<Action> inSend)
    {
        if (CanSend && !isSendingWaiting && waiting.Count == 0) inSend(static () => { });
        else Wait(inTurn, inSend);
    }

    /// <summary>Checks the connection at once, before the next check is due.</summary>
    public void CheckNow() => probeNow = true;

    /// <summary>Called when a request couldn't reach the back-end. The request keeps its turn among those that wait.</summary>
    internal void ConnectionLost(long inTurn, Action<Action> inSend)
    {
        if (Status == ConnectionStatus.Connected) Status = ConnectionStatus.NoConnection;
        Wait(inTurn, inSend);
    }

    void Wait(long inTurn, Action<Action> inSend)
    {
        waiting[inTurn] = inSend;
        probeNow = true;
    }

    /// <summary>Sends the waiting requests one after the other, so that earlier changes also arrive first.</summary>
    void SendWaiting()
    {
        if (isSendingWaiting || waiting.Count == 0 || Status != ConnectionStatus.Connected) return;
        isSendingWaiting = true;
        var send = waiting.Values[0];
        waiting.RemoveAt(0);
        void End()
        {
            isSendingWaiting = false;
            SendWaiting();
        }
        try { send(End); }
        catch (Exception error)
        {
            Host.Log.Exception(error);
            End();
        }
    }

    /// <summary>Sends the first requests of the program together, because they don't depend on each other.</summary>
    void Begin()
    {
        hasBegun = true;
        Action<Action>[] first = [.. waiting.Values];
        waiting.Clear();
        foreach (var send in first) Host.Guard(() => send(static () => { }));
    }

    IEnumerator KeepChecking()
    {
        // The back-end inside this process starts together with the first scene. Until it listens, all requests wait.
        var start = Host.Service<ProgramSettings>().ServerStart;
        while (start is { IsCompleted: false }) yield return null;
        Begin();
        while (true)
        {
            var found = ConnectionStatus.Pending;
            probeNow = false;
            var probe = new WebCall { Address = Application.Parameters.database.BaseUrl + "/connectivity", Timeout = TimeOut };
            Host.Web.Send(probe,
                reply =>
                {
                    found = reply is { StatusCode: 204, Text.Length: 0 } ? ConnectionStatus.Connected : ConnectionStatus.WalledGarden;
                    if (found == ConnectionStatus.Connected) DataBaseManager.SetClock(reply.Date);
                    else Host.Log.Info("The connection check wasn't answered by the back-end: its address is wrong, or the network asks for a sign-in.");
                },
                message => found = StatusOf(message));
            while (found == ConnectionStatus.Pending) yield return null;
            Status = found;
            // A listener that throws must not stop the waiting requests.
            if (OnChecked != null) Host.Guard(OnChecked);
            SendWaiting();
            var next = Host.Clock.Seconds + (found == ConnectionStatus.NoConnection ? IntervalWhenLost : Interval);
            // A waiting request asks for a check at once, but there is at most one check a second.
            var soonest = Host.Clock.Seconds + 1;
            while (Host.Clock.Seconds < next && !(probeNow && Host.Clock.Seconds >= soonest)) yield return null;
        }
    }

    // An overloaded server counts as connected: requests are still sent, and each handles its own refusal.
    static ConnectionStatus StatusOf(string inError) => DataBaseManager.GetStatusCode(inError) switch
    {
        "" => ConnectionStatus.NoConnection,
        DataBaseManager.BusyStatus => ConnectionStatus.Connected,
        _ => ConnectionStatus.WalledGarden
    };

    public override void ReleaseReferences()
    {
        waiting.Clear();
        OnChecked = null;
    }
}
