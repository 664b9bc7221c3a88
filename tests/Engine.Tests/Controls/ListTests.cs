/*
 * Scrolls, drags, hovers and walks through lists in a GameHost, and checks which row is hit,
 * highlighted, focused or shown. MakeList builds a scroll view 500 units high over a column of
 * buttons that record their clicks. Other tests use a list that fills a few cells again and again,
 * a column whose pieces can be reordered, and a row that fits its text. Most expected numbers
 * follow from the sizes and gaps given while building, so a change there needs new numbers in the
 * checks. World heights grow upwards: a finger that moves up has a growing Y and scrolls towards
 * the end.
 */
using System.Numerics;
using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Tests.Controls;

public class ListTests
{
    /// <summary>
    /// Rows are 80 high with gaps of 20, so 10 rows need 980 and must scroll, while 3 rows need 280
    /// and fit into the 500 of the view.
    /// </summary>
    static (ScrollView view, Button[] rows, List<string> clicks) MakeList(GameHost host, int count)
    {
        var clicks = new List<string>();
        var view = host.Build(null, static b => b.Scroll("list").At(Anchor.Center).Size(400, 500));
        var column = host.Build(view.Content.Object, static b => b.Column("rows", 20).Edge(Anchor.Top, 0).Pivot(0.5f, 1).Fitted(false));
        var rows = Enumerable.Range(0, count).Select(i => host.Build(column.Object, b => b.Button($"row {i}", SKColors.White).Size(300, 80))).ToArray();
        foreach (var row in rows) row.OnClick += () => clicks.Add(row.Name);
        column.Layout();
        // The content takes its height from the column, so the column has to be laid out first.
        view.Content.Height = column.Rect.Height;
        host.Frames();
        return (view, rows, clicks);
    }

    [Fact]
    public void APressInAListClicksAndADragScrolls()
    {
        using var host = new GameHost();
        var (view, rows, clicks) = MakeList(host, 10);
        Assert.Equal(980, view.Content.Height);
        Assert.Equal(1, view.VerticalPosition);
        Assert.True(view.VerticalBar!.Object.ActiveInTree);
        host.Tap(rows[1].Rect);
        Assert.Equal(["row 1"], clicks);
        var start = rows[3].Rect.Position;
        host.Post(InputKind.PointerDown, start);
        for (var way = 0; way <= 240; way += 20)
        {
            host.Post(InputKind.PointerMove, start + new Vector2(0, way));
            host.Frames();
        }
        // 980 - 500 leaves 480 to scroll, so 240 is half. The position counts from 1 at the top to
        // 0 at the bottom.
        Assert.Equal(0.5f, view.VerticalPosition, 3);
        // The finger rests before it lets go, and the list must not roll on afterwards.
        host.Pass(0.5f);
        host.Post(InputKind.PointerUp, start + new Vector2(0, 240));
        host.Pass(1);
        Assert.Equal(["row 1"], clicks);
        Assert.Equal(0.5f, view.VerticalPosition, 3);
    }

    /// <summary>A press by a trembling hand opens what it is on. A drag that begins there scrolls without a jump, and then keeps up with the finger.</summary>
    [Theory]
    [InlineData(3)]
    [InlineData(10)]
    public void APressThatTremblesStillClicks(int inRows)
    {
        using var host = new GameHost();
        var (view, rows, clicks) = MakeList(host, inRows);
        var start = rows[2].Rect.Position;
        var before = view.Content.AnchoredPosition.Y;
        host.Post(InputKind.PointerDown, start);
        // None of these moves is more than 30 away from the start, so the press remains a click
        // and the content stays where it was.
        foreach (var way in new[] { 12, -20, 30, 25 })
        {
            host.Post(InputKind.PointerMove, start + new Vector2(0, way));
            host.Frames();
        }
        host.Post(InputKind.PointerUp, start + new Vector2(0, 25));
        host.Frames();
        Assert.Equal(["row 2"], clicks);
        Assert.Equal(before, view.Content.AnchoredPosition.Y);
        host.Pass(1);
        host.Post(InputKind.PointerDown, start);
        var last = before;
        for (var way = 0; way <= 200; way += 4)
        {
            host.Post(InputKind.PointerMove, start + new Vector2(0, way));
            host.Frames();
            // The finger moves 4 a frame. The content may stand still at first and then move up to
            // 7 a frame to make up for it, but it must not jump.
            Assert.InRange(view.Content.AnchoredPosition.Y - last, 0, 7);
            last = view.Content.AnchoredPosition.Y;
        }
        // The content has caught up with the finger by the end, unless all rows fit and there is
        // nothing to scroll.
        Assert.Equal(inRows == 3 ? 0 : 200, last - before, 1f);
        host.Post(InputKind.PointerUp, start + new Vector2(0, 200));
        Assert.Single(clicks);
    }

    /// <summary>The pointer rests while the list is scrolled, first by the wheel, then by the program.</summary>
    [Fact]
    public void TheHighlightIsOnTheControlThatAClickWouldHit()
    {
        using var host = new GameHost();
        var (view, rows, clicks) = MakeList(host, 10);
        string Hovered() => string.Join(' ', rows.Where(static row => row.State.HasFlag(ControlState.Hovered)).Select(static row => row.Name));
        var point = rows[1].Rect.Position;
        host.Post(InputKind.PointerMove, point);
        host.Frames();
        Assert.Equal("row 1", Hovered());
        var scale = host.Display.PixelsPerUnit;
        // Wheel events carry pixels counted from the top of the window, so the world point is
        // scaled and its height turned round.
        host.Post(new InputEvent(InputKind.Wheel) { X = point.X * scale, Y = host.Display.PixelSize.Height - point.Y * scale, WheelY = -1 });
        host.Frames();
        // The pointer lies 140 below the top of the view. Row 2 covers 200 to 280 of the content,
        // so one step has to move the list by 60 to 140.
        Assert.Equal("row 2", Hovered());
        // The pointer does not move, but 480 of content pass below it. It is then over 140 + 480 =
        // 620, within row 6, and the click has to hit the row that is highlighted.
        view.VerticalPosition = 0;
        host.Frames();
        var last = Hovered();
        host.Post(InputKind.PointerDown, point);
        host.Post(InputKind.PointerUp, point);
        host.Frames();
        Assert.Equal(clicks, [last]);
        host.Post(new InputEvent(InputKind.PointerLeave));
        view.VerticalPosition = 1;
        host.Frames();
        Assert.Equal("", Hovered());
    }

    [Fact]
    public void AContentPulledBeyondItsEdgeComesBackAndThenTheScreenIsStill()
    {
        using var host = new GameHost();
        var (view, _, _) = MakeList(host, 10);
        var start = view.Rect.Position;
        host.Post(InputKind.PointerDown, start);
        host.Post(InputKind.PointerMove, start - new Vector2(0, 200));
        host.Frames();
        // The finger pulls 200 down from the top, but the content follows only by 24 to 144 of its
        // 480: it resists beyond its edge.
        Assert.InRange(view.VerticalPosition, 1.05f, 1.3f);
        host.Post(InputKind.PointerUp, start - new Vector2(0, 200));
        host.Pass(1.5f);
        Assert.Equal(1, view.VerticalPosition);
        using var bitmap = new SKBitmap(1280, 720);
        using var canvas = new SKCanvas(bitmap);
        // Drawing once settles the pending changes. After that, further frames must not ask for
        // another drawing.
        host.Draw(canvas);
        host.Frames(3);
        Assert.False(host.NeedsDraw);
    }

    [Fact]
    public void AThousandEntriesNeedFewCells()
    {
        using var host = new GameHost();
        var filled = 0;
        var list = host.Build(null, static b => b.List("pupils", 10, 2).At(Anchor.Center).Size(600, 500));
        list.Setup(90, static b => b.Text("cell", "", new TextStyle(30)), (cell, entry) => { cell.Value = $"{entry}"; filled++; });
        list.Count = 1000;
        // Five rows of 90 with gaps of 10 fill the 500 units. One more is needed when the first is
        // partly scrolled out, and 6 rows of 2 columns are 12 cells.
        Assert.Equal(12, list.Cells.Count);
        // 500 rows of 90 and 499 gaps of 10.
        Assert.Equal(49990, list.View.Content.Height);
        host.Frames();
        // Counts a cell as seen when its middle is inside the view, and reads from top to bottom
        // and from left to right, because the order of reused cells says nothing about their
        // place.
        string Seen() => string.Join(' ', list.Cells.Cast<Text>().Where(c => c.Object.ActiveInTree && list.View.Rect.Contains(c.Rect.Position))
            .OrderByDescending(c => c.Rect.Position.Y).ThenBy(c => c.Rect.Position.X).Select(c => c.Value));
        Assert.Equal("0 1 2 3 4 5 6 7 8 9", Seen());
        filled = 0;
        list.View.Rect.Parent?.Redraw();
        host.Frames(5);
        // Drawing again must not fill cells whose entries have not changed.
        Assert.Equal(0, filled);
        list.ScrollTo(500);
        // Entry 500 is in row 250, which comes to the middle, with two rows above and two below.
        Assert.Equal("496 497 498 499 500 501 502 503 504 505", Seen());
        list.View.VerticalPosition = 0;
        Assert.EndsWith("998 999", Seen());
        list.Count = 3;
        Assert.Equal("0 1 2", Seen());
    }

    /// <summary>
    /// The Tab key also scrolls a list that creates only its visible rows. While a dialog is open above the list, the Tab key stays in the
    /// dialog.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTabKeyBringsIntoSightWhatIsScrolledAway(bool inRecycles)
    {
        using var host = new GameHost();
        host.Build(null, static b => b.Button("before", SKColors.White).At(Anchor.Top).Size(100, 50));
        ScrollView view;
        if (inRecycles)
        {
            var list = host.Build(null, static b => b.List("list", 40, 3).At(Anchor.Center).Size(400, 500));
            // Cells are used for several entries, so the name is set at each filling. The walk
            // below recognises the rows by it.
            list.Setup(90, static b => b.Button("", SKColors.White), static (row, entry) => row.Object.Name = $"row {entry}");
            list.Count = 30;
            view = list.View;
        }
        else view = MakeList(host, 30).view;
        host.Build(null, static b => b.Button("after", SKColors.White).At(Anchor.Bottom).Size(100, 50));
        string[] all = ["before", .. Enumerable.Range(0, 30).Select(static i => $"row {i}"), "after"];
        // Presses Tab and returns the name of the control that has the focus now, after checking
        // that it can be reached.
        string Walk(KeyMods inMods = KeyMods.None)
        {
            host.Press(Key.Tab, inMods);
            Assert.True(host.Keyboard.IsReachable((Component)host.Keyboard.Focused!));
            return ((Component)host.Keyboard.Focused!).Name;
        }
        // The second round shows that Tab goes from the last control back to the first.
        for (var round = 0; round < 2; round++) Assert.Equal(all, all.Select(_ => Walk()));
        // The focus is on "after", so the way back begins with row 29 and ends at "before".
        Assert.Equal(all.Reverse().Skip(1), all.Skip(1).Select(_ => Walk(KeyMods.Shift)));
        // The wheel has scrolled on, but the Tab key continues from the row that has the focus.
        for (var i = 0; i < 14; i++) Walk();
        // 14 steps from "before" lead to row 13, so the two steps back give 12 and 11.
        view.OnScroll(new Vector2(0, 0.4f));
        Assert.Equal(["row 12", "row 11"], [Walk(KeyMods.Shift), Walk(KeyMods.Shift)]);
        var dialog = host.Build(null, static b => b.Box("dialog", SKColors.White).Fill());
        host.Build(dialog.Object, static b => b.Button("inside", SKColors.White).At(Anchor.Center).Size(100, 100));
        Assert.Equal(["inside", "inside"], [Walk(), Walk()]);
        dialog.Object.Active = false;
        // The list has kept its place while the dialog was open: row 12 follows row 11.
        Assert.Equal("row 12", Walk());
    }

    [Fact]
    public void AHeldPieceChangesTheOrderOfItsSiblingsAtOnce()
    {
        using var host = new GameHost();
        var column = host.Build(null, static b => b.Column("phrases", 10).At(Anchor.Center).Size(300, 400));
        foreach (var height in new[] { 60, 120, 60 }) host.Build(column.Object, b => b.Box($"{column.Object.Children.Count}", SKColors.White).Size(300, height));
        var list = column.Reorderable();
        column.Layout();
        string Order() => string.Concat(column.Object.Children.Select(static c => c.Name));
        var held = column.Object.Children[0];
        var start = held.Rect.Position;
        host.Post(InputKind.PointerDown, start);
        host.Post(InputKind.PointerMove, start - new Vector2(0, 110));
        host.Frames();
        // The middle of the held piece, 30 below the top, is now at 140 and has passed the middle
        // of piece 1 at 130. The order changes before the finger lets go.
        Assert.Equal("102", Order());
        Assert.Equal(held, list.Dragged!.Object);
        Assert.Equal(start.Y - 110, held.Rect.Position.Y, 2);
        host.Post(InputKind.PointerUp, start - new Vector2(0, 110));
        host.Pass(0.3f);
        Assert.Null(list.Dragged);
        // While held, the piece is exactly under the finger. Released, it slides to its slot, 130
        // lower: the 120 of piece 1 and the gap of 10.
        Assert.Equal(start.Y - 130, held.Rect.Position.Y, 2);
    }

    [Fact]
    public void ARowFollowsATextThatGrewWithinTheSameCallOrFrame()
    {
        using var host = new GameHost();
        var row = host.Build(null, static b => b.Row("row", 10).At(Anchor.Center).Fitted());
        row.Padding = new Edges(20);
        var word = host.Build(row.Object, static b => b.Text("word", "un", new TextStyle(40)).Fitted());
        var box = host.Build(row.Object, static b => b.Box("box", SKColors.White).Size(50, 50));
        row.Reversed = true;
        // Two paddings of 20, the gap of 10 and the box of 50 make 100. The width is right at
        // once, without a frame in between.
        Assert.Equal(word.PreferredWidth + 100, row.Rect.Width, 1);
        Assert.True(box.Rect.Position.X < word.Rect.Position.X);
        word.Value = "une phrase plus longue";
        host.Frames();
        Assert.Equal(word.PreferredWidth + 100, row.Rect.Width, 1);
        // Reversed, the box comes first from the left: 20 of padding and half of its 50 put its
        // middle at 45.
        Assert.Equal(row.Rect.Position.X + row.Rect.Min.X + 45, box.Rect.Position.X, 1);
    }
}
