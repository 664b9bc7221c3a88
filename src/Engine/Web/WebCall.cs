namespace Norvel.Engine;

/// <summary>One request. Pairs are sent in the order given.</summary>
public sealed class WebCall
{
    public string Method { get; set; } = "GET";
    public string Address { get; set; } = "";
    public IEnumerable<KeyValuePair<string, string>> Headers { get; set; } = [];
    public string ContentType { get; set; } = "application/x-www-form-urlencoded";

    /// <summary>Sent URL-encoded as the body when there is no <see cref="Body"/>.</summary>
    public IEnumerable<KeyValuePair<string, string>> Form { get; set; } = [];
    public string? Body { get; set; }

    /// <summary>Appended to the address.</summary>
    public IEnumerable<KeyValuePair<string, string>> QueryParams { get; set; } = [];

    /// <summary>Seconds for one attempt until an answer begins, and again until it is whole; 0 waits for ever.</summary>
    public float Timeout { get; set; } = 30;

    /// <summary>Seconds until an answer begins, for whoever would rather ask anew; 0 where <see cref="Timeout"/> says enough.</summary>
    public float Patience { get; set; }

    /// <summary>Ends it early, as if its time were over.</summary>
    public CancellationToken Stop { get; set; }

    /// <summary>Further attempts after a failed one, and the seconds between them.</summary>
    public int Retries { get; set; }
    public float RetryDelay { get; set; }
}

/// <param name="Date">The time at the server when it answered, to the second.</param>
public sealed record WebReply(string Text, int StatusCode, DateTimeOffset? Date);
