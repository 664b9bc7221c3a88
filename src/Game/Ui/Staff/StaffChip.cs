namespace Norvel.Ui.Staff;

/// <summary>One of several things that can belong to something. Those that do have a tick. It is as wide as its word.</summary>
public sealed class StaffChip : Component
{
    const float Edge = 18, Side = 26, Gap = 8;

    string? offGlyph;
    float end;

    public Button Button { get; private init; } = null!;
    public bool IsOn { get; private set; }

    /// <param name="inOffGlyph">Stands in place of the tick.</param>
    /// <param name="inEnd">Kept free behind the word of one that doesn't belong.</param>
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
        // One line only.
        label.Fill(before, 14, behind, 14);
    }
}

/// <summary>Chips in rows. It is as high as they need.</summary>
public sealed class StaffChips : Component
{
    const float Gap = 12;

    internal static StaffChips Build(Builder inInside, string inName)
    {
        var rows = inInside.Add<CustomGridLayout>(inName);
        rows.spacing = new(Gap, Gap);
        return rows.Object.Add<StaffChips>();
    }

    /// <summary>Once all have their words.</summary>
    public void Arrange()
    {
        var rows = Get<CustomGridLayout>()!;
        rows.UpdateLayout();
        Rect.Height = MathF.Max(0, rows.LineCount * (StaffLook.Control + Gap) - Gap);
        // They are placed from the edges of the final size.
        rows.UpdateLayout();
    }
}

public static class StaffChipVerbs
{
    public static StaffChip StaffChip(this Builder inInside, string inName, string? inOffGlyph = null, float inEnd = 0) => Staff.StaffChip.Build(inInside, inName, inOffGlyph, inEnd);
    public static StaffChips StaffChips(this Builder inInside, string inName) => Staff.StaffChips.Build(inInside, inName);
}
