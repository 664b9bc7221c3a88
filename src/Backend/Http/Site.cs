namespace Norvel.Backend.Http;

/// <summary>What all requests of one running server share.</summary>
sealed class Site : IDisposable
{
    readonly Action<string>? log;
    readonly Action<string, string>? sms;
    readonly Action? damaged;

    public Site(Store inStore, BackendOptions inOptions)
    {
        Store = inStore;
        log = inOptions.Log;
        sms = inOptions.Sms;
        damaged = inOptions.Damaged;
        Clock = new(inOptions.Time);
        Chat = new(this);
    }

    public Store Store { get; }
    public ChatCenter Chat { get; }
    public Clock Clock { get; }
    /// <summary>Places for hashing passwords. Whoever only wants to play needs the other half of the processor.</summary>
    public SemaphoreSlim Hashing { get; } = new(Math.Max(1, Environment.ProcessorCount / 2));
    public Translations Translations { get; } = new();
    /// <summary>Opens the test controls; null keeps them closed.</summary>
    public string? DevKey { get; init; }
    public string BaseAddress { get; set; } = "";
    public string DocumentAddress => BaseAddress + "/resources/documents";

    /// <summary>One line for whoever runs the server; never with passwords, codes or tokens.</summary>
    public void Log(string inLine) => log?.Invoke(inLine);

    public void Damaged() => damaged?.Invoke();

    public void SendSms(string inPhone, string inCode) => sms?.Invoke(inPhone, inCode);

    public void Dispose()
    {
        Hashing.Dispose();
        Store.Dispose();
    }
}
