/*
 * Creates the objects of a story once and lays them out again whenever its state changes. The
 * static Build makes the cover, the reader, the second line and the player, and connects their
 * buttons to methods of the class. Arrange reads the shared state (isOpen, isPdf, isFollowed,
 * templateFormat) and places either the cover or the reader. Handlers such as OpenCloseTextHolder
 * change that state and then call Arrange, so the objects must exist before it runs. Inside the
 * layout methods the order matters, because sizes measured in one step are used by later ones.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

partial class StoryTemplate
{
    /// <summary>
    /// SmallestCover is an exclusive limit: ArrangeCover doesn't retry with a width of 400 or less.
    /// AbovePlayer is the space kept free at the bottom while the story has a narration.
    /// </summary>
    const float Edge = 48, AbovePlayer = StoryPlayer.Height + 27, Between = 48, PageWidth = 470, WidestCover = 872, SmallestCover = 400, CoverStep = 100, SmallestTitle = 34, SubtitleSize = 46;

    // Sizes and distances on the cover. With a second line, the title gets less height (LowTitle). Above the open story, that line has the height SecondRoom.
    const float TitleTop = 20, TitleHeight = 230, BelowTitle = 40, LowTitle = 170, SecondHeight = 112, SecondVoice = 48, SecondRoom = 52;

    static readonly Vector2 smallPicture = new(460, 340);
    static readonly ButtonLook chosen = new(Look.Ink, SKColors.Transparent, Look.Paper), other = new(Look.Sand, SKColors.Transparent, Look.InkSoft);

    public CanvasGroup mainImageHolder = null!, viewerHolder = null!, coverWords = null!;
    public PictureFrame coverImage = null!, mainImage = null!;
    public Text coverTitle = null!;
    /// <summary>The second line of the question. It is shown on the cover and above the open story.</summary>
    public MultiStyleText secondLine = null!;
    public Button coverAudioBtn = null!, secondAudioBtn = null!, openText = null!, closeText = null!, classicFormat = null!, pdfFormat = null!, zoomInBtn = null!, zoomOutBtn = null!;
    public PageHead head = null!;
    public ReadingPage page = null!;
    public SubtitleText subtitles = null!;
    public DocumentFrame pdfViewer = null!;
    public StoryPlayer player = null!;

    public static StoryTemplate Build(Builder inParent)
    {
        var template = inParent.Template<StoryTemplate>();
        var area = template.Area.Inside();
        template.BuildCover(area);
        template.BuildReader(area);
        // The second line lies directly in the area. The cover and the reader are never active
        // together, so inside either of them the line would disappear with it.
        var second = area.Text("Second", "", 34, 500, Look.InkSoft);
        second.Overflow = TextOverflow.Shrink;
        template.secondLine = second.Object.Add<MultiStyleText>();
        template.secondAudioBtn = area.Voice("SecondVoice", SecondVoice);
        template.player = StoryPlayer.Build(area);
        template.player.OnChanged += template.Follow;
        return template;
    }

    void BuildCover(Builder inArea)
    {
        mainImageHolder = inArea.Group("Cover");
        coverImage = PictureFrame.Build(mainImageHolder.Inside());
        coverWords = mainImageHolder.Inside().Group("Words");
        var inside = coverWords.Inside();
        coverTitle = inside.Text("CoverTitle", "", 56, 800, Look.Ink);
        coverAudioBtn = inside.Voice("CoverVoice", 80);
        // A recorded question comes first. Without one the same button toggles the narration, and
        // ArrangeCover hides the button if the story has neither.
        coverAudioBtn.OnClick += () =>
        {
            if (Question.mainQuestionVocalId > 0) PlayAudio(Question.mainQuestionVocalId, coverAudioBtn.Get<AudioAnimation>());
            else player.ToggleAudio();
        };
        // The label stays empty here because ArrangeCover sets it from PlayLanguage at each
        // layout.
        openText = inside.Push("Read", "", Look.White, Look.Large with { TextSize = 40 }).Size(436, 112).Framed();
        openText.OnClick += OpenCloseTextHolder;
    }

    void BuildReader(Builder inArea)
    {
        viewerHolder = inArea.Group("Reader").Fill();
        var inside = viewerHolder.Inside();
        head = PageHead.Build(inside);
        var tools = head.Inside();
        closeText = head.Add(tools.Tool("Close", "close").Framed());
        closeText.OnClick += OpenCloseTextHolder;
        (zoomOutBtn, zoomInBtn) = head.AddTextZoom();
        zoomOutBtn.OnClick += () => Zoom(-1);
        zoomInBtn.OnClick += () => Zoom(1);
        // The document has its own zoom buttons, made among the tools of the head. They are
        // separate from the pair for the text, and ArrangeReader shows only the pair that fits the
        // current view.
        pdfViewer = DocumentFrame.Build(inside, tools, PageWidth, inColumns: 2);
        head.Add(pdfViewer.zoomInBtn);
        head.Add(pdfViewer.zoomOutBtn);
        pdfFormat = head.Add(tools.Tab("Pdf", "PDF").Width(120));
        classicFormat = head.Add(tools.Tab("Text", "").Width(132));
        pdfFormat.OnClick += () => CurrentView(true);
        classicFormat.OnClick += () => CurrentView(false);
        head.titleAudioBtn.OnClick += () => player.ToggleAudio();
        mainImage = PictureFrame.Build(inside);
        page = ReadingPage.Build(inside, "Page");
        subtitles = SubtitleText.Build(inside);
    }

    /// <summary>
    /// Must run after each change to the state it reads, because nothing else switches between
    /// cover and reader. The player is shown by the same HasAudio that Bottom uses, so the free
    /// space matches its visibility.
    /// </summary>
    void Arrange()
    {
        var reading = Reading.Chapter;
        mainImageHolder.Object.Active = !isOpen;
        viewerHolder.Object.Active = isOpen;
        LeadOut(isOpen);
        player.Object.Active = player.HasAudio;
        if (isOpen) ArrangeReader(reading);
        else ArrangeCover(reading);
    }

    // Sets what the Escape key closes: the story if it is open, otherwise the exercise.
    void LeadOut(bool inIsOpen)
    {
        closeText.IsWayOut = inIsOpen;
        IPlay.Current?.LeadOut(!inIsOpen);
    }

    /// <summary>
    /// A voice without a text also counts, because its button needs the row as well.
    /// </summary>
    bool HasSecond => secondLine.Object.Active || secondAudioBtn.Object.Active;

    /// <summary>
    /// Centres the voice button on a slot of SecondVoice by inHeight, so a button larger than the
    /// slot sticks out equally on both sides. Upward is positive, hence the subtracted inTop. With
    /// a voice, the text starts 48 + 12 = 60 after inStart, otherwise at inStart.
    /// </summary>
    void PlaceSecond(Reading inReading, float inStart, float inTop, float inHeight)
    {
        secondAudioBtn.At(inReading, Anchor.UpperLeft, inStart - (secondAudioBtn.Rect.Width - SecondVoice) / 2, (secondAudioBtn.Rect.Height - inHeight) / 2 - inTop);
        secondLine.SetAlignment(inReading.Start);
        secondLine.Edge(inReading, Anchor.Top, inHeight, inStart + (secondAudioBtn.Object.Active ? SecondVoice + 12 : 0), 0, inTop);
    }

    // The height of the player. A story without a narration uses this space itself.
    float Bottom => player.HasAudio ? AbovePlayer : 0;
    int Icon => Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0;

    /// <summary>Makes the picture smaller until a long title is readable.</summary>
    void ArrangeCover(Reading inReading)
    {
        // Tries the widths 872, 772, 672, 572 and 472 until the title reaches size 34. The next
        // step would be 372, which isn't above SmallestCover, so the title then keeps the size it
        // got at 472.
        var widest = WidestCover;
        do ArrangeCover(inReading, widest);
        while (coverTitle.Layout.Size < SmallestTitle && (widest -= CoverStep) > SmallestCover);
    }

    void ArrangeCover(Reading inReading, float inWidest)
    {
        // The holder must be filled first, because its height limits the picture. The width the
        // picture really gets then decides where the words start.
        mainImageHolder.Fill(0, Edge, 0, Bottom);
        var hasPicture = coverImage.Show(Icon, new(inWidest, mainImageHolder.Rect.Height));
        coverImage.At(inReading, Anchor.Left);
        var start = hasPicture ? coverImage.Rect.Width + Between : 0;
        coverWords.Fill(inReading, start, 0, 0, 0);
        coverAudioBtn.Object.Active = Question.mainQuestionVocalId > 0 || player.HasAudio;
        coverAudioBtn.TurnVoice(inReading);
        coverTitle.Anchor = inReading.Start;
        var title = HasSecond ? LowTitle : TitleHeight;
        coverTitle.Edge(inReading, Anchor.Top, title, coverAudioBtn.Object.Active ? 104 : 0, 0, TitleTop);
        coverTitle.PreferLines();
        coverAudioBtn.At(inReading, Anchor.UpperLeft, -4, -TitleTop - (title - coverAudioBtn.Rect.Height) / 2);
        // The second line is placed in the area and not in the words, so the Edge above the cover
        // has to be added: 48 + 20 + 170 = 238 from the top.
        PlaceSecond(inReading, start, Edge + TitleTop + title, SecondHeight);
        openText.Dress().Label!.Value = PlayLanguage.Text("StoryRead");
        openText.Dress().ShowGlyph("book", inSize: 52, inReading: inReading);
        // With a second line the button starts at 20 + 170 + 112 + 20 = 322 below the top of the
        // words, otherwise at 20 + 230 + 40 = 290.
        openText.At(inReading, Anchor.UpperLeft, 0, -TitleTop - title - (HasSecond ? SecondHeight + BelowTitle / 2 : BelowTitle));
    }

    void ArrangeReader(Reading inReading)
    {
        var values = layout.Values;
        pdfViewer.Object.Active = pdfViewer.zoomInBtn.Object.Active = pdfViewer.zoomOutBtn.Object.Active = isPdf;
        zoomInBtn.Object.Active = zoomOutBtn.Object.Active = !isPdf;
        // The tabs appear only if the story has both a text and a document to choose from.
        classicFormat.Object.Active = pdfFormat.Object.Active = templateFormat == TemplateFormat.ComboStoryTemplate;
        (classicFormat.Dress().Colours, pdfFormat.Dress().Colours) = isPdf ? (other, chosen) : (chosen, other);
        classicFormat.Dress().Label!.Value = PlayLanguage.Text("StoryText");
        head.titleAudioBtn.Object.Active = player.HasAudio;
        head.titleAudioBtn.TurnVoice(inReading);
        head.Arrange(inReading, values.titleFontSize);
        // In the document view Show isn't called at all, and the picture is hidden by the next
        // line.
        var hasPicture = !isPdf && mainImage.Show(Icon, smallPicture);
        mainImage.Object.Active = hasPicture;
        page.Object.Active = !isPdf && !isFollowed;
        subtitles.Object.Active = !isPdf && isFollowed;
        // The row starts 20 above the lower edge of the head and is 52 high, so it ends 32 below
        // the head. The content starts at 52, which leaves a gap of 20.
        PlaceSecond(inReading, 0, PageHead.Height - BelowTitle / 2, SecondRoom);
        var top = PageHead.Height + (HasSecond ? SecondRoom : 0);
        // The text and the subtitles aren't laid out while the document is visible. CurrentView
        // calls Arrange again when the pupil returns to them.
        if (isPdf)
        {
            pdfViewer.Fill(0, top, 0, Bottom);
            pdfViewer.Open(Question.pdfUrl);
            return;
        }
        mainImage.At(inReading, Anchor.UpperLeft, 0, -top);
        var start = hasPicture ? mainImage.Rect.Width + Between : 0;
        page.Fill(inReading, start, top, 0, Bottom);
        subtitles.Fill(inReading, start, top, 0, Bottom);
        page.Arrange(inReading, 0, values.paragraphFontSize, values.otherImageHeight, values.otherParagraphFontSize);
        // A size that the pupil chose by zooming also applies to the subtitles. While Zoomed is 0
        // they use SubtitleSize.
        subtitles.Arrange(inReading, page.Zoomed > 0 ? page.Zoomed : SubtitleSize);
    }
}
