namespace Norvel.Engine;

/// <summary>A request. Headers and parameters are sent in the given order.</summary>
public sealed class WebCall
{
    public string Method { get; set; } = "GET";
    public string Address { get; set; } = "";
    public IEnumerable<KeyValuePair<string, string>> Headers { get; set; } = [];
    public string ContentType { get; set; } = "application/x-www-form-urlencoded";

    /// <summary>Sent URL-encoded as the body when there is no <see cref="Body"/>.</summary>
    public IEnumerable<KeyValuePair<string, string>> Form { get; set; } = [];
    public string? Body { get; set; }

    /// <summary>Appended to the address as its query.</summary>
    public IEnumerable<KeyValuePair<string, string>> QueryParams { get; set; } = [];

    /// <summary>Seconds that an attempt waits for the response to begin, and again for it to be complete; 0 for no limit. Sending a long body has extra time.</summary>
    public float Timeout { get; set; } = 30;

    /// <summary>Seconds until the response has to begin, for callers that prefer to retry early; 0 to use <see cref="Timeout"/>.</summary>
    public float Patience { get; set; }

    /// <summary>Cancels the request, as if its timeout had expired.</summary>
    public CancellationToken Stop { get; set; }

    /// <summary>The number of retries after a failed attempt, and the seconds before each.</summary>
    public int Retries { get; set; }
    public float RetryDelay { get; set; }
}

/// <param name="Date">The server's time when it answered, to the second.</param>
public sealed record WebReply(string Text, int StatusCode, DateTimeOffset? Date);
