/*
 * Puts ASP.NET Core's static file middleware in front of the next request handler, without a web
 * host's usual setup. Requests under /resources that match a file are answered from the folder,
 * and others go on to the next handler.
 */
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.StaticFiles;
using Microsoft.Extensions.FileProviders;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace Norvel.Backend.Http;

/// <summary>Serves the pictures, clips and documents of the course from its folder.</summary>
static class ResourceFiles
{
    public static RequestDelegate Serve(RequestDelegate inNext, string inFolder)
    {
        // Checked only when the handler is built: a folder that is created later isn't served
        // until Serve is called again.
        if (!Directory.Exists(inFolder))
            return inNext;
        // The provider accepts only absolute paths, so a relative folder is resolved against the
        // current directory.
        var files = new PhysicalFileProvider(Path.GetFullPath(inFolder));
        return new StaticFileMiddleware(inNext, new Surroundings { WebRootFileProvider = files }, Options.Create(new StaticFileOptions
        {
            FileProvider = files,
            RequestPath = "/resources",
            ServeUnknownFileTypes = true,
            OnPrepareResponse = file =>
            {
                // With "?download=1", browsers save the file instead of showing it.
                if (file.Context.Request.Query["download"] == "1")
                    file.Context.Response.Headers.ContentDisposition = "attachment";
            },
        }), NullLoggerFactory.Instance).Invoke;
    }

    /// <summary>The file server's constructor requires this object, but uses none of its values.</summary>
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
