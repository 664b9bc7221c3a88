using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Figure;

/// <summary>
/// Covers the screen while another one is loading: Tumbo's shape grows until nothing else is visible, and shrinks again when the
/// next screen is ready. While the curtain is closed, it takes all taps and shows its <see cref="Content"/>.
/// </summary>
public sealed class Curtain : Component
{
    const float Seconds = 0.6f, FadeSeconds = 0.2f;

    BodyShape shape = null!;
    Box cover = null!;
    Shine shade = null!;
    CanvasGroup darkness = null!, closed = null!;
    TweenSequence? motion;

    public bool IsClosed { get; private set; }
    public bool IsClosing { get; private set; }

    /// <summary>Adds what is visible while the curtain is closed, such as a progress bar or a text.</summary>
    public Builder Content => closed.Inside();

    public int Variant
    {
        get => shape.Variant;
        set
        {
            shape.Variant = value;
            var colours = TumboColours.Get(value);
            cover.Color = colours.Body;
            shade.Color = colours.Shade;
        }
    }

    internal static Curtain Build(Builder inInside, string inName, int inVariant)
    {
        // The transparent box takes the taps.
        var curtain = inInside.Box(inName, SKColors.Transparent).Fill().Hidden().Object.Add<Curtain>();
        curtain.darkness = curtain.Inside().Group("edges").Fill();
        curtain.darkness.Inside().Vignette(Look.Scrim.WithAlpha(157));
        curtain.shape = curtain.Inside().BodyShape("shape", inVariant);
        curtain.closed = curtain.Inside().Group("closed").Fill();
        curtain.cover = curtain.closed.Inside().Box("cover", SKColors.White).Fill().Untouchable();
        curtain.shade = curtain.closed.Inside().Vignette(SKColors.White);
        curtain.Variant = inVariant;
        return curtain;
    }

    /// <param name="inDone">Called when the screen is covered.</param>
    public void Close(Action? inDone = null)
    {
        Object.Active = true;
        Move(true, inDone);
    }

    /// <param name="inDone">Called when the screen is visible again.</param>
    public void Open(Action? inDone = null) => Move(false, () =>
    {
        Object.Active = false;
        inDone?.Invoke();
    });

    void Move(bool inCloses, Action? inDone)
    {
        motion?.Kill();
        if (!IsClosed && inCloses) Show(0);
        IsClosed = false;
        IsClosing = inCloses;
        shape.Object.Active = true;
        var grow = Host.Tweens.To(this, () => shape.Rect.Scale.X, Show, inCloses ? 1 : 0, Seconds).Ease(EaseType.QuadEaseInOut);
        var fill = closed.FadeTo(inCloses ? 1 : 0, FadeSeconds);
        motion = Host.Tweens.Sequence(this);
        motion.Append(inCloses ? grow : fill).Append(inCloses ? fill : grow).OnComplete(() =>
        {
            IsClosed = inCloses;
            IsClosing = false;
            // The closed curtain hides the shape, so drawing it would only cost time.
            shape.Object.Active = !inCloses;
            inDone?.Invoke();
        });
    }

    void Show(float inScale)
    {
        shape.Rect.Scale = new(inScale);
        shape.Rect.Angle = -90 * inScale;
        darkness.Alpha = Math.Min(1, 3 * inScale);
        if (inScale < 1) closed.Alpha = 0;
    }
}
