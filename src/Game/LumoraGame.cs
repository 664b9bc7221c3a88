using System.Globalization;
using Norvel.App;
using Norvel.App.Scenes;
using Norvel.Engine;

namespace Norvel;

/// <summary>Puts the game into a host. After this the host only has to be stepped.</summary>
public static class LumoraGame
{
    /// <param name="inServer">The back-end's address, without a slash at its end. It need not answer yet.</param>
    /// <param name="inServerStart">Ends when the back-end of this process listens; null when another one serves.</param>
    /// <param name="inSection">The authoring tool or the pupils' program: one process is only ever one of them.</param>
    /// <param name="inServerFolder">Where the back-end of this process keeps its data: named to the user when it can't open them.</param>
    public static void Start(GameHost inHost, string inServer, Task? inServerStart = null, AppSection inSection = AppSection.Player, string inServerFolder = "")
    {
        // Numbers and dates travel in forms and files: they must not follow the device.
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        var settings = inHost.Service<ProgramSettings>();
        settings.Parameters.database._baseUrl = inServer;
        settings.ServerStart = inServerStart;
        settings.ServerFolder = inServerFolder;
        var web = inHost.Web;
        inServerStart?.ContinueWith(start =>
        {
            if (start.Exception is { } error) inHost.Log.Exception(error.GetBaseException());
            // The first answer takes by far the longest. It comes while the first picture is still being drawn.
            else if (start.IsCompletedSuccessfully) web.Send(new WebCall { Address = inServer + "/connectivity" }, null, null);
        }, TaskScheduler.Default);
        SceneTable.Register(inHost);
        inHost.Assets.LoadScene(inSection == AppSection.Editor ? nameof(EditorSceneName.EditorAuthentication) : nameof(PlayerSceneName.Intro));
        // The scene is due now: the next step builds it, and the window's first picture shows it.
        inHost.Step(0);
        settings.Parameters.player.TakePictures(inHost.Pictures);
    }
}
