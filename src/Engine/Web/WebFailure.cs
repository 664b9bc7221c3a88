using System.Net;
using System.Text.RegularExpressions;

namespace Norvel.Engine;

/// <summary>
/// An expected failure of a request. Callers look for status codes in the text, so an HTTP error
/// consists of its status line only, and no text ever contains an address or a port.
/// </summary>
public sealed class WebFailure(string inText) : Exception(inText)
{
    internal static WebFailure Of(HttpResponseMessage inReply)
    {
        var reason = string.IsNullOrEmpty(inReply.ReasonPhrase) ? new HttpResponseMessage(inReply.StatusCode).ReasonPhrase : inReply.ReasonPhrase;
        return new WebFailure($"HTTP/1.1 {(int)inReply.StatusCode} {reason}".TrimEnd());
    }

    internal static string TextOf(Exception inError) => inError switch
    {
        WebFailure => inError.Message,
        OperationCanceledException => "The server did not answer in time",
        // Without a network, the server's name can't be resolved either.
        HttpRequestException { HttpRequestError: HttpRequestError.NameResolutionError or HttpRequestError.ConnectionError } => Web.NoConnection,
        HttpRequestException { HttpRequestError: HttpRequestError.SecureConnectionError } => "No safe connection to the server",
        HttpRequestException { HttpRequestError: HttpRequestError.ConfigurationLimitExceeded } => "The answer is too large",
        HttpRequestException or HttpIOException => "The answer broke off",
        UnauthorizedAccessException or IOException => "The answer could not be stored",
        _ => inError.Message
    };

    /// <summary>The cause of a failure, for the log. An error of a proxy contains the proxy's address, from which the password is removed.</summary>
    internal static string CauseOf(Exception inError) =>
        inError is OperationCanceledException ? TextOf(inError) : Regex.Replace(inError.GetBaseException().Message, "//.*@", "//");
}

/// <summary>Uses the computer's own proxy settings, but always connects to this computer directly.</summary>
sealed class OutsideProxy(IWebProxy inOwn) : IWebProxy
{
    public ICredentials? Credentials { get => inOwn.Credentials; set => inOwn.Credentials = value; }
    public Uri? GetProxy(Uri inTarget) => inTarget.IsLoopback ? null : inOwn.GetProxy(inTarget);
    public bool IsBypassed(Uri inTarget) => inTarget.IsLoopback || inOwn.IsBypassed(inTarget);
}
