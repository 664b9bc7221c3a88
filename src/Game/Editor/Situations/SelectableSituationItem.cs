/*
 * Builds one row of the situation list, with a picture, a title, a maths mark and a preview
 * button, and fills it again whenever the list reuses it. Build creates the parts and connects the
 * presses once. BindData then sets everything that depends on the situation or the selection, so
 * nothing from the previous situation stays visible.
 */
using Norvel.App;
using Norvel.Editor.Pickers;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Situations;

/// <summary>A situation in the list, which can be previewed and chosen.</summary>
public sealed class SelectableSituationItem : Component
{
    internal const float Height = 100;
    /// <summary>
    /// The title starts at 22 + 72 + 20 = 114, to the right of the picture plate.
    /// </summary>
    const float Edge = 22, Plate = 72, Start = Edge + Plate + 20;

    Box ground = null!, plate = null!;
    Text title = null!, maths = null!;
    Image icon = null!;
    /// <summary>
    /// Width taken at the right by the preview button and its gaps. The maths mark ends where this
    /// begins.
    /// </summary>
    float end;

    public SituationModel Model { get; private set; } = null!;

    internal static SelectableSituationItem Build(Builder inInside, Action<SituationModel> inSelect, Action<SituationModel> inPreview)
    {
        var button = inInside.Button("Situation entry", Look.Paper, StaffLook.Corner);
        var inside = button.Inside();
        var plate = inside.Box("Plate", StaffLook.Page, 12).At(Anchor.Left, Edge).Size(Plate, Plate).Untouchable();
        var preview = inside.StaffPush("Preview entry", "Preview", inGlyph: "eye").At(Anchor.Right, -Edge);
        var item = button.Object.Add(new SelectableSituationItem
        {
            ground = button.Get<Box>()!,
            plate = plate,
            icon = plate.Inside().Image("Picture").Untouchable(),
            title = inside.Text("Title", "", 30, 700, Look.Ink),
            maths = inside.Text("Maths", "maths", StaffLook.CaptionSize, 600, Look.InkSoft, TextAnchor.MiddleRight).At(Anchor.Right, -Edge - preview.Rect.Width - 22).Size(70, 40),
            end = Edge + preview.Rect.Width + 22,
        });
        item.title.Overflow = TextOverflow.Ellipsis;
        // Model is read at the time of the press, so a reused row acts on the situation that it
        // shows now.
        button.OnClick += () => inSelect(item.Model);
        preview.OnClick += () => inPreview(item.Model);
        return item;
    }

    internal void BindData(SituationModel inSituation, bool inIsSelected)
    {
        Model = inSituation;
        ground.Show(SceneBehaviour.Need<EditorColorSystem>().Map[EditorColorGroups.IconItem], inIsSelected ? EntryLook.Chosen : EntryLook.Free);
        plate.Color = inIsSelected ? Look.Paper : StaffLook.Page;
        // An id of 0 or below means no picture. In that case, or if the icon isn't found, a
        // smaller grey glyph is shown.
        var picture = inSituation.iconId > 0 ? Application.GetChapterIcon(inSituation.iconId).OrNull() : null;
        var side = picture != null ? 52 : 32;
        icon.Size(side, side).Picture = picture ?? Host.Pictures.Glyph("image", StaffLook.Off);
        maths.Object.Active = inSituation.isMathematical;
        title.Value = inSituation.title is { Length: > 0 } name ? name : "No title";
        // The direction is read from the laid out text, so the title must be set before.
        title.Anchor = new Reading(title.Layout.RightToLeft).Start;
        // With the maths mark, the title ends 86 earlier: 70 for the mark and 16 for the gap.
        title.Fill(Start, 0, end + (inSituation.isMathematical ? 86 : 0), 0);
    }
}
