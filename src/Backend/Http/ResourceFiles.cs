using Microsoft.Extensions.FileProviders;

namespace Norvel.Backend.Http;

/// <summary>Pictures, clips and documents of the course, as they lie in its folder.</summary>
static class ResourceFiles
{
    public static void Map(WebApplication inApp, string inFolder)
    {
        if (!Directory.Exists(inFolder))
            return;
        inApp.UseStaticFiles(new StaticFileOptions
        {
            FileProvider = new PhysicalFileProvider(Path.GetFullPath(inFolder)),
            RequestPath = "/resources",
            ServeUnknownFileTypes = true,
            OnPrepareResponse = file =>
            {
                if (file.Context.Request.Query["download"] == "1")
                    file.Context.Response.Headers.ContentDisposition = "attachment";
            },
        });
    }
}
