/*
 * Shows the messages one page at a time in pooled rows, with dots or a page number and two buttons
 * below. Initialize goes to the first page, while Renew stays on the current one as far as it
 * still exists. Renew fits the number of rows and dots to the messages and then calls
 * UpdateCurrentPage, which the two buttons call directly. The messages are read from the player
 * model each time, so a changed list appears after the next Renew. A press on a row goes straight
 * to the parent's SelectNotificationButton.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Messages.Notifications;

/// <summary>The list of messages, divided into pages.</summary>
public sealed class PageNotificationViewer : SceneBehaviour
{
    const float Dot = 28, LongDot = 58, Gap = 18;
    /// <summary>With more pages than this, a text shows the page number instead of dots.</summary>
    const int MostDots = 12;

    readonly List<NotificationButton> rows = [];
    readonly List<Box> dots = [];
    ColumnGroup notificationsHolder = null!;
    RowGroup iconsHolder = null!;
    Text pageText = null!;
    Button prevButton = null!, nextButton = null!;
    NotificationCenter parent = null!;
    /// <summary>
    /// Counted from zero. Renew and the buttons keep it below PageCount, and it is 0 if there are
    /// no messages.
    /// </summary>
    int currentPage;

    /// <summary>
    /// Must be above zero, because PageCount divides by it. Build sets the height of the column
    /// with its own 5.
    /// </summary>
    public int capacity = 5;

    static List<NotificationModel> AllNotification => Application.GetPlayerModel()!.notifications;

    /// <summary>
    /// Rounds up: 11 messages give (11 + 4) / 5 = 3 pages, and no messages give 0.
    /// </summary>
    int PageCount => (AllNotification.Count + capacity - 1) / capacity;
    /// <summary>
    /// Twelve dots, one of them long, need 11 * 28 + 58 + 11 * 18 = 564 of the 600 in the row. A
    /// thirteenth would need 610.
    /// </summary>
    bool UsesText => PageCount > MostDots;

    public static PageNotificationViewer Build(Builder inInside, NotificationCenter inParent)
    {
        var viewer = inInside.Add<PageNotificationViewer>("List").Fill();
        viewer.parent = inParent;
        var inside = viewer.Inside();
        viewer.notificationsHolder = inside.Column("Rows", 12).Edge(Anchor.Top, 5 * NotificationButton.Height, 50, 50, 172);
        viewer.iconsHolder = inside.Row("Pages", Gap, Anchor.Center).At(Anchor.Bottom, 0, 64).Size(600, Dot);
        viewer.pageText = inside.Text("Page", "", 36, 700, Look.InkSoft).At(Anchor.Bottom, 0, 50).Size(200, 56);
        viewer.prevButton = inside.Tool("Previous page", "back").Framed();
        viewer.nextButton = inside.Tool("Next page", "next").Framed();
        viewer.prevButton.OnClick += viewer.PrevButtonClick;
        viewer.nextButton.OnClick += viewer.NextButtonClick;
        return viewer;
    }

    /// <summary>Shows the first page of the current messages.</summary>
    public void Initialize()
    {
        currentPage = 0;
        Renew();
    }

    /// <summary>Updates the current page. Its rows are reused, so the one below the pointer stays there.</summary>
    public void Renew()
    {
        var pool = Need<PoolSystem>();
        var wanted = Math.Min(capacity, AllNotification.Count);
        foreach (var row in rows.Skip(wanted))
        {
            // The handler has to go before the row returns to the pool, or the next spawn would
            // add it a second time and one press would select twice.
            row.Release();
            pool.Despawn(row.Object);
        }
        // The rows are removed after the loop, because Skip reads the list while the loop runs.
        // With 5 rows and 3 wanted, this removes 2 from index 3; with too few rows it removes
        // none.
        rows.RemoveRange(Math.Min(wanted, rows.Count), Math.Max(0, rows.Count - wanted));
        while (rows.Count < wanted)
        {
            var row = pool.Spawn<NotificationButton>(nameof(NotificationButton), notificationsHolder.Object);
            row.Initialize();
            row.OnSelectNotificationBtn += parent.SelectNotificationButton;
            rows.Add(row);
        }
        foreach (var dot in dots) dot.Object.Destroy();
        dots.Clear();
        for (var i = 0; PageCount > 1 && !UsesText && i < PageCount; i++) dots.Add(iconsHolder.Inside().Box("Page", Look.Line, Dot / 2).Size(Dot, Dot).Untouchable());
        // If 11 messages shrink to 6, page index 2 becomes 1. The inner Max keeps the upper limit
        // at 0 for an empty list, since Clamp throws if it is below the lower one.
        currentPage = Math.Clamp(currentPage, 0, Math.Max(0, PageCount - 1));
        UpdateCurrentPage();
    }

    void NextButtonClick()
    {
        currentPage = Math.Min(currentPage + 1, PageCount - 1);
        UpdateCurrentPage();
    }

    void PrevButtonClick()
    {
        currentPage = Math.Max(currentPage - 1, 0);
        UpdateCurrentPage();
    }

    void UpdateCurrentPage()
    {
        var reading = Reading.Program;
        // The last page may be short: of 11 messages, index 2 skips 10 and shows one. The other
        // four rows are hidden but kept for the next change of page.
        var shown = AllNotification.Skip(currentPage * capacity).Take(capacity).ToList();
        for (var i = 0; i < rows.Count; i++)
        {
            if (i >= shown.Count)
            {
                rows[i].Hide();
                continue;
            }
            rows[i].BindData(shown[i]);
        }
        notificationsHolder.Layout();
        for (var i = 0; i < dots.Count; i++)
        {
            dots[i].Color = i == currentPage ? Look.Lagoon : Look.Line;
            dots[i].Width(i == currentPage ? LongDot : Dot);
        }
        iconsHolder.Reversed = reading.FromRight;
        iconsHolder.Layout();
        pageText.Value = UsesText ? $"{currentPage + 1}/{PageCount}" : "";
        // Half the width of the page display plus 64 keeps both buttons clear of it. Three dots
        // give (3 * 46 + 58) / 2 + 64 = 162, and the text gives 200 / 2 + 64 = 164.
        var away = (UsesText ? pageText.Rect.Width : dots.Count * (Dot + Gap) + LongDot) / 2 + 64;
        prevButton.At(reading, Anchor.Bottom, -away, 36).Dress().SetGlyph(reading.Back);
        nextButton.At(reading, Anchor.Bottom, away, 36).Dress().SetGlyph(reading.Onward);
        prevButton.Object.Active = nextButton.Object.Active = PageCount > 1;
        prevButton.Interactable = currentPage > 0;
        nextButton.Interactable = currentPage < PageCount - 1;
    }

    public void UpdateIndicator()
    {
        foreach (var row in rows) row.SetIndicator();
    }

    public override void ReleaseReferences() => rows.Clear();
}
