using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Draws a text in its rectangle. Layout and preferred size are computed when they are read and kept until text, style or size change.
/// In a rectangle without width the text is never wrapped and is aligned to the rectangle's position. Taps pass through it.
/// </summary>
public sealed class Text : Graphic, IPreferredSize
{
    const float Slack = 0.1f;

    string value = "";
    TextStyle style = new(32);
    TextMode mode;
    // "free" is the layout without a limited size. Often it fits, and the other two aren't needed.
    TextLayout? free, fitted, wrapped;
    // Whether these layouts were made for a screen that is read from right to left.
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

    /// <summary>All parts of the look at once. Most of them also have a property of their own.</summary>
    public TextStyle Style
    {
        get => style with { Color = Color };
        set
        {
            Color = value.Color;
            // A change of the colour alone needs no new layout.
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
    /// <summary>The direction of a text that has no letters or mixes languages. If this isn't set, <see cref="Display.ReadsFromRight"/> decides.</summary>
    public bool RightToLeft { get => style.RightToLeft ?? Host.Display.ReadsFromRight?.Invoke(Object) ?? false; set => Style = Style with { RightToLeft = value }; }
    public bool Wrap { get => style.Wrap; set => Style = Style with { Wrap = value }; }
    public float Frame { get => style.Frame; set => Style = Style with { Frame = value }; }

    /// <summary>True while the input field that shows this text has the focus.</summary>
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

    /// <summary>The layout without a limited size. The other layouts read it first, so this is where a changed reading direction is noticed.</summary>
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

    /// <summary>The layout of the text in its rectangle.</summary>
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

    /// <summary>Breaks a centred text into lines of similar length, so that no single word is left on the last line.</summary>
    TextLayout Balanced(TextLayout inWide, float inWidth)
    {
        for (var width = Free.Width / inWide.LineCount * 1.05f; width < inWidth; width *= 1.12f)
        {
            var narrow = Lay(style with { Overflow = TextOverflow.Overflow }, width);
            if (narrow.LineCount == inWide.LineCount && narrow.Width <= inWidth && (inWide.BreaksWord || !narrow.BreaksWord)) return narrow;
        }
        return inWide;
    }

    /// <summary>The width of the widest line without wrapping. It doesn't depend on the rectangle's size.</summary>
    public float PreferredWidth => value.Length == 0 ? 0 : Free.Width;
    /// <summary>The height of the text when it is wrapped at the rectangle's width.</summary>
    public float PreferredHeight => Wrapped(Rect.Width).Height;

    protected internal override float Overhang
    {
        get
        {
            if (value.Length == 0) return 0;
            var size = Rect.Size;
            var spilt = Math.Max(Layout.Width - size.X, Layout.Height - size.Y);
            // Diacritics and slanted letters reach beyond the measured lines.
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
