namespace Norvel.Server;

/// <summary>The state of <see cref="DataBaseManager"/>, which lasts as long as the process.</summary>
sealed class ServerState
{
    public static ServerState Current => GameHost.Current.Service<ServerState>();

    public bool IsInitialized;
    public DataBaseParameters Settings = new();
    public string Version = "";
    public string Language = "";
    /// <summary>How far the back-end's clock is ahead of this device's.</summary>
    public TimeSpan ClockLead;
    public AccessToken? Token;
    /// <summary>Increases whenever a user signs out.</summary>
    public int Person;
    /// <summary>Cancels all requests that lock the screen.</summary>
    public CancellationTokenSource Patience = new();
    /// <summary>The users' changes that have no response yet, also while they wait for a retry. Silent requests aren't included.</summary>
    public readonly List<OpenRequest> Changes = [];
    public Action? OnChange;
    /// <summary>The refused requests, in the order of their refusals.</summary>
    public readonly List<RefusedRequest> Refused = [];
    /// <summary>The actions that retry the requests which were refused because the session had ended.</summary>
    public readonly List<Action> Unauthorized = [];
    public bool HasSessionEnded;
    public Action? OnSessionEnded;
    public Action? OnRefused;
    public Action<string>? OnFailed;
    public Action<float>? OnDownloadProgress;
}
