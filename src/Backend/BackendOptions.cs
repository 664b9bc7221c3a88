using System.Net.Sockets;

namespace Norvel.Backend;

public sealed record BackendOptions
{
    /// <summary>0 takes any free port.</summary>
    public int Port { get; init; }

    /// <summary>The listening socket to use in place of <see cref="Port"/>, from <see cref="BackendServer.Listen"/>. The server closes it.</summary>
    public Socket? Socket { get; init; }

    /// <summary>The https address that other computers use when a web server passes their requests on. By default only this computer is served.</summary>
    public Uri? Address { get; init; }

    /// <summary>The folder of the database and the accounts file. Created when missing.</summary>
    public required string DataFolder { get; init; }

    /// <summary>The folder of the course and its resources. By default the folder "course" beside the program.</summary>
    public string? ContentFolder { get; init; }

    /// <summary>The path of the accounts file. By default "accounts.json" in the data folder.</summary>
    public string? AccountsFile { get; init; }

    /// <summary>Opens the test controls under /dev/ to callers that send this key. By default the key in the accounts file is used.</summary>
    public string? DevKey { get; init; }

    /// <summary>True when users stay signed in for any length of time. By default a device is signed out 90 days after its last request.</summary>
    public bool KeepsSignIns { get; init; }

    /// <summary>The source of the current time. Tests pass one that they advance by hand.</summary>
    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>
    /// Called for every text message that a real service would send, with the phone in international form and the code. Called again when the user
    /// has to be reminded of a code that is still valid. An empty code means that the phone's code was used.
    /// </summary>
    public Action<string, string>? Sms { get; init; }

    /// <summary>
    /// The path of the program that sends the codes of a common back-end by text message. It gets the phone number as its argument and the text as its input.
    /// By default the administrator reads the codes out.
    /// </summary>
    public string? SmsProgram { get; init; }

    /// <summary>Called when a request finds that the database is damaged. No retry will change that.</summary>
    public Action? Damaged { get; init; }

    /// <summary>Called with the server's log messages, each of one or more lines. By default nothing is logged.</summary>
    public Action<string>? Log { get; init; }
}
