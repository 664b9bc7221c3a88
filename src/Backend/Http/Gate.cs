namespace Norvel.Backend.Http;

/// <summary>The first step of every request. It also completes responses that no handler has written.</summary>
static class Gate
{
    /// <summary>
    /// Keeps websites that a parent visits away from the accounts. Browsers add an Origin to the requests of websites, and the program never sends one. A
    /// website whose domain name points to this computer needs no Origin, so only requests to this computer's own names and to the public address are accepted.
    /// </summary>
    public static Func<HttpContext, RequestDelegate, Task> Pass(Site inSite) => async (context, next) =>
    {
        // The web server would send the computer's time, which tests can't move.
        context.Response.Headers.Date = inSite.Clock.Now.ToString("R", CultureInfo.InvariantCulture);
        // Clients leave out port 80, and so does the authority of an address.
        var own = new Uri(inSite.BaseAddress).Authority;
        if (context.Request.Headers.ContainsKey("Origin") || context.Request.Host.Value != own && context.Request.Host.Value != own.Replace("127.0.0.1", "localhost")
            && context.Request.Host.Value != new Uri(inSite.PublicAddress).Authority)
        {
            await Reply.Send(context, 403, null);
            return;
        }
        // Removes the path of the public address, unless the web server has done so.
        if (context.Request.Path.StartsWithSegments(PathString.FromUriComponent(new Uri(inSite.PublicAddress).AbsolutePath.TrimEnd('/')), StringComparison.Ordinal, out var path))
            context.Request.Path = path;
        if (context.Request.Path == "/connectivity")
        {
            context.Response.StatusCode = 204;
            return;
        }
        await next(context);
        // No handler matches this path and method.
        if (!context.Response.HasStarted && context.Response.StatusCode is 404 or 405 && context.Response.ContentLength is null)
            await Reply.Send(context, 404, null);
    };
}
