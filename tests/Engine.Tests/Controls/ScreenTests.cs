/*
 * Tests built-in controls through a GameHost that runs without a window. Each test builds its
 * controls and then either steps and draws the host or reads a text's layout at once. The drawing
 * tests pass the canvas of an SKBitmap to the host, so the result can be compared as pixels.
 */
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests.Controls;

public class ScreenTests
{
    [Fact]
    public void AnIdleScreenNeitherDrawsNorAllocates()
    {
        using var host = new GameHost();
        var row = host.Build(null, static b => b.Row("row", 10).Fitted());
        host.Build(row.Object, static b => b.Text("word", "mot كلمة", new TextStyle(40)).Fitted());
        host.Build(row.Object, static b => b.Slider("volume", 0, 1));
        var list = host.Build(null, static b => b.List("list").At(Anchor.Left).Size(400, 500));
        list.Setup(60, static b => b.Text("cell", "", new TextStyle(30)), static (cell, entry) => cell.Value = $"{entry}");
        list.Count = 100;
        using var bitmap = new SKBitmap(1280, 720);
        using var canvas = new SKCanvas(bitmap);
        // The first layout, the filling of the list's cells and the first drawing happen before
        // the measurement, so that it sees nothing but idle frames.
        host.Frames(90);
        host.Draw(canvas);
        host.Frames(10);
        // The runtime itself sometimes allocates memory on this thread, but not in every round.
        Assert.Equal(0, Enumerable.Range(0, 5).Min(_ =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            host.Frames(100);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }));
        Assert.False(host.NeedsDraw);
    }

    [Fact]
    public void ASelectionOutsideOfTheTextsRectangleLeavesNoTrace()
    {
        using var host = new GameHost();
        var field = host.Build(null, static b => b.TextArea("field", "", new TextStyle(34)).Size(400, 200));
        field.Focus();
        // Seven lines of size 34 need at least 238 units, more than the height of 200, so the
        // selection reaches beyond the rectangle.
        field.Value = "un\ndeux\ntrois\nquatre\ncinq\nsix\nsept";
        field.SelectAll();
        using var bitmap = new SKBitmap(1280, 720);
        using var canvas = new SKCanvas(bitmap);
        host.Draw(canvas);
        host.Keyboard.Focus(null);
        host.Draw(canvas);
        // This picture was made in two steps: the selection was drawn, then drawn over after the
        // focus had gone. A complete redraw must give the same bytes.
        var kept = bitmap.GetPixelSpan().ToArray();
        host.Display.RedrawAll();
        host.Draw(canvas);
        Assert.Equal(bitmap.GetPixelSpan().ToArray(), kept);
    }

    [Fact]
    public void ATextKnowsItsWishedSizeAtOnce()
    {
        using var host = new GameHost();
        var text = host.Build(null, static b => b.Text("text", "Le chat dort sur le canapé", new TextStyle(40)).Size(200, 50));
        // The preferred height belongs to the text as wrapped at a width of 200. With the
        // preferred width it fits on one line, so less than half of that height remains.
        var (width, height) = (text.PreferredWidth, text.PreferredHeight);
        text.Rect.Width = width;
        Assert.True(text.PreferredHeight < height / 2);
        text.Size = 80;
        Assert.Equal(width * 2, text.PreferredWidth, 0);
        var layout = text.Layout;
        text.Color = SKColors.Red;
        // A colour doesn't move any glyph, so the same layout object must survive the change.
        Assert.Same(layout, text.Layout);
        text.Value = "";
        Assert.Equal(0, text.PreferredWidth);
    }

    /// <summary>Centred lines get about the same length, but no word is broken for that.</summary>
    [Fact]
    public void BalancedLinesKeepTheirWords()
    {
        using var host = new GameHost();
        var text = host.Build(null, static b => b.Text("text", "", new TextStyle(26, 700) { Anchor = TextAnchor.MiddleCenter }));
        // Tries the widths 130, 133 and so on up to 199 with each text. The layout is read right
        // after the width changes, without a frame in between.
        foreach (var value in (string[])["a long answer to it 1", "a long answer to it 7", "le grand éléphant gris"])
            for (text.Rect.Width = 130, text.Value = value; text.Rect.Width < 200; text.Rect.Width += 3) Assert.False(text.Layout.BreaksWord);
    }
}
