namespace Norvel.Backend.Http;

/// <summary>What all requests of one running server share.</summary>
sealed class Site(Store store, BackendOptions options) : IDisposable
{
    public Store Store => store;
    public Clock Clock { get; } = new();
    public Translations Translations { get; } = new();
    /// <summary>Opens the test controls; null keeps them closed.</summary>
    public string? DevKey { get; init; }
    public string BaseAddress { get; set; } = "";
    public string DocumentAddress => BaseAddress + "/resources/documents";

    /// <summary>One line for whoever runs the server; never with passwords, codes or tokens.</summary>
    public void Log(string inLine) => options.Log?.Invoke(inLine);

    public void Dispose() => store.Dispose();
}
