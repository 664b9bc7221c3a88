/*
 * Builds the picture picker's dialog, with fields for name, dates and page size above a grid of
 * eight columns. SelectIconDialogSystem reads the fields through LoadValue, StartDate and EndDate
 * when it puts together a request, and reacts to the events raised here. Build has to come first,
 * because it creates these fields. SetIcons then connects the grid to the system's records, and
 * ShowPictures updates the visible cells whenever a sheet of pictures has been loaded.
 */
using System.Globalization;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>The dialog for choosing a picture by its category, its name or the day on which it was added.</summary>
public sealed class SelectIconDialogView : LibraryDialog
{
    const int Columns = 8;
    const float Gap = 20, EntriesTop = 290, FieldsTop = 211;

    InputDress startDate = null!, endDate = null!, loadValue = null!;

    public event Action? OnApply;
    public event Action<IconModel>? OnZoom, OnEdit;

    public static SelectIconDialogView Build(Builder inScene)
    {
        const float Date = 230, Number = 110, Apart = 16;
        var view = inScene.StaffDialog<SelectIconDialogView>("Pictures", "Choose a picture", Width, Height);
        view.PutTogether("No picture", EntriesTop, Gap, Columns);
        var inside = view.Card.Inside();
        var apply = inside.StaffPush("Apply", "Apply", StaffLook.Outline).At(Anchor.UpperRight, -Edge, -FieldsTop);
        apply.OnClick += () => view.OnApply?.Invoke();
        // The distance from the right side at which the next field begins. Field adds its own
        // width and gap to it, so the calls below run from right to left. Together they add 126 +
        // 246 + 246 = 618, and the search line takes the width that remains.
        var end = Edge + apply.Rect.Width + Apart;
        view.loadValue = Field("Per page", "30", Number);
        view.endDate = Day("To");
        view.startDate = Day("From");
        view.Search = inside.StaffSearch("Search", "Name of a picture").Edge(Anchor.Top, StaffLook.Control, Edge, end, FieldsTop).Labelled("Search");
        view.BuildWaiting(plates =>
        {
            // Three rows of plates imitate the grid while it waits. Plate 10, for example, stands
            // in column 2 and row 1, so its left side is at 2 * 220 = 440, where 220 is a plate of
            // 200 and the gap of 20.
            for (var i = 0; i < 3 * Columns; i++)
                plates.Box("Plate", StaffLook.Page.WithAlpha(110), StaffLook.Corner).At(Anchor.UpperLeft, i % Columns * 220, -(i / Columns) * (RecyclableIconItem.Height + Gap)).Size(200, RecyclableIconItem.Height).Untouchable();
        });
        return view;

        InputDress Field(string inName, string inHint, float inWidth)
        {
            var field = inside.StaffEntry(inName, inHint).Size(inWidth, StaffLook.Control).At(Anchor.UpperRight, -end, -FieldsTop).Labelled(inName);
            field.Field.OnSubmitted += _ => view.OnApply?.Invoke();
            end += inWidth + Apart;
            return field;
        }

        InputDress Day(string inName)
        {
            var field = Field(inName, "Any day", Date);
            // Ten characters are exactly the length of "yyyy-MM-dd".
            field.Field.Limit = 10;
            field.Inside().Image("Glyph", inScene.Host.Pictures.Glyph("date", Look.InkSoft)).At(Anchor.Right, -18).Size(28, 28).Untouchable();
            // A text that isn't a date is marked as wrong and ignored.
            field.Field.OnFinished += text => field.State = text.Length > 0 && DayOf(field).Length == 0 ? EntryState.Wrong : EntryState.Plain;
            return field;
        }
    }

    /// <summary>The number of pictures on a page.</summary>
    public int LoadValue => int.TryParse(loadValue.Field.Value, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var count) ? count : 30;

    /// <summary>The first day of the search in the format "yyyy-MM-dd"; empty for any day.</summary>
    public string StartDate => DayOf(startDate);
    public string EndDate => DayOf(endDate);

    /// <summary>
    /// Returns the typed text itself if it is an exact, existing day, and an empty text otherwise.
    /// 30 February therefore counts as no date, and the request is built without it.
    /// </summary>
    static string DayOf(InputDress inField) =>
        DateOnly.TryParseExact(inField.Field.Value, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out _) ? inField.Field.Value : "";

    /// <summary>
    /// A search by name calls this before it builds its address, so the fields don't show days that
    /// the search leaves out. The state is reset as well, or an emptied field could stay marked as
    /// wrong.
    /// </summary>
    public void ForgetDates()
    {
        foreach (var day in (InputDress[])[startDate, endDate])
        {
            day.Field.Value = "";
            day.State = EntryState.Plain;
        }
    }

    public override void Clear()
    {
        base.Clear();
        ForgetDates();
    }

    internal CategoryButton AddCategory(int inId, string inName, EditorGroupColors inColors, string inPicture) => AddCategory(inId, inName, inColors, inPicture, Width - 2 * Edge);

    /// <summary>
    /// The events are read at the moment of the click, so handlers that are added after this call
    /// are reached too.
    /// </summary>
    internal void SetIcons(Func<int, (IconModel icon, EntryLook look)> inGet, Action<IconModel> inSelect) =>
        List.Setup(RecyclableIconItem.Height, inside => RecyclableIconItem.Build(inside, inSelect, icon => OnZoom?.Invoke(icon), icon => OnEdit?.Invoke(icon)), (item, place) =>
        {
            var (icon, look) = inGet(place);
            item.BindData(icon, look);
        });

    public void ShowPictures()
    {
        // Inactive cells are skipped, as they show no record at the moment.
        foreach (var cell in List.Cells)
            if (cell.Object.Active) ((RecyclableIconItem)cell).ShowPicture();
    }
}
