using Norvel.App;
using Norvel.Figure;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Templates;

/// <summary>Shows a document within an exercise. While the document is loading, or if that fails, only this frame shows a message.</summary>
public sealed class DocumentFrame : SceneBehaviour
{
    const float Corner = 28, Inner = 16;

    static readonly SKColor Ground = new(0xFFE9EDF4);
    // On the first or last page, the disabled button shows only its arrow.
    static readonly ButtonLook turning = Look.White with { OffFace = SKColors.Transparent, OffText = new(0xFFA9B1C4) };

    DocumentView view = null!;
    Button back = null!, onward = null!, again = null!;
    Text place = null!, waitingText = null!, failedText = null!;
    CanvasGroup waiting = null!, failed = null!;
    TumboFigure tumbo = null!;
    string address = "";

    public Button zoomInBtn = null!, zoomOutBtn = null!;

    public DocumentState State => view.State;
    /// <summary>Whether the last page is visible.</summary>
    public bool ShowsEnd => view.State == DocumentState.Open && !view.CanTurn(1);

    /// <param name="inHead">The container for the zoom buttons. The caller places the buttons there.</param>
    public static DocumentFrame Build(Builder inInside, Builder inHead, float inPageWidth, int inColumns = 1)
    {
        var frame = inInside.Box("Document", Ground, Corner).Object.Add<DocumentFrame>();
        var inside = frame.Inside();
        var view = frame.view = inside.Document("Pages").Fill();
        (view.PageWidth, view.Columns) = (inPageWidth, inColumns);
        view.Get<ClipArea>()!.Corner = Corner;
        view.View.VerticalBar!.AddKeys();
        view.View.HorizontalBar = inside.Bar(view.View);
        view.View.HorizontalBar.AddKeys();
        // The edge separates an enlarged page from the card, which is white, too.
        var edge = inside.Box("Edge", SKColors.Transparent, Corner).Fill().Untouchable();
        (edge.Border, edge.BorderColor) = (4, Ground);
        frame.back = inside.Tool("PagesBefore", "back", turning);
        frame.onward = inside.Tool("PagesAfter", "next", turning);
        frame.place = inside.Chip("Place", "", Look.Paper);
        // Numbers are written from left to right in every language.
        frame.place.RightToLeft = false;
        frame.place.Rect.Parent!.Object.Get<Box>()!.Shadow = Look.Floating;
        frame.BuildNotes(inside);
        frame.zoomOutBtn = inHead.Tool("Reduce", "zoomout").Framed();
        frame.zoomInBtn = inHead.Tool("Enlarge", "zoom").Framed();
        return frame;
    }

    void BuildNotes(Builder inInside)
    {
        waiting = inInside.Group("Waiting").Size(900, 120);
        waiting.Inside().BusyLamps(inRadius: 18).At(Anchor.Top);
        waitingText = waiting.Inside().Text("Text", "", 36, 600, Look.InkSoft).Edge(Anchor.Bottom, 56);
        failed = inInside.Group("Failed").Size(900, 330);
        tumbo = failed.Inside().Tumbo("Tumbo").Size(157, 165).At(Anchor.Top);
        failedText = failed.Inside().Text("Text", "", 40, 700, Look.Ink).Edge(Anchor.Top, 60, inDistance: 168);
        again = failed.Inside().Push("Again", "", Look.White, Look.Medium).Size(340, 88).At(Anchor.Bottom);
    }

    protected override void OnCreated()
    {
        view.OnChanged += Show;
        back.OnClick += () => view.Turn(-1);
        onward.OnClick += () => view.Turn(1);
        again.OnClick += view.Retry;
        zoomOutBtn.OnClick += () => view.Zoom(-1);
        zoomInBtn.OnClick += () => view.Zoom(1);
    }

    /// <summary>Shows a document. If the same document is already open or loading, nothing changes.</summary>
    public void Open(string inAddress)
    {
        if (inAddress == address && view.State is DocumentState.Arriving or DocumentState.Open) return;
        address = inAddress;
        Arrange();
        view.Open(inAddress);
    }

    public void Close()
    {
        address = "";
        view.Close();
        Show();
    }

    void Arrange()
    {
        var reading = Reading.Chapter;
        view.FromRight = reading.FromRight;
        view.View.VerticalBar!.Edge(reading.Of(Anchor.Right), 14, Inner, Inner, 9);
        back.Dress().SetGlyph(reading.Back);
        onward.Dress().SetGlyph(reading.Onward);
        back.At(reading, Anchor.Left, 2 * Inner);
        onward.At(reading, Anchor.Right, -2 * Inner - 14);
        place.Rect.Parent!.Object.Get<Box>()!.At(reading, Anchor.LowerLeft, Inner, Inner);
        (waitingText.Value, failedText.Value, again.Dress().Label!.Value) = (PlayLanguage.Text("DocumentArrives"), PlayLanguage.Text("DocumentFailed"), PlayLanguage.Text("FeedbackTryAgain"));
        again.Dress().ShowGlyph("retry", inSize: 40, inReading: reading);
        tumbo.LookLikePet();
    }

    void Show()
    {
        var isOpen = view.State == DocumentState.Open;
        waiting.Object.Active = view.State == DocumentState.Arriving;
        if (failed.Object.Active != (view.State == DocumentState.Failed))
        {
            failed.Object.Active = !failed.Object.Active;
            if (failed.Object.Active) tumbo.Play(TumboState.Sad);
        }
        place.Rect.Parent!.Object.Active = isOpen;
        LetTurn(back, view.CanTurn(-1));
        LetTurn(onward, view.CanTurn(1));
        (zoomOutBtn.Interactable, zoomInBtn.Interactable) = (view.CanReduce, view.CanEnlarge);
        if (!isOpen) return;
        place.Value = $"{view.Page + 1} / {view.PageCount}";
        place.Rect.Parent!.Object.Get<Box>()!.Width(place.PreferredWidth + 44);
        MakeRoom();
    }

    /// <summary>Leaves space below wide pages for the page number and the horizontal scroll bar.</summary>
    void MakeRoom()
    {
        var chip = place.Rect.Parent!;
        view.Fill(0, 0, 0, view.IsWide ? chip.Height + 2 * Inner : 0);
        view.View.HorizontalBar!.Edge(Reading.Chapter, Anchor.Bottom, 14, chip.Width + 2 * Inner, Inner, Inner + (chip.Height - 14) / 2);
    }

    // Enables or disables a button that turns pages. Over an enlarged page, a disabled button is hidden.
    void LetTurn(Button inButton, bool inMay)
    {
        inButton.Object.Active = view.PageCount > 1 && (inMay || !view.IsWide);
        inButton.Interactable = inMay;
        inButton.Get<Box>()!.Shadow = inMay ? Look.Floating : default;
    }

    public override void ReleaseReferences() { }
}
