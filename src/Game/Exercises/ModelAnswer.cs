using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>The author's own answer, shown beside the pupil's text or in its place.</summary>
public sealed class ModelAnswer : Component
{
    const float Edge = 36, Mark = 50, TitleHeight = 56, SmallestText = 42;

    float textSize;

    Text title = null!;
    Box mark = null!;
    Image glyph = null!;
    LongText text = null!;

    public static ModelAnswer Build(Builder inInside, string inName, float inTextSize = 42, int inWeight = 700)
    {
        var ground = inInside.Box(inName, Look.LeafPale, 28).Hidden();
        var model = ground.Object.Add<ModelAnswer>();
        model.textSize = inTextSize;
        var inside = ground.Inside();
        model.mark = inside.Box("Mark", Look.Leaf, Mark / 2).Size(Mark, Mark).Untouchable();
        model.glyph = model.mark.Inside().Image("Tick").Size(Mark * 0.74f, Mark * 0.74f).Untouchable();
        model.title = inside.Text("Title", "", 38, 800, Look.LeafLip);
        model.text = LongText.Build(inside, "Text", inTextSize, inWeight, Look.LeafLip);
        return model;
    }

    /// <param name="inTitle">The heading above the text, with a tick beside it. Without a heading, the tick stands beside the text.</param>
    public void Show(string inText, bool inIsMath, string? inTitle = null)
    {
        var reading = Reading.Chapter;
        var hasTitle = inTitle != null;
        title.Object.Active = hasTitle;
        title.Value = inTitle ?? "";
        title.Anchor = reading.Start;
        title.Edge(reading, Anchor.Top, TitleHeight, Edge + Mark + 12, Edge, 20);
        mark.Color = hasTitle ? SkiaSharp.SKColors.Transparent : Look.Leaf;
        glyph.Picture = Host.Pictures.Glyph("check", hasTitle ? Look.Leaf : Look.Paper);
        if (hasTitle)
        {
            mark.At(reading, Anchor.UpperLeft, Edge - 8, -20 - (TitleHeight - Mark) / 2);
            text.Fill(Edge, 20 + TitleHeight, Edge, 20);
            text.Show(inText, inIsMath);
            // A long text gets smaller letters before it scrolls.
            for (text.FontSize = textSize; text.Needs > text.Rect.Height && text.FontSize > SmallestText;) text.FontSize = MathF.Max(SmallestText, text.FontSize - 4);
            return;
        }
        mark.At(reading, Anchor.Left, Edge);
        text.Fill(reading, Edge + Mark + 24, 24, Edge, 24);
        text.Show(inText, inIsMath);
        // A short text is centred vertically.
        var free = MathF.Max(0, (text.Rect.Height - text.Needs) / 2);
        text.Fill(reading, Edge + Mark + 24, 24 + free, Edge, 24 + free - 1);
        text.Arrange();
    }
}
