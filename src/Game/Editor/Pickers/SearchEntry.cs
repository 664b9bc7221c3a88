/*
 * Builds a search field whose magnifying glass and text inset change sides with the direction of
 * the typed text, by arranging both once at the start and again after each change.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

public static class SearchEntry
{
    /// <summary>Adds an input field for a search, with a magnifying glass at the side where the text begins.</summary>
    public static InputDress StaffSearch(this Builder inInside, string inName, string inPlaceholder)
    {
        const float Glyph = 28, Edge = 20;
        var entry = inInside.StaffEntry(inName, inPlaceholder);
        var glyph = entry.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("search", Look.InkSoft)).Size(Glyph, Glyph).Untouchable();
        void Arrange()
        {
            // An empty field counts as left to right, whatever its layout says, so clearing a
            // right-to-left text moves the glass back to the left.
            var reading = new Reading(entry.Field.Value.Length > 0 && entry.Field.Text.Layout.RightToLeft);
            entry.Reading = reading;
            glyph.At(reading, Anchor.Left, Edge);
            entry.Field.Text.Object.Parent!.Get<CanvasGroup>()!.Fill(reading, Edge + Glyph + 12, 4, Edge, 4);
        }
        entry.Field.OnChanged += _ => Arrange();
        Arrange();
        return entry;
    }
}
