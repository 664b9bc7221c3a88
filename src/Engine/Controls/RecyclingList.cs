using System.Numerics;

namespace Norvel.Engine;

/// <summary>Shows any number of entries in a scroll view, with only as many cells as are visible at the same time.</summary>
public sealed class RecyclingList : Component
{
    readonly List<Component> cells = [];
    readonly List<int> entries = [];
    Func<Builder, Component>? make;
    Action<Component, int>? fill;
    float length = 100, gap = 16;
    int count, columns = 1;
    Vector2 window;

    public ScrollView View { get; set; } = null!;
    public float Gap { get => gap; set { gap = value; Refill(); } }
    public int Columns { get => columns; set { columns = Math.Max(1, value); Refill(); } }
    /// <summary>Whether the first column is on the right.</summary>
    public bool RightToLeft { get; set; }
    public IReadOnlyList<Component> Cells => cells;

    /// <summary>The number of entries. Setting it fills all cells again.</summary>
    public int Count { get => count; set { count = value; Refill(); } }

    /// <param name="inLength">Height of a cell; its width is that of the content, shared between the columns.</param>
    public void Setup<T>(float inLength, Func<Builder, T> inMake, Action<T, int> inFill) where T : Component
    {
        foreach (var cell in cells) cell.Object.Destroy();
        cells.Clear();
        entries.Clear();
        length = inLength;
        make = inMake;
        fill = (cell, entry) => inFill((T)cell, entry);
        Refill();
    }

    /// <summary>Fills all cells again. Call this when the entries have changed.</summary>
    public void Refill()
    {
        if (make == null) return;
        var rows = (count + columns - 1) / columns;
        View.Content.Height = Math.Max(0, rows * (length + gap) - gap);
        for (var i = 0; i < entries.Count; i++) entries[i] = -1;
        if (!View.IsDragged) View.StayInside();
        Refresh(default);
    }

    /// <summary>Scrolls an entry to the middle of the view, as far as the ends of the list allow.</summary>
    public void ScrollTo(int inEntry)
    {
        var hidden = View.Content.Height - View.Rect.Height;
        var above = inEntry / columns * (length + gap) - (View.Rect.Height - length) / 2;
        if (hidden > 0) View.VerticalPosition = Math.Clamp(1 - above / hidden, 0, 1);
    }

    internal static RecyclingList? Around(IFocusable? inThing) =>
        inThing is Component thing ? ScrollView.Around(thing).Select(static view => view.Get<RecyclingList>()).FirstOrDefault(static list => list != null) : null;

    /// <summary>Sorts controls in list cells by their entries, because cells are reused in any order. Other controls keep their order.</summary>
    internal static IEnumerable<IFocusable> InOrder(IEnumerable<IFocusable> inThings) =>
        inThings.GroupBy(static thing => Around(thing) ?? (object)thing)
            .SelectMany(static group => group.Key is RecyclingList list ? group.OrderBy(thing => list.entries[list.CellOf((Component)thing)]) : group.AsEnumerable());

    int CellOf(Component inThing) => cells.FindIndex(cell => inThing.Object.IsWithin(cell.Object));

    /// <summary>Scrolls so that the cells before and after the one with this control exist.</summary>
    internal void ShowAround(Component inThing) => View.Reveal(cells[CellOf(inThing)].Rect, gap + 1);

    protected internal override void OnEnabled()
    {
        View.OnScrolled += Refresh;
        Refresh(default);
    }

    protected internal override void OnDisabled() => View.OnScrolled -= Refresh;

    void Refresh(Vector2 _)
    {
        if (make == null || !Object.IsLive) return;
        Grow();
        var content = View.Content;
        var above = content.LocalPosition.Y + content.Max.Y - View.Rect.Max.Y;
        var first = Math.Max(0, (int)(above / (length + gap))) * columns;
        for (var i = 0; i < cells.Count; i++)
        {
            // With n cells, a cell shows every n-th entry. So scrolling fills only the cells that come into view.
            var entry = first + ((i - first) % cells.Count + cells.Count) % cells.Count;
            if (entries[i] == entry) continue;
            entries[i] = entry;
            cells[i].Object.Active = entry < count;
            if (entry >= count) continue;
            Place(cells[i].Rect, entry);
            fill!(cells[i], entry);
        }
    }

    /// <summary>Creates as many cells as the view can show at once, including the rows that are cut off at its edges.</summary>
    void Grow()
    {
        var size = new Vector2(View.Content.Width, View.Rect.Height);
        var needed = Math.Min(count, ((int)MathF.Ceiling(size.Y / (length + gap)) + 1) * columns);
        if (size == window && needed <= cells.Count) return;
        window = size;
        while (cells.Count < needed)
        {
            cells.Add(Host.Build(View.Content.Object, make!));
            entries.Add(-1);
        }
        for (var i = 0; i < entries.Count; i++) entries[i] = -1;
    }

    void Place(RectTransform inCell, int inEntry)
    {
        var width = (window.X - gap * (columns - 1)) / columns;
        var column = RightToLeft ? columns - 1 - inEntry % columns : inEntry % columns;
        inCell.AnchorMin = inCell.AnchorMax = new Vector2(0, 1);
        inCell.SizeDelta = new Vector2(width, length);
        inCell.AnchoredPosition = new Vector2(column * (width + gap), -inEntry / columns * (length + gap) - length) + inCell.Pivot * inCell.SizeDelta;
    }
}
