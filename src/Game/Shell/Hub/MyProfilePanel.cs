using Norvel.App;
using Norvel.Messages.Notifications;
using Norvel.Pet.Choice;
using Norvel.Pupil;
using Norvel.Pupil.Pet;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>
/// The card of the pupil who plays. When it is opened, it also shows up to three other children of the family, who can play instead.
/// </summary>
public sealed partial class MyProfilePanel : AppPanel, INewsBell
{
    const int OtherChildren = 3;

    bool isSettingsOpen;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        SetAvatar();
        blur.Object.Active = false;
        myProfileSettingsBtn.OnClick += OpenProfileSettings;
        closeSettingsBtn.OnClick += OpenProfileSettings;
        outside.OnClick += OpenProfileSettings;
        parentWebView.Initialize();
        if (parentSectionBtn != null) parentSectionBtn.OnClick += OpenParentWebView;
        if (parentHomeButton != null) parentHomeButton.OnClick += GoToStudentList;
        if (profileBtn != null) profileBtn.OnClick += GoToProfileScene;
    }

    public void SetAvatar()
    {
        if (Models.currentStudent is not { } pupil) return;
        foreach (var picture in avatars) picture.ShowPortrait(pupil.avatarId);
    }

    // The buttons come from the scene's pool, which may not exist yet when this panel is created. So they are added when the card opens.
    void CreateStudentButtons()
    {
        if (childHolder.Object.Children.Count > 0) return;
        var others = Models.parentChildren?.Where(static child => child.id != Models.currentStudent?.id).Take(OtherChildren).ToList() ?? [];
        othersTitle.Object.Active = others.Count > 0;
        foreach (var child in others)
        {
            var button = Need<PoolSystem>().Spawn<ChildButton>(nameof(ChildButton), childHolder.Object);
            button.OnSelectChildButton += OnSelectStudentButton;
            button.Initialize(child);
            button.Object.SiblingIndex = 0;
        }
        childHolder.Layout();
    }

    public void OpenProfileSettings()
    {
        isSettingsOpen = !isSettingsOpen;
        if (isSettingsOpen) CreateStudentButtons();
        blur.Object.Active = isSettingsOpen;
        if (isSettingsOpen)
        {
            opened.LetPressSoon();
            ShowPortraits();
        }
        CheckProfile();
    }

    // A hidden image doesn't wait for its picture, so the pictures that have arrived since then are set when the card opens.
    void ShowPortraits()
    {
        SetAvatar();
        foreach (var child in childHolder.Object.GetAll<ChildButton>()) child.ShowPortrait();
    }

    /// <summary>Marks the profile button while the pupil's details are incomplete.</summary>
    public void CheckProfile() => profileNotification?.Warn(Models.currentStudent?.HasValidData != true);

    void OpenParentWebView() => parentWebView.OpenWebView(Models.currentStudent!.id, DataBaseManager.GetToken() ?? "", Models.currentStudent.Sentence("PageOnItsWay"));

    public void UpdateNotifications(int inCount) => notificationsButton.SetNotifications(inCount);

    void GoToProfileScene() => Application.LoadPlayerScene(PlayerSceneName.PlayerProfile);

    public void GoToStudentList()
    {
        Application.LoadPlayerScene(PlayerSceneName.ParentHome);
        Need<TumboManager>().StopSystem(true);
    }

    void OnSelectStudentButton(ChildButton inChosen)
    {
        AnalyticsSystem.LogEvent(AnalyticEventNames.LoginStudent);
        Models.Play(inChosen.UserModel!);
    }
}
