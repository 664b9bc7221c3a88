/*
 * Tests the support chat and the push messages of the backend from outside, through real web
 * sockets and HTTP requests. A chat test signs in over HTTP and joins with Enter, which goes
 * through the Engine.IO and Socket.IO handshake by hand; after that it exchanges raw packets
 * through Say and Hear. Push tests open their socket with Connect alone and need no handshake.
 * Packets are heard in the order of their arrival, so a test must read the earlier ones before the
 * one it checks, and can prove that nothing came in between. Waiting is replaced by moving the
 * backend's clock with Time.Pass.
 */
using System.Net.WebSockets;
using System.Text;
using System.Text.Json;
using Dapper;
using Microsoft.Data.Sqlite;

namespace Norvel.Tests;

public sealed class ChatTests : IAsyncLifetime
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so conversations, sign-ins and
    /// clock changes don't carry over to the next case.
    /// </summary>
    readonly TestBackend backend = new();

    public ValueTask InitializeAsync() => backend.InitializeAsync();
    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>
    /// Replacing "http" also turns "https" into "wss". The default path asks for version 4 of
    /// Engine.IO and starts with a web socket at once, without polling first.
    /// </summary>
    async Task<ClientWebSocket> Connect(string inPath = "/socket.io/?EIO=4&transport=websocket")
    {
        var socket = new ClientWebSocket();
        await socket.ConnectAsync(new(backend.Address.Replace("http", "ws") + inPath), default);
        return socket;
    }

    static Task Say(ClientWebSocket inSocket, string inText) => inSocket.SendAsync(Encoding.UTF8.GetBytes(inText), WebSocketMessageType.Text, true, default);

    /// <summary>
    /// Waits until something arrives, so call it only when a packet is due. It receives once: a
    /// packet must fit into 4096 bytes, or the next call would return its rest. A close frame has
    /// no bytes and gives "".
    /// </summary>
    static async Task<string> Hear(ClientWebSocket inSocket)
    {
        var buffer = new byte[4096];
        var part = await inSocket.ReceiveAsync(buffer, default);
        return Encoding.UTF8.GetString(buffer, 0, part.Count);
    }

    /// <summary>
    /// Returns the server's answer unchecked, because some tests expect a refusal: "40" begins a
    /// successful join, "44" an error.
    /// </summary>
    async Task<(ClientWebSocket Socket, string Answer)> Enter(string inStudent, string inToken)
    {
        var socket = await Connect();
        // The server speaks first. Its open packet, type 0, has to be read here, or it would be
        // taken for the answer to the join.
        Assert.StartsWith("0{\"sid\":", await Hear(socket));
        // In "40", 4 is an Engine.IO message and 0 a Socket.IO connect; the JSON after it carries
        // the credentials. Because of the two dollar signs, only double braces insert a value.
        await Say(socket, $$"""40{"studentId":"{{inStudent}}","token":"{{inToken}}"}""");
        return (socket, await Hear(socket));
    }

    [Fact]
    public async Task AMessageReachesEveryScreenAndTheAnswerIsKept()
    {
        var token = await backend.SignIn();
        var (phone, welcome) = await Enter("1002", token);
        var (tablet, _) = await Enter("1002", token);
        Assert.StartsWith("40{\"sid\":", welcome);
        // 42 is a message (4) with an event (2), followed by the event's name and argument. The
        // quotes in the text show whether it is escaped again on its way out.
        await Say(phone, """42["new message","The sound is \"off\""]""");
        // The sender gets its own message back, too. Reading it on the tablet also clears the way
        // for the answer that is checked next.
        foreach (var socket in new[] { phone, tablet })
            Assert.Contains("\"message\":\"The sound is \\\"off\\\"\",\"senderId\":1002", await Hear(socket));

        await backend.Dev("POST /dev/support", """{"userId":1002,"message":"Is it plugged in?"}""");
        Assert.Contains("Is it plugged in?", await Hear(tablet));
        var conversation = (await backend.Send("GET /v3/students/1002/support/conversation", token)).Data;
        Assert.Equal("1", conversation.Text("unSeenMessagesCount"));
        // Assert.Single also shows that the pupil's message, which came through the socket, isn't
        // in the stored conversation.
        Assert.Equal("support", Assert.Single(conversation.List("messages")).Text("senderType"));
        await backend.Form($"POST /v3/students/1002/support/conversation/{conversation.Int("id")}/mark-seen", token);
        Assert.Equal("0", (await backend.Send("GET /v3/students/1002", token)).Data.GetProperty("conversationModels").Text("unSeenMessagesCount"));
    }

    /// <summary>The automatic answer promises an answer by a teacher, so it must not come after that answer.</summary>
    [Fact]
    public async Task NoAutomaticAnswerFollowsThatOfATeacher()
    {
        await backend.Restart(inAddress: new("https://lumora.school.example"));
        var (phone, _) = await Enter("1002", await backend.SignIn());
        await backend.Form("POST /v3/students/1002/support/conversation", await backend.SignIn(), "message", "What is a lamp?");
        // After two seconds the automatic answer has begun to "type" but hasn't been sent, which
        // leaves time for the teacher to answer first.
        backend.Time.Pass(TimeSpan.FromSeconds(2));
        Assert.Contains("typing_start", await Hear(phone));
        Assert.Contains("client_start_typing", await Hear(phone));
        var question = (await backend.Send("GET /v3/support/conversations", await backend.SignInStaff())).Data[0];
        await backend.Form($"POST /v3/support/conversations/{question.Int("id")}", await backend.SignInStaff(), "message", "It shines.", "lastMessage", $"{question.Int("lastMessage")}");
        Assert.Contains("It shines.", await Hear(phone));
        // The typing ends within this second. As typing_end is the very next packet after the
        // teacher's words, no automatic answer came between them.
        backend.Time.Pass(TimeSpan.FromSeconds(1));
        Assert.Contains("typing_end", await Hear(phone));
    }

    [Fact]
    public async Task AMessageThatComesTwiceIsStoredOnce()
    {
        var token = await backend.SignIn();
        // The second "a" is dropped as a repetition, but messages with an empty number are never
        // compared: one "a", one "b" and two without a number make 4.
        foreach (var number in new[] { "a", "a", "b", "", "" })
            await backend.Form("POST /v3/support/conversation", token, "message", "Yes", "number", number);
        Assert.Equal(4, (await backend.Send("GET /v3/support/conversation", token)).Data.List("messages").Count());
    }

    /// <param name="inDays">The days on which messages were written, counted from today. Days to come were stored while the clock was wrong.</param>
    [Theory]
    [InlineData("devices/tablet/", false, -40, -32)]
    [InlineData("devices/tablet/", true, -40, -29)]
    [InlineData("devices/tablet/", false, 400)]
    [InlineData("devices/tablet/", true, 400, 0)]
    [InlineData("", true, -400)]
    public async Task MessagesWithoutAnAccountAreDeletedAMonthAfterTheLastOne(string inWriter, bool inStay, params int[] inDays)
    {
        var request = $"GET /v3/{inWriter}support/conversation";
        var token = await backend.SignIn();
        // Reading the conversation yields an id even before anything was written, and the rows
        // below need it.
        var conversationId = (await backend.Send(request, token)).Data.Int("id");
        // Written directly to the database, because the test has to choose sentAt itself. Without
        // pooling, the file is released at the end of the block.
        await using (var database = new SqliteConnection($"Data Source={backend.DataFolder}/backend.db;Pooling=False"))
            foreach (var day in inDays)
                database.Execute("INSERT INTO messages (conversationId, fromSupport, message, sentAt, seenAt) VALUES (@conversationId, 0, 'A word in confidence', @sentAt, '')",
                    new { conversationId, sentAt = backend.Time.GetUtcNow().AddDays(day).ToString("yyyy-MM-dd'T'HH:mm:ss'Z'") });
        backend.Time.Pass(TimeSpan.FromMinutes(1));
        // A conversation stays or goes as a whole. With -40 and -29 both messages stay, as the
        // last is less than a month old; with -40 and -32 both go. A date 400 days ahead doesn't
        // keep a conversation, but a message of today beside it does.
        Assert.Equal(inStay ? inDays.Length : 0, (await backend.Send(request, token)).Data.List("messages").Count());
        Assert.Equal(inStay, backend.Holds("A word in confidence"));
    }

    /// <summary>Pings come every 25 seconds and must be answered within 20. One client answers after 19 seconds, the other never.</summary>
    [Fact]
    public async Task AClientThatAnswersPingsStaysConnectedAndGetsAllMessages()
    {
        var token = await backend.SignIn();
        var (quiet, _) = await Enter("1002", token);
        var (silent, _) = await Enter("1002", token);
        for (var i = 0; i < 3; i++)
        {
            // The first ping is due after 25 seconds. Each round then uses 19 seconds for the
            // answer, so 6 more lead to the next ping: 25 + 19 + 6 = 50.
            backend.Time.Pass(TimeSpan.FromSeconds(i == 0 ? 25 : 6));
            Assert.Equal("2", await Hear(quiet));
            // The silent client gets only this ping. Its time is up at 45 seconds, before the
            // second ping at 50.
            if (i == 0) Assert.Equal("2", await Hear(silent));
            backend.Time.Pass(TimeSpan.FromSeconds(19));
            await Say(quiet, "3");
            // The acknowledgement of this event shows that the server has handled the pong before it.
            await Say(quiet, """427["initial_event","Initial data"]""");
            // In the event, 7 is the number under which the client wants an acknowledgement; 43
            // followed by the same 7 is that acknowledgement, here without data.
            Assert.Equal("437[]", await Hear(quiet));
        }
        await backend.Dev("POST /dev/support", """{"userId":1002,"message":"Still there?"}""");
        Assert.Contains("Still there?", await Hear(quiet));
        // The silent client was cut off without a close frame, so receiving throws instead of
        // returning "".
        await Assert.ThrowsAsync<WebSocketException>(() => Hear(silent));
    }

    [Theory]
    [InlineData("sign out", true)]
    [InlineData("sign out", false)]
    [InlineData("new password", true)]
    [InlineData("delete the child", false)]
    public async Task AClientThatLosesItsAccessIsDisconnectedFromTheChat(string inHow, bool inListens)
    {
        var (token, other) = (await backend.SignIn(), await backend.SignInAnother());
        // The chat uses the second sign-in. Deleting the child and changing the password are done
        // with the first, so they must also reach sockets of other sign-ins.
        var (gone, _) = await Enter("1002", other);
        if (inHow == "sign out") await backend.Form("POST /v3/auth/logout", other);
        else if (inHow == "delete the child") await backend.Form("DELETE /v3/students/1002", token, "password", TestBackend.Password);
        else
        {
            await backend.Form("POST /v3/auth/password-reset/create", token, "phone", TestBackend.Parent);
            var code = (await backend.Dev("GET /dev/sms")).Json.EnumerateArray().Last().Text("code")!;
            // The code from the text message serves twice: as proof for the reset and as the new
            // password.
            await backend.Form("POST /v3/auth/password-reset/reset", token, "phone", TestBackend.Parent, "token", code, "password", code);
        }
        // The lost access must show in both directions: when the server has a message to deliver,
        // and when the client sends one.
        if (inListens) await backend.Dev("POST /dev/support", """{"userId":1002,"message":"For the family"}""");
        else await Say(gone, """42["new message","I am still here"]""");
        // Hear returns "" for the close frame, and CloseStatus is set only once that frame was
        // received. So the message for the family wasn't delivered before it.
        Assert.Equal("", await Hear(gone));
        Assert.Equal(WebSocketCloseStatus.NormalClosure, gone.CloseStatus);
    }

    [Fact]
    public async Task OnlyAuthorizedClientsCanJoinAChat()
    {
        var stranger = await backend.SignIn(TestBackend.Other);
        Assert.Equal("""44{"message":"unauthorized"}""", (await Enter("1002", stranger)).Answer);
        // A room number serves as its own token only for devices without an account, as below; for
        // a pupil it is refused.
        Assert.Equal("""44{"message":"unauthorized"}""", (await Enter("1002", "1002")).Answer);

        // The encoded name stands for "my device/1". Its slash must not split the path, and both
        // requests must lead to the same conversation.
        await backend.Form("POST /v3/devices/my%20device%2F1/support/conversation", "", "message", "Hello");
        var conversation = (await backend.Send("GET /v3/devices/my%20device%2F1/support/conversation")).Data;
        var room = conversation.Int("roomId").ToString();
        Assert.Equal("Hello", conversation.GetProperty("messages")[0].Text("message"));
        Assert.StartsWith("40", (await Enter(room, room)).Answer);
        Assert.Equal(400, (await backend.Send("GET /socket.io/?EIO=4&transport=polling")).Code);
    }

    /// <summary>
    /// After ten wrong guesses of a room number, devices without a signed-in user can't join the chat for a minute. Further attempts don't
    /// prolong this.
    /// </summary>
    [Fact]
    public async Task ADeviceCanJoinTheChatAgainAfterAMinute()
    {
        await backend.Form("POST /v3/devices/knocking/support/conversation", "", "message", "Hello");
        var room = (await backend.Send("GET /v3/devices/knocking/support/conversation")).Data.Int("roomId").ToString();
        for (var i = 0; i < 10; i++)
            Assert.StartsWith("44", (await Enter("5", "5")).Answer);
        backend.Time.Pass(TimeSpan.FromSeconds(40));
        // After 40 seconds even the right number is refused. These ten attempts are the ones that
        // must not prolong the wait.
        for (var i = 0; i < 10; i++)
            Assert.StartsWith("44", (await Enter(room, room)).Answer);
        // 40 + 21 = 61 seconds after the wrong guesses, but only 21 after the latest attempts, so
        // joining would still fail if those counted.
        backend.Time.Pass(TimeSpan.FromSeconds(21));
        Assert.StartsWith("40", (await Enter(room, room)).Answer);
    }

    [Fact]
    public async Task APushMessageSignsItsDeviceInOnce()
    {
        await backend.Form("POST /v2/push-notifications/subscribe", await backend.SignIn(), "token", "device-1");
        using var device = await Connect("/push?token=device-1");
        await backend.Dev("POST /dev/push", """{"parentId":1001,"action":"1","redirectTo":"10","studentId":"1002","pushNotificationTitle":"Come back"}""");
        var push = JsonElement.Parse(await Hear(device));
        Assert.Equal("10", push.Text("redirectTo"));
        // The token only signs a device in. It gives no access by itself.
        Assert.Equal(401, (await backend.Send("GET /v3/students", push.Text("authToken")!)).Code);
        var signIn = $"POST /v3/auth/login?authType=token_based&token={push.Text("authToken")}";
        Assert.Equal(1001, (await backend.Form(signIn, "")).Data.GetProperty("parent").Int("id"));
        // The first sign-in has used up the token, so the same request now fails.
        Assert.Equal(401, (await backend.Form(signIn, "")).Code);

        await backend.Dev("POST /dev/push", """{"parentId":1001}""");
        push = JsonElement.Parse(await Hear(device));
        // This token is new and unused, so only its age of eleven minutes can be the reason for
        // the refusal.
        backend.Time.Pass(TimeSpan.FromMinutes(11));
        Assert.Equal(401, (await backend.Form("POST /v2/check-parent", "", "token", push.Text("authToken")!)).Code);
    }

    /// <summary>A push message signs its device in, so a device that was signed out must get none.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task ADeviceThatWasSignedOutGetsNoMessages(bool inByNewPassword)
    {
        // The password is kept in a variable because a reset replaces it, and the device must sign
        // in again below.
        var (token, password) = (await backend.SignInAnother(), TestBackend.Password);
        await backend.Form("POST /v2/push-notifications/subscribe", token, "token", "device-2");
        using var device = await Connect("/push?token=device-2");
        if (inByNewPassword)
        {
            await backend.Form("POST /v3/auth/password-reset/create", "", "phone", TestBackend.Parent);
            password = (await backend.Dev("GET /dev/sms")).Json.EnumerateArray().Last().Text("code")!;
            await backend.Form("POST /v3/auth/password-reset/reset", "", "phone", TestBackend.Parent, "token", password, "password", password);
        }
        else await backend.Form("POST /v3/auth/logout", token, "token", "device-2");
        await backend.Dev("POST /dev/push", """{"parentId":1001,"pushNotificationTitle":"Too late"}""");
        await backend.Form("POST /v2/push-notifications/subscribe", await backend.SignInAnother(inPassword: password), "token", "device-2");
        await backend.Dev("POST /dev/push", """{"parentId":1001,"pushNotificationTitle":"Welcome back"}""");
        // "Too late" was sent first and to the same open socket. That "Welcome back" is the first
        // message heard shows that the other was neither delivered nor kept for later.
        Assert.Equal("Welcome back", JsonElement.Parse(await Hear(device)).Text("pushNotificationTitle"));
    }
}
