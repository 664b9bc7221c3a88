namespace Norvel.Server;

/// <summary>What the request manager remembers for the life of the process.</summary>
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
    /// <summary>Grows whenever somebody signs out.</summary>
    public int Person;
    /// <summary>Ends all that the screen is locked for.</summary>
    public CancellationTokenSource Patience = new();
    /// <summary>What users have changed and is still to be answered, however often it has to be sent.</summary>
    public readonly List<OpenRequest> Changes = [];
    public Action? OnChange;
    /// <summary>In the order of the refusals.</summary>
    public readonly List<RefusedRequest> Refused = [];
    /// <summary>Send again what was refused because nobody was signed in any more.</summary>
    public readonly List<Action> Unauthorized = [];
    public bool HasSessionEnded;
    public Action? OnSessionEnded;
    public Action? OnRefused;
    public Action<string>? OnFailed;
    public Action<float>? OnDownloadProgress;
}
