using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// A text in its rectangle. Layout and wished size are made when they are read and kept until text, style or size change.
/// In a rectangle without width it is never wrapped and hangs at that point. Taps go through it.
/// </summary>
public sealed class Text : Graphic, IPreferredSize
{
    const float Slack = 0.1f;

    string value = "";
    TextStyle style = new(32);
    TextMode mode;
    // The text as it is without any frame; often it fits and is all that is needed.
    TextLayout? free, fitted, wrapped;
    // From which side they were laid out.
    bool isFromRight;
    Vector2 fittedTo;
    float wrappedTo;

    public Text()
    {
        Hittable = false;
        Color = SKColors.Black;
    }

    public string Value
    {
        get => value;
        set
        {
            value ??= "";
            if (this.value == value) return;
            this.value = value;
            Forget();
        }
    }

    /// <summary>All parts of the look at once; each can also be changed by itself.</summary>
    public TextStyle Style
    {
        get => style with { Color = Color };
        set
        {
            Color = value.Color;
            // The colour alone needs no new layout.
            value = value with { Color = style.Color };
            if (style == value) return;
            style = value;
            Forget();
        }
    }

    public TextMode Mode
    {
        get => mode;
        set
        {
            if (mode == value) return;
            mode = value;
            Forget();
        }
    }

    public float Size { get => style.Size; set => Style = Style with { Size = value }; }
    public int Weight { get => style.Weight; set => Style = Style with { Weight = value }; }
    public string? Font { get => style.Font; set => Style = Style with { Font = value }; }
    public float LineSpacing { get => style.LineSpacing; set => Style = Style with { LineSpacing = value }; }
    public TextAnchor Anchor { get => style.Anchor; set => Style = Style with { Anchor = value }; }
    public TextOverflow Overflow { get => style.Overflow; set => Style = Style with { Overflow = value }; }
    /// <summary>From which side its screen is read. Where nobody says so, <see cref="Display.ReadsFromRight"/> does.</summary>
    public bool RightToLeft { get => style.RightToLeft ?? Host.Display.ReadsFromRight?.Invoke(Object) ?? false; set => Style = Style with { RightToLeft = value }; }
    public bool Wrap { get => style.Wrap; set => Style = Style with { Wrap = value }; }
    public float Frame { get => style.Frame; set => Style = Style with { Frame = value }; }

    /// <summary>Somebody is typing it.</summary>
    internal bool IsTyped
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Forget();
        }
    }

    void Forget()
    {
        free = fitted = wrapped = null;
        Redraw();
    }

    /// <summary>Everything else is measured by it, so that here a changed side is noticed.</summary>
    TextLayout Free
    {
        get
        {
            var fromRight = RightToLeft;
            if (free != null && isFromRight == fromRight) return free;
            isFromRight = fromRight;
            fitted = wrapped = null;
            return free = Lay(style with { Overflow = TextOverflow.Overflow, Wrap = false }, 0);
        }
    }

    TextLayout Lay(in TextStyle inStyle, float inWidth, float inHeight = 0) => TextLayout.Create(value,
        inStyle with { RightToLeft = isFromRight, IsFinished = !IsTyped, Pictures = mode == TextMode.Rich ? DrawPicture : null }, mode, inWidth, inHeight);

    void DrawPicture(SKCanvas inCanvas, string inName, SKRect inPlace) => Host.Pictures.Get(inName).Draw(inCanvas, inPlace);

    /// <summary>The text as it stands in its rectangle.</summary>
    public TextLayout Layout
    {
        get
        {
            var size = Rect.Size;
            if (style.Overflow == TextOverflow.Overflow) return Wrapped(size.X);
            if ((size.X <= 0 || Free.Width <= size.X + Slack) && (size.Y <= 0 || Free.Height <= size.Y + Slack)) return Free;
            if (fitted != null && fittedTo == size) return fitted;
            fittedTo = size;
            return fitted = Lay(style, size.X, Math.Max(0, size.Y));
        }
    }

    TextLayout Wrapped(float inWidth)
    {
        if (!style.Wrap || inWidth <= 0 || Free.Width <= inWidth + Slack) return Free;
        if (wrapped != null && wrappedTo == inWidth) return wrapped;
        wrappedTo = inWidth;
        var wide = Lay(style with { Overflow = TextOverflow.Overflow }, inWidth);
        return wrapped = (int)style.Anchor % 3 == 1 && Free.LineCount == 1 ? Balanced(wide, inWidth) : wide;
    }

    /// <summary>Centred lines of about one length, in place of a last word left alone.</summary>
    TextLayout Balanced(TextLayout inWide, float inWidth)
    {
        for (var width = Free.Width / inWide.LineCount * 1.05f; width < inWidth; width *= 1.12f)
        {
            var narrow = Lay(style with { Overflow = TextOverflow.Overflow }, width);
            if (narrow.LineCount == inWide.LineCount && narrow.Width <= inWidth && (inWide.BreaksWord || !narrow.BreaksWord)) return narrow;
        }
        return inWide;
    }

    /// <summary>Of the widest line when nothing is wrapped, whatever the present size.</summary>
    public float PreferredWidth => value.Length == 0 ? 0 : Free.Width;
    /// <summary>Wrapped at the present width.</summary>
    public float PreferredHeight => Wrapped(Rect.Width).Height;

    protected internal override float Overhang
    {
        get
        {
            if (value.Length == 0) return 0;
            var size = Rect.Size;
            var spilt = Math.Max(Layout.Width - size.X, Layout.Height - size.Y);
            // Marks and slanted letters reach beyond the measured lines.
            return style.Size / 2 + Math.Max(0, spilt);
        }
    }

    protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        if (value.Length == 0) return;
        var color = inAlpha >= 1 ? Color : Color.WithAlpha((byte)(Color.Alpha * inAlpha + 0.5f));
        Layout.Draw(inCanvas, new SKRect(0, 0, inSize.Width, inSize.Height), color);
    }
}
