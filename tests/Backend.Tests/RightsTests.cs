/*
 * Drives a running back-end over HTTP and checks the status codes and links that it returns for
 * different callers, headers, paths and body sizes. Most requests go to one TestBackend, which
 * xUnit shares between the tests as a class fixture, so what one case stores is still there for
 * the next. The test of public addresses starts a back-end of its own, because it restarts it
 * under another address. A caller is known by the token sent along, and an empty token stands for
 * nobody.
 */
using System.Text.Json;

namespace Norvel.Tests;

public class RightsTests(TestBackend backend) : IClassFixture<TestBackend>
{
    /// <summary>The status for a caller without a sign-in, a parent, another parent and an author. Pupil 1002 belongs to the first parent.</summary>
    [Theory]
    [InlineData("GET /connectivity", 204, 204, 204, 204)]
    [InlineData("GET /v3/countries", 200, 200, 200, 200)]
    [InlineData("GET /v3/countries/99", 404, 404, 404, 404)]
    [InlineData("GET /v3/auth/parent", 401, 200, 200, 200)]
    [InlineData("GET /v3/students", 401, 200, 200, 403)]
    [InlineData("GET /v3/students/1002", 401, 200, 404, 403)]
    [InlineData("GET /v3/students/1002/subjects", 401, 200, 404, 403)]
    [InlineData("GET /v3/students/1002/chapters/301", 401, 200, 404, 403)]
    [InlineData("GET /v3/students/1002/chapters/303", 401, 404, 404, 403)]
    [InlineData("POST /v3/students/1002/scores", 401, 200, 404, 403)]
    [InlineData("GET /v3/students/1001", 401, 404, 404, 403)]
    [InlineData("GET /v3/students/1002%20OR%201=1", 401, 404, 404, 403)]
    [InlineData("GET /v2/levels/5/subjects", 401, 403, 403, 200)]
    [InlineData("POST /v2/exercises", 401, 403, 403, 404)]
    [InlineData("DELETE /v2/questions/99999", 401, 403, 403, 200)]
    [InlineData("GET /v3/support/conversations", 401, 403, 403, 200)]
    [InlineData("GET /v3/support/conversations/99999", 401, 403, 403, 404)]
    [InlineData("POST /v3/support/conversations/99999", 401, 403, 403, 404)]
    [InlineData("POST /v3/support/conversations/99999/settle", 401, 403, 403, 404)]
    [InlineData("GET /v3/mail", 404, 404, 404, 404)]
    [InlineData("DELETE /v3/countries", 404, 404, 404, 404)]
    public async Task EachCallerGetsOnlyTheirOwnData(string inRequest, int inNobody, int inParent, int inOther, int inStaff)
    {
        // The order must match the four status parameters, because the codes are compared by
        // position. For "GET /v3/students/1002" they are 401, 200, 404 and 403: to another parent,
        // the pupil looks like one that doesn't exist.
        string[] tokens = ["", await backend.SignIn(), await backend.SignIn(TestBackend.Other), await backend.SignInStaff()];
        var codes = new List<int>();
        foreach (var token in tokens)
            codes.Add((await backend.Send(inRequest, token)).Code);
        Assert.Equal([inNobody, inParent, inOther, inStaff], codes);
    }

    /// <summary>A parent's browser would send such requests for a website that the parent visits.</summary>
    [Theory]
    [InlineData("Host", "lumora.example")]
    [InlineData("Origin", "https://lumora.example")]
    [InlineData("Origin", "null")]
    public async Task RequestsOfWebsitesAreRefused(string inHeader, string inValue)
    {
        using var client = new HttpClient();
        using var request = new HttpRequestMessage(HttpMethod.Get, backend.Address + "/v3/countries");
        // The Host header doesn't change where the client connects, so the request still reaches
        // the back-end, but under a foreign name. Browsers send the text "null" as the origin of a
        // page that has no origin to name.
        request.Headers.Add(inHeader, inValue);
        using var response = await client.SendAsync(request);
        // Without a foreign header, this path answers 200 even to a caller without a sign-in, so
        // the 403 can only come from the header.
        Assert.Equal(403, (int)response.StatusCode);
    }

    /// <summary>A web server passes on requests to this address, with or without its path.</summary>
    [Fact]
    public async Task OtherComputersGetOnlyAddressesThatTheyReach()
    {
        const string address = "https://lumora.example:8443/k7fq2x9m", paper = address + "/resources/documents/exam.pdf";
        await using var school = new TestBackend();
        await school.InitializeAsync();
        // The address ends in a slash here, yet the links expected below have a single slash
        // before their path.
        await school.Restart(inAddress: new(address + "/"));
        // The client connects to the local address but names the public host and port, like a
        // request that a web server passes on.
        using var client = new HttpClient { BaseAddress = new(school.Address), DefaultRequestHeaders = { Host = "lumora.example:8443", Authorization = new("Bearer", await school.SignInStaff()) } };
        var page = JsonElement.Parse(await client.GetStringAsync("/v2/icons-search?itemsPerPage=1&page=2"));
        // Links to the neighbours of page 2 carry the public address with its path, although the
        // request itself came without that path.
        Assert.Equal(($"{address}/v2/icons-search?itemsPerPage=1&page=3", $"{address}/v2/icons-search?itemsPerPage=1&page=1"), (page.Text("nextUrl"), page.Text("previousUrl")));
        // A secret path that was mistyped in the settings shows at once.
        async Task<int> Status(string inPath)
        {
            using var response = await client.GetAsync(inPath);
            return (int)response.StatusCode;
        }
        // The third path differs from the right one in its last letter and the fourth only in its
        // capital K, so the comparison must be exact and case-sensitive.
        Assert.Equal((204, 204, 404, 404), (await Status("/k7fq2x9m/connectivity"), await Status("/connectivity"), await Status("/k7fq2x9n/connectivity"), await Status("/K7fq2x9m/connectivity")));
        Assert.Equal(await client.GetStringAsync("/v3/countries"), await client.GetStringAsync("/k7fq2x9m/v3/countries"));
        // The last page has what is left.
        async Task<int> Pictures(string inQuery) => JsonElement.Parse(await client.GetStringAsync("/v2/icons-search" + inQuery)).List("icons").Count();
        // A request without a query has to list all icons for this to work. With 12 icons, for
        // example, the page size is 11 and page 2 holds 1.
        Assert.Equal(1, await Pictures($"?itemsPerPage={await Pictures("") - 1}&page=2"));

        // The tool sends the address of an exam paper back when an author saves the field.
        using var form = new FormUrlEncodedContent([new("textA", paper)]);
        using var saved = await client.PutAsync("/v2/fields/811", form);
        Assert.Equal(paper, JsonElement.Parse(await saved.Content.ReadAsStringAsync()).Text("textA"));
        // This restart names no public address. The paper's link must then begin with the local
        // one, so a stored link may not stay tied to the address under which it was saved.
        await school.Restart();
        Assert.Contains($"{school.Address}/resources/documents/exam.pdf", (await school.Send("GET /v3/students/1002/chapters/302", await school.SignIn())).Text);
    }

    /// <summary>
    /// The cases enclose the limits from both sides: a whole body of 3 MiB gets 413, while a single
    /// value passes at 60 KiB and gets 422 at 70 KiB. A name may have 500 characters but not 501,
    /// and "xxxxx" is no valid state.
    /// </summary>
    [Theory]
    [InlineData("application/x-www-form-urlencoded", "other", 3 * 1024 * 1024, 413)]
    [InlineData("application/x-www-form-urlencoded", "other", 70 * 1024, 422)]
    [InlineData("application/x-www-form-urlencoded", "other", 60 * 1024, 200)]
    [InlineData("application/x-www-form-urlencoded", "fullName", 500, 200)]
    [InlineData("application/x-www-form-urlencoded", "fullName", 501, 422)]
    [InlineData("application/x-www-form-urlencoded", "stateId", 5, 422)]
    [InlineData("application/json", "fullName", 5, 400)]
    public async Task RequestBodiesHaveASizeLimit(string inType, string inKey, int inLength, int inStatus)
    {
        using var client = new HttpClient();
        // Each "x" is one byte in UTF-8, so the body is as long as the value plus the key and the
        // equals sign.
        using var request = new HttpRequestMessage(HttpMethod.Post, backend.Address + "/v3/auth/parent") { Content = new StringContent($"{inKey}={new string('x', inLength)}", null, inType) };
        request.Headers.Authorization = new("Bearer", await backend.SignIn(TestBackend.Other));
        // The client waits for the server's consent before it sends the body, so that it can read the refusal.
        request.Headers.ExpectContinue = true;
        using var response = await client.SendAsync(request);
        Assert.Equal(inStatus, (int)response.StatusCode);
    }
}
