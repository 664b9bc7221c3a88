using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>A tray with a row of pictures to take. If not all of them fit, two buttons scroll the row.</summary>
public sealed class OptionScroller : SceneBehaviour
{
    const float Edge = 14, Between = 24, ButtonSide = 88, ScrollSeconds = 0.3f;

    ScrollView scroll = null!;
    Button previousBtn = null!, nextBtn = null!;
    Reading reading;

    public CustomGridLayout holder = null!;

    public static OptionScroller Build(Builder inInside)
    {
        var tray = inInside.Box("Options", Look.Sand, 28).Untouchable();
        var scroller = tray.Object.Add<OptionScroller>();
        var inside = tray.Inside();
        scroller.scroll = inside.Box("Row", default).Object.Add(new ScrollView { Horizontal = true, Vertical = false });
        scroller.scroll.Object.Add<ClipArea>();
        scroller.holder = scroller.scroll.Inside().Add<CustomGridLayout>("Pictures");
        scroller.holder.alignment = Alignment.MiddleCenter;
        scroller.holder.spacing = new Vector2(Between);
        scroller.scroll.Content = scroller.holder.Rect;
        scroller.previousBtn = inside.Tool("Previous pictures", "back", inSide: ButtonSide);
        scroller.nextBtn = inside.Tool("Next pictures", "next", inSide: ButtonSide);
        scroller.previousBtn.OnClick += () => scroller.Scroll(-1);
        scroller.nextBtn.OnClick += () => scroller.Scroll(1);
        scroller.scroll.OnScrolled += _ => scroller.ShowEnds();
        return scroller;
    }

    /// <summary>Arranges the pictures and scrolls to the first one.</summary>
    public void Initialize(Reading inReading)
    {
        reading = inReading;
        holder.layout = reading.Layout;
        var count = holder.Object.Children.Count;
        if (count == 0) return;
        var side = holder.Object.Children[0].Rect.Width;
        var needed = count * side + (count - 1) * Between;
        var isLong = needed > Rect.Width - 2 * Edge;
        var edge = isLong ? Edge + ButtonSide + Between / 2 : Edge;
        scroll.Fill(edge, 0, edge, 0);
        // A row that fits is not clipped, because ticks and shadows may reach over its edge.
        scroll.Enabled = scroll.Get<ClipArea>()!.Enabled = isLong;
        // The additional unit keeps rounding from pushing the last picture into another row.
        holder.Rect.Size = new Vector2(needed + 1, side);
        holder.Rect.AnchoredPosition = Vector2.Zero;
        holder.UpdateLayout();
        previousBtn.Object.Active = nextBtn.Object.Active = isLong;
        if (!isLong) return;
        previousBtn.At(reading, Anchor.Left, Edge).Dress().SetGlyph(reading.Back);
        nextBtn.At(reading, Anchor.Right, -Edge).Dress().SetGlyph(reading.Onward);
        Position = 0;
        ShowEnds();
    }

    /// <summary>The scroll position from 0, where reading begins, to 1.</summary>
    float Position
    {
        get => reading.FromRight ? 1 - scroll.HorizontalPosition : scroll.HorizontalPosition;
        set => scroll.HorizontalPosition = reading.FromRight ? 1 - value : value;
    }

    // Scrolls by so much that the last visible picture becomes the first one, or the reverse.
    void Scroll(int inWay)
    {
        var step = (scroll.Rect.Width - holder.Object.Children[0].Rect.Width - Between) / (holder.Rect.Width - scroll.Rect.Width);
        Host.Tweens.Kill(scroll);
        Host.Tweens.To(scroll, () => Position, value => Position = value, Math.Clamp(Position + inWay * step, 0, 1), ScrollSeconds).Ease(EaseType.QuadEaseInOut);
    }

    void ShowEnds() => (previousBtn.Interactable, nextBtn.Interactable) = (Position > 0.01f, Position < 0.99f);

    public override void ReleaseReferences() { }
}
