using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>The view of the field: mask, composition, caret, selection, and the visible part of a text that is too long.</summary>
partial class InputField
{
    const float Blink = 0.53f, WheelStep = 60;

    Text text = null!;
    InputMarks? marks;

    /// <summary>Draws the typed text. It fills its parent, which clips a text that is too long.</summary>
    public Text Text
    {
        get => text;
        set
        {
            text = value;
            Show();
        }
    }

    public Text? Placeholder { get; set; }

    /// <summary>Converts the value into the text to draw, which must have the same length. If this is null, the value itself is drawn.</summary>
    public Func<string, string>? Drawn { get; set; }

    /// <summary>Draws caret and selection beneath the text, on the same object.</summary>
    public InputMarks? Marks { get => marks; set { marks = value; Show(); } }

    TextLayout Layout => text.Layout;
    RectTransform Window => text.Object.Parent!.Rect;

    /// <summary>The width that the whole field needs to show all of its text.</summary>
    public float PreferredWidth => text.PreferredWidth + Rect.Width - Window.Width;
    public float PreferredHeight => text.PreferredHeight + Rect.Height - Window.Height;

    public override SKRectI? TextArea
    {
        get
        {
            if (!TakesKeys || ReadOnly) return null;
            var area = Host.Display.ToPixels(text.Rect);
            var line = Layout.CaretAt(caret);
            var left = area.Left + (int)((Origin.X + line.Left) * Host.Display.PixelsPerUnit);
            return new SKRectI(left, area.Top, left + 1, area.Bottom);
        }
    }

    SKPoint Origin => Layout.OriginIn(new SKRect(0, 0, text.Rect.Width, text.Rect.Height));

    int PlaceAt(Vector2 inPoint)
    {
        var point = text.Rect.ToLocal(inPoint);
        var origin = Origin;
        return Math.Min(value.Length, Layout.IndexAt(point.X - text.Rect.Min.X - origin.X, text.Rect.Max.Y - point.Y - origin.Y));
    }

    void Show()
    {
        if (text == null) return;
        var shown = composition.Length == 0 ? value : value.Insert(caret, composition);
        text.IsTyped = HasFocus;
        text.Value = content == InputContent.Masked ? new string(Mask, shown.Length) : Drawn?.Invoke(shown) ?? shown;
        if (Placeholder != null) Placeholder.Object.Active = shown.Length == 0;
        if (marks == null) return;
        marks.Set(SelectionStart, SelectionEnd, caret, composition.Length);
        marks.ShowsCaret = HasFocus;
        if (!Object.IsLive) return;
        ScrollToCaret();
        CancelCall(nameof(Blink));
        if (HasFocus) CallLater(nameof(Blink), () => marks.ShowsCaret = !marks.ShowsCaret, Blink, Blink);
    }

    /// <summary>Scrolls to the caret. Call this when the space for the text has changed.</summary>
    public void ShowAgain()
    {
        if (marks != null && Object.IsLive) ScrollToCaret();
    }

    void ScrollToCaret()
    {
        var origin = Origin;
        // A single line that isn't being edited shows its beginning.
        var isRead = !HasFocus && !MultiLine;
        var line = Layout.CaretAt(isRead ? 0 : caret + composition.Length);
        var (from, to) = isRead ? Layout.RightToLeft ? (Layout.Width, Layout.Width) : (0, 0) : Beside(line.Left);
        var way = text.Rect.AnchoredPosition;
        way.X = Shift(way.X, Window.Width, origin.X, Layout.Width, origin.X + from, origin.X + to);
        way.Y = -Shift(-way.Y, Window.Height, origin.Y, Layout.Height, origin.Y + line.Top, origin.Y + line.Bottom);
        text.Rect.AnchoredPosition = way;
    }

    /// <summary>Scrolls a text that is too long. When the text can't move any further, the page around the field scrolls.</summary>
    public void OnScroll(Vector2 inSteps)
    {
        var way = text.Rect.AnchoredPosition;
        var top = Layout.Height > Window.Height ? -Within(inSteps.Y * WheelStep - way.Y, Window.Height, Origin.Y, Layout.Height) : way.Y;
        if (top == way.Y) (Input.Handler<IScrolled>(Object.Parent) as IScrolled)?.OnScroll(inSteps);
        else text.Rect.AnchoredPosition = way with { Y = top };
    }

    /// <summary>
    /// Returns the range to keep visible: the caret and, where text runs against the direction of its line, the word
    /// being typed. For example, a number at the end of an Arabic text lies beyond its caret.
    /// </summary>
    (float from, float to) Beside(float inCaret)
    {
        var (from, to) = (inCaret, inCaret);
        foreach (var box in Layout.RangeRects(WordBefore(caret), caret + composition.Length))
            if (Layout.RightToLeft) from = MathF.Min(from, box.Left);
            else to = MathF.Max(to, box.Right);
        return to - from > Window.Width ? (inCaret, inCaret) : (from, to);
    }

    /// <summary>Returns the new scroll position: the smallest change that makes the range visible and leaves no empty space at either end.</summary>
    static float Shift(float inNow, float inWindow, float inStart, float inLength, float inFrom, float inTo)
    {
        if (inLength <= inWindow) return 0;
        if (inFrom + inNow < 0) inNow = -inFrom;
        else if (inTo + inNow > inWindow) inNow = inWindow - inTo;
        return Within(inNow, inWindow, inStart, inLength);
    }

    static float Within(float inNow, float inWindow, float inStart, float inLength) => Math.Clamp(inNow, inWindow - inStart - inLength, -inStart);
}

/// <summary>Draws the selection, the caret, and a line under characters that are still being composed. The colour is that of the caret.</summary>
public sealed class InputMarks : Graphic
{
    static readonly SKColor selectionColor = new(0xFFDDF1F6);

    IReadOnlyList<SKRect> selection = [], open = [];
    TextLayout? layout;
    SKRect line;
    int from, to, caret, composed;
    float width = 4;
    bool showsCaret;

    public InputMarks()
    {
        Hittable = false;
        Color = new SKColor(0xFF17799A);
    }

    public float CaretWidth { get => width; set => Set(ref width, value); }
    internal bool ShowsCaret { get => showsCaret; set => Set(ref showsCaret, value); }

    internal void Set(int inFrom, int inTo, int inCaret, int inComposed)
    {
        (from, to, caret, composed) = (inFrom, inTo, inCaret, inComposed);
        layout = null;
        Redraw();
    }

    // A long text reaches beyond its rectangle, and so does a selection in it.
    protected internal override float Overhang => Math.Max(width, Get<Text>()?.Overhang ?? 0);

    protected internal override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
    {
        var text = Get<Text>()!;
        if (layout != text.Layout)
        {
            layout = text.Layout;
            selection = from == to ? [] : layout.RangeRects(from, to);
            open = composed == 0 ? [] : layout.RangeRects(caret, caret + composed);
            line = layout.CaretAt(caret + composed);
        }
        var origin = layout.OriginIn(new SKRect(0, 0, inSize.Width, inSize.Height));
        inCanvas.Save();
        inCanvas.Translate(origin);
        var paints = Host.Display.Paints;
        for (var i = 0; i < selection.Count; i++) inCanvas.DrawRect(selection[i], paints.Fill(selectionColor, inAlpha));
        for (var i = 0; i < open.Count; i++)
            inCanvas.DrawRect(new SKRect(open[i].Left, line.Bottom, open[i].Right, line.Bottom + 2), paints.Fill(Color, inAlpha));
        if (showsCaret)
            inCanvas.DrawRoundRect(new SKRect(line.Left - width / 2, line.Top, line.Left + width / 2, line.Bottom), width / 2, width / 2, paints.Fill(Color, inAlpha));
        inCanvas.Restore();
    }
}
