using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Pupil;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Accounts.Profile;

/// <summary>The card with the pupil's picture, name and school year. It also opens the choice of pictures.</summary>
public sealed class ProfileCardManager : SceneBehaviour
{
    const float Inset = 24;
    static readonly SKColor plateColour = new(0xFFFFE6B0);

    PlayerProfilePanel profilePanel = null!;
    UserModel pupil = new();
    IconModel? newSelection;

    public Button selectAvatar = null!, selectAvatarBtn = null!;
    public Image avatar = null!;
    public Text userName = null!, userLevel = null!;

    /// <summary>True when another picture was chosen that isn't saved yet.</summary>
    public bool IsChanged => newSelection != null && newSelection.id != pupil.avatarId;
    public int AvatarId => newSelection?.id ?? pupil.avatarId;

    public static ProfileCardManager Build(Builder inInside, float inWidth, float inHeight)
    {
        var side = inWidth - 2 * Inset;
        var ground = inInside.Card("Card", 48, inFloats: true).Size(inWidth, inHeight);
        var card = ground.Object.Add<ProfileCardManager>();
        var inside = ground.Inside();
        card.selectAvatar = inside.Button("Portrait", plateColour, 32).Size(side, 432).At(Anchor.Top, 0, -Inset);
        // The button with the pen does the same, so only that one takes the keyboard focus.
        card.selectAvatar.TakesFocus = false;
        card.avatar = card.selectAvatar.Inside().Image("Avatar").Size(280, 280).At(Anchor.Center).Untouchable();
        card.selectAvatarBtn = card.selectAvatar.Inside().Tool("Change picture", "pen").At(Reading.Program, Anchor.LowerRight, -20, 12);
        card.userName = inside.Text("Name", "", 48, 800, Look.Ink).Size(side, 96).At(Anchor.Top, 0, -460);
        card.userLevel = inside.Text("Level", "", 32, 600, Look.InkSoft).Size(side, 44).At(Anchor.Top, 0, -556);
        card.userLevel.Overflow = TextOverflow.Shrink;
        return card;
    }

    public void Initialize(PlayerProfilePanel inPanel)
    {
        profilePanel = inPanel;
        selectAvatar.OnClick += OpenSelectAvatarDialog;
        selectAvatarBtn.OnClick += OpenSelectAvatarDialog;
    }

    public void BindData(UserModel inPupil)
    {
        pupil = inPupil;
        newSelection = null;
        avatar.ShowPortrait(pupil.avatarId);
        userName.ShowName(pupil, "HubNoName");
        userName.PreferLines();
        userLevel.Value = pupil.Year();
    }

    public void OpenSelectAvatarDialog() => CareDialog.Open<AvatarSelectDialog>(AddressableObjectsList.AvatarSelector, profilePanel.Object, dialog =>
    {
        dialog.Initialize(this);
        dialog.OpenDialog(AvatarId);
    }, dialog => dialog.OpenDialog(AvatarId));

    /// <summary>Saves the picture at once, with the rest of the form. Until that has succeeded, the picture counts as an unsaved change.</summary>
    public void SetNewAvatar(IconModel inAvatar)
    {
        newSelection = inAvatar;
        avatar.ShowPortrait(inAvatar.id);
        profilePanel.UpdateSubmitButton();
        profilePanel.UpdateServerSideData();
    }

    public override void ReleaseReferences() => newSelection = null;
}
