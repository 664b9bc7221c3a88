/*
 * Builds the tile of a chapter and fills it with data. Build makes the fixed parts once and leads
 * the button's click to the tile's own event; BindData writes what depends on the chapter, so that
 * a pooled tile can take on another one. For each tile it spawns, ChaptersPanel clears the event,
 * subscribes, binds and then sets the mark of the next chapter. Binding needs a selected subject,
 * whose language decides where the stars stand.
 */
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Browser;

/// <summary>The tile of a chapter, with its picture and name.</summary>
public sealed class ChapterButton : SceneBehaviour
{
    const float Corner = 48, Frame = 9, PillHeight = 46, PillWidth = 118, PillGap = 6;

    static readonly ButtonLook lockedLook = new(new SKColor(0xFFF0F1F6), new SKColor(0xFFF0F1F6), Look.Locked);

    Button button = null!;
    Box plate = null!, pill = null!, nextFrame = null!;
    Text stars = null!;
    Image icon = null!;
    MultiStyleText title = null!;
    SoonLabel lockedMask = null!;

    public event Action<ChapterButton>? OnSelectChapterButton;

    public ChapterModel Data { get; private set; } = null!;
    public RectTransform RectTransform => Rect;

    internal static ChapterButton Build(Builder inInside)
    {
        var button = inInside.Button("Chapter", Look.Paper, Corner).Size(372, 336);
        var inside = LookVerbs.Dress(button, Look.White, 8).Content.Inside();
        var plate = inside.Box("Plate", Look.Sand, 34).Edge(Anchor.Top, 200, 16, 16, 16).Untouchable();
        var name = inside.Text("Title", "", 36, 800, Look.Ink).Edge(Anchor.Bottom, 108, 20, 20, 2);
        name.Overflow = TextOverflow.Shrink;
        var icon = plate.Inside().Image("Icon").Size(124, 124).Untouchable();
        var pill = plate.Inside().Box("Stars", Look.Paper, PillHeight / 2).Untouchable();
        pill.Inside().Image("Star", inInside.Host.Pictures.Get("star")).Size(32, 32).At(Anchor.Left, 12).Untouchable();
        // The frame reaches 9 units beyond the button on each side, so its corner radius is 48 + 9
        // = 57 to run parallel to the button's corner.
        var frame = button.Inside().Box("Now", SKColors.Transparent, Corner + Frame).Fill(-Frame, -Frame, -Frame, -Frame).Untouchable().Hidden();
        (frame.Border, frame.BorderColor) = (Frame, Look.Sun);
        var tile = button.Object.Add(new ChapterButton
        {
            button = button, plate = plate, pill = pill, nextFrame = frame, title = name.Object.Add<MultiStyleText>(),
            icon = icon, stars = pill.Inside().Text("Number", "", 26, 800, Look.Ink).Fill(48, 0, 12, 0),
            lockedMask = SoonLabel.Build(plate.Inside(), 206)
        });
        // Connected once per tile. RemoveEvents clears only the tile's own event, so a reused tile
        // still reacts to taps.
        button.OnClick += tile.TestClickChapterBtn;
        return tile;
    }

    /// <param name="inLook">The look of the subject.</param>
    public void BindData(ChapterModel inChapter, SubjectLook inLook)
    {
        Data = inChapter;
        Object.Name = inChapter.title;
        var layout = inChapter.Language.GetLayout();
        title.SetText(inChapter.title, MultiStyleText.KindFor(layout), layout);
        title.Renderer.PreferLines();
        // Two fallbacks in a row: a chapter without an icon takes that of the subject, and if that
        // isn't above 0 either, the picture comes from inLook.
        icon.Picture = BrowserGround.PictureOf(BrowserGround.IconOf(inChapter), inLook);
        var isClosed = !inChapter.IsOpen;
        lockedMask.Object.Active = isClosed;
        lockedMask.Show(inChapter.isComingSoon ? inChapter.Language : null);
        // A lock covers the middle of the picture. Without one, the picture stands a little lower, below the stars.
        icon.At(Anchor.Center, 0, isClosed ? 0 : -8);
        icon.Color = SKColors.White.WithAlpha((byte)(isClosed ? 89 : 255));
        button.Dress().Colours = isClosed ? lockedLook : Look.White;
        // Reads the colours set just before, so it has to come after them.
        title.SetTextColor(button.Dress().Colours.Text);
        plate.Color = isClosed ? Look.LockedGround : inLook.Pale;
        ShowStars(inChapter);
    }

    void ShowStars(ChapterModel inChapter)
    {
        // Stays hidden until there is a star to show: 0 of 12 gives no pill, 3 of 12 does.
        pill.Object.Active = inChapter is { collectedStars: > 0, totalStars: > 0 };
        stars.Value = $"{inChapter.collectedStars}/{inChapter.totalStars}";
        // The tiles are arranged in the subject's reading direction, which may differ from that of the chapter's title.
        var reading = new Reading(BrowserGround.LanguageOf(Application.GetPlayerModel()!.selectedSubject!));
        // The width is measured from the text, which must be set first. 62 covers the text's
        // insets of 48 and 12 plus 2, so the pill outgrows 118 once the text is wider than 56.
        pill.Size(MathF.Max(PillWidth, stars.PreferredWidth + 62), PillHeight).At(reading, Anchor.UpperRight, -PillGap, -PillGap);
    }

    /// <summary>Shows or hides the frame that marks the chapter with which the pupil should go on.</summary>
    public void MarkAsNext(bool inIsNext) => nextFrame.Object.Active = inIsNext;

    /// <summary>Does the same as a tap.</summary>
    public void TestClickChapterBtn() => OnSelectChapterButton?.Invoke(this);
    /// <summary>
    /// Without this before each new subscription, a pooled tile would also call its earlier
    /// handler, and one tap would select the chapter twice.
    /// </summary>
    public void RemoveEvents() => OnSelectChapterButton = null;

    public override void ReleaseReferences() => RemoveEvents();
}
