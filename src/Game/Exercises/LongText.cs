using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>A text to read. If it is longer than its space, it scrolls by mouse wheel, finger or keyboard.</summary>
public sealed class LongText : Component
{
    const float BarRoom = 40;

    ScrollView view = null!;
    MultiStyleText text = null!;
    Reading? ownReading;

    Reading Reading => ownReading ?? Reading.Chapter;

    public static LongText Build(Builder inInside, string inName, float inSize, int inWeight, SKColor inColor)
    {
        var view = inInside.Scroll(inName);
        view.VerticalBar!.AddKeys();
        var text = view.Content.Object.Inside().Text("Text", "", inSize, inWeight, inColor).Fill().Object.Add<MultiStyleText>();
        return view.Object.Add(new LongText { view = view, text = text });
    }

    /// <param name="inReading">The reading direction, for texts that don't belong to a chapter.</param>
    public void Show(string inText, bool inIsMath = false, Reading? inReading = null)
    {
        ownReading = inReading;
        var reading = Reading;
        text.SetText(inText, MultiStyleText.KindFor(reading.Layout, inIsMath), reading.Layout);
        text.SetAlignment(reading.Of(TextAnchor.UpperLeft));
        Arrange();
        ScrollToTop();
    }

    public void ScrollToTop() => view.VerticalPosition = 1;

    public float FontSize
    {
        get => text.Renderer.Size;
        set
        {
            text.SetFontSize(value);
            Arrange();
        }
    }

    public float LineSpacing { set => text.SetLineSpacingSize(value); }

    /// <summary>The height of the whole text at its current width.</summary>
    public float Needs => text.Renderer.PreferredHeight;

    public bool Scrolls => Needs > view.Rect.Height + 1;

    /// <summary>Arranges the text again. Call this when the available space has changed.</summary>
    public void Arrange()
    {
        view.Turn(Reading, 0);
        if (Scrolls) view.Turn(Reading, BarRoom);
        view.Content.Height = Needs;
        view.StayInside();
    }
}
