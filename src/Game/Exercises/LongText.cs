using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>A text to read in a room of its own. What doesn't fit scrolls, with the wheel, the finger or the keyboard.</summary>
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

    /// <param name="inReading">For texts that don't belong to a chapter.</param>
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

    /// <summary>The height of the whole text at the present width.</summary>
    public float Needs => text.Renderer.PreferredHeight;

    /// <summary>To be called when its room has another size.</summary>
    public void Arrange()
    {
        view.Turn(Reading, 0);
        if (Needs > view.Rect.Height + 1) view.Turn(Reading, BarRoom);
        view.Content.Height = Needs;
        view.StayInside();
    }
}
