using SkiaSharp;

namespace Norvel.Ui.Scenery;

public enum SceneryKind
{
    /// <summary>The valley in the morning, for the hub and the choice of a pet.</summary>
    Valley,
    /// <summary>The valley without lamps, behind rows of tiles.</summary>
    Hills,
    /// <summary>The valley with two lamps that fit into half a screen.</summary>
    SignIn,
    /// <summary>The valley with a lamp on each side, for a picture of a child and its pet.</summary>
    Meeting,
    /// <summary>The valley with a row of lamps.</summary>
    Intro,
    /// <summary>The valley at night, with its lamps off.</summary>
    Night,
    /// <summary>For play, chapters and the exercise list, in the subject's colours. Other screens, such as the profile, choose other colours.</summary>
    Play,
    /// <summary>For results and rewards.</summary>
    Evening,
    Parent,
    /// <summary>Rays behind a right answer.</summary>
    Right,
    Wrong
}

/// <summary>A lamp on its post, in units of the drawing.</summary>
readonly record struct LampPlace(float X, float Y, float Radius, float Post = 0);

/// <summary>One background: its drawing, the parts that are left out or drawn elsewhere, and those that move over it.</summary>
sealed record SceneryPlan(string Drawing)
{
    static readonly SKColor wood = new(0xFF8A6A4A), iron = new(0xFF1E2747);
    static readonly string[] clouds = ["cloud-1", "cloud-2", "cloud-3", "cloud-4"], halos = ["halo-1", "halo-2", "halo-3", "halo-4"];
    static readonly LampPlace[] row = [new(300, 775, 28, 130), new(470, 788, 19, 92), new(690, 795, 23, 110), new(1230, 795, 23, 110), new(1450, 788, 19, 92), new(1620, 775, 28, 130)];

    public string[] LeftOut { get; init; } = [];
    public (SKColor, SKColor)[] Colours { get; init; } = [];
    public string[] Clouds { get; init; } = [];
    /// <summary>The ids of the halos in the drawing. A pulsing lamp is shown in the place of each.</summary>
    public string[] Halos { get; init; } = [];
    public LampPlace[] Lamps { get; init; } = [];
    public bool AreLampsLit { get; init; } = true;
    public SKColor Post { get; init; } = wood;
    public SKRect Clearing { get; init; }
    public bool IsMirroredRightToLeft { get; init; }
    /// <summary>True for a picture without movement, as in a form, where it would distract parents from reading.</summary>
    public bool IsStill { get; init; }

    public static SceneryPlan Get(SceneryKind inKind) => inKind switch
    {
        SceneryKind.Valley => new("scene-valley") { LeftOut = [.. clouds, .. halos], Clouds = clouds, Halos = halos },
        SceneryKind.Hills => new("scene-valley") { LeftOut = [.. clouds, "lamps", "clearing"], Clouds = clouds },
        SceneryKind.SignIn => new("scene-valley")
        {
            LeftOut = [.. clouds, "lamps", "clearing"], Clouds = clouds, Clearing = SKRect.Create(660, 848, 600, 84),
            Lamps = [new(690, 765, 28, 108), new(1230, 765, 28, 108)]
        },
        SceneryKind.Meeting => new("scene-valley") { LeftOut = ["lamps", "clearing"], Lamps = [row[0], row[^1]], IsStill = true },
        SceneryKind.Intro => new("scene-valley") { LeftOut = [.. clouds, "lamps", "clearing"], Clouds = clouds, Clearing = SKRect.Create(660, 850, 600, 84), Lamps = row },
        SceneryKind.Night => new("scene-valley")
        {
            LeftOut = [.. clouds, "sun", "lamps", "clearing"], Lamps = row, AreLampsLit = false, Post = iron,
            Colours =
            [
                (Hex(0xA4DDF0), Hex(0x2C3A6B)), (Hex(0xFFF2D2), Hex(0x6C6FA8)), (Hex(0xBFE6C6), Hex(0x4D6788)), (Hex(0x95D5A6), Hex(0x3F6079)),
                (Hex(0x74C78F), Hex(0x33586A)), (Hex(0x4FAE74), Hex(0x33586A)), (Hex(0x9CD6AC), Hex(0x45607D)), (Hex(0xB2E2BE), Hex(0x55708C))
            ]
        },
        SceneryKind.Play => new("scene-play") { IsMirroredRightToLeft = true },
        SceneryKind.Evening => new("scene-evening") { LeftOut = halos, Halos = halos, Post = iron },
        SceneryKind.Parent => new("scene-parent"),
        SceneryKind.Right => new("scene-right"),
        SceneryKind.Wrong => new("scene-wrong"),
        _ => throw new ArgumentOutOfRangeException(nameof(inKind), inKind, null)
    };

    /// <summary>Returns the subject's colours in place of the blue that the drawing for play contains.</summary>
    public static (SKColor, SKColor)[] Dress(SubjectLook inSubject) => [(Hex(0xE3ECFC), inSubject.Pale), (Hex(0xCBDBF8), inSubject.Mid)];

    public IEnumerable<LampPlace> AllLamps(PictureLibrary inPictures)
    {
        foreach (var id in Halos)
        {
            var part = inPictures.Part(Drawing, id);
            yield return new LampPlace(part.Pivot.X, part.Pivot.Y, part.Bounds.Width / 3.5f);
        }
        foreach (var lamp in Lamps) yield return lamp;
    }

    static SKColor Hex(uint inRgb) => new(0xFF000000 | inRgb);
}
