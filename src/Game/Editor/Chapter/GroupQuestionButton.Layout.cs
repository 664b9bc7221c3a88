/*
 * Builds the list row of an exercise and restyles it when it is chosen or closed. Build creates
 * the controls once and keeps them in fields. Select and Unselect then call Arrange, which sets
 * the look from IsSelected. Bind also ends in Unselect, so a row reused from the pool starts
 * closed.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;
using SkiaSharp;

namespace Norvel.Editor.Chapter;

partial class GroupQuestionButton
{
    const float HeadHeight = 68, Corner = 16, ChipSide = 44;

    static readonly SKColor openGround = new(0xFFEDF6F9);

    Box ground = null!, chip = null!;
    Image glyph = null!, arrow = null!;
    Text indexText = null!;
    ColumnGroup rows = null!;

    internal static GroupQuestionButton Build(Builder inInside)
    {
        var ground = inInside.Box(nameof(GroupQuestionButton), default, Corner).Edge(Anchor.Top, HeadHeight);
        ground.BorderColor = Look.LagoonPaleLip;
        var entry = ground.Object.Add<GroupQuestionButton>();
        entry.ground = ground;
        // Question rows are added as children of this object, so they stack below the head.
        entry.rows = ground.Object.Add<ColumnGroup>();
        ground.Object.Add<SizeFitter>().FitsWidth = false;
        entry.Button = ground.Inside().Button("Head", default, Corner).Edge(Anchor.Top, HeadHeight);
        var inside = entry.Button.Inside();
        entry.chip = inside.Box("Number", StaffLook.Page, 12).At(Anchor.Left, 14).Size(ChipSide, ChipSide).Untouchable();
        entry.indexText = entry.chip.Inside().Text("Number", "", StaffLook.CaptionSize, 800, Look.Ink).Fill();
        entry.glyph = entry.chip.Inside().Image("Kind").Size(26, 26).Untouchable();
        // The chip ends at 14 + 44 = 58, so the text starts 14 after it.
        entry.LabelText = inside.Text("Label", "", StaffLook.TextSize, 700, Look.Ink, TextAnchor.MiddleLeft).Fill(72, 0, 72, 0);
        entry.LabelText.Overflow = TextOverflow.Ellipsis;
        entry.arrow = inside.Image("Arrow", inInside.Host.Pictures.Glyph("down", StaffLook.Off)).At(Anchor.Right, -12).Size(30, 30).Untouchable();
        entry.newQuestionBtn = inside.StaffTool("New question", "plus", StaffLook.Outline, 48).At(Anchor.Right, -14).Hidden();
        // Must follow the creation of newQuestionBtn, because Initialize subscribes to its click.
        entry.Initialize();
        return entry;
    }

    void Arrange()
    {
        ground.Color = IsSelected ? openGround : default;
        ground.Border = IsSelected ? 2 : 0;
        Button.Rect.Height = IsSelected ? HeadHeight - 6 : HeadHeight;
        rows.Padding = IsSelected ? new(0, 5, 0, 8) : default;
        // The arrow and the new-question button share the right edge, so only one shows.
        arrow.Object.Active = !IsSelected;
        newQuestionBtn.Object.Active = IsSelected;
        chip.Color = IsSelected ? Look.Lagoon : StaffLook.Page;
        indexText.Color = IsSelected ? Look.Paper : Look.Ink;
        // Comes last because the glyph takes its tint from indexText.Color.
        ShowKind();
    }
}
