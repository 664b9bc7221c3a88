using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Extension methods that add graphics and controls to a screen. Each creates one object and returns its main component, to be placed and styled.
/// </summary>
public static class Verbs
{
    /// <summary>The space that a scroll view leaves beside its content for the scroll bar.</summary>
    const float BarRoom = 30;

    static readonly SKColor Track = new(0xFFF3EAD8), Accent = new(0xFF17799A), Soft = new(0xFF5F6A89);

    /// <summary>Adds a group, which holds other objects and draws nothing.</summary>
    public static CanvasGroup Group(this Builder inInside, string inName) => inInside.Add<CanvasGroup>(inName);

    public static Box Box(this Builder inInside, string inName, SKColor inColor, float inCorner = 0)
    {
        var box = inInside.Add<Box>(inName);
        box.Color = inColor;
        box.Corner = inCorner;
        return box;
    }

    public static Image Image(this Builder inInside, string inName, Picture? inPicture = null)
    {
        var image = inInside.Add<Image>(inName);
        image.Picture = inPicture;
        image.KeepsAspect = true;
        return image;
    }

    /// <summary>Adds a text. Until it gets a width, it is never wrapped, and its <see cref="TextAnchor"/> says which side lies at its position.</summary>
    public static Text Text(this Builder inInside, string inName, string inValue, TextStyle inStyle)
    {
        var text = inInside.Add<Text>(inName);
        text.Rect.SizeDelta = Vector2.Zero;
        text.Style = inStyle;
        text.Value = inValue;
        return text;
    }

    public static Text Text(this Builder inInside, string inName, string inValue, float inSize, int inWeight, SKColor inColor, TextAnchor inAnchor = TextAnchor.MiddleCenter) =>
        inInside.Text(inName, inValue, new TextStyle(inSize, inWeight) { Color = inColor, Anchor = inAnchor });

    /// <summary>Adds a box that can be pressed.</summary>
    public static Button Button(this Builder inInside, string inName, SKColor inColor = default, float inCorner = 0) =>
        inInside.Box(inName, inColor, inCorner).Object.Add<Button>();

    public static Toggle Toggle(this Builder inInside, string inName, SKColor inColor = default, float inCorner = 0) =>
        inInside.Box(inName, inColor, inCorner).Object.Add<Toggle>();

    /// <summary>Adds a slider that is as high as its round handle. At each end of the track, half of the handle lies outside the slider.</summary>
    public static Slider Slider(this Builder inInside, string inName, float inMin, float inMax, float inThickness = 16)
    {
        var slider = inInside.Box(inName, SKColors.Transparent).Size(400, 56).Object.Add<Slider>();
        slider.Inside().Box("track", Track, inThickness / 2).Edge(Anchor.Center, inThickness).Untouchable();
        slider.Fill = slider.Inside().Box("fill", Accent, inThickness / 2).Edge(Anchor.Center, inThickness).Untouchable().Rect;
        var handle = slider.Inside().Box("handle", SKColors.White, 28).Size(56, 56);
        handle.Border = 5;
        handle.BorderColor = Accent;
        slider.Handle = handle.Rect;
        slider.Face = handle;
        slider.Min = inMin;
        slider.Max = inMax;
        slider.SetSilently(inMin);
        return slider;
    }

    public static InputField Input(this Builder inInside, string inName, string inPlaceholder, TextStyle inStyle, float inMargin = 28)
    {
        var field = inInside.Box(inName, SKColors.White, 24).Size(480, 88).Object.Add<InputField>();
        var window = field.Inside().Group("window").Fill(inMargin, 4, inMargin, 4);
        window.Object.Add<ClipArea>();
        inStyle = inStyle with { Wrap = false };
        field.Placeholder = window.Inside().Text("placeholder", inPlaceholder, inStyle with { Color = Soft.WithAlpha(160) }).Fill();
        var marks = window.Inside().Add<InputMarks>("text").Fill();
        var text = marks.Object.Add<Text>();
        text.Style = inStyle;
        field.Text = text;
        field.Marks = marks;
        return field;
    }

    /// <summary>Adds an input field for several lines. A long text scrolls with the caret.</summary>
    public static InputField TextArea(this Builder inInside, string inName, string inPlaceholder, TextStyle inStyle, float inMargin = 28)
    {
        var field = inInside.Input(inName, inPlaceholder, inStyle, inMargin);
        field.MultiLine = true;
        field.Text.Wrap = field.Placeholder!.Wrap = true;
        field.Text.Rect.Parent!.Object.Get<CanvasGroup>()!.Fill(inMargin, 20, inMargin, 20);
        return field;
    }

    /// <summary>
    /// Adds a view that scrolls its <see cref="ScrollView.Content"/>, which begins at the top and is as wide as the view without its scroll bar.
    /// Add children through <c>view.Content.Object.Inside()</c> and set the content's height, or let a column with a size fitter set it.
    /// </summary>
    public static ScrollView Scroll(this Builder inInside, string inName, bool inRightToLeft = false)
    {
        var view = inInside.Scroller(inName);
        view.Content = view.Inside().Group("content").Edge(Anchor.Top, 0, inRightToLeft ? BarRoom : 0, inRightToLeft ? 0 : BarRoom).Pivot(inRightToLeft ? 1 : 0, 1).Rect;
        view.VerticalBar = view.Inside().Bar(view).Edge(inRightToLeft ? Anchor.Left : Anchor.Right, 14);
        return view;
    }

    /// <summary>
    /// Adds a view that scrolls sideways. Its content is as high as the view without its scroll
    /// bar. It begins at the left, or at the right if it is read from right to left.
    /// </summary>
    public static ScrollView ScrollAcross(this Builder inInside, string inName, bool inRightToLeft = false)
    {
        var view = inInside.Scroller(inName);
        view.Horizontal = true;
        view.Vertical = false;
        view.Content = view.Inside().Group("content").Edge(inRightToLeft ? Anchor.Right : Anchor.Left, 0, BarRoom).Pivot(inRightToLeft ? 1 : 0, 1).Rect;
        view.HorizontalBar = view.Inside().Bar(view).Edge(Anchor.Bottom, 14);
        return view;
    }

    static ScrollView Scroller(this Builder inInside, string inName)
    {
        // The transparent box takes drags and the mouse wheel where the content has gaps.
        var view = inInside.Box(inName, SKColors.Transparent).Object.Add<ScrollView>();
        view.Object.Add<ClipArea>();
        return view;
    }

    /// <summary>Adds a scroll bar, inside the view or beside it. The caller assigns it to the view's VerticalBar or HorizontalBar.</summary>
    public static ScrollBar Bar(this Builder inInside, ScrollView inView)
    {
        var bar = inInside.Box("scroll bar", Track, 7).Hidden().Object.Add<ScrollBar>();
        bar.View = inView;
        bar.Handle = bar.Inside().Box("handle", Accent, 7).Fill().Untouchable().Rect;
        return bar;
    }

    /// <summary>Adds a scroll view that creates cells only for the visible entries. <see cref="RecyclingList.Setup"/> defines the cells.</summary>
    public static RecyclingList List(this Builder inInside, string inName, float inGap = 16, int inColumns = 1, bool inRightToLeft = false)
    {
        var view = inInside.Scroll(inName, inRightToLeft);
        var list = view.Object.Add<RecyclingList>();
        list.View = view;
        list.Gap = inGap;
        list.Columns = inColumns;
        list.RightToLeft = inRightToLeft;
        return list;
    }

    public static RowGroup Row(this Builder inInside, string inName, float inSpacing = 0, Anchor inAlignment = Anchor.Left) =>
        Line<RowGroup>(inInside, inName, inSpacing, inAlignment);

    public static ColumnGroup Column(this Builder inInside, string inName, float inSpacing = 0, Anchor inAlignment = Anchor.Top) =>
        Line<ColumnGroup>(inInside, inName, inSpacing, inAlignment);

    static T Line<T>(Builder inInside, string inName, float inSpacing, Anchor inAlignment) where T : LineGroup, new()
    {
        var line = inInside.Add<T>(inName);
        line.Spacing = inSpacing;
        line.Alignment = inAlignment;
        return line;
    }

    /// <summary>Adds a viewer for the pages of a PDF.</summary>
    public static DocumentView Document(this Builder inInside, string inName) => DocumentView.Build(inInside.Scroll(inName));

    /// <summary>Lets the object take the size of its text, row or column.</summary>
    public static T Fitted<T>(this T inThing, bool inWidth = true, bool inHeight = true) where T : Component
    {
        // The fitter's values are set before it is added, because in a running scene it resizes the object at once.
        inThing.Object.Add(new SizeFitter { FitsWidth = inWidth, FitsHeight = inHeight });
        return inThing;
    }

    /// <summary>Lets the user drag the children of this row or column into another order.</summary>
    public static ReorderList Reorderable(this LineGroup inLine)
    {
        foreach (var child in inLine.Object.Children)
            if (child.Get<ReorderItem>() == null) child.Add<ReorderItem>();
        return inLine.Object.Add<ReorderList>();
    }
}
