/*
 * Builds one entry of a drop-down list, or the list's main button, and places its parts. Build
 * creates the parts once and ends with Arrange, which reads the current texts and pictures, so it
 * has to run again when they change. Arrange also works out PreferredWidth, from which the list
 * takes its own width. ShowArrow turns an entry into the main button and has to come before
 * ShowExpanded, which needs the arrow.
 */
using SkiaSharp;

namespace Norvel.Ui;

partial class CustomDropDownItem
{
    const float Gap = 12, Picture = 44;

    readonly DropDownStyle style = DropDownStyle.Current;

    Box chip = null!;

    /// <summary>The width that the item needs to show its text at full size.</summary>
    internal float PreferredWidth { get; private set; }

    public static CustomDropDownItem Build(Builder inParent) => Build(inParent, "Item");

    internal static CustomDropDownItem Build(Builder inParent, string inName)
    {
        var ground = inParent.Box(inName, SKColors.Transparent);
        var item = ground.Object.Add<CustomDropDownItem>();
        var style = item.style;
        // Entries lie 12 inside the list's card, so a radius smaller by 12 keeps both curves
        // parallel.
        ground.Corner = style.ListCorner - Gap;
        ground.Size(400, style.RowHeight);
        item.background = ground;
        item.mainButton = ground.Object.Add<Button>();
        // With the keyboard focus, the item is highlighted as under a pointer: a ring would overlap its neighbours.
        item.mainButton.Face = null;
        var inside = ground.Inside();
        item.icon = inside.Image("Icon").Size(Picture, Picture).Untouchable();
        item.chip = inside.Box("Code", Look.Sand, 12).Size(52, 46).Untouchable();
        item.code = item.chip.Inside().Text("Letters", "", 26, 800, Look.Ink).Fill();
        item.label = inside.Text("Label", "", style.TextSize, 600, Look.Ink);
        item.label.Overflow = style.LongText;
        item.label.Wrap = style.LongText != TextOverflow.Ellipsis;
        item.detail = inside.Text("Detail", "", style.TextSize - 2, 500, Look.InkSoft, TextAnchor.MiddleRight);
        item.tick = inside.Image("Tick", inParent.Host.Pictures.Glyph("check", Look.Lagoon)).Size(36, 36).Untouchable().Hidden();
        item.Arrange();
        return item;
    }

    /// <summary>Adds the arrow, for the item that is the button of its list.</summary>
    public void ShowArrow()
    {
        // A repeated call keeps the arrow that is already there.
        dropArrow ??= this.Inside().Image("Arrow").Size(36, 36).Untouchable();
        mainButton.Face = background;
        background.Color = Look.Paper;
        background.Corner = style.Corner;
        background.Border = style.Border;
        ShowExpanded(false);
        Arrange();
    }

    internal void ShowExpanded(bool inIsExpanded)
    {
        background.BorderColor = inIsExpanded ? Look.Lagoon : style.Frame;
        dropArrow!.Picture = Host.Pictures.Glyph(inIsExpanded ? "up" : "down", Look.InkSoft);
    }

    /// <summary>Arranges the parts in reading direction: country code or picture, label, detail, and then tick or arrow.</summary>
    void Arrange()
    {
        // The space used so far from the starting edge. A hidden chip or icon adds nothing, and a
        // visible chip adds 52 + 12 = 64.
        var from = style.Edge;
        chip.Object.Active = code.Value.Length > 0;
        icon.Object.Active = icon.Picture.IsAlive();
        if (chip.Object.Active)
        {
            chip.At(reading, Anchor.Left, from);
            from += 52 + Gap;
        }
        if (icon.Object.Active)
        {
            icon.At(reading, Anchor.Left, from);
            from += Picture + Gap;
        }
        tick.At(reading, Anchor.Right, -style.Edge);
        dropArrow?.At(reading, Anchor.Right, -18);
        // The room kept at the far end: 58 with an arrow, otherwise enough for the tick even while
        // it is hidden, so that selecting an entry doesn't move its label.
        var to = dropArrow != null ? 18 + 36 + 4 : style.Edge + 36 + Gap;
        var more = detail.Value.Length > 0 ? detail.PreferredWidth + Gap : 0;
        detail.At(reading, Anchor.Right, -to).Size(more, Rect.Height);
        detail.Anchor = reading.End;
        to += more;
        // With an edge of 20, a label of 200 and no chip, icon, detail or arrow, this is 20 + 200
        // + 68 + 2 = 290.
        PreferredWidth = from + label.PreferredWidth + to + 2;
        label.Anchor = reading.Start;
        label.Fill(reading, from, 0, to, 0);
    }
}
