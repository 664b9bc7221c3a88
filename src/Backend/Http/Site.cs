namespace Norvel.Backend.Http;

/// <summary>The state that all requests of one running server share.</summary>
sealed class Site : IDisposable
{
    readonly Action<string>? log;
    readonly Action<string, string>? sms;
    readonly Action? damaged;
    /// <summary>Requests wait for the database here, in the order of their arrival. The store's own lock would block a thread for each of them.</summary>
    readonly SemaphoreSlim database = new(1);

    public Site(Store inStore, BackendOptions inOptions, string inBaseAddress)
    {
        Store = inStore;
        log = inOptions.Log;
        sms = inOptions.Sms;
        damaged = inOptions.Damaged;
        Clock = new(inOptions.Time);
        KeepsSignIns = inOptions.KeepsSignIns;
        BaseAddress = inBaseAddress;
        IsShared = inOptions.Address != null;
        Allowance = IsShared ? new() : null;
        Strangers = IsShared ? new(Log) : null;
        PublicAddress = inOptions.Address?.AbsoluteUri.TrimEnd('/') ?? inBaseAddress;
        Chat = new(this);
    }

    public Store Store { get; }
    public ChatCenter Chat { get; }
    public Clock Clock { get; }
    /// <summary>Limits password hashing to half of the processor's cores, so that it doesn't slow down pupils who are playing.</summary>
    public SemaphoreSlim Hashing { get; } = new(Math.Max(1, Environment.ProcessorCount / 2));
    public Translations Translations { get; } = new();
    /// <summary>The key that opens the test controls under /dev/; null disables them.</summary>
    public string? DevKey { get; init; }
    public bool KeepsSignIns { get; }
    /// <summary>True for a common back-end, which other computers reach. Its users don't trust each other, so it sets limits that a family's own back-end doesn't need.</summary>
    public bool IsShared { get; }
    /// <summary>Null for a family's own back-end.</summary>
    public Allowance? Allowance { get; }
    /// <summary>True when codes appear on the screen. A common back-end without test controls has its administrator read them out instead.</summary>
    public bool ShowsCodes => !IsShared || !string.IsNullOrEmpty(DevKey);
    /// <summary>Null for a family's own back-end.</summary>
    public Strangers? Strangers { get; }
    /// <summary>The address on this computer.</summary>
    public string BaseAddress { get; }
    /// <summary>The address that devices use. Addresses in responses begin with it.</summary>
    public string PublicAddress { get; }
    public string DocumentAddress => PublicAddress + "/resources/documents";

    /// <summary>Logs a message for the operator of the server. The message must never contain passwords, codes or tokens.</summary>
    public void Log(string inLine) => log?.Invoke(inLine);

    public void Damaged() => damaged?.Invoke();

    public void SendSms(string inPhone, string inCode) => sms?.Invoke(inPhone, inCode);

    /// <summary>Runs a transaction when it is the turn of this queue. A family's own back-end has no turns.</summary>
    public async Task<T> Do<T>(string inQueue, string inKind, Func<Db, T> inWork, CancellationToken inStop)
    {
        using var turn = await Turn(inQueue, inKind, inStop);
        // Once it is a request's turn, the request is carried out even if its connection is lost.
        await database.WaitAsync(CancellationToken.None);
        try { return Store.Do(inWork); }
        finally { database.Release(); }
    }

    public async ValueTask<IDisposable?> Turn(string inQueue, string inKind, CancellationToken inStop) =>
        Allowance is { } allowance ? await allowance.Turn(inQueue, inKind, inStop) : null;

    public void Dispose()
    {
        Hashing.Dispose();
        Allowance?.Dispose();
        Store.Dispose();
    }
}
