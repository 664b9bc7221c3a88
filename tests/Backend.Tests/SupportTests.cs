/*
 * Plays families, children and strangers who write to support, and a teacher who answers them,
 * against a running server. Ask sends a question and Messages reads a conversation as the asker
 * sees it; Talks and Answer work from the teacher's side, and Line turns a conversation into one
 * string to compare. Answer needs an element that Talks has returned, and the age of that element
 * affects the result. Tests move the server's clock through backend.Time, directly or in WaitFor,
 * and the automatic answers depend on it.
 */
using System.Text.Json;

namespace Norvel.Tests;

/// <summary>Teachers answer the questions of families on a common back-end.</summary>
public sealed class SupportTests : IAsyncLifetime
{
    const string Parent = "/v3/support/conversation", Child = "/v3/students/1002/support/conversation", Device = "/v3/devices/tablet/support/conversation";

    readonly TestBackend backend = new();

    /// <summary>
    /// The backend's own InitializeAsync has to come first, because it copies the filled database
    /// into the folder; Restart only stops the server and starts another there. The address makes
    /// it a common back-end: a Restart without one gives a family's own.
    /// </summary>
    public async ValueTask InitializeAsync()
    {
        await backend.InitializeAsync();
        await backend.Restart(inAddress: new("https://lumora.school.example"));
    }

    public ValueTask DisposeAsync() => backend.DisposeAsync();

    /// <summary>
    /// A path with a device is sent without a token, as nobody has signed in there; other paths get
    /// the default parent's token. Only the status comes back, so a refusal goes unnoticed unless
    /// the test compares it.
    /// </summary>
    async Task<int> Ask(string inPath, string inText) =>
        (await backend.Form("POST " + inPath, inPath.Contains("/devices/", StringComparison.Ordinal) ? "" : await backend.SignIn(), "message", inText)).Code;

    async Task<List<JsonElement>> Talks() => [.. (await backend.Send("GET /v3/support/conversations", await backend.SignInStaff())).Data.EnumerateArray()];

    /// <summary>
    /// The newest message comes first, so [0] is the latest one.
    /// </summary>
    async Task<List<JsonElement>> Messages(string inPath) => [.. (await backend.Send("GET " + inPath, inPath == Device ? "" : await backend.SignIn())).Data.List("messages")];

    /// <summary>
    /// lastMessage is taken from inTalk, so it names the last message the teacher had seen when
    /// Talks was called, not the last there is now. inNumber identifies an answer, so that one sent
    /// twice is stored once. With "/settle" the conversation stops waiting without any text.
    /// </summary>
    async Task<int> Answer(JsonElement inTalk, string inText, string inNumber = "", string inHow = "") => (await backend.Form($"POST /v3/support/conversations/{inTalk.Int("id")}{inHow}",
        await backend.SignInStaff(), "message", inText, "lastMessage", $"{inTalk.Int("lastMessage")}", "number", inNumber)).Code;

    static string Line(JsonElement inTalk) =>
        $"{(inTalk.Flag("isWaiting") ? "waits" : "answered")}: {inTalk.Text("name")}, {inTalk.Flag("isPupil")}, {inTalk.Text("parentName")}, {inTalk.Text("phone")}: {inTalk.Text("message")}";

    [Fact]
    public async Task QuestionsWaitUntilATeacherHasSeenAndAnsweredThem()
    {
        await Ask(Device, "I can't sign in");
        await Ask(Parent, "How do I add my daughter?");
        await Ask(Child, new string('a', 300));
        const string Stranger = "waits: , False, , : I can't sign in", Mother = "waits: Salma Haddad, False, , +21620000001: How do I add my daughter?";
        // The list cuts a long message: of the 300 characters sent, it shows 200.
        var child = $"waits: Adam Haddad, True, Salma Haddad, +21620000001: {new string('a', 200)}";
        var talks = await Talks();
        Assert.Equal([Stranger, Mother, child], talks.Select(Line));

        // This question arrives while the teacher is typing, and the response to the answer gets lost.
        await Ask(Parent, "And my son?");
        // talks[1] was read before "And my son?" arrived, so both answers refer to the first
        // question, and the conversation goes on waiting with the new one. The repeated number "1"
        // gets 200 again but adds no message: the parent's messages below contain "support" once.
        Assert.Equal((200, 200), (await Answer(talks[1], "Press “Add a child”.", "1"), await Answer(talks[1], "Press “Add a child”.", "1")));
        await Answer(talks[2], "", inHow: "/settle");
        Assert.Equal([Stranger, "waits: Salma Haddad, False, , +21620000001: And my son?", child.Replace("waits", "answered")], (await Talks()).Select(Line));
        Assert.Equal(["support", "user", "user"], (await Messages(Parent)).Select(static message => message.Text("senderType")));

        // Colleagues see who has answered. The family doesn't.
        var colleague = (await backend.Send($"GET /v3/support/conversations/{talks[1].Int("id")}", await backend.SignInStaff())).Data;
        Assert.Equal(["editor", "", ""], colleague.List("messages").Select(static message => message.Text("senderId")));
        Assert.DoesNotContain("editor", (await backend.Send("GET " + Parent, await backend.SignIn())).Text);
        // With the number or the room of a device, a teacher could write in its name.
        var device = await backend.Send($"GET /v3/support/conversations/{talks[0].Int("id")}", await backend.SignInStaff());
        Assert.Equal((0, false), (device.Data.Int("roomId"), device.Text.Contains("tablet", StringComparison.Ordinal)));
    }

    [Fact]
    public async Task AnAnswerToADeletedChildReachesNobody()
    {
        await Ask(Child, "What is a lamp?");
        await Ask(Parent, "Hello");
        // The child asked first and so stands first. Its element has to be read before the
        // deletion, because afterwards the list no longer contains it.
        var talk = (await Talks())[0];
        await backend.Form("DELETE /v3/students/1002", await backend.SignIn(), "password", TestBackend.Password);
        Assert.Equal((404, 404), (await Answer(talk, "It shines for right answers."), await Answer(talk, "", inHow: "/settle")));
        Assert.Equal("Salma Haddad", Assert.Single(await Talks()).Text("name"));
        // The parent's "Hello" is still the only message, so the answer hasn't gone to the parent
        // instead.
        Assert.Single(await Messages(Parent));
    }

    /// <summary>One network address can't fill the list with invented devices, and families come first in it.</summary>
    [Fact]
    public async Task StrangersDoNotDisplaceFamilies()
    {
        backend.Sender = "203.0.113.1";
        var codes = new List<int>();
        for (var i = 0; i < 60; i++)
            codes.Add(await Ask($"/v3/devices/d{i}/support/conversation", "Spam"));
        Assert.InRange(codes.Count(static code => code == 200), 45, 51);
        // The last new device is refused, yet from the same address d0, which already has a
        // conversation, and a signed-in family can still write.
        Assert.Equal((429, 200, 200), (codes[^1], await Ask("/v3/devices/d0/support/conversation", "More spam"), await Ask(Child, "Hello")));
        // With an address for each device, the limit per address no longer holds them back. At
        // least 45 + 60 conversations of devices and 2 of the family make 107, more than the 100
        // in the list, so some devices have to drop out.
        for (var i = 60; i < 120; i++)
        {
            backend.Sender = $"203.0.113.{i}";
            await Ask($"/v3/devices/d{i}/support/conversation", "Spam");
        }
        await Ask(Parent, "How do I add my daughter?");
        var talks = await Talks();
        Assert.Equal((100, "How do I add my daughter?"), (talks.Count, talks[^1].Text("message")));
        Assert.Contains(talks, static talk => talk.Text("message") == "Hello");
    }

    /// <summary>Classmates who know the passwords of three families can add children to them, also to that of the child who needs help.</summary>
    [Fact]
    public async Task InventedChildrenDoNotDisplaceAnother()
    {
        // Three families with 35 new children each make 105 conversations, which overfill the list
        // of 100 even before the child 1002 of the first family asks.
        foreach (var token in new[] { await backend.SignIn(), await backend.SignIn(TestBackend.Unverified), await backend.SignIn(TestBackend.Other) })
            for (var i = 0; i < 35; i++)
            {
                var child = (await backend.Form("POST /v3/students", token, "fullName", "Lina", "levelId", "5", "number", $"{i}")).Data.Int("id");
                Assert.Equal(200, (await backend.Form($"POST /v3/students/{child}/support/conversation", token, "message", "Hello")).Code);
            }
        await Ask(Child, "I am afraid to go home");
        var talks = await Talks();
        Assert.Equal((100, "I am afraid to go home"), (talks.Count, talks[^1].Text("message")));
    }

    /// <summary>The first answer is automatic. A question goes on waiting on a common back-end, and is settled on a family's own back-end.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task TheAutomaticAnswerSaysWhetherATeacherReadsTheQuestion(bool inIsCommon)
    {
        if (!inIsCommon)
            await backend.Restart();
        await Ask(Parent, "Hello");
        await WaitFor(async () => (await Messages(Parent)).Count == 2);
        // On a common back-end the text says that one of the team will read the question, on a
        // family's own that nobody can answer here.
        Assert.Contains(inIsCommon ? "سيقرأ أحد أفراد فريقنا" : "فلا أحد يستطيع أن يجيبك هنا", (await Messages(Parent))[0].Text("message"));
        var talk = Assert.Single(await Talks());
        Assert.Equal(inIsCommon, talk.Flag("isWaiting"));
        if (!inIsCommon)
            return;

        // The next one comes only when support hasn't written for a day. By the time of the child's answer, the parent's would have arrived, too.
        await Ask(Parent, "Is somebody there?");
        await Ask(Child, "Hello");
        await Ask(Device, "Hello");
        await WaitFor(async () => (await Messages(Child)).Count == 2 && (await Messages(Device)).Count == 2);
        Assert.Contains("ويختفي الجواب حين يسجّل أحد الدخول هنا", (await Messages(Device))[0].Text("message"));
        // Question, automatic answer, question make 3. After 25 hours, another question and a
        // second automatic answer make 5.
        Assert.Equal(3, (await Messages(Parent)).Count);
        backend.Time.Pass(TimeSpan.FromHours(25));
        await Ask(Parent, "Still nobody?");
        await WaitFor(async () => (await Messages(Parent)).Count == 5);
    }

    /// <summary>
    /// Each round waits 10 ms of real time and passes one second of the server's. The limit of a
    /// real minute ends the test with an exception from Task.Delay. That allows about 6000 rounds,
    /// or 100 minutes on the server's clock, so waiting alone doesn't reach the day after which
    /// support writes again.
    /// </summary>
    async Task WaitFor(Func<Task<bool>> inState)
    {
        using var limit = new CancellationTokenSource(TimeSpan.FromMinutes(1));
        while (!await inState())
        {
            await Task.Delay(10, limit.Token);
            backend.Time.Pass(TimeSpan.FromSeconds(1));
        }
    }
}
