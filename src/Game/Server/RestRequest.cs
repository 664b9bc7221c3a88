using Norvel.App;

namespace Norvel.Server;

/// <summary>A request on its way to the back-end. Builders fill in the limits and headers, callers the form or the query.</summary>
public sealed class RestRequest
{
    /// <summary>So many refusals are no accident.</summary>
    internal const int Few = 3;

    public string uri = "";
    public string method = "GET";
    public Form headers = [];
    public string contentType = "application/json";
    public Form form = [];
    /// <summary>Makes the form when the request leaves, which may be long after it was asked for.</summary>
    public Func<Form>? makeForm;
    /// <summary>Asked when the request would leave. One that may not is over without an answer.</summary>
    public Func<bool>? mayLeave;
    /// <summary>Asked when it would leave, and again when it is answered or has failed. Whoever has gone on since hears nothing of it.</summary>
    public Func<bool>? isWanted;
    /// <summary>Cancelled when nobody waits for it any more: others may be queueing behind it.</summary>
    public CancellationToken stop;
    /// <summary>Whether somebody would miss it if it never went out again.</summary>
    internal bool IsMissed() => isWanted?.Invoke() != false && mayLeave?.Invoke() != false;
    public string? body;
    public Form queryParams = [];
    public int timeout;
    /// <summary>Seconds until an answer begins; 0 for as long as the whole may take.</summary>
    int patience;
    public int retries;
    public float retryDelay;
    /// <summary>The user hears nothing when it fails, nor is asked when an overloaded server refuses it: what it carries lies on the device, or isn't missed.</summary>
    public bool isSilent;
    /// <summary>Refusals that its caller knows what to do about: the user hears nothing of them here.</summary>
    public Predicate<string>? seesTo;
    /// <summary>Asks who somebody is: a refusal is its answer, and its caller speaks of it.</summary>
    public bool isSignIn;
    /// <summary>Fetches what a screen will need. It is worth a word to the user only while somebody waits.</summary>
    public bool isBackground;
    /// <summary>The screen that needs it, where that is known.</summary>
    public AddressableScenesList? group;
    /// <summary>Without a connection it fails at once, in place of waiting for one with the others.</summary>
    public bool isImpatient;
    /// <summary>What it changes, where neither its address says that nor something new is made each time.</summary>
    public string? subject;
    /// <summary>A program that ends before the answer takes nothing along: it lies on the device, or is asked for anew.</summary>
    public bool comesAgain;
    /// <summary>So often it goes out again when nobody knows whether it arrived. Only what does no harm twice may.</summary>
    public int repeats;
    /// <summary>The back-end may have heard of it. While it waits for a connection it has not.</summary>
    internal bool hasLeft;
    /// <summary>In the authoring tool: nobody has heard the answer to an earlier try.</summary>
    internal bool mayHaveArrived;
    /// <summary>Why nobody knows what has become of the first try. A later one that finds no connection changes nothing about that.</summary>
    internal string? unheard;
    /// <summary>So many tries were refused. In the authoring tool only those count that follow one of which nobody knows what has become.</summary>
    internal int refusals;
    /// <summary>Nobody waits for it any more: it goes out no more, either.</summary>
    internal bool isGivenUp;
    /// <summary>How many people had signed out before whoever asked for it signed in; nothing where nobody had to.</summary>
    internal int? person;
    RestRequest? first;
    /// <summary>An overloaded server refused it before.</summary>
    internal bool isAgain;

    /// <summary>The one that its caller has sent; all later ones are tries of it.</summary>
    internal RestRequest First => first ?? this;

    /// <summary>It still goes out by itself, but its author should know.</summary>
    internal bool IsRefused => refusals >= Few;

    /// <summary>Somebody has changed something and has it nowhere else.</summary>
    internal bool IsChange => method != "GET" && !isSilent && !isSignIn;
    internal object Subject => subject ?? (method == "POST" ? (object)this : uri);

    /// <summary>Somebody waits for it, or soon will: where no answer begins it goes out again, and then has all the time that others have.</summary>
    internal void ExpectSoon() => (patience, repeats) = (5, 1);

    internal WebCall ToCall()
    {
        if (makeForm != null)
        {
            form = makeForm();
            DataBaseManager.LogRequestBody(this);
        }
        return new()
        {
            Method = method,
            Address = uri,
            Headers = headers,
            ContentType = contentType,
            Form = form,
            Body = body,
            QueryParams = queryParams,
            Timeout = timeout,
            Patience = patience,
            Retries = retries,
            RetryDelay = retryDelay
        };
    }

    /// <summary>The same request again, whole, with today's headers and limits.</summary>
    internal RestRequest Renewed()
    {
        var (again, today) = ((RestRequest)MemberwiseClone(), DataBaseManager.CreateGetRequest(uri));
        (again.first, again.patience) = (First, 0);
        (again.headers, again.timeout, again.retries, again.retryDelay) = (today.headers, today.timeout, today.retries, today.retryDelay);
        return again;
    }
}
