namespace Norvel.Ui;

partial class CustomDropDown
{
    const float Margin = 12;

    readonly DropDownStyle style = DropDownStyle.Current;
    Box list = null!;

    /// <summary>The height of what is above the entries, such as a search field.</summary>
    protected virtual float HeadHeight => 0;
    protected virtual float ListWidth => MathF.Max(Rect.Width, Items.Select(static item => item.PreferredWidth).DefaultIfEmpty().Max() + 2 * Margin + BarRoom);
    /// <summary>The width of the scroll bar, which is only there when some entries aren't visible.</summary>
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
        // The Escape key presses the topmost button that leads out. This invisible one closes only the list: otherwise the key would close the whole form.
        var wayOut = dropDown.list.Inside().Button("Way out").LeadsOut().Size(4, 4).At(Anchor.Top, 0, -4);
        wayOut.TakesFocus = false;
        wayOut.OnClick += dropDown.Leave;
        return dropDown;
    }

    protected virtual void AddHead(Builder inList) { }

    /// <summary>Arranges the items. Must be called after all of them were added.</summary>
    public void UpdateLayoutAndSize()
    {
        var height = Items.Count > 0 ? Items[0].GetHeight() : style.RowHeight;
        for (var i = 0; i < Items.Count; i++) Items[i].Edge(Anchor.Top, height, inDistance: i * height);
        scrollView.Content.Object.Get<CanvasGroup>()!.Edge(Reading.Program, Anchor.Top, height * Items.Count, 0, BarRoom);
        scrollView.Fill(Margin, Margin + HeadHeight, Margin, Margin);
        list.Size(ListWidth, 2 * Margin + HeadHeight + height * Math.Clamp(Items.Count, 1, numberOfVisibleItems));
        if (IsExpanded) PlaceList();
    }

    /// <summary>Places the list below the button, or above it if the screen ends there.</summary>
    void PlaceList()
    {
        // The list is drawn above everything else in its form, even if the form is a pop-up.
        list.Object.Get<Canvas>()!.Order = (Object.Parent?.GetUpwards<Canvas>()?.Order ?? 0) + 1;
        var lowest = Rect.ToWorld(Rect.Min).Y - style.Distance - list.Rect.Height;
        var reading = this is CountriesDropDown ? default : Reading.Program;
        if (lowest >= 8) list.At(reading, Anchor.UpperLeft, 0, -Rect.Height - style.Distance);
        else list.At(reading, Anchor.LowerLeft, 0, Rect.Height + style.Distance);
    }
}

public static class DropDownVerbs
{
    /// <summary>Creates a drop-down list for a form.</summary>
    public static CustomDropDown DropDown(this Builder inInside, string inName) => CustomDropDown.Build<CustomDropDown>(inInside, inName);

    /// <summary>Creates the list for the country of a phone number. It opens wider than its button.</summary>
    public static CountriesDropDown Countries(this Builder inInside, string inName) => CustomDropDown.Build<CountriesDropDown>(inInside, inName).Size(212, 88);
}
