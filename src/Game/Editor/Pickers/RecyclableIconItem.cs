/*
 * Builds the picture entries that a list reuses for one record after another, and colours entries
 * by their EntryLook. Build makes the controls once, and BindData then gives the entry a record
 * and sets the controls to suit its look. BindData must run before a press or ShowPicture, because
 * both read IconModel. The Show method in EntryVerbs sets the plate and frame, for voice clips as
 * well as pictures.
 */
using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Pickers;

/// <summary>The state of an entry in a picker.</summary>
public enum EntryLook { Free, Chosen, InUse }

/// <summary>A picture in the picker. It can be enlarged and, once it is chosen, renamed.</summary>
public sealed class RecyclableIconItem : Component
{
    internal const float Height = 183;
    const float Tool = 42;

    /// <summary>
    /// Gives the small tools a paper face on the coloured ground of an entry that is chosen or in
    /// use.
    /// </summary>
    static readonly ButtonLook onColour = StaffLook.Quiet with { Face = Look.Paper };

    Box elementBackground = null!;
    Image iconPreview = null!;
    Text iconTitle = null!;
    Button innerBtn = null!, settingButton = null!, iconButtonZoom = null!;

    public IconModel IconModel { get; private set; } = null!;

    internal static RecyclableIconItem Build(Builder inInside, Action<IconModel> inSelect, Action<IconModel> inZoom, Action<IconModel> inEdit)
    {
        var button = inInside.Button("Icon", Look.Paper, StaffLook.Corner);
        var item = button.Object.Add(new RecyclableIconItem { innerBtn = button, elementBackground = button.Get<Box>()! });
        var inside = button.Inside();
        item.iconPreview = inside.Image("Picture").At(Anchor.Top, 0, -34).Size(88, 88).Untouchable();
        item.iconTitle = inside.Text("Name", "", StaffLook.CaptionSize, 600, Look.Ink).Edge(Anchor.Bottom, 40, 8, 8, 12);
        item.iconTitle.Overflow = TextOverflow.Ellipsis;
        item.settingButton = Small("Edit", "pen", Anchor.UpperLeft, 8);
        // The record is read at the press, since IconModel is still null here and changes with
        // each binding. A record captured now would be the wrong one.
        item.settingButton.OnClick += () => inEdit(item.IconModel);
        item.iconButtonZoom = Small("Zoom", "zoom", Anchor.UpperRight, -8);
        item.iconButtonZoom.OnClick += () => inZoom(item.IconModel);
        button.OnClick += () => inSelect(item.IconModel);
        return item;

        Button Small(string inName, string inGlyph, Anchor inCorner, float inX)
        {
            var tool = inside.StaffTool(inName, inGlyph, StaffLook.Quiet, Tool).At(inCorner, inX, -8);
            tool.Get<Box>()!.Corner = 10;
            return tool;
        }
    }

    internal void BindData(IconModel inIcon, EntryLook inLook)
    {
        // This must come before ShowPicture, which reads the picture from IconModel.
        IconModel = inIcon;
        ShowPicture();
        var (isChosen, isInUse) = (inLook == EntryLook.Chosen, inLook == EntryLook.InUse);
        // The entry still holds the values of its former record, so each property is set for both
        // outcomes, not only for the special one.
        iconTitle.Value = isInUse ? "In use now" : inIcon.name.Length > 0 ? inIcon.name : "Icon Name";
        iconPreview.Color = SKColors.White.WithAlpha(isInUse ? (byte)120 : (byte)255);
        elementBackground.Show(SceneBehaviour.Need<EditorColorSystem>().Map[EditorColorGroups.IconItem], inLook);
        // The record in use can't be chosen again, but it can still be edited, as the next line
        // shows its tool.
        innerBtn.Interactable = !isInUse;
        settingButton.Object.Active = isChosen || isInUse;
        settingButton.Dress().Colours = iconButtonZoom.Dress().Colours = isChosen || isInUse ? onColour : StaffLook.Quiet;
    }

    /// <summary>Shows the picture, whose file may be loaded later than its name.</summary>
    internal void ShowPicture() => iconPreview.Picture = IconModel.sprite.OrNull();
}

static class EntryVerbs
{
    /// <summary>Sets the background and the frame of an entry.</summary>
    public static void Show(this Box inEntry, EditorGroupColors inColors, EntryLook inLook)
    {
        var isChosen = inLook == EntryLook.Chosen;
        // A free entry gets the unselected colour and a border of 2, a chosen one the selected
        // colour and 3 in Lagoon, and one in use the disabled colour and no border.
        inEntry.Color = inLook switch { EntryLook.Chosen => inColors.selected, EntryLook.InUse => inColors.disabled, _ => inColors.unselected };
        (inEntry.Border, inEntry.BorderColor) = (isChosen ? 3 : inLook == EntryLook.InUse ? 0 : 2, isChosen ? Look.Lagoon : StaffLook.Line);
    }
}
