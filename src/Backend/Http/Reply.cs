/*
 * Builds each response body in memory, so that its length is known before anything is sent. Send
 * writes HTML for a Page and otherwise JSON, where WriteEnvelope puts its wrapper around the
 * output of WriteBare. They append to one buffer, so the order of calls is the order of the bytes.
 */
using System.Buffers;
using System.Text;
using System.Text.Json;

namespace Norvel.Backend.Http;

/// <summary>A stored JSON text that is sent as it is.</summary>
sealed record RawJson(string Text);

sealed record Page(string Html);

/// <summary>Writes responses. Under /v2/ the body is the bare record, under /v3/ an envelope around it, also for errors.</summary>
static class Reply
{
    public static async Task Send(HttpContext inContext, int inStatus, object? inData)
    {
        var response = inContext.Response;
        response.StatusCode = inStatus;
        response.Headers.CacheControl = "no-store";
        var body = new ArrayBufferWriter<byte>(1024);
        if (inData is Page page)
            Encoding.UTF8.GetBytes(page.Html, body);
        else if (inContext.Request.Path.StartsWithSegments("/v3"))
            WriteEnvelope(body, inStatus, inData);
        else if (inStatus < 400)
            WriteBare(body, inData);
        // Outside /v3, an error without a Page has no body, so it gets no content type and a
        // length of 0.
        if (body.WrittenCount > 0)
            response.ContentType = inData is Page ? "text/html; charset=utf-8" : "application/json; charset=utf-8";
        response.ContentLength = body.WrittenCount;
        await response.Body.WriteAsync(body.WrittenMemory, inContext.RequestAborted);
    }

    static void WriteEnvelope(ArrayBufferWriter<byte> inBody, int inStatus, object? inData)
    {
        // Clients tell the two formats apart by "isV3".
        Encoding.UTF8.GetBytes($$"""{"isV3":true,"status":{{inStatus}},"message":"" """.TrimEnd(), inBody);
        // Without data the member is left out: a 404 gives
        // {"isV3":true,"status":404,"message":""}.
        if (inData is not null)
        {
            Encoding.UTF8.GetBytes(",\"data\":", inBody);
            WriteBare(inBody, inData);
        }
        Encoding.UTF8.GetBytes("}", inBody);
    }

    static void WriteBare(ArrayBufferWriter<byte> inBody, object? inData)
    {
        if (inData is null or RawJson)
        {
            Encoding.UTF8.GetBytes((inData as RawJson)?.Text ?? "{}", inBody);
            return;
        }
        // The serializer uses the writer's encoder instead of the one in its own options.
        // Disposing the writer flushes it, before WriteEnvelope adds the closing brace.
        using var writer = new Utf8JsonWriter(inBody, new JsonWriterOptions { Encoder = Json.Shared.Options.Encoder });
        // The runtime type must be registered in Json, or this throws.
        JsonSerializer.Serialize(writer, inData, inData.GetType(), Json.Shared);
    }
}
