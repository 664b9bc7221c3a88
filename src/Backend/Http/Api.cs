using System.Text.Json.Serialization.Metadata;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Data.Sqlite;

namespace Norvel.Backend.Http;

/// <summary>Maps paths to handlers. A handler runs inside one transaction and returns the record to send; the response is sent after the commit.</summary>
sealed class Api(Site site)
{
    const int LongestOfStrangers = 16 * 1024;

    readonly List<Route> routes = [];

    public void Get(string inPath, Rights inRights, Func<Call, object?> inHandler) => Map("GET", inPath, inRights, inHandler);
    public void Post(string inPath, Rights inRights, Func<Call, object?> inHandler) => Map("POST", inPath, inRights, inHandler);
    public void Put(string inPath, Rights inRights, Func<Call, object?> inHandler) => Map("PUT", inPath, inRights, inHandler);
    public void Delete(string inPath, Rights inRights, Func<Call, object?> inHandler) => Map("DELETE", inPath, inRights, inHandler);

    /// <summary>
    /// Maps a request with a list of records, which may be long. Its handler runs once for each piece of the list, so that other requests needn't wait
    /// for all of it, and the last result is sent. A list that can't be read is refused before anything is stored. If the connection is lost, the
    /// rest isn't stored: the device sends the whole list again.
    /// </summary>
    public void PostList<T>(string inPath, Rights inRights, string inName, JsonTypeInfo<T> inType, Func<Call, T[], object?> inHandler) =>
        routes.Add(new("POST", inPath, async (context, form) =>
        {
            (Call, object?) last = default;
            foreach (var (place, piece) in form.Pieces(inName, inType).Index())
            {
                // Gives other processes a chance to use the database. Other requests have their turns in Site.Do.
                if (place > 0)
                    await Task.Delay(1, context.RequestAborted);
                last = await Work(context, form, inRights, call => inHandler(call, piece));
            }
            return last;
        }));

    void Map(string inMethod, string inPath, Rights inRights, Func<Call, object?> inHandler) =>
        routes.Add(new(inMethod, inPath, (context, form) => Work(context, form, inRights, inHandler)));

    public async Task Handle(HttpContext inContext)
    {
        var steps = Route.Steps(inContext.Request.Path.Value ?? "");
        var found = routes.Where(route => route.Fits(inContext.Request.Method, steps)).MinBy(static route => route.Rank, StringComparer.Ordinal);
        if (found is null)
        {
            inContext.Response.StatusCode = 404;
            return;
        }
        found.Fill(inContext.Request.RouteValues, steps);
        var status = 500;
        try
        {
            var isCounted = await DemandSender(inContext);
            var form = await Form.Read(inContext.Request);
            form.IsCounted = isCounted;
            inContext.Features.Set(form);
            var (call, answer) = await found.Work(inContext, form);
            call.Afterwards?.Invoke();
            await Reply.Send(inContext, call.Status, answer);
            return;
        }
        catch (Refused refused)
        {
            status = refused.Status;
            if (refused.RetryAfter is { } wait)
                inContext.Response.Headers.RetryAfter = Math.Ceiling(wait.TotalSeconds).ToString(CultureInfo.InvariantCulture);
        }
        catch (BadHttpRequestException bad)
        {
            status = bad.StatusCode;
        }
        // When a connection is lost, the fault can come before RequestAborted is set.
        catch (Exception fault) when (fault is not OperationCanceledException && !inContext.RequestAborted.IsCancellationRequested)
        {
            var isFull = fault is SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_FULL };
            site.Log($"{inContext.Request.Method} {inContext.Request.Path} failed: {(isFull ? "the disk is full." : fault)}");
            // Nothing was stored. The same request can succeed once the disk has room again, or this server has been replaced by a newer one.
            if (isFull || fault is OtherDataException)
                status = 503;
            else if (fault is SqliteException { SqliteErrorCode: SQLitePCL.raw.SQLITE_CORRUPT or SQLitePCL.raw.SQLITE_NOTADB })
                site.Damaged();
        }
        await Reply.Send(inContext, status, null);
    }

    /// <summary>
    /// On a common back-end, only signed-in users may send a long body, because each one takes several times its length of memory. For the same reason,
    /// it costs the family four times its length. It is checked before the body is read.
    /// </summary>
    /// <returns>True when the request is already included in the family's <see cref="Allowance"/>.</returns>
    async Task<bool> DemandSender(HttpContext inContext)
    {
        if (!site.IsShared || inContext.Request.ContentLength <= LongestOfStrangers)
            return false;
        if (inContext.Request.ContentLength is not { } length)
        {
            // Without a given length, Kestrel refuses the rest of a longer body.
            inContext.Features.Get<IHttpMaxRequestBodySizeFeature>()!.MaxRequestBodySize = LongestOfStrangers;
            return false;
        }
        var sender = await Do(inContext, db => Tokens.Owner(site, db, Tokens.FromHeader(inContext.Request.Headers.Authorization.ToString()))) ?? throw new Refused(401);
        if (sender.role != Role.Parent || length > Form.LargestBody)
            return false;
        // All at once: a refused request costs nothing, or its retries would use up what they wait for.
        site.Allowance?.Take($"family {sender.id}", 4 * length);
        return true;
    }

    async Task<(Call, object?)> Work(HttpContext inContext, Form inForm, Rights inRights, Func<Call, object?> inHandler)
    {
        var hashes = new Hashes(site.Hashing, site.AskerOf(inContext));
        while (true)
        {
            try
            {
                return await Do(inContext, db =>
                {
                    var call = new Call(site, inContext, db, inForm, hashes);
                    call.Authorize(inRights);
                    return (call, inHandler(call));
                });
            }
            catch (Hashes.Missing missing)
            {
                await hashes.Make(missing, inContext.RequestAborted);
            }
        }
    }

    Task<T> Do<T>(HttpContext inContext, Func<Db, T> inWork) => site.Do(site.AskerOf(inContext), inWork, inContext.RequestAborted);
}
