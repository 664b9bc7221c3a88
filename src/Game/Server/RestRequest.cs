using Norvel.App;

namespace Norvel.Server;

/// <summary>Who waits for the response to a request. That decides what follows a failure.</summary>
public enum RequestSort
{
    /// <summary>
    /// The user has asked for it. By default, the screen is locked until the response arrives; requests of all other sorts never
    /// lock it. If an overloaded server refuses the request, a family decides whether it is sent again.
    /// </summary>
    Awaited,
    /// <summary>
    /// Loads what a screen will need. The user is told about a failure only while they wait for
    /// that screen. If no response begins within five seconds, the request is sent once more.
    /// </summary>
    Ahead,
    /// <summary>The user isn't told about a failure: the data are stored on this device, or can be missing.</summary>
    Silent,
    /// <summary>Signs a user in. A refusal is a normal response, which the caller reports to the user.</summary>
    SignIn
}

/// <summary>
/// A request to the back-end. <see cref="DataBaseManager"/> creates it with timeout and headers; the caller sets the sort, and the form or the query.
/// </summary>
public sealed class RestRequest
{
    public string uri = "";
    public string method = "GET";
    public Form headers = [];
    public string contentType = "application/json";
    public Form form = [];
    /// <summary>
    /// Creates the form when the request is sent, which may be long after the call. If it returns null, the request ends without being sent.
    /// </summary>
    public Func<Form?>? makeForm;
    public string? body;
    public Form queryParams = [];
    public int timeout;
    public int retries;
    public float retryDelay;

    public RequestSort sort;
    /// <summary>
    /// The request can safely be sent twice, so it is sent again if its response got lost. In the authoring tool, the same holds for all changes
    /// that aren't <see cref="RequestSort.Silent"/>; those marked here are also sent again after an error of the back-end.
    /// </summary>
    public bool isHarmlessTwice;
    /// <summary>
    /// Without a connection the request fails at once, and doesn't wait for one. The same holds for all requests that lock a family's screen.
    /// </summary>
    public bool isNowOrNever;
    /// <summary>Returns false once the response is no longer needed. Then the request isn't sent any more, and its callbacks don't run.</summary>
    public Func<bool>? isWanted;
    /// <summary>
    /// Cancelled when the response is no longer needed. After a lost connection, requests are sent one after the other, so this one could delay others.
    /// </summary>
    public CancellationToken stop;
    /// <summary>The screen that needs the response, or the group of data to which it belongs, if known.</summary>
    public AddressableScenesList? group;
    /// <summary>Returns true for errors that the caller handles itself: the user gets no other message about them.</summary>
    public Predicate<string>? seesTo;

    // Only the authoring tool sets the fields below.

    /// <summary>
    /// Identifies what the request changes. By default, the address does so, but each POST request counts as the change of a new record.
    /// </summary>
    public string? subject;
    /// <summary>Changes with the same queue are sent one after the other. By default, these are the changes with the same <see cref="subject"/>.</summary>
    public string? queue;
    /// <summary>
    /// Nothing is lost if the program ends before the response: the change is stored on this device, or the program will request it again.
    /// </summary>
    public bool comesAgain;

    /// <returns>Null when there is nothing left to send.</returns>
    internal WebCall? ToCall(float inPatience)
    {
        if (makeForm != null)
        {
            if (makeForm() is not { } made) return null;
            form = made;
        }
        if (method != "GET") DataBaseManager.LogRequestBody(this);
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
            Patience = inPatience,
            Retries = retries,
            RetryDelay = retryDelay
        };
    }
}
