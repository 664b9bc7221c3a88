using System.Numerics;

namespace Norvel.Engine;

/// <summary>Shows any number of entries in a scroll view with just the cells that fit into its window.</summary>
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
    /// <summary>Columns run from the right.</summary>
    public bool RightToLeft { get; set; }
    public IReadOnlyList<Component> Cells => cells;

    /// <summary>How many entries there are. Setting it fills the cells again.</summary>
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

    /// <summary>The entries changed: every cell is filled again.</summary>
    public void Refill()
    {
        if (make == null) return;
        var rows = (count + columns - 1) / columns;
        View.Content.Height = Math.Max(0, rows * (length + gap) - gap);
        for (var i = 0; i < entries.Count; i++) entries[i] = -1;
        if (!View.IsDragged) View.StayInside();
        Refresh(default);
    }

    /// <summary>Shows an entry among those around it, in the middle where there are enough.</summary>
    public void ScrollTo(int inEntry)
    {
        var hidden = View.Content.Height - View.Rect.Height;
        var above = inEntry / columns * (length + gap) - (View.Rect.Height - length) / 2;
        if (hidden > 0) View.VerticalPosition = Math.Clamp(1 - above / hidden, 0, 1);
    }

    internal static RecyclingList? Around(IFocusable? inThing) =>
        inThing is Component thing ? ScrollView.Around(thing).Select(static view => view.Get<RecyclingList>()).FirstOrDefault(static list => list != null) : null;

    /// <summary>Things in drawing order; but cells, which change their places, in that of their entries.</summary>
    internal static IEnumerable<IFocusable> InOrder(IEnumerable<IFocusable> inThings) =>
        inThings.GroupBy(static thing => Around(thing) ?? (object)thing)
            .SelectMany(static group => group.Key is RecyclingList list ? group.OrderBy(thing => list.entries[list.CellOf((Component)thing)]) : group.AsEnumerable());

    int CellOf(Component inThing) => cells.FindIndex(cell => inThing.Object.IsWithin(cell.Object));

    /// <summary>Scrolls so that there are cells before and after that of a thing.</summary>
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
            // Every cell serves the entries that lie a whole set of cells apart, so that scrolling fills only new ones.
            var entry = first + ((i - first) % cells.Count + cells.Count) % cells.Count;
            if (entries[i] == entry) continue;
            entries[i] = entry;
            cells[i].Object.Active = entry < count;
            if (entry >= count) continue;
            Place(cells[i].Rect, entry);
            fill!(cells[i], entry);
        }
    }

    /// <summary>Makes the cells that the window can show at once, one row being cut at both ends.</summary>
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
