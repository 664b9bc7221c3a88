using SkiaSharp;

namespace Norvel.Ui.Staff;

/// <summary>
/// The look of the authoring tool, which staff see all day: cool, flat and dense.
/// Lines are thin, and the button for the next step has the colour for parents.
/// </summary>
public static class StaffLook
{
    static SKColor Hex(uint inRgb) => new(0xFF000000 | inRgb);

    public const float Control = 60, Corner = 14, PanelCorner = 20, TextSize = 26, CaptionSize = 22;

    /// <summary>The largest number of characters in one text. The back-end limits the bytes, and accepts this many characters in any script.</summary>
    public const int MostLetters = 16000;

    public static readonly SKColor
        Page = Hex(0xEDF1F5), Line = Hex(0xD5DCE5), Frame = Hex(0xC3CCD8), Off = Hex(0x8792A8), Used = Hex(0xE9ECF2),
        WrongGround = Hex(0xFFF7F5), Warning = Hex(0xFFF1CF), WarningText = Hex(0x8A5A00);

    /// <summary>For the next step in a bar, dialog or section, such as saving.</summary>
    public static readonly ButtonLook Next = Flat(Look.Lagoon, Look.Paper);
    public static readonly ButtonLook White = Flat(Look.Paper, Look.Ink, Frame);
    /// <summary>For adding something, for a search or a retry, and for a picker's button when something is chosen.</summary>
    public static readonly ButtonLook Outline = Flat(Look.Paper, Look.Lagoon, Look.Lagoon);
    public static readonly ButtonLook Missing = Flat(WrongGround, Look.CoralLip, Look.Coral);
    /// <summary>For leaving and closing, and for other buttons that shouldn't stand out.</summary>
    public static readonly ButtonLook Quiet = Flat(Page, Look.Ink);
    /// <summary>For the chosen one of several buttons, such as that of the open view.</summary>
    public static readonly ButtonLook Chosen = Flat(Look.Ink, Look.Paper);
    /// <summary>For something that belongs to a record, such as a tag.</summary>
    public static readonly ButtonLook Belongs = Flat(Look.LagoonPale, Look.LagoonLip, Look.Lagoon);
    /// <summary>For removing one thing.</summary>
    public static readonly ButtonLook Remove = Flat(Page, Look.CoralLip);
    /// <summary>For confirming what can't be undone.</summary>
    public static readonly ButtonLook Wrong = Flat(Look.Coral, Look.Paper);

    static ButtonLook Flat(SKColor inFace, SKColor inText, SKColor inFrame = default) =>
        new(inFace, SKColors.Transparent, inText) { Frame = inFrame, OffFace = Page, OffText = Off };

    public static ButtonSize Size(float inHeight = Control) => new(inHeight, Corner, 0, TextSize);
}
