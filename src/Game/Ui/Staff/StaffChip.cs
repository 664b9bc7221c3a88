namespace Norvel.Ui.Staff;

/// <summary>
/// A button for one of several things that can belong to a record, such as a
/// tag. The button has a tick if the thing belongs to the record, and is as wide as its text.
/// </summary>
public sealed class StaffChip : Component
{
    const float Edge = 18, Side = 26, Gap = 8;

    string? offGlyph;
    float end;

    public Button Button { get; private init; } = null!;
    public bool IsOn { get; private set; }

    /// <param name="inOffGlyph">The glyph in place of the tick when the thing doesn't belong to the record.</param>
    /// <param name="inEnd">The space to leave free after the text when the thing doesn't belong to the record.</param>
    internal static StaffChip Build(Builder inInside, string inName, string? inOffGlyph, float inEnd)
    {
        var button = inInside.Push(inName, "", StaffLook.White, StaffLook.Size());
        var chip = button.Object.Add(new StaffChip { Button = button, offGlyph = inOffGlyph, end = inEnd });
        button.Dress().Picture = button.Dress().Content.Inside().Image("Glyph").At(Anchor.Left, Edge).Size(Side, Side).Untouchable();
        button.Dress().Label!.Overflow = TextOverflow.Ellipsis;
        return chip;
    }

    public void Show(string inText, bool inIsOn, float inWidest)
    {
        IsOn = inIsOn;
        var dress = Button.Dress();
        dress.Colours = inIsOn ? StaffLook.Belongs : StaffLook.White;
        var glyph = inIsOn ? "check" : offGlyph;
        dress.Picture!.Object.Active = glyph != null;
        if (glyph != null) dress.SetGlyph(glyph);
        var label = dress.Label!;
        label.Value = inText;
        var (before, behind) = (glyph != null ? Edge + Side + Gap : Edge, inIsOn ? Edge : Edge + end);
        Button.Size(MathF.Min(inWidest, before + label.PreferredWidth + 2 + behind), StaffLook.Control);
        // These distances leave room for one line only.
        label.Fill(before, 14, behind, 14);
    }
}

/// <summary>An area with chips in rows. Its height follows the number of rows.</summary>
public sealed class StaffChips : Component
{
    const float Gap = 12;

    internal static StaffChips Build(Builder inInside, string inName)
    {
        var rows = inInside.Add<CustomGridLayout>(inName);
        rows.spacing = new(Gap, Gap);
        return rows.Object.Add<StaffChips>();
    }

    /// <summary>Arranges the chips. Must be called after all of them got their texts.</summary>
    public void Arrange()
    {
        var rows = Get<CustomGridLayout>()!;
        rows.UpdateLayout();
        Rect.Height = MathF.Max(0, rows.LineCount * (StaffLook.Control + Gap) - Gap);
        // Repeated, because the chips are placed from the edges, and the height has just changed.
        rows.UpdateLayout();
    }
}

public static class StaffChipVerbs
{
    public static StaffChip StaffChip(this Builder inInside, string inName, string? inOffGlyph = null, float inEnd = 0) => Staff.StaffChip.Build(inInside, inName, inOffGlyph, inEnd);
    public static StaffChips StaffChips(this Builder inInside, string inName) => Staff.StaffChips.Build(inInside, inName);
}
