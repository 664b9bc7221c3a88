/*
 * Shows a chapter icon on a square plate, or a placeholder glyph if there is none. Build looks the
 * icon up once and records the result in hasPicture, which nothing here changes later. The glyph
 * is drawn only by Show, so IsMissing has to be set after Build, even if to false.
 */
using Norvel.App;
using Norvel.Engine;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>A picture of a field, or the place where one is missing.</summary>
public sealed class FieldPicture : Component
{
    Box plate = null!;
    Image image = null!;
    /// <summary>
    /// Null if other controls follow in the row; colour and dashed frame then mark the gap alone.
    /// </summary>
    Text? word;
    bool hasPicture;

    public bool IsMissing { set => Show(value); }

    /// <param name="inHasRoom">Nothing follows: a word can stand beside it.</param>
    public static FieldPicture Build(Builder inInside, string inName, int inIcon, bool inHasRoom)
    {
        var plate = inInside.Box(inName, Look.LagoonPale, StaffLook.Corner).Size(StaffLook.Control, StaffLook.Control).Untouchable();
        // An icon number of 0 or less skips the lookup and counts as no picture.
        var picture = inIcon > 0 ? Application.GetChapterIcon(inIcon) : null;
        var image = plate.Inside().Image("Image", picture).Size(44, 44).Untouchable();
        var word = inHasRoom ? plate.Inside().Text("Word", "Picture missing", StaffLook.CaptionSize, 700, Look.CoralLip, TextAnchor.MiddleLeft).At(Anchor.Left, StaffLook.Control + FieldRow.Gap) : null;
        return plate.Object.Add(new FieldPicture { plate = plate, image = image, word = word, hasPicture = picture.IsAlive() });
    }

    void Show(bool inIsMissing)
    {
        plate.Color = inIsMissing ? StaffLook.WrongGround : hasPicture ? Look.LagoonPale : StaffLook.Page;
        (plate.Border, plate.BorderColor, plate.Dash) = (inIsMissing ? 2 : 0, Look.Coral, inIsMissing ? 8 : 0);
        word?.Object.Active = inIsMissing;
        // A real picture keeps its size of 44; only the glyph shrinks to 34 and changes colour.
        if (hasPicture) return;
        image.Size(34, 34);
        image.Picture = Host.Pictures.Glyph("image", inIsMissing ? Look.CoralLip : StaffLook.Off);
    }
}
