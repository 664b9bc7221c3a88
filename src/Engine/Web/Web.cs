using System.Net;
using System.Net.Http.Headers;
using System.Text;

namespace Norvel.Engine;

/// <summary>
/// Sends requests to web servers by https. Plain http is allowed only to this computer and for content. All callbacks run on the main thread.
/// </summary>
public sealed class Web : IDisposable
{
    /// <summary>The error text when no connection was made. No part of the request was sent then.</summary>
    public const string NoConnection = "No connection to the server";

    const int MostRedirects = 5;
    /// <summary>The bytes per second of the slowest line that can still send a long body.</summary>
    const int SlowestUpload = 2000;
    const long LargestAnswer = 64 << 20;

    readonly MainQueue queue;
    readonly Log log;
    readonly CancellationTokenSource closing = new();
    readonly Lazy<HttpClient> client = new(Connect);

    // Other libraries that connect to the back-end, such as that of the chat, use the default proxy.
    static Web() => HttpClient.DefaultProxy = new OutsideProxy(HttpClient.DefaultProxy);

    /// <summary>Returns the Authorization header for a download from this address, or null for none. It is called on other threads.</summary>
    public Func<string, string?>? Authorize { get; set; }

    /// <summary>The number of requests and downloads whose callbacks haven't run yet.</summary>
    public int UnderWay { get; private set; }

    public Web(MainQueue inQueue, Log inLog)
    {
        queue = inQueue;
        log = inLog;
    }

    /// <summary>
    /// Sends a request, then runs the success or the failure callback, and at last the final one. An exception in the success callback
    /// also runs the failure callback, so a caller handles a response that it can't use like a missing one.
    /// </summary>
    public void Send(WebCall inCall, Action<WebReply>? inSuccess, Action<string>? inFailure, Action? inFinally = null)
    {
        // Copied now, because the caller may change its call object once this method returns.
        var (attempts, delay, timeout, stop) = (inCall.Retries + 1, TimeSpan.FromSeconds(inCall.RetryDelay), Limit(inCall.Timeout), inCall.Stop);
        var build = Prepare(inCall, out var length);
        var patience = Limit(inCall.Patience > 0 ? inCall.Patience : inCall.Timeout, length);
        UnderWay++;
        _ = Task.Run(async () =>
        {
            WebReply? reply = null;
            var failure = "";
            for (var attempt = 1; attempt <= attempts; attempt++)
            {
                try
                {
                    if (attempt > 1) await Task.Delay(delay, closing.Token);
                    reply = await Attempt(build, patience, timeout, stop);
                    break;
                }
                catch (Exception error)
                {
                    if (closing.IsCancellationRequested) return;
                    failure = WebFailure.TextOf(error);
                    if (stop.IsCancellationRequested) break;
                    log.Info($"A request failed: {WebFailure.CauseOf(error)}");
                }
            }
            queue.Post(() => Complete(reply, failure, inSuccess, inFailure, inFinally));
        });
    }

    /// <summary>
    /// Sends a GET request, authorized by <see cref="Authorize"/>, and stores the response, in memory or in a file. The
    /// state of the download can be read in every frame; the callback is called at its end.
    /// </summary>
    /// <param name="inFile">The file is written under a temporary name and renamed when it is complete; null keeps the response in memory.</param>
    public WebDownload Download(string inAddress, string? inFile = null, Action<WebDownload>? inDone = null) =>
        Start(new WebDownload(inFile, closing.Token), inAddress, Checked, inDone);

    /// <summary>Downloads a file that content refers to, into memory. Plain http is allowed.</summary>
    /// <param name="inLargest">The maximum number of bytes. A longer response is a failure.</param>
    public WebDownload DownloadContent(string inAddress, int inLargest, Action<WebDownload> inDone) =>
        Start(new WebDownload(null, closing.Token) { Largest = inLargest }, inAddress, CheckedForContent, inDone);

    WebDownload Start(WebDownload inDownload, string inAddress, Func<string, Uri> inCheck, Action<WebDownload>? inDone)
    {
        UnderWay++;
        _ = Task.Run(async () =>
        {
            var failure = default(string);
            try { await Run(inDownload, inAddress, inCheck); }
            catch (Exception error) { failure = WebFailure.TextOf(error); }
            queue.Post(() =>
            {
                UnderWay--;
                if (inDownload.Finish(failure)) inDone?.Invoke(inDownload);
            });
        });
        return inDownload;
    }

    /// <summary>Downloads a file as a part of longer background work, without waiting for the main thread.</summary>
    /// <param name="inHead">The bytes with which the file begins, if they are known; only the rest is requested.</param>
    /// <exception cref="WebFailure">The download failed; the message says why.</exception>
    internal async Task Fetch(string inAddress, string inFile, byte[] inHead, Action<int> inReceived)
    {
        var download = new WebDownload(inFile, closing.Token, inReceived) { Head = inHead };
        try { await Run(download, inAddress, Checked); }
        catch (Exception error) { throw new WebFailure(WebFailure.TextOf(error)); }
        finally { download.Finish(null); }
    }

    Task Run(WebDownload inDownload, string inAddress, Func<string, Uri> inCheck) => inDownload.Run(inStop => Open(() =>
    {
        var request = new HttpRequestMessage(HttpMethod.Get, inCheck(inAddress));
        if (Authorize?.Invoke(inAddress) is { } login) request.Headers.TryAddWithoutValidation("Authorization", login);
        if (inDownload.Head.Length > 0) request.Headers.Range = new RangeHeaderValue(inDownload.Head.Length, null);
        return request;
    }, HttpCompletionOption.ResponseHeadersRead, inCheck, inStop));

    public void Dispose()
    {
        closing.Cancel();
        if (client.IsValueCreated) client.Value.Dispose();
    }

    static HttpClient Connect() => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        UseCookies = false,
        AutomaticDecompression = DecompressionMethods.All,
        PooledConnectionIdleTimeout = TimeSpan.FromMinutes(2),
        ConnectTimeout = TimeSpan.FromSeconds(15),
        // After a change of the network, the old connection is closed within seconds. With a shorter timeout, a slow line would lose
        // working connections, too, because the response to a ping arrives after the pictures that the server has already sent.
        KeepAlivePingDelay = TimeSpan.FromSeconds(3),
        KeepAlivePingTimeout = TimeSpan.FromSeconds(20),
        KeepAlivePingPolicy = HttpKeepAlivePingPolicy.WithActiveRequests
    })
    { Timeout = Timeout.InfiniteTimeSpan };

    void Complete(WebReply? inReply, string inFailureText, Action<WebReply>? inSuccess, Action<string>? inFailure, Action? inFinally)
    {
        UnderWay--;
        try
        {
            if (inReply is null) inFailure?.Invoke(inFailureText);
            else if (!Succeed(inReply, inSuccess, out var fault)) inFailure?.Invoke(fault);
        }
        finally { inFinally?.Invoke(); }
    }

    bool Succeed(WebReply inReply, Action<WebReply>? inSuccess, out string outFault)
    {
        outFault = "";
        try
        {
            inSuccess?.Invoke(inReply);
            return true;
        }
        catch (Exception error)
        {
            log.Exception(error);
            outFault = error.Message;
            return false;
        }
    }

    /// <param name="inLength">The bytes to send first. Without time for them, a long list of results would never arrive over a slow line.</param>
    static TimeSpan Limit(float inSeconds, int inLength = 0) =>
        inSeconds > 0 ? TimeSpan.FromSeconds(inSeconds + inLength / SlowestUpload) : Timeout.InfiniteTimeSpan;

    async Task<WebReply> Attempt(Func<HttpRequestMessage> inBuild, TimeSpan inPatience, TimeSpan inTimeout, CancellationToken inStop)
    {
        using var limit = CancellationTokenSource.CreateLinkedTokenSource(closing.Token, inStop);
        limit.CancelAfter(inPatience);
        using var reply = await Open(inBuild, HttpCompletionOption.ResponseHeadersRead, Checked, limit.Token);
        limit.CancelAfter(inTimeout);
        await reply.Content.LoadIntoBufferAsync(LargestAnswer, limit.Token);
        return new WebReply(TextOf(await reply.Content.ReadAsByteArrayAsync(limit.Token)), (int)reply.StatusCode, reply.Headers.Date);
    }

    /// <summary>
    /// Sends a request. If a GET request is redirected, follows it under the same rules for
    /// the new address; the Authorization header is sent only to the first server.
    /// </summary>
    async Task<HttpResponseMessage> Open(Func<HttpRequestMessage> inBuild, HttpCompletionOption inOption, Func<string, Uri> inCheck, CancellationToken inStop)
    {
        Uri? movedTo = null;
        for (var moves = 0; ; moves++)
        {
            using var request = inBuild();
            // By https, all requests to a server share one connection.
            request.Version = HttpVersion.Version20;
            if (movedTo is not null)
            {
                if (!IsSameServer(request.RequestUri!, movedTo)) request.Headers.Remove("Authorization");
                request.RequestUri = movedTo;
            }
            var reply = await client.Value.SendAsync(request, inOption, inStop);
            if (reply.IsSuccessStatusCode) return reply;
            using (reply)
            {
                var isMoved = (int)reply.StatusCode is 301 or 302 or 303 or 307 or 308;
                if (!isMoved || request.Method != HttpMethod.Get || reply.Headers.Location is not { } location || moves == MostRedirects)
                    throw WebFailure.Of(reply);
                movedTo = inCheck(new Uri(request.RequestUri!, location).AbsoluteUri);
            }
        }
    }

    static bool IsSameServer(Uri inOne, Uri inOther) =>
        Uri.Compare(inOne, inOther, UriComponents.SchemeAndServer, UriFormat.Unescaped, StringComparison.OrdinalIgnoreCase) == 0;

    static Func<HttpRequestMessage> Prepare(WebCall inCall, out int outLength)
    {
        var method = new HttpMethod(inCall.Method);
        var address = WithQuery(inCall.Address, Encode(inCall.QueryParams));
        var headers = inCall.Headers.ToArray();
        var contentType = inCall.ContentType;
        var body = method == HttpMethod.Get ? null : Encoding.UTF8.GetBytes(inCall.Body ?? Encode(inCall.Form));
        outLength = body?.Length ?? 0;
        return () =>
        {
            var request = new HttpRequestMessage(method, Checked(address));
            if (body is not null)
            {
                request.Content = new ByteArrayContent(body);
                if (MediaTypeHeaderValue.TryParse(contentType, out var type)) request.Content.Headers.ContentType = type;
            }
            foreach (var (name, value) in headers) request.Headers.TryAddWithoutValidation(name, value);
            return request;
        };
    }

    static string Encode(IEnumerable<KeyValuePair<string, string>> inPairs) =>
        string.Join('&', inPairs.Select(inPair => $"{WebUtility.UrlEncode(inPair.Key)}={WebUtility.UrlEncode(inPair.Value)}"));

    static string WithQuery(string inAddress, string inQuery) =>
        inQuery == "" ? inAddress : $"{inAddress}{(inAddress.Contains('?') ? '&' : '?')}{inQuery}";

    static Uri Checked(string inAddress) =>
        CheckedForContent(inAddress) is { } address && (address.Scheme == Uri.UriSchemeHttps || address.IsLoopback) ? address : throw new WebFailure("The address is not a safe one (https)");

    static Uri CheckedForContent(string inAddress)
    {
        if (!Uri.TryCreate(inAddress, UriKind.Absolute, out var address)) throw new WebFailure("The address is not valid");
        if (address.Scheme != Uri.UriSchemeHttps && address.Scheme != Uri.UriSchemeHttp) throw new WebFailure("The address is not a safe one (https)");
        return address;
    }

    internal static string TextOf(ReadOnlySpan<byte> inBytes)
    {
        var mark = Encoding.UTF8.Preamble;
        return Encoding.UTF8.GetString(inBytes.StartsWith(mark) ? inBytes[mark.Length..] : inBytes);
    }
}
