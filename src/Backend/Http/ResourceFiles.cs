using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.FileProviders;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Norvel.Backend.Http;

/// <summary>Pictures, clips and documents of the course, as they lie in its folder.</summary>
static class ResourceFiles
{
    public static RequestDelegate Before(RequestDelegate inNext, string inFolder)
    {
        if (!Directory.Exists(inFolder))
            return inNext;
        var files = new PhysicalFileProvider(Path.GetFullPath(inFolder));
        return new StaticFileMiddleware(inNext, new Surroundings { WebRootFileProvider = files }, Options.Create(new StaticFileOptions
        {
            FileProvider = files,
            RequestPath = "/resources",
            ServeUnknownFileTypes = true,
            OnPrepareResponse = file =>
            {
                if (file.Context.Request.Query["download"] == "1")
                    file.Context.Response.Headers.ContentDisposition = "attachment";
            },
        }), NullLoggerFactory.Instance).Invoke;
    }

    /// <summary>Asked for by the file server, which needs nothing of it.</summary>
    sealed class Surroundings : IWebHostEnvironment
    {
        public string ApplicationName { get; set; } = "";
        public string EnvironmentName { get; set; } = "";
        public string ContentRootPath { get; set; } = "";
        public string WebRootPath { get; set; } = "";
        public IFileProvider ContentRootFileProvider { get; set; } = new NullFileProvider();
        public required IFileProvider WebRootFileProvider { get; set; }
    }
}
