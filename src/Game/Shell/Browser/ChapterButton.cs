using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Browser;

/// <summary>The tile of a chapter, with its picture and name.</summary>
public sealed class ChapterButton : SceneBehaviour
{
    static readonly ButtonLook lockedLook = new(new SKColor(0xFFF0F1F6), new SKColor(0xFFF0F1F6), Look.Locked);

    Button button = null!;
    Box plate = null!;
    Image icon = null!;
    MultiStyleText title = null!;
    SoonLabel lockedMask = null!;

    public event Action<ChapterButton>? OnSelectChapterButton;

    public ChapterModel Data { get; private set; } = null!;
    public RectTransform RectTransform => Rect;

    internal static ChapterButton Build(Builder inInside)
    {
        var button = inInside.Button("Chapter", Look.Paper, 48).Size(372, 336);
        var inside = LookVerbs.Dress(button, Look.White, 8).Content.Inside();
        var plate = inside.Box("Plate", Look.Sand, 34).Edge(Anchor.Top, 200, 16, 16, 16).Untouchable();
        var name = inside.Text("Title", "", 36, 800, Look.Ink).Edge(Anchor.Bottom, 108, 20, 20, 2);
        name.Overflow = TextOverflow.Shrink;
        var tile = button.Object.Add(new ChapterButton
        {
            button = button, plate = plate, title = name.Object.Add<MultiStyleText>(),
            icon = plate.Inside().Image("Icon").Size(124, 124).Untouchable(),
            lockedMask = SoonLabel.Build(plate.Inside(), 206)
        });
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
        icon.Picture = BrowserGround.PictureOf(inChapter.iconId, inLook);
        var isClosed = !inChapter.IsOpen;
        lockedMask.Object.Active = isClosed;
        lockedMask.Show(inChapter.isComingSoon ? inChapter.Language : null);
        icon.Color = SKColors.White.WithAlpha((byte)(isClosed ? 89 : 255));
        button.Dress().Colours = isClosed ? lockedLook : Look.White;
        title.SetTextColor(button.Dress().Colours.Text);
        plate.Color = isClosed ? Look.LockedGround : inLook.Pale;
    }

    /// <summary>Does the same as a tap.</summary>
    public void TestClickChapterBtn() => OnSelectChapterButton?.Invoke(this);
    public void RemoveEvents() => OnSelectChapterButton = null;

    public override void ReleaseReferences() => RemoveEvents();
}
