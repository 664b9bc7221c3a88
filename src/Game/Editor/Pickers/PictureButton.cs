using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>A button that shows a picture, or that there is none yet. A press opens the picker.</summary>
public sealed class PictureButton : Component, IIconReceiver
{
    const float Gap = 14;

    Box plate = null!;
    Image image = null!;
    Text? word;
    Button? change;

    /// <summary>Raised with the id of the chosen picture, which is -1 for none.</summary>
    public event Action<int>? OnChosen;

    public int GetCurrentIcon { get; private set; }
    public bool IsMissing { get; set { field = value; Show(GetCurrentIcon); } }

    /// <param name="inHasRoom">True if there is room beside the button for the text "Picture missing".</param>
    /// <param name="inStandsAlone">True if the field consists only of this picture. A second button beside it then says what a press does.</param>
    public static PictureButton Build(Builder inInside, string inName, int inIcon, bool inHasRoom = false, bool inStandsAlone = false)
    {
        var button = inInside.Button(inName, Look.LagoonPale, StaffLook.Corner).Size(StaffLook.Control, StaffLook.Control);
        var picture = button.Object.Add(new PictureButton { plate = button.Get<Box>()!, image = button.Inside().Image("Image").Untouchable() });
        const float Beside = StaffLook.Control + Gap;
        if (inHasRoom) picture.word = button.Inside().Text("Word", "Picture missing", StaffLook.CaptionSize, 700, Look.CoralLip, TextAnchor.MiddleLeft).At(Anchor.Left, Beside);
        if (inStandsAlone)
        {
            picture.change = button.Inside().StaffPush("Change picture", "Change", inGlyph: "swap").At(Anchor.Left, Beside);
            picture.change.OnClick += picture.Open;
        }
        button.OnClick += picture.Open;
        picture.Show(inIcon);
        return picture;
    }

    void Open() => SceneBehaviour.Need<SelectIconDialogSystem>().OpenChaptersIconsDialog(this, GetCurrentIcon);

    public void SubmitIcon(IconModel inIcon)
    {
        Show(inIcon.id);
        OnChosen?.Invoke(inIcon.id);
    }

    public void Show(int inIcon)
    {
        GetCurrentIcon = inIcon;
        var picture = inIcon > 0 ? Application.GetChapterIcon(inIcon).OrNull() : null;
        plate.Color = IsMissing ? StaffLook.WrongGround : picture != null ? Look.LagoonPale : StaffLook.Page;
        (plate.Border, plate.BorderColor, plate.Dash) = (IsMissing ? 2 : 0, Look.Coral, IsMissing ? 8 : 0);
        word?.Object.Active = IsMissing;
        change?.Object.Active = !IsMissing;
        change?.Dress().Label!.Value = inIcon > 0 ? "Change" : "Choose";
        var side = picture != null ? 44 : 34;
        image.Size(side, side).Picture = picture ?? Host.Pictures.Glyph("image", IsMissing ? Look.CoralLip : StaffLook.Off);
    }
}
