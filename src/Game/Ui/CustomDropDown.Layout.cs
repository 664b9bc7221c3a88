namespace Norvel.Ui;

partial class CustomDropDown
{
    const float Margin = 12;

    readonly DropDownStyle style = DropDownStyle.Current;
    Box list = null!;

    /// <summary>Above the entries.</summary>
    protected virtual float HeadHeight => 0;
    protected virtual float ListWidth => MathF.Max(Rect.Width, Items.Select(static item => item.PreferredWidth).DefaultIfEmpty().Max() + 2 * Margin + BarRoom);
    /// <summary>The bar is there only when there is more to see.</summary>
    float BarRoom => Items.Count > numberOfVisibleItems ? 30 : 0;

    internal static T Build<T>(Builder inInside, string inName) where T : CustomDropDown, new()
    {
        var holder = inInside.Group(inName);
        var dropDown = holder.Object.Add<T>();
        holder.Size(420, dropDown.style.Height);
        dropDown.numberOfVisibleItems = dropDown.style.VisibleRows;
        dropDown.mainButton = CustomDropDownItem.Build(holder.Inside(), "Main").Fill();
        dropDown.list = holder.Inside().Card("List", dropDown.style.ListCorner).Hidden();
        dropDown.list.Shadow = Look.Lifted;
        dropDown.list.Object.Add<Canvas>();
        dropDown.scrollView = dropDown.list.Inside().Scroll("Entries", Reading.Program.FromRight);
        dropDown.AddHead(dropDown.list.Inside());
        // Nothing lies over the list: the Escape key finds this before the way out of the whole form.
        var wayOut = dropDown.list.Inside().Button("Way out").LeadsOut().Size(4, 4).At(Anchor.Top, 0, -4);
        wayOut.TakesFocus = false;
        wayOut.OnClick += dropDown.Leave;
        return dropDown;
    }

    protected virtual void AddHead(Builder inList) { }

    /// <summary>Call it once all items are there.</summary>
    public void UpdateLayoutAndSize()
    {
        var height = Items.Count > 0 ? Items[0].GetHeight() : style.RowHeight;
        for (var i = 0; i < Items.Count; i++) Items[i].Edge(Anchor.Top, height, inDistance: i * height);
        scrollView.Content.Object.Get<CanvasGroup>()!.Edge(Reading.Program, Anchor.Top, height * Items.Count, 0, BarRoom);
        scrollView.Fill(Margin, Margin + HeadHeight, Margin, Margin);
        list.Size(ListWidth, 2 * Margin + HeadHeight + height * Math.Clamp(Items.Count, 1, numberOfVisibleItems));
        if (IsExpanded) PlaceList();
    }

    /// <summary>Below the button; above it where the screen ends.</summary>
    void PlaceList()
    {
        // Above all that lies beside the form, also when the form is a pop-up.
        list.Object.Get<Canvas>()!.Order = (Object.Parent?.GetUpwards<Canvas>()?.Order ?? 0) + 1;
        var lowest = Rect.ToWorld(Rect.Min).Y - style.Distance - list.Rect.Height;
        var reading = this is CountriesDropDown ? default : Reading.Program;
        if (lowest >= 8) list.At(reading, Anchor.UpperLeft, 0, -Rect.Height - style.Distance);
        else list.At(reading, Anchor.LowerLeft, 0, Rect.Height + style.Distance);
    }
}

public static class DropDownVerbs
{
    /// <summary>One of several entries in a form.</summary>
    public static CustomDropDown DropDown(this Builder inInside, string inName) => CustomDropDown.Build<CustomDropDown>(inInside, inName);

    /// <summary>The country of a phone number; its list opens wider than the button.</summary>
    public static CountriesDropDown Countries(this Builder inInside, string inName) => CustomDropDown.Build<CountriesDropDown>(inInside, inName).Size(212, 88);
}
