using SkiaSharp;

namespace Norvel.Ui;

/// <summary>The colours of a control that can be pressed: of its face, of the lip (the edge below the face), and of its text.</summary>
public sealed record ButtonLook(SKColor Face, SKColor Lip, SKColor Text)
{
    /// <summary>A line around the face, for flat buttons or on a white background.</summary>
    public SKColor Frame { get; init; } = SKColors.Transparent;
    public float FrameWidth { get; init; } = 2;
    public SKColor OffFace { get; init; } = Look.OffFace;
    public SKColor OffText { get; init; } = Look.OffText;
}

/// <summary>The height, corner, lip and text size of buttons, which always belong together.</summary>
public sealed record ButtonSize(float Height, float Corner, float Lip, float TextSize);

/// <summary>The colours and the picture of a subject, for its tiles, its tabs and the background of play. They never mean right or wrong.</summary>
public sealed record SubjectLook(SKColor Face, SKColor Lip, SKColor Pale, SKColor Mid, string Picture);

/// <summary>The program's colours, text sizes and measures, in canvas units.</summary>
public static class Look
{
    static SKColor Hex(uint inRgb) => new(0xFF000000 | inRgb);

    public static readonly SKColor
        Ink = Hex(0x27304F), InkSoft = Hex(0x5F6A89),
        Sun = Hex(0xFFC247), SunLip = Hex(0xE2932A), SunPale = Hex(0xFFF4D8),
        Lagoon = Hex(0x17799A), LagoonLip = Hex(0x0F5A74), LagoonPale = Hex(0xDDF1F6), LagoonPaleLip = Hex(0xA9D8E4), LagoonFrame = Hex(0x8CC9DA),
        Leaf = Hex(0x25904F), LeafLip = Hex(0x18693A), LeafPale = Hex(0xDDF4E3), LeafPaleLip = Hex(0xA9DDB8),
        Coral = Hex(0xDA4F38), CoralLip = Hex(0xB13D2A), CoralPale = Hex(0xFDE7E1), CoralPaleLip = Hex(0xF3BDB1),
        Locked = Hex(0x7E88A2), LockedGround = Hex(0xE3E6EE),
        Paper = Hex(0xFFFFFF), PaperLip = Hex(0xE2D6BE), Cream = Hex(0xFFF8EA), Sand = Hex(0xF3EAD8), Line = Hex(0xE2D6BE),
        Scrim = new(0x1E, 0x27, 0x47, 140),
        OffFace = Hex(0xEAE5DA), OffText = Hex(0x858CA1), UnlitStar = Hex(0xD3D8E6);

    /// <summary>For the pupil's next step. A screen has only one such button.</summary>
    public static readonly ButtonLook Primary = new(Sun, SunLip, Ink);
    /// <summary>For every other choice.</summary>
    public static readonly ButtonLook White = new(Paper, PaperLip, Ink);
    /// <summary>For a parent's next step.</summary>
    public static readonly ButtonLook Adult = new(Lagoon, LagoonLip, Paper);
    /// <summary>For collecting a reward, and for a ticked box.</summary>
    public static readonly ButtonLook Right = new(Leaf, LeafLip, Paper);
    /// <summary>Only for what can't be undone.</summary>
    public static readonly ButtonLook Wrong = new(Coral, CoralLip, Paper);

    public static readonly ButtonSize
        Huge = new(128, 44, 10, 56),
        Large = new(112, 36, 8, 44),
        Medium = new(88, 28, 7, 36),
        Small = new(64, 20, 6, 28);

    public static readonly Shadow Floating = new(12, 32, Ink.WithAlpha(26));
    /// <summary>The shadow of what lies above the screen, such as a card, an open list, or a piece that is being dragged.</summary>
    public static readonly Shadow Lifted = new(20, 40, Ink.WithAlpha(61));

    static readonly SubjectLook
        arabic = new(Hex(0xCF4F86), Hex(0x98305E), Hex(0xFBE4EE), Hex(0xF4CBDD), "memo"),
        french = new(Hex(0x4A7CDC), Hex(0x2D549F), Hex(0xE3ECFC), Hex(0xCBDBF8), "open-book"),
        english = new(Hex(0x7A61D2), Hex(0x523CA3), Hex(0xEBE6FA), Hex(0xD8CFF4), "speech-balloon"),
        maths = new(Hex(0xCF6510), Hex(0x8E4207), Hex(0xFDECD9), Hex(0xF9D6B1), "abacus"),
        science = new(Hex(0x178A79), Hex(0x0D5D51), Hex(0xDAF3EE), Hex(0xB8E5DC), "microscope"),
        other = new(Hex(0xA9763C), Hex(0x76501F), Hex(0xF5EADA), Hex(0xE8D3B5), "globe-showing-europe-africa");

    /// <summary>The looks of all subjects. Their colours also distinguish other things, such as school years, pupils and pairs of cards.</summary>
    public static readonly IReadOnlyList<SubjectLook> Subjects = [arabic, french, english, maths, science, other];

    /// <summary>The pictures of the school years, in their order. Further years start again with the first one.</summary>
    public static readonly IReadOnlyList<string> Years = ["seedling", "herb", "tulip", "sunflower", "deciduous-tree", "evergreen-tree"];

    /// <summary>Returns a subject's look. The languages are recognised by the subject's id, the other subjects by the name of their picture, with blanks or hyphens.</summary>
    public static SubjectLook Subject(int inSubjectId, string? inPicture = null) => inSubjectId switch
    {
        1 => arabic,
        15 => french,
        10 => english,
        _ => Subjects.FirstOrDefault(s => s.Picture == inPicture?.Replace(' ', '-')) ?? other
    };

    /// <summary>Returns a slightly lighter colour, for a control under the mouse pointer.</summary>
    public static SKColor Lighter(SKColor inColor) => Mix(inColor, SKColors.White, 0.04f);

    public static SKColor Mix(SKColor inFrom, SKColor inTo, float inPart) => new(
        (byte)(inFrom.Red + (inTo.Red - inFrom.Red) * inPart),
        (byte)(inFrom.Green + (inTo.Green - inFrom.Green) * inPart),
        (byte)(inFrom.Blue + (inTo.Blue - inFrom.Blue) * inPart),
        (byte)(inFrom.Alpha + (inTo.Alpha - inFrom.Alpha) * inPart));
}
