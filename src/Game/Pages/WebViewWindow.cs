/*
 * Downloads a web page as HTML, lets PageReader reduce it to blocks and shows them in a PageView.
 * Initialize sets the texts and connects the retry button, then OpenLink stores the address and
 * starts Load, which the button repeats with the same address. Show switches between the page, the
 * waiting sign and the failure note.
 */
using Norvel.App;
using Norvel.Figure;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Pages;

/// <summary>A window with a web page. It also tells when the page is still loading or couldn't be loaded.</summary>
public sealed class WebViewWindow : InGameAsset
{
    const float Edge = 48;
    const string SignedOut = "401";

    PageView page = null!;
    CanvasGroup waiting = null!;
    Text waitingText = null!;
    EmptyNote failure = null!;
    string address = "";
    /// <summary>
    /// The number of the latest Load. If a second one starts before the first is answered, request
    /// is 2, and the reply with turn 1 is dropped.
    /// </summary>
    int request;

    public static WebViewWindow Build(Builder inParent)
    {
        var window = inParent.Box("Page", Look.Cream, 40).Object.Add<WebViewWindow>();
        var inside = window.Inside();
        window.page = PageView.Build(inside, "Content").Fill(Edge, Edge, Edge, Edge);
        window.waiting = inside.Group("Waiting").Fill();
        window.waiting.Inside().BusyLamps().At(Anchor.Center, 0, 50);
        window.waitingText = window.waiting.Inside().Text("Words", "", 36, 700, Look.Ink).At(Anchor.Center, 0, -50).Size(1000, 60);
        window.waitingText.Overflow = TextOverflow.Shrink;
        window.failure = EmptyNote.Build(inside, "Failed", TumboState.WrongAnswer, " ", " ", " ").Scaled(0.85f).Hidden();
        window.failure.Button.Dress().Colours = Look.Adult;
        return window;
    }

    /// <param name="inWaiting">The text that is shown while the page is loading.</param>
    public void Initialize(string inWaiting)
    {
        waitingText.Value = inWaiting;
        failure.Title.Value = UiTexts.Get("PageFailedTitle");
        failure.Message.Value = UiTexts.Get("PageFailedText");
        failure.Button.Dress().Label!.Value = UiTexts.Get("ButtonTryAgain");
        failure.Button.Dress().ShowGlyph("retry");
        // Initialize must run once per window, because a second call would make one press load the
        // page twice.
        failure.Button.OnClick += Load;
    }

    public void OpenLink(string inAddress)
    {
        address = inAddress;
        Load();
    }

    /// <summary>Downloads the page. The address may contain a token, so it must not be written to any log.</summary>
    void Load()
    {
        var turn = ++request;
        Show(waiting);
        // Relative addresses and schemes other than http and https fail here, before anything is
        // sent.
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttps && uri.Scheme != Uri.UriSchemeHttp)
        {
            Fail("no web address");
            return;
        }
        var language = Host.Settings.Get(Application.GetPlayerModel()!.playerPrefKeys.languageSettingsKey, "ar");
        var call = new WebCall { Address = uri.AbsoluteUri, Headers = new Form { { "Lumora-locale", language }, { "Accept", "text/html" } } };
        Host.Web.Send(call, reply =>
        {
            if (!this.IsAlive() || turn != request) return;
            var read = PageReader.Read(reply.Text);
            // A page whose body holds only scripts ends here, because PageReader leaves them out.
            if (read.Blocks.Count == 0)
            {
                Fail("nothing to read");
                return;
            }
            page.Show(read);
            Show(page);
        }, error =>
        {
            // Comes before the check of the window, so the session is checked even if the window
            // is closed or a newer request is running.
            if (DataBaseManager.GetStatusCode(error) == SignedOut) DataBaseManager.CheckSession();
            if (this.IsAlive() && turn == request) Fail(error);
        });
    }

    /// <summary>
    /// The reason is written to the log, so callers must not pass the address in it.
    /// </summary>
    void Fail(string inReason)
    {
        Host.Log.Error("The page could not be shown: " + inReason);
        Show(failure);
        failure.Tumbo.Play(TumboState.WrongAnswer);
    }

    /// <summary>
    /// Expects one of the three parts, as any other component would hide them all.
    /// </summary>
    void Show(Component inPart)
    {
        foreach (var part in (Component[])[page, waiting, failure]) part.Object.Active = part == inPart;
    }
}
