namespace Norvel.Backend;

public sealed record BackendOptions
{
    /// <summary>0 takes a free one.</summary>
    public int Port { get; init; }

    /// <summary>Holds the database and the accounts file. Made when missing.</summary>
    public required string DataFolder { get; init; }

    /// <summary>The course and its resources; without it the folder "course" beside the program.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>Without it "accounts.json" in the data folder.</summary>
    public string? AccountsFile { get; init; }

    /// <summary>Opens the test controls under /dev/ to callers that know this key. Without it the one in the accounts file does.</summary>
    public string? DevKey { get; init; }

    /// <summary>Tests let the time pass by hand.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>Gets the phone, with its country's prefix, and the code of every text message that a real service would send; an empty code once that of the last one was used.</summary>
    public Action<string, string>? Sms { get; init; }

    /// <summary>A request has found the database damaged: it won't get better by itself.</summary>
    public Action? Damaged { get; init; }

    /// <summary>Takes the server's own reports, a line or more at a time. Without it the server is silent.</summary>
    public Action<string>? Log { get; init; }
}
