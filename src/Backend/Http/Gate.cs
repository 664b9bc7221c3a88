namespace Norvel.Backend.Http;

/// <summary>The first and last step of every request.</summary>
static class Gate
{
    /// <summary>
    /// Answers only to this computer's own names: a web page elsewhere that points its name here must not reach the accounts.
    /// </summary>
    public static Func<HttpContext, RequestDelegate, Task> Pass(Site inSite) => async (context, next) =>
    {
        // The web server would say the time of this computer.
        context.Response.Headers.Date = inSite.Clock.Now.ToString("R", CultureInfo.InvariantCulture);
        var own = inSite.BaseAddress["http://".Length..];
        if (context.Request.Host.Value != own && context.Request.Host.Value != own.Replace("127.0.0.1", "localhost"))
        {
            await Reply.Send(context, 403, null);
            return;
        }
        if (context.Request.Path == "/connectivity")
        {
            context.Response.StatusCode = 204;
            return;
        }
        await next(context);
        // No handler has this path, or not with this method.
        if (!context.Response.HasStarted && context.Response.StatusCode is 404 or 405 && context.Response.ContentLength is null)
            await Reply.Send(context, 404, null);
    };
}
