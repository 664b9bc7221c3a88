/*
 * Tests the web client mostly against local servers: what it sends, how it retries, redirects and
 * downloads, and which texts it reports for failures. The client works with the queue of main, so
 * a test has to call main.RunUntil until its call has ended. The helper Send does this and returns
 * the callbacks as a list, such as "200 whole" and "end"; downloads are awaited through IsDone.
 * The tests of error texts and external addresses call their functions directly, without a server.
 */
using System.IO.Compression;
using Norvel.Engine;

namespace Norvel.Tests.Web;

public sealed class WebTests : IDisposable
{
    readonly MainThread main = new();
    readonly Engine.Web web;

    /// <summary>
    /// xUnit creates a new instance for each test case, so each one has its own queue, log and
    /// client.
    /// </summary>
    public WebTests() => web = new Engine.Web(main.Queue, main.Log);

    public void Dispose() => web.Dispose();

    [Fact]
    public void AFormArrivesInOrderWithItsHeaders()
    {
        using var server = new TestServer(_ => Answer.Ok("""{"a":"é"}"""));
        var steps = Send(new WebCall
        {
            Method = "DELETE",
            Address = server.Address + "v2/x?a=1",
            Headers = [new("X-APP-VERSION", "1.0 "), new("Lumora-locale", " "), new("Authorization", "Bearer abc")],
            Form = [new("z[]", "1,2"), new("name", "علي & +"), new("a", "")],
            QueryParams = [new("phone", "+9 1")]
        });

        Assert.Equal(["""200 {"a":"é"}""", "end"], steps);
        var request = Assert.Single(server.Requests);
        // The address already has a query, so the parameter is joined with & and not with a second
        // question mark. In its value "+9 1", the plus becomes %2B and the space becomes +.
        Assert.StartsWith("DELETE /v2/x?a=1&phone=%2B9+1 HTTP/1.1\r\n", request);
        Assert.Contains("Authorization: Bearer abc\r\n", request);
        // A header whose value is only a space is still sent under its name.
        Assert.Contains("Lumora-locale:", request);
        Assert.Contains("Content-Type: application/x-www-form-urlencoded\r\n", request);
        // The fields keep their order, and the empty one stays as "a=". Because the request must
        // end here, nothing may follow the form.
        Assert.EndsWith("\r\n\r\nz%5B%5D=1%2C2&name=%D8%B9%D9%84%D9%8A+%26+%2B&a=", request);
    }

    /// <summary>
    /// The second case sends no reason after its number, so the client has to add the standard one.
    /// The whole status line reaches the failure callback, without the "200 "-like prefix of a
    /// success.
    /// </summary>
    [Theory]
    [InlineData("404 Not Found", "HTTP/1.1 404 Not Found")]
    [InlineData("422 ", "HTTP/1.1 422 Unprocessable Entity")]
    [InlineData("503 Service Unavailable", "HTTP/1.1 503 Service Unavailable")]
    public void AnErrorStatusIsItsStatusLine(string inLine, string inText)
    {
        using var server = new TestServer(_ => Answer.Status(inLine));
        Assert.Equal([inText, "end"], Send(new WebCall { Address = server.Address }));
    }

    [Fact]
    public void ACompressedResponseIsReadAsItsText()
    {
        using var file = new MemoryStream();
        // The gzip stream writes its last bytes when it is disposed, so the file may be read only
        // after this. ToArray still works although the memory stream is closed by then.
        using (var gzip = new GZipStream(file, CompressionMode.Compress)) gzip.Write("مرحبا"u8);
        using var server = new TestServer(_ => new Answer($"HTTP/1.1 200 OK\r\nContent-Encoding: gzip\r\nContent-Length: {file.ToArray().Length}\r\n\r\n") { File = file.ToArray() });
        Assert.Equal(["200 مرحبا", "end"], Send(new WebCall { Address = server.Address }));
    }

    /// <summary>Both errors mean that there is no connection: without a network, the server's name can't be resolved.</summary>
    [Theory]
    [InlineData(HttpRequestError.NameResolutionError)]
    [InlineData(HttpRequestError.ConnectionError)]
    public void AnUnknownHostCountsAsALostConnection(HttpRequestError inError) =>
        Assert.Equal(Engine.Web.NoConnection, WebFailure.TextOf(new HttpRequestException(inError)));

    /// <summary>
    /// The cause is the message of the inner exception. The password of the second case contains
    /// both @ and /, so cutting at the first @ would leave "ss/word" in the log.
    /// </summary>
    [Theory]
    [InlineData("The certificate has expired", "The certificate has expired")]
    [InlineData("The proxy 'http://anna:p@ss/word@proxy:80/' answered 407", "The proxy 'http://proxy:80/' answered 407")]
    public void TheLogGivesTheCauseOfAFailureWithoutPasswords(string inCause, string inText) =>
        Assert.Equal(inText, WebFailure.CauseOf(new HttpRequestException("No connection, see inner exception", new IOException(inCause))));

    [Fact]
    public void AnInterruptedAnswerIsRequestedAgain()
    {
        var cut = new Answer("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf", Closes: true);
        var asked = 0;
        // Request 1 belongs to the first call, which has no retry and fails. Requests 2 and 3
        // belong to the second call: its first attempt is cut off too, and its one retry gets
        // "whole".
        using var server = new TestServer(_ => ++asked < 3 ? cut : Answer.Ok("whole"));

        Assert.Equal(["The answer broke off", "end"], Send(new WebCall { Address = server.Address }));
        Assert.Equal(["200 whole", "end"], Send(new WebCall { Address = server.Address, Retries = 1, RetryDelay = 0.01f }));
    }

    [Fact]
    public void AnEndlessAnswerEndsInTheTimeLimit()
    {
        // The server promises 100 bytes, sends 4 and keeps the connection open, so only the time
        // limit can end the call.
        using var server = new TestServer(_ => new Answer("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"));
        Assert.Equal(["The server did not answer in time", "end"], Send(new WebCall { Address = server.Address, Timeout = 0.2f }));
    }

    [Fact]
    public void ALongFormHasTimeToArrive()
    {
        using var server = new TestServer(inRequest =>
        {
            // The short form gets no response: on a busy computer, a delayed one might still arrive before the time limit is checked.
            if (inRequest.EndsWith("\r\n\r\na", StringComparison.Ordinal)) return new Answer("");
            Task.Delay(200).Wait();
            return Answer.Ok("stored");
        });
        // Both calls have the same Patience and differ only in the length of the body. The long
        // one succeeds only if its size extends the limit beyond the 200 ms that the server waits.
        Assert.Equal(["The server did not answer in time", "end"], Send(new WebCall { Method = "POST", Address = server.Address, Patience = 0.02f, Body = "a" }));
        Assert.Equal(["200 stored", "end"], Send(new WebCall { Method = "POST", Address = server.Address, Patience = 0.02f, Body = new('a', 200_000) }));
    }

    [Fact]
    public void AFailingSuccessStepEntersTheFailureStepAndTheFinalStepAlwaysRuns()
    {
        using var server = new TestServer(_ => Answer.Ok(""));
        var steps = new List<string>();
        // The exception of the success callback arrives as text in the failure callback. That one
        // throws as well, which must end up in the log and must not keep the final callback from
        // running.
        web.Send(new WebCall { Address = server.Address }, _ => throw new FormatException("no record"), inText =>
        {
            steps.Add(inText);
            throw new InvalidOperationException("worse");
        }, () => steps.Add("end"));
        main.RunUntil(() => steps.Contains("end"));
        Assert.Equal(["no record", "end"], steps);
        Assert.Contains("unhandled: worse", main.Lines);
    }

    /// <summary>
    /// The test servers use plain http too, but on the loopback address, where it is accepted. So
    /// the refusal depends on the host as well as on the scheme, and a relative address gets a text
    /// of its own.
    /// </summary>
    [Theory]
    [InlineData("http://example.org/", "The address is not a safe one (https)")]
    [InlineData("file:///etc/passwd", "The address is not a safe one (https)")]
    [InlineData("v2/pupils", "The address is not valid")]
    public void OnlyHttpsLeavesThisComputer(string inAddress, string inText) =>
        Assert.Equal([inText, "end"], Send(new WebCall { Address = inAddress }));

    [Fact]
    public void ARedirectObeysTheSameRulesAndGetsNoToken()
    {
        // The target listens on a port of its own, so the redirect leads to a different server,
        // which must not see the token.
        using var target = new TestServer(_ => Answer.Ok("there"));
        // A path with "/out" is redirected to an address that a direct call may not use either;
        // the redirect must fail with the same text.
        using var server = new TestServer(inRequest => Answer.Status("302 Found",
            inRequest.Contains("/out") ? "Location: http://example.org/\r\n" : $"Location: {target.Address}\r\n"));
        KeyValuePair<string, string>[] token = [new("Authorization", "Bearer abc")];

        Assert.Equal(["200 there", "end"], Send(new WebCall { Address = server.Address, Headers = token }));
        Assert.DoesNotContain("Bearer", Assert.Single(target.Requests));
        Assert.Equal(["The address is not a safe one (https)", "end"], Send(new WebCall { Address = server.Address + "out" }));
    }

    [Fact]
    public void OneConnectionServesManyRequestsAndARestartedServerIsFoundAgain()
    {
        using var server = new TestServer(_ => Answer.Ok("1"));
        // Send waits for the end of each call, so the requests follow one another and can share
        // one connection.
        for (var i = 0; i < 20; i++) Send(new WebCall { Method = "POST", Address = server.Address });
        Assert.Equal(1, server.Connections);
        // Only the connections are closed; the server keeps listening. The client has to replace
        // its dead connection without reporting a failure. Closed connections stay in the count,
        // so 2 means the first one and one new one.
        server.HangUp();
        Assert.Equal(["200 1", "end"], Send(new WebCall { Method = "POST", Address = server.Address }));
        Assert.Equal(2, server.Connections);
    }

    [Fact]
    public void ADownloadIsAuthorizedOnlyAtItsOwnServer()
    {
        using var other = new TestServer(_ => Answer.Ok("there"));
        using var server = new TestServer(_ => Answer.Status("302 Found", $"Location: {other.Address}\r\n"));
        // The first download gets the token and is redirected to the other server, the second goes
        // there directly. The other server therefore receives two requests, and neither may carry
        // the token.
        web.Authorize = address => address == server.Address ? "Bearer abc" : null;
        foreach (var address in new[] { server.Address, other.Address })
        {
            var download = web.Download(address);
            main.RunUntil(() => download.IsDone);
        }
        Assert.Contains("Authorization: Bearer abc\r\n", Assert.Single(server.Requests));
        Assert.Equal(2, other.Requests.Count);
        Assert.DoesNotContain("Bearer", string.Concat(other.Requests));
    }

    [Fact]
    public void ADownloadReplacesItsFileOnlyWhenComplete()
    {
        using var folder = new TestFolder();
        File.WriteAllText(folder["texts.json"], "old");
        var reply = new Answer("HTTP/1.1 200 OK\r\nContent-Length: 8\r\n\r\nhalf", Closes: true);
        // The function reads the variable at each request, so assigning a new reply below changes
        // what the same server answers.
        using var server = new TestServer(_ => reply);

        var download = web.Download(server.Address, folder["texts.json"]);
        main.RunUntil(() => download.IsDone);
        // 4 of the promised 8 bytes arrived, which gives the fraction 0.5. The old file must be
        // untouched after this.
        Assert.Equal((4, 8, "The answer broke off"), (download.Received, download.Total, download.Error));
        Assert.Equal(0.5f, download.Fraction);
        Assert.Equal("old", File.ReadAllText(folder["texts.json"]));

        reply = Answer.Ok("complete");
        download = web.Download(server.Address, folder["texts.json"]);
        main.RunUntil(() => download.IsDone);
        Assert.Equal((null, 1f), (download.Error, download.Fraction));
        Assert.Equal("complete", File.ReadAllText(folder["texts.json"]));
        // One file in the folder means that the failed attempt left no partial file behind.
        Assert.Single(Directory.GetFiles(folder.Path));
    }

    [Fact]
    public void ADownloadForContentHasASizeLimit()
    {
        using var server = new TestServer(static _ => Answer.Ok("0123456789"));
        // The answer has 10 bytes, so a limit of 10 still admits it and 9 does not. When it is too
        // large, the text is empty and not a shortened answer.
        foreach (var (largest, error, text) in new (int, string?, string)[] { (10, null, "0123456789"), (9, "The answer is too large", "") })
        {
            var download = web.DownloadContent(server.Address, largest, static _ => { });
            main.RunUntil(() => download.IsDone);
            Assert.Equal((error, text), (download.Error, download.Text));
        }
    }

    /// <summary>
    /// The space and the quotation mark are escaped, while $(id) stays as it is, because no shell
    /// reads the argument. For null, no command is made at all: paths, other schemes and options
    /// such as --help are not opened.
    /// </summary>
    [Theory]
    [InlineData("https://example.org/a b?x=$(id)&y=\"", "https://example.org/a%20b?x=$(id)&y=%22")]
    [InlineData("http://example.org", "http://example.org/")]
    [InlineData("file:///usr/bin/id", null)]
    [InlineData("/usr/bin/id", null)]
    [InlineData("javascript:alert(1)", null)]
    [InlineData("--help", null)]
    [InlineData("", null)]
    public void AnExternalAddressIsOneArgumentAndNeverAProgram(string inText, string? inArgument)
    {
        var command = ExternalAddress.CommandFor(inText);
        Assert.Equal(inArgument, command?.ArgumentList[^1]);
        // Without a command there is nothing to check, so null counts as false here.
        Assert.False(command?.UseShellExecute ?? false);
    }

    /// <summary>Sends a request and returns the callbacks that ran, in order.</summary>
    List<string> Send(WebCall inCall)
    {
        var steps = new List<string>();
        // A success is recorded with its status and a failure only with its text, so comparing the
        // list shows which callback ran, how often and in which order.
        web.Send(inCall, inReply => steps.Add($"{inReply.StatusCode} {inReply.Text}"), steps.Add, () => steps.Add("end"));
        main.RunUntil(() => steps.Contains("end"));
        return steps;
    }
}
