using SkiaSharp;

namespace Norvel.Ui.Staff;

/// <summary>Staff look at the authoring tool all day: it is cool, flat and dense. No lips, thin lines, and what leads on is in the grown-up's colour.</summary>
public static class StaffLook
{
    static SKColor Hex(uint inRgb) => new(0xFF000000 | inRgb);

    public const float Control = 60, Corner = 14, PanelCorner = 20, TextSize = 26, CaptionSize = 22;

    /// <summary>In any script the back-end takes as many in one text.</summary>
    public const int MostLetters = 16000;

    public static readonly SKColor
        Page = Hex(0xEDF1F5), Line = Hex(0xD5DCE5), Frame = Hex(0xC3CCD8), Off = Hex(0x8792A8), Used = Hex(0xE9ECF2),
        WrongGround = Hex(0xFFF7F5), Warning = Hex(0xFFF1CF), WarningText = Hex(0x8A5A00);

    /// <summary>The one next step of a bar or dialog.</summary>
    public static readonly ButtonLook Next = Flat(Look.Lagoon, Look.Paper);
    public static readonly ButtonLook White = Flat(Look.Paper, Look.Ink, Frame);
    /// <summary>Adds something, or holds something already.</summary>
    public static readonly ButtonLook Outline = Flat(Look.Paper, Look.Lagoon, Look.Lagoon);
    public static readonly ButtonLook Missing = Flat(WrongGround, Look.CoralLip, Look.Coral);
    /// <summary>Leaves and closes.</summary>
    public static readonly ButtonLook Quiet = Flat(Page, Look.Ink);
    /// <summary>The view that is open.</summary>
    public static readonly ButtonLook Chosen = Flat(Look.Ink, Look.Paper);
    /// <summary>One of the things that belong to a record.</summary>
    public static readonly ButtonLook Belongs = Flat(Look.LagoonPale, Look.LagoonLip, Look.Lagoon);
    /// <summary>Removes one thing.</summary>
    public static readonly ButtonLook Remove = Flat(Page, Look.CoralLip);
    /// <summary>Confirms what cannot be undone.</summary>
    public static readonly ButtonLook Wrong = Flat(Look.Coral, Look.Paper);

    static ButtonLook Flat(SKColor inFace, SKColor inText, SKColor inFrame = default) =>
        new(inFace, SKColors.Transparent, inText) { Frame = inFrame, OffFace = Page, OffText = Off };

    public static ButtonSize Size(float inHeight = Control) => new(inHeight, Corner, 0, TextSize);
}
