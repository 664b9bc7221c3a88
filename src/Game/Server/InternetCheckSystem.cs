using System.Collections;
using Norvel.App;

namespace Norvel.Server;

/// <summary>What the last probe found. Only <see cref="Connected"/> counts as online.</summary>
public enum ConnectionStatus { Pending = 0, NoConnection = 1, WalledGarden = 2, Connected = 3 }

/// <summary>The gate that every request passes. While the back-end can't be reached requests wait here, and go out in their order.</summary>
public sealed class InternetCheckSystem : AppSystem
{
    const float TimeOut = 10, Interval = 10, IntervalWhenLost = 5;

    // Requests by their turn. Each gets an action that ends its turn, so that the next can follow.
    readonly SortedList<long, Action<Action>> waiting = [];
    long lastTurn;
    bool probeNow, isSendingWaiting;

    /// <summary>After every probe.</summary>
    public event Action? OnChecked;

    public ConnectionStatus Status { get; private set; }

    public override void Initialize()
    {
        StartRoutine(KeepChecking());
    }

    /// <summary>Runs the action now when the back-end can be reached, else as soon as it can.</summary>
    public void StartInternetCheck(Action? inOnCompleteCallback) => Pass(NextTurn(), end =>
    {
        inOnCompleteCallback?.Invoke();
        end();
    });

    internal long NextTurn() => ++lastTurn;

    /// <summary>Lets a request go out now, or at its turn when the back-end is there again. While some wait, all wait.</summary>
    internal void Pass(long inTurn, Action<Action> inSend)
    {
        if (Status == ConnectionStatus.Connected && !isSendingWaiting && waiting.Count == 0) inSend(static () => { });
        else Wait(inTurn, inSend);
    }

    /// <summary>Looks for the back-end at once, before the next probe is due.</summary>
    public void CheckNow() => probeNow = true;

    /// <summary>A request found nobody there. It keeps its turn among those that wait.</summary>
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

    /// <summary>One after the other: what was done first must also arrive first.</summary>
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

    IEnumerator KeepChecking()
    {
        // The back-end inside this process starts beside the first scene: not being there yet is no lost connection.
        var start = Host.Service<ProgramSettings>().ServerStart;
        while (start is { IsCompleted: false }) yield return null;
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
                },
                message => found = StatusOf(message));
            while (found == ConnectionStatus.Pending) yield return null;
            Status = found;
            // Whatever becomes of the message to the user, the requests go on.
            if (OnChecked != null) Host.Guard(OnChecked);
            SendWaiting();
            var next = Host.Clock.Seconds + (found == ConnectionStatus.NoConnection ? IntervalWhenLost : Interval);
            // A request that is kept back asks for a look at once, but not more than once a second.
            var soonest = Host.Clock.Seconds + 1;
            while (Host.Clock.Seconds < next && !(probeNow && Host.Clock.Seconds >= soonest)) yield return null;
        }
    }

    // A server that has too much to do is there all the same: each request hears that for itself.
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
