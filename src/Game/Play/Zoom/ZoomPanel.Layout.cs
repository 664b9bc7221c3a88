/*
 * Builds the controls of the zoom view and gives them their places. Build creates the buttons, the
 * scrolling window and the timer, but leaves most positions open. EnterZoomMode calls Arrange
 * before it opens the panel, so the layout follows the reading direction of the current chapter.
 */
using Norvel.Ui;

namespace Norvel.Play.Zoom;

partial class ZoomPanel
{
    const float Top = 152, Edge = 40, Far = 80, Bottom = 64;

    public static ZoomPanel Build(Builder inScene)
    {
        var panel = inScene.Add<ZoomPanel>("Zoom").Fill();
        panel.Canvas.Order = 4;
        var inside = panel.Inside();
        panel.closeBtn = inside.Tool("ZoomClose", "close").LeadsOut();
        panel.zoomOutBtn = inside.Tool("ZoomOut", "zoomout");
        panel.zoomInBtn = inside.Tool("ZoomIn", "zoom");
        panel.window = inside.Scroll("Window");
        panel.window.Horizontal = true;
        panel.scrollContent = panel.window.Content;
        panel.window.VerticalBar!.Object.Destroy();
        // Bar reads the window field, so the window must be assigned before this. Both bars become
        // children of the panel and not of the window.
        panel.window.VerticalBar = panel.Bar(inside);
        panel.window.HorizontalBar = panel.Bar(inside);
        panel.timer = inside.Box("Time", Look.Paper, 36).Size(192, 72).At(Anchor.Top, 0, -40).Untouchable();
        panel.timer.Inside().Image("Clock", inScene.Host.Pictures.Glyph("clock", Look.Ink)).Size(42, 42).At(Anchor.Left, 20).Untouchable();
        panel.timerText = panel.timer.Inside().Text("Left", "", 40, 800, Look.Ink).Fill(66, 0, 16, 0);
        return panel;
    }

    // The scroll bars lie beside the window, so that they don't cover the question.
    ScrollBar Bar(Builder inInside)
    {
        var bar = inInside.Bar(window);
        bar.Get<Box>()!.Color = Look.Paper;
        bar.AddKeys();
        return bar;
    }

    void Arrange()
    {
        var reading = Reading.Chapter;
        closeBtn.At(reading, Anchor.UpperLeft, Edge, -32);
        zoomInBtn.At(reading, Anchor.UpperRight, -Edge, -32);
        zoomOutBtn.At(reading, Anchor.UpperRight, -Edge - 104, -32);
        window.Fill(reading, Edge, Top, Far, Bottom);
        // The window leaves Far = 80 free at this side. A bar 14 wide, 40 from the edge, ends at
        // 54, so 26 remain between it and the window.
        window.VerticalBar!.Edge(reading.Of(Anchor.Right), 14, Bottom + 8, Top + 8, Edge);
        window.HorizontalBar!.Edge(reading, Anchor.Bottom, 14, Edge + 8, Far + 8, 24);
    }
}
