using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.PopUps;

/// <summary>The look of pop-up cards for pupils, parents and authors.</summary>
/// <param name="Edge">The distance between the card's edge and its content.</param>
/// <param name="Icon">Side of the picture beside the text.</param>
/// <param name="Next">Colours of the button that stands out.</param>
sealed record PopupStyle(float Width, float Corner, float Edge, float Icon, float TitleSize, int TitleWeight, float BodySize, ButtonSize Buttons, ButtonLook Next)
{
    public static readonly PopupStyle
        Question = new(900, 48, 48, 96, 56, 800, 38, Look.Huge, Look.Primary),
        Message = new(760, 48, 48, 88, 44, 700, 34, Look.Large, Look.Primary),
        Details = new(680, 48, 48, 96, 60, 800, 40, Look.Huge, Look.Primary),
        Adult = new(700, 48, 48, 104, 44, 800, 32, Look.Medium, Look.Adult),
        Staff = new(472, 24, 28, 64, 28, 600, 26, new ButtonSize(60, 14, 0, 26), Look.Adult);

    /// <summary>True for the pop-ups of the authoring tool.</summary>
    public bool IsForStaff => this == Staff;
    public float ButtonGap => IsForStaff ? 16 : 28;

    /// <summary>True in the scenes of pupils. Parents and authors get quieter cards.</summary>
    public static bool IsForChildren => Application.Section == AppSection.Player
        && Application.CurrentScene is not (PlayerSceneName.Intro or PlayerSceneName.Authentication or PlayerSceneName.ParentHome or PlayerSceneName.ParentHomeLoading);

    public static SKColor Frame(PopupStyle inStyle) => inStyle.IsForStaff ? new SKColor(0xFFC3CCD8) : Look.Line;
}
