namespace Norvel.Backend.Http;

/// <summary>The state that all requests of one running server share.</summary>
sealed class Site : IDisposable
{
    readonly Action<string>? log;
    readonly Action<string, string>? sms;
    readonly Action? damaged;
    readonly Store store;
    readonly Turns database = new(1);

    public Site(Store inStore, BackendOptions inOptions, string inBaseAddress)
    {
        store = inStore;
        log = inOptions.Log;
        sms = inOptions.Sms;
        damaged = inOptions.Damaged;
        Clock = new(inOptions.Time);
        KeepsSignIns = inOptions.KeepsSignIns;
        BaseAddress = inBaseAddress;
        IsShared = inOptions.Address != null;
        SmsProgram = IsShared ? inOptions.SmsProgram : null;
        Allowance = IsShared ? new() : null;
        Strangers = IsShared ? new(Log, "wrong passwords, wrong codes or new phone numbers") : null;
        Messages = IsShared ? new(Log, "requests for text messages") : null;
        PublicAddress = inOptions.Address?.AbsoluteUri.TrimEnd('/') ?? inBaseAddress;
        Chat = new(this);
    }

    /// <summary>The asker of what the server does by itself.</summary>
    public const string Server = "server";

    public ChatCenter Chat { get; }
    public Clock Clock { get; }
    /// <summary>Limits password hashing to half of the processor's cores, so that it doesn't slow down pupils who are playing.</summary>
    public Turns Hashing { get; } = new(Math.Max(1, Environment.ProcessorCount / 2));
    public Translations Translations { get; } = new();
    /// <summary>The key that opens the test controls under /dev/; null disables them.</summary>
    public string? DevKey { get; init; }
    public bool KeepsSignIns { get; }
    /// <summary>True for a common back-end, which other computers reach. Its users don't trust each other, so it sets limits that a family's own back-end doesn't need.</summary>
    public bool IsShared { get; }
    /// <summary>Null for a family's own back-end.</summary>
    public Allowance? Allowance { get; }
    /// <summary>True when codes appear on the screen. A common back-end without test controls sends them by text message, or its administrator reads them out.</summary>
    public bool ShowsCodes => !IsShared || !string.IsNullOrEmpty(DevKey);
    /// <summary>The program that sends text messages for a common back-end; null if it has none.</summary>
    public string? SmsProgram { get; }
    /// <summary>Null for a family's own back-end.</summary>
    public Strangers? Strangers { get; }
    /// <summary>The text messages that each network address has had sent today; null for a family's own back-end.</summary>
    public Strangers? Messages { get; }
    /// <summary>The address on this computer.</summary>
    public string BaseAddress { get; }
    /// <summary>The address that devices use. Addresses in responses begin with it.</summary>
    public string PublicAddress { get; }
    public string DocumentAddress => PublicAddress + "/resources/documents";

    /// <summary>Logs a message for the operator of the server. The message must never contain passwords, codes or tokens.</summary>
    public void Log(string inLine) => log?.Invoke(inLine);

    public void Damaged() => damaged?.Invoke();

    public void SendSms(string inPhone, string inCode) => sms?.Invoke(inPhone, inCode);

    /// <summary>Runs a transaction when it is this asker's turn: the only way to the database while the server is running.</summary>
    public Task<T> Do<T>(string inAsker, Func<Db, T> inWork, CancellationToken inStop = default) => database.Do(inAsker, () => store.Do(inWork), inStop);

    public Task Do(string inAsker, Action<Db> inWork) => Do(inAsker, db =>
    {
        inWork(db);
        return true;
    });

    /// <summary>For whom a request uses the database. On a family's own back-end, all requests have the same asker, so they run in the order of their arrival.</summary>
    public string AskerOf(HttpContext inContext) => Allowance?.AskerOf(inContext) ?? "";

    public void Dispose()
    {
        Allowance?.Dispose();
        store.Dispose();
    }
}
