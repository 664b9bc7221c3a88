/*
 * Runs a small HTTP server on a loopback port, so that a test decides each response byte by byte
 * and can read back the requests. The constructor starts Accept, which gives each connection its
 * own Serve loop: read a request, store it, ask the test's function, write the Answer. These loops
 * run in the background until the listener or their connection is closed, so a test disposes the
 * server at its end.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Norvel.Tests.Web;

/// <summary>A response that is sent exactly as written, so it can also be an invalid one.</summary>
sealed record Answer(string Text, bool Closes = false)
{
    public byte[] File { get; init; } = [];

    public static Answer Of(byte[] inFile, string inStatus = "200 OK") => new($"HTTP/1.1 {inStatus}\r\nContent-Length: {inFile.Length}\r\n\r\n") { File = inFile };
    /// <summary>
    /// The length counts UTF-8 bytes, not characters: {"a":"é"} has 9 characters but 10 bytes.
    /// </summary>
    public static Answer Ok(string inBody) => new($"HTTP/1.1 200 OK\r\nContent-Length: {Encoding.UTF8.GetByteCount(inBody)}\r\n\r\n{inBody}");
    /// <summary>
    /// Each header in inHeaders must bring its own \r\n, because Content-Length follows it
    /// directly.
    /// </summary>
    public static Answer Status(string inLine, string inHeaders = "") => new($"HTTP/1.1 {inLine}\r\n{inHeaders}Content-Length: 0\r\n\r\n");
}

/// <summary>Answers requests on a port of this computer and stores them.</summary>
sealed class TestServer : IDisposable
{
    readonly TcpListener listener;
    readonly Func<string, Answer> answer;
    readonly List<TcpClient> clients = [];

    public TestServer(Func<string, Answer> inAnswer)
    {
        answer = inAnswer;
        // Port 0 lets the system choose a free port, so several servers can run in one test. The
        // real number is known only after Start, which is why Address is set after it.
        listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        Address = $"http://{listener.LocalEndpoint}/";
        _ = Accept();
    }

    public string Address { get; }
    public List<string> Requests { get; } = [];
    public int Connections => clients.Count;

    /// <summary>Closes all connections, as a restart of the server does.</summary>
    public void HangUp()
    {
        lock (clients) clients.ForEach(inClient => inClient.Dispose());
    }

    public void Dispose()
    {
        listener.Stop();
        HangUp();
    }

    async Task Accept()
    {
        try
        {
            while (true)
            {
                var client = await listener.AcceptTcpClientAsync();
                lock (clients) clients.Add(client);
                _ = Serve(client);
            }
        }
        catch (Exception error) when (error is SocketException or ObjectDisposedException) { return; }
    }

    async Task Serve(TcpClient inClient)
    {
        try
        {
            using var stream = inClient.GetStream();
            while (await ReadRequest(stream) is { } request)
            {
                lock (Requests) Requests.Add(request);
                var reply = answer(request);
                await stream.WriteAsync((byte[])[.. Encoding.UTF8.GetBytes(reply.Text), .. reply.File]);
                // Returning disposes the stream and with it the connection. If the text was
                // shorter than its Content-Length, the client sees an answer that breaks off.
                if (reply.Closes) return;
            }
        }
        catch (Exception error) when (error is IOException or ObjectDisposedException) { return; }
    }

    static async Task<string?> ReadRequest(NetworkStream inStream)
    {
        var text = new StringBuilder();
        var buffer = new byte[64 << 10];
        // A read of 0 bytes means that the client has closed the connection. The null returned
        // then ends the loop in Serve.
        while (await inStream.ReadAsync(buffer) is > 0 and var count)
        {
            text.Append(Encoding.UTF8.GetString(buffer, 0, count));
            var request = text.ToString();
            var head = request.IndexOf("\r\n\r\n", StringComparison.Ordinal);
            if (head < 0) continue;
            const string Length = "Content-Length: ";
            var at = request.IndexOf(Length, StringComparison.OrdinalIgnoreCase);
            var length = at < 0 ? 0 : int.Parse(request[(at + Length.Length)..request.IndexOf("\r\n", at, StringComparison.Ordinal)]);
            // A request can arrive in several reads, so it counts as complete only with its body:
            // with the blank line at 50 and a length of 1, that is at 55 characters.
            if (request.Length >= head + 4 + length) return request;
        }
        return null;
    }
}
