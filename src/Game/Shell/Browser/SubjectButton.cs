/*
 * Builds and fills one tile of the subject list. Build creates the parts once and passes taps on
 * to OnSelect. BindData has to run before Data is read, and it can run again on the same tile,
 * because it sets what depends on the subject except for the special frame. SetAsSpecial and
 * SetAsDefault switch that frame separately. SubjectsPanel takes its tiles from a pool, so a
 * reused tile needs its old subscribers removed, a subject bound and the frame chosen anew.
 */
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Browser;

/// <summary>The tile of a subject, in the subject's colours.</summary>
public sealed class SubjectButton : SceneBehaviour
{
    static readonly ButtonLook soonLook = new(Look.LockedGround, new SKColor(0xFFC9CEDD), Look.Locked);

    Button button = null!;
    Box plate = null!, border = null!;
    Text title = null!;
    Image icon = null!;
    SoonLabel lockedMask = null!;

    public event Action<SubjectButton>? OnSelect;

    public SubjectModel Data { get; private set; } = null!;
    public RectTransform RectTransform => Rect;

    internal static SubjectButton Build(Builder inInside)
    {
        var button = inInside.Button("Subject", Look.Paper, 48).Size(372, 372);
        var inside = LookVerbs.Dress(button, Look.White, 11).Content.Inside();
        var plate = inside.Box("Plate", Look.Sand, 34).Edge(Anchor.Top, 230, 16, 16, 16).Untouchable();
        plate.Inside().Box("Halo", SKColors.White.WithAlpha(150), 96).Size(192, 192).Untouchable();
        // The negative insets let the frame reach 10 beyond the button on each side, which is also
        // the width of the border. The corner grows by the same amount: 48 + 10 = 58.
        var border = button.Inside().Box("Border", SKColors.Transparent, 58).Fill(-10, -10, -10, -10).Untouchable();
        border.Border = 10;
        border.BorderColor = Look.Sun;
        var star = border.Inside().Box("Star", Look.Paper, 46).Size(92, 92).At(Reading.Program, Anchor.UpperLeft, -17, 17).Untouchable();
        star.Border = 10;
        star.BorderColor = Look.Sun;
        star.Inside().Image("Picture", inInside.Host.Pictures.Get("star")).Size(52, 52).Untouchable();
        var tile = button.Object.Add(new SubjectButton
        {
            button = button, border = border, plate = plate,
            icon = plate.Inside().Image("Icon").Size(148, 148).Untouchable(),
            lockedMask = SoonLabel.Build(plate.Inside(), 248),
            title = inside.Text("Title", "", 48, 800, Look.Paper).Edge(Anchor.Bottom, 100, 20, 20, 8)
        });
        tile.title.Overflow = TextOverflow.Shrink;
        button.OnClick += tile.TestClickSubjectBtn;
        return tile;
    }

    public void BindData(SubjectModel inSubject)
    {
        Data = inSubject;
        Object.Name = title.Value = inSubject.title;
        lockedMask.Object.Active = inSubject.isComingSoon;
        lockedMask.Show(BrowserGround.LanguageOf(inSubject));
        // An alpha of 89 out of 255 leaves the icon of a locked subject at about 35 percent.
        icon.Color = SKColors.White.WithAlpha((byte)(inSubject.isComingSoon ? 89 : 255));
        var look = BrowserGround.LookOf(inSubject);
        icon.Picture = BrowserGround.PictureOf(inSubject.iconId, look);
        // This has to come before the title's colour, which is read back from these colours.
        button.Dress().Colours = inSubject.isComingSoon ? soonLook : new ButtonLook(look.Face, look.Lip, Look.Paper);
        title.Color = button.Dress().Colours.Text;
        plate.Color = inSubject.isComingSoon ? new SKColor(0xFFF3F4F9) : look.Pale;
    }

    /// <summary>Shows the frame and the star of a special subject.</summary>
    public void SetAsSpecial() => border.Object.Active = true;
    public void SetAsDefault() => border.Object.Active = false;
    /// <summary>Does the same as a tap.</summary>
    public void TestClickSubjectBtn() => OnSelect?.Invoke(this);
    /// <summary>
    /// Drops all subscribers at once. Without this, a tile from the pool would report one tap to
    /// its earlier subscribers, too.
    /// </summary>
    public void RemoveEvents() => OnSelect = null;

    public override void ReleaseReferences() => RemoveEvents();
}
