using System.Numerics;

namespace Norvel.Engine;

public enum DocumentState { Empty, Arriving, Open, Failed }

/// <summary>Shows a PDF from the web. The user can scroll, turn the pages and enlarge them; they are loaded and drawn in the background.</summary>
public sealed class DocumentView : Component
{
    const int LargestFile = 64 << 20;
    const float ZoomStep = 0.5f, MostZoom = 3;

    DocumentPages pages = null!;
    PagedDocument? document;
    WebDownload? download;
    string address = "";
    // The number of the current document. Results that arrive for an earlier one are ignored.
    int opened;
    float zoom = 1;

    /// <summary>Raised when the state, the visible page or the size has changed.</summary>
    public event Action? OnChanged;

    public ScrollView View { get; private set; } = null!;
    public DocumentState State { get; private set; }
    public int PageCount => document?.PageCount ?? 0;
    internal int PagesInMemory => pages.DrawnCount;
    /// <summary>The first page of the current row, counted from 0.</summary>
    public int Page => Row * Beside;

    /// <summary>The width of a page at its usual size, in canvas units.</summary>
    public float PageWidth { get; set; } = 600;
    /// <summary>How many pages lie side by side, if the document has that many.</summary>
    public int Columns { get; set; } = 1;
    int Beside => Math.Clamp(PageCount, 1, Columns);
    /// <summary>Whether the first page of a row lies on the right.</summary>
    public bool FromRight { get; set; }
    /// <summary>True when the pages are wider than the view.</summary>
    public bool IsWide => View.Content.Size.X > View.Rect.Width + 1;
    float Beginning => FromRight ? 1 : 0;

    public bool CanEnlarge => State == DocumentState.Open && zoom < MostZoom;
    public bool CanReduce => State == DocumentState.Open && zoom > 1;
    public bool CanTurn(int inWay) => State == DocumentState.Open && Row + inWay >= 0 && Row + inWay < pages.RowCount;

    internal static DocumentView Build(ScrollView inView)
    {
        var view = inView.Object.Add(new DocumentView { View = inView });
        inView.Horizontal = true;
        inView.Content.AnchorMin = inView.Content.AnchorMax = inView.Content.Pivot = new Vector2(0.5f, 1);
        view.pages = inView.Content.Object.Inside().Add<DocumentPages>("Pages").Fill().Untouchable();
        return view;
    }

    protected internal override void OnCreated()
    {
        pages.OnDamaged += (page, fault) => Host.Log.Warning($"Page {page + 1} of the document {address} can't be drawn: {fault}");
        View.OnScrolled += _ =>
        {
            pages.ReleaseHidden(Top, Top + View.Rect.Height);
            OnChanged?.Invoke();
        };
    }

    /// <summary>Downloads a document and shows its first page.</summary>
    public void Open(string inAddress)
    {
        Close();
        address = inAddress;
        State = DocumentState.Arriving;
        var mine = opened;
        download = Host.Web.DownloadContent(inAddress, LargestFile, loaded =>
        {
            download = null;
            if (loaded.Error is { } error) Fail(mine, error);
            else Read(mine, loaded.Content);
        });
        OnChanged?.Invoke();
    }

    void Read(int inNumber, byte[] inFile)
    {
        var queue = Host.Main;
        PagedDocument.InBackground(() =>
        {
            try
            {
                var read = PagedDocument.Read(inFile);
                queue.Post(() => Show(inNumber, read));
            }
            catch (Exception error) { queue.Post(() => Fail(inNumber, error.Message)); }
        });
    }

    void Show(int inNumber, PagedDocument inDocument)
    {
        if (inNumber != opened) return;
        document = inDocument;
        pages.Show(inDocument);
        State = DocumentState.Open;
        Arrange();
        View.NormalizedPosition = new Vector2(Beginning, 1);
        OnChanged?.Invoke();
    }

    void Fail(int inNumber, string inError)
    {
        if (inNumber != opened) return;
        Host.Log.Warning($"The document {address} can't be shown: {inError}");
        State = DocumentState.Failed;
        OnChanged?.Invoke();
    }

    /// <summary>Closes the document and releases its memory.</summary>
    public void Close()
    {
        opened++;
        download?.Stop();
        download = null;
        document = null;
        zoom = 1;
        State = DocumentState.Empty;
        pages.Show(null);
        Arrange();
    }

    public void Retry() => Open(address);

    void Arrange()
    {
        var size = pages.Arrange(PageWidth * zoom, Beside, FromRight);
        View.Content.SizeDelta = Vector2.Max(size, View.Rect.Size with { Y = 0 });
    }

    // The distance from the upper edge of the content to that of the view.
    float Top => View.Content.Size.Y - View.Rect.Height is > 0 and var hidden ? hidden * (1 - View.VerticalPosition) : 0;

    int Row
    {
        get
        {
            var last = View.Content.Size.Y - View.Rect.Height;
            // The last row may not be high enough to reach the middle of the view.
            return Top >= last - 1 && last > 0 ? pages.RowCount - 1 : pages.RowAt(Top < 1 ? 0 : Top + View.Rect.Height / 2);
        }
    }

    /// <summary>Scrolls to the previous row of pages (-1) or to the next one (1).</summary>
    public void Turn(int inWay)
    {
        var hidden = View.Content.Size.Y - View.Rect.Height;
        if (hidden <= 0) return;
        var from = Top;
        // If several rows are visible at once, turning to the next one doesn't always move the view. Rows that don't move it are skipped.
        for (var row = Row + inWay; row >= 0 && row < pages.RowCount && MathF.Abs(Top - from) < 1; row += inWay)
            View.VerticalPosition = 1 - Math.Clamp((pages.TopOf(row) - pages.TopOf(0)) / hidden, 0, 1);
    }

    /// <summary>Enlarges (1) or reduces (-1) the pages by one step. Vertically, the middle of the view stays in place.</summary>
    public void Zoom(int inWay)
    {
        var wanted = Math.Clamp(zoom + inWay * ZoomStep, 1, MostZoom);
        if (wanted == zoom || State != DocumentState.Open) return;
        var middle = (Top + View.Rect.Height / 2) * wanted / zoom;
        var across = IsWide ? View.HorizontalPosition : Beginning;
        zoom = wanted;
        Arrange();
        var hidden = View.Content.Size.Y - View.Rect.Height;
        View.NormalizedPosition = new Vector2(across, hidden > 0 ? 1 - Math.Clamp((middle - View.Rect.Height / 2) / hidden, 0, 1) : 1);
        OnChanged?.Invoke();
    }

    protected internal override void OnDestroyed()
    {
        opened++;
        download?.Stop();
    }
}
