/*
 * Tests the document view with PDFs that are made in memory and served by a local TestServer.
 * Reader owns a host with one view and steps it until a condition holds, because a document and
 * its pages arrive some time after Open has returned. Pages are recognised by their colour in the
 * middle of the window, so the tests see what was really drawn. Reader also collects the log, in
 * which a failure must leave exactly one entry.
 */
using Norvel.Engine;
using Norvel.Tests.Web;
using SkiaSharp;

namespace Norvel.Tests.Documents;

public class DocumentTests
{
    /// <summary>Creates a PDF in which each page is filled with a colour of its own.</summary>
    /// <param name="inIsLined">True to draw black lines on the pages, so fine that they are grey until the page is enlarged.</param>
    static byte[] Pdf(int inPages, bool inIsLined = false)
    {
        using var stream = new MemoryStream();
        using var black = new SKPaint();
        // The inner block ends the document before the stream is read, since a PDF is complete
        // only once its closing part has been written.
        using (var document = SKDocument.CreatePdf(stream))
        {
            for (var page = 0; page < inPages; page++)
            {
                using var canvas = document.BeginPage(400, 600);
                canvas.Clear(ColorOf(page));
                // Upright lines would be moved to whole pixels.
                canvas.Skew(0.1f, 0);
                // Each line is half a point wide with a gap of the same width, so at a small scale
                // line and gap merge into a mixed colour.
                for (var line = 0; inIsLined && line < 400; line++) canvas.DrawRect(line, 0, 0.5f, 600, black);
                document.EndPage();
            }
            document.Close();
        }
        return stream.ToArray();
    }

    /// <summary>
    /// Red is 200, which tells a page from the white background. Green alternates between 50 and
    /// 150, so neighbours differ clearly, and blue counts up, so no two of the 200 pages are alike:
    /// page 199 gets (200, 150, 199).
    /// </summary>
    static SKColor ColorOf(int inPage) => new(200, (byte)(50 + inPage % 2 * 100), (byte)(inPage % 250));

    sealed class Reader : IDisposable
    {
        readonly SKBitmap screen = new(1920, 1080);
        readonly SKCanvas canvas;

        /// <summary>
        /// The host already exists here, because property initialisers run before the body of a
        /// constructor.
        /// </summary>
        public Reader()
        {
            canvas = new SKCanvas(screen);
            Host.Resize(1920, 1080);
            Host.Log.OnEntry += entry => Log.Add(entry.Text);
            View = Host.Build(null, static b => b.Document("Pages").Size(1000, 800).At(Anchor.Center));
            Host.Frames();
        }

        public GameHost Host { get; } = new();
        public DocumentView View { get; }
        public List<string> Log { get; } = [];

        /// <summary>
        /// Steps the host until the condition holds. Between the frames it sleeps until something
        /// is posted to the main thread, and it fails if nothing comes within the allowed time,
        /// which starts anew with each wait. The handler is added before the first check, and the
        /// semaphore counts, so a post that arrives during a frame isn't missed: the next wait
        /// returns at once.
        /// </summary>
        public void WaitFor(Func<bool> inCondition)
        {
            using var posted = new SemaphoreSlim(0);
            void Tell() => posted.Release();
            Host.Main.OnPosted += Tell;
            Host.Frames();
            while (!inCondition())
            {
                Assert.True(posted.Wait(MainThread.Patience), "nothing arrives any more");
                Host.Frames();
            }
            Host.Main.OnPosted -= Tell;
        }

        /// <summary>Returns the colour in the middle of the window, or this far to the right of it.</summary>
        public SKColor Middle(int inAside = 0)
        {
            // Steps and draws the whole picture again, so a condition that calls this also moves
            // the host on by one frame.
            Host.Display.RedrawAll();
            Host.Frames();
            Host.Draw(canvas);
            return screen.GetPixel(960 + inAside, 540);
        }

        public void Dispose()
        {
            // The host goes first, and the canvas goes before the bitmap that it draws on.
            Host.Dispose();
            canvas.Dispose();
            screen.Dispose();
        }
    }

    [Fact]
    public void OfManyPagesOnlyThoseInSightAreDrawn()
    {
        using var server = new TestServer(static _ => Answer.Of(Pdf(200)));
        using var reader = new Reader();
        var view = reader.View;
        view.Open(server.Address);
        // Open returns before the document has arrived, so there are no pages yet.
        Assert.Equal((DocumentState.Arriving, 0), (view.State, view.PageCount));
        reader.WaitFor(() => view.State == DocumentState.Open);
        Assert.Equal((200, 0, false, true), (view.PageCount, view.Page, view.CanTurn(-1), view.CanTurn(1)));
        // An open document doesn't mean a drawn page, so the colour is waited for separately.
        reader.WaitFor(() => reader.Middle() == ColorOf(0));
        view.Turn(1);
        Assert.Equal(1, view.Page);
        reader.WaitFor(() => reader.Middle() == ColorOf(1));
        // Zero is the lower end of the scroll range, so this jumps to the last page, past nearly
        // all the others.
        view.View.VerticalPosition = 0;
        Assert.Equal((199, true, false), (view.Page, view.CanTurn(-1), view.CanTurn(1)));
        reader.WaitFor(() => reader.Middle() == ColorOf(199));
        // Pages that were left behind must be given up again, or the number would grow with the
        // length of the document.
        Assert.InRange(view.PagesInMemory, 1, 2);
        // Enough steps to reach the largest size. The page in view must stay the same meanwhile.
        for (var i = 0; i < 9; i++) view.Zoom(1);
        Assert.Equal((199, false), (view.Page, view.CanEnlarge));
        reader.WaitFor(() => reader.Middle() == ColorOf(199));

        view.Close();
        Assert.Equal((0, DocumentState.Empty), (view.PagesInMemory, view.State));
        Assert.Empty(reader.Log);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void PagesSideBySideAreInReadingOrder(bool inFromRight)
    {
        using var server = new TestServer(static _ => Answer.Of(Pdf(2)));
        using var reader = new Reader();
        var view = reader.View;
        (view.PageWidth, view.Columns, view.FromRight) = (400, 2, inFromRight);
        view.Open(server.Address);
        reader.WaitFor(() => reader.Middle(-200) != SKColors.White && view.PagesInMemory == 2);
        Assert.Equal((ColorOf(inFromRight ? 1 : 0), ColorOf(inFromRight ? 0 : 1)), (reader.Middle(-200), reader.Middle(200)));
    }

    [Fact]
    public void AnEnlargedPageIsDrawnAgainInItsNewSize()
    {
        using var server = new TestServer(static _ => Answer.Of(Pdf(1, inIsLined: true)));
        using var reader = new Reader();
        reader.View.Open(server.Address);
        reader.WaitFor(() => reader.Middle().Red < 255 && reader.View.PagesInMemory == 1);
        // Had the page been drawn at full detail already, the second wait would prove nothing.
        Assert.False(HasBlack());
        for (var i = 0; i < 4; i++) reader.View.Zoom(1);
        reader.WaitFor(HasBlack);

        // Looks at ten neighbouring pixels, because the middle one may fall into a gap between two
        // lines.
        bool HasBlack() => Enumerable.Range(0, 10).Any(aside => reader.Middle(aside) == SKColors.Black);
    }

    [Theory]
    [InlineData("damaged", "")]
    [InlineData("cut", "")]
    [InlineData("away", "404")]
    [InlineData("file", "not a safe one")]
    public void WhatCannotBeShownSaysSoAndIsTriedAgain(string inFault, string inReason)
    {
        // The server's answer reads this variable at each request, so setting it to true later
        // mends the document for the next try.
        var isWell = false;
        using var server = new TestServer(_ => isWell ? Answer.Of(Pdf(2)) : inFault switch
        {
            "damaged" => Answer.Ok("This is no document."),
            "cut" => Answer.Of(Pdf(3)[..200]),
            _ => Answer.Status("404 Not Found"),
        });
        using var reader = new Reader();
        var view = reader.View;
        view.Open(inFault == "file" ? "file:///etc/hostname" : server.Address);
        reader.WaitFor(() => view.State == DocumentState.Failed);
        Assert.Contains(inReason, Assert.Single(reader.Log));
        // The server has no part in this failure, so mending its answer couldn't make a second try
        // succeed.
        if (inFault == "file") return;
        isWell = true;
        view.Retry();
        reader.WaitFor(() => view.State == DocumentState.Open);
        Assert.Equal(2, view.PageCount);
    }
}
