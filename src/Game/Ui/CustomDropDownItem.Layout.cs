using Norvel.Engine;
using SkiaSharp;

namespace Norvel.Ui;

partial class CustomDropDownItem
{
    public const float RowHeight = 74;
    const float Edge = 24, Gap = 12, Picture = 44;

    Box chip = null!;

    public static CustomDropDownItem Build(Builder inParent) => Build(inParent, "Item");

    internal static CustomDropDownItem Build(Builder inParent, string inName)
    {
        var ground = inParent.Box(inName, SKColors.Transparent, 16).Size(400, RowHeight);
        var item = ground.Object.Add<CustomDropDownItem>();
        item.background = ground;
        item.mainButton = ground.Object.Add<Button>();
        var inside = ground.Inside();
        item.icon = inside.Image("Icon").Size(Picture, Picture).Untouchable();
        item.chip = inside.Box("Code", Look.Sand, 12).Size(52, 46).Untouchable();
        item.code = item.chip.Inside().Text("Letters", "", 26, 800, Look.Ink).Fill();
        item.label = inside.Text("Label", "", 34, 600, Look.Ink);
        item.label.Overflow = TextOverflow.Shrink;
        item.detail = inside.Text("Detail", "", 32, 500, Look.InkSoft, TextAnchor.MiddleRight);
        item.tick = inside.Image("Tick", inParent.Host.Pictures.Glyph("check", Look.Lagoon)).Size(36, 36).Untouchable().Hidden();
        item.Arrange();
        return item;
    }

    /// <summary>Makes the item the button of its list.</summary>
    public void ShowArrow()
    {
        dropArrow ??= this.Inside().Image("Arrow").Size(36, 36).Untouchable();
        background.Color = Look.Paper;
        background.Corner = 24;
        background.Border = 4;
        ShowExpanded(false);
        Arrange();
    }

    internal void ShowExpanded(bool inIsExpanded)
    {
        background.BorderColor = inIsExpanded ? Look.Lagoon : Look.Line;
        dropArrow!.Picture = Host.Pictures.Glyph(inIsExpanded ? "up" : "down", Look.InkSoft);
    }

    /// <summary>From where reading begins: country or picture, label, and at the end what is more, tick or arrow.</summary>
    void Arrange()
    {
        var (start, end, way) = isFromRight ? (Anchor.Right, Anchor.Left, -1) : (Anchor.Left, Anchor.Right, 1);
        var from = Edge;
        chip.Object.Active = code.Value.Length > 0;
        icon.Object.Active = icon.Picture.IsAlive();
        if (chip.Object.Active)
        {
            chip.At(start, way * from);
            from += 52 + Gap;
        }
        if (icon.Object.Active)
        {
            icon.At(start, way * from);
            from += Picture + Gap;
        }
        tick.At(end, -way * Edge);
        dropArrow?.At(end, -way * 18);
        var to = dropArrow != null ? 18 + 36 + 4 : Edge + 36 + Gap;
        var more = detail.Value.Length > 0 ? detail.PreferredWidth + Gap : 0;
        detail.At(end, -way * to).Size(more, RowHeight);
        detail.Anchor = isFromRight ? TextAnchor.MiddleLeft : TextAnchor.MiddleRight;
        to += more;
        label.Anchor = isFromRight ? TextAnchor.MiddleRight : TextAnchor.MiddleLeft;
        label.Fill(isFromRight ? to : from, 0, isFromRight ? from : to, 0);
    }
}
