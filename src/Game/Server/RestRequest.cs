using Norvel.App;

namespace Norvel.Server;

/// <summary>Who waits for the answer of a request. What follows when none comes goes by that.</summary>
public enum RequestSort
{
    /// <summary>Somebody has asked for it. When an overloaded server refuses it, a family decides whether it goes out again.</summary>
    Awaited,
    /// <summary>Fetches what a screen will need: worth a word to the user only while somebody waits there. Where no answer begins within five seconds it goes out once more.</summary>
    Ahead,
    /// <summary>The user hears nothing of it: what it carries lies on the device, or isn't missed.</summary>
    Silent,
    /// <summary>Asks who somebody is: a refusal is its answer, and its caller speaks of it.</summary>
    SignIn
}

/// <summary>What goes to the back-end. Builders fill in the limits and headers, callers the sort, and the form or the query.</summary>
public sealed class RestRequest
{
    public string uri = "";
    public string method = "GET";
    public Form headers = [];
    public string contentType = "application/json";
    public Form form = [];
    /// <summary>Makes the form when the request leaves, which may be long after it was asked for. Nothing ends it there.</summary>
    public Func<Form?>? makeForm;
    public string? body;
    public Form queryParams = [];
    public int timeout;
    public int retries;
    public float retryDelay;

    public RequestSort sort;
    /// <summary>It goes out again when its answer got lost. So does all that staff change, unless it is silent.</summary>
    public bool isHarmlessTwice;
    /// <summary>Without a connection it fails at once, in place of waiting for one with the others. So does all that locks a family's screen.</summary>
    public bool isNowOrNever;
    /// <summary>Until when somebody wants it. From then on it goes out no more, and nobody hears of it.</summary>
    public Func<bool>? isWanted;
    /// <summary>Cancelled when nobody waits for it any more: others may be queueing behind it.</summary>
    public CancellationToken stop;
    /// <summary>The screen that needs it, where that is known.</summary>
    public AddressableScenesList? group;

    // Only for what staff change.

    /// <summary>Refusals that its caller knows what to do about: the user hears nothing of them here.</summary>
    public Predicate<string>? seesTo;
    /// <summary>What it changes, where neither its address says that nor something new is made each time.</summary>
    public string? subject;
    /// <summary>A program that ends before the answer takes nothing along: it lies on the device, or is asked for anew.</summary>
    public bool comesAgain;

    /// <returns>Nothing when there is nothing left to send.</returns>
    internal WebCall? ToCall(float inPatience)
    {
        if (makeForm != null)
        {
            if (makeForm() is not { } made) return null;
            form = made;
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
            Patience = inPatience,
            Retries = retries,
            RetryDelay = retryDelay
        };
    }
}
