using System.Globalization;
using Norvel.Accounts;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Scenes;
using Norvel.Ui;

namespace Norvel;

/// <summary>Starts the game in a host. Afterwards the host only has to be stepped.</summary>
public static class LumoraGame
{
    public static IEnumerable<string> SceneNames => SceneTable.Names;

    /// <param name="inServer">The back-end's address, without a slash at its end. The back-end may still be starting.</param>
    /// <param name="inServerStart">Completes when the back-end in this process accepts requests; null if the back-end runs elsewhere.</param>
    /// <param name="inSection">The authoring tool or the pupils' program. A process runs only one of them.</param>
    /// <param name="inServerFolder">The folder with the data of the back-end in
    /// this process. The user is told its name if the data can't be opened.</param>
    public static void Start(GameHost inHost, string inServer, Task? inServerStart = null, AppSection inSection = AppSection.Player, string inServerFolder = "")
    {
        // Numbers and dates are written to forms and files, so their format must not depend on the device.
        CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
        inHost.Log.Info($"Seed {inHost.Options.Seed}");
        var settings = inHost.Service<ProgramSettings>();
        var parameters = inHost.Service<AppParameters>();
        parameters.database._baseUrl = inServer;
        settings.ServerStart = inServerStart;
        settings.ServerFolder = inServerFolder;
        // Until the user chooses a language, the program uses that of the computer.
        var language = new PlayerPrefKeys().languageSettingsKey;
        if (settings.Language is "ar" or "fr" or "en" && inHost.Settings.Get(language).Length == 0) inHost.Settings.Set(language, settings.Language);
        if (settings.Script?.Destination is { Language: not "" } destination) inHost.Settings.Set(language, destination.Language);
        var web = inHost.Web;
        inServerStart?.ContinueWith(start =>
        {
            if (start.Exception is { } error) inHost.Log.Exception(error.GetBaseException());
            // The back-end's first response takes by far the longest, so it is requested while the first frame is still being drawn.
            else if (start.IsCompletedSuccessfully) web.Send(new WebCall { Address = inServer + "/connectivity" }, null, null);
        }, TaskScheduler.Default);
        inHost.Display.ReadsFromRight = static place => Reading.At(place).FromRight;
        FocusRing.Install(inHost);
        SceneTable.Register(inHost);
        inHost.Assets.LoadScene(inSection == AppSection.Editor ? nameof(EditorSceneName.EditorAuthentication) : nameof(PlayerSceneName.Intro));
        // This step builds the scene, so that the window's first frame already shows it.
        inHost.Step(0);
        parameters.player.TakePictures(inHost.Pictures, inHost.Pictures.Glyph("image", Look.InkSoft));
        parameters.editor.defaultChapterIcon = inHost.Pictures.Glyph("book", Look.Locked);
    }

    /// <summary>Shows a code on the <see cref="SampleTelephone"/>, because the back-end in this process sends no real text messages.</summary>
    public static void TakeTextMessage(GameHost inHost, string inPhone, string inCode) =>
        inHost.Main.Post(() => Application.GetSystem<SampleTelephone>()?.Show(inPhone, inCode));

    /// <summary>
    /// Shows a window that only says what is wrong with the data folder, in the
    /// chosen language or else that of the computer. Its button closes the window.
    /// </summary>
    /// <param name="inTextIds">The ids of the texts. The first line is the heading.</param>
    public static void ShowDataFolderError(GameHost inHost, string inLanguage, params string[] inTextIds)
    {
        FocusRing.Install(inHost);
        inHost.Assets.AddScene("Note", scene =>
        {
            var chosen = ChosenLanguage(inHost, inLanguage);
            var texts = BuiltInTexts.Read(chosen is "ar" or "fr" ? chosen : "en").ContentMap;
            var words = string.Join('\n', inTextIds.Select(id => texts[id])).Split('\n', 2);
            scene.Box("Page", Look.Cream).Fill();
            var note = EmptyNote.Build(scene, "Note", TumboState.Idle, words[0], words[1], texts["ButtonOk"]).At(Anchor.Center);
            note.Message.Size(1000, 110);
            // The marks show the path from left to right, in Arabic as well.
            note.Message.Value += $"\n\u200E{inHost.Options.DataFolder}\u200E";
            note.Button.At(Anchor.Top, 0, -680);
            note.Button.OnClick += inHost.Close;
            inHost.Log.Info($"The window says: {note.Title.Value}. {note.Message.Value}");
        });
        inHost.Assets.LoadScene("Note");
        inHost.Step(0);
    }

    static string ChosenLanguage(GameHost inHost, string inElse)
    {
        try { return inHost.Settings.Get(new PlayerPrefKeys().languageSettingsKey, inElse); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return inElse; }
    }
}
