using Norvel.App;
using Norvel.Pupil;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.Care;

/// <summary>Moves the current child to another school year, if the parent enters the password.</summary>
public sealed partial class GraduationDialog : CareDialog
{
    const string Refused = "422";

    int levelId;
    // True once the parent has agreed to lose unsaved changes in other forms.
    bool hasAgreed;

    public Button returnButton = null!, submitButton = null!;
    public CustomDropDown levelsDropDown = null!;
    public ParentConsent consent = null!;
    public string rebootAppRequiredMessageId = "NextYearDone";

    static IEnumerable<LevelModel> ForPupils => Models.levels.Where(static level => !level.isDev);
    static IEnumerable<(int, string)> Classes => ForPupils.Select(static level => (level.id, level.name));
    /// <summary>The school year after that of the current child; null if there is none.</summary>
    public static LevelModel? NextLevel => ForPupils.SkipWhile(static level => level.id != Models.currentStudent?.levelId).Skip(1).FirstOrDefault();

    /// <summary>True while the hub asks about a new school year. The child may also stay in the present one.</summary>
    public static bool IsDue => Models.remoteConfig is { btnNextYear: true } && Models.currentStudent is { isUpdated: false, levelUpdated: false } && NextLevel != null;

    /// <summary>Called once, after the dialog was created. Also opens it.</summary>
    public void Initialize()
    {
        returnButton.OnClick += CloseGraduationDialog;
        submitButton.OnClick += SubmitGraduationRequest;
        consent.Initialize("ProfileParentPassword");
        consent.OnChanged += SetSubmitValidity;
        consent.OnSubmitted += SubmitGraduationRequest;
        levelsDropDown.Initialize();
        levelsDropDown.OnSelectNewElement += item =>
        {
            levelId = item.Id;
            SetSubmitValidity();
        };
        InitializeLevelDropDown();
        OpenGraduationDialog();
    }

    public void InitializeLevelDropDown()
    {
        levelId = 0;
        levelsDropDown.SetItems(Classes, levelId, UiTexts.Get("PupilClassChoose"));
    }

    public void OpenGraduationDialog()
    {
        hasAgreed = false;
        words.Value = UiTexts.Get(NextLevel == null ? "NextYearLast" : IsDue ? "NextYearStay" : "NextYearText");
        label.Value = Models.currentStudent.Sentence("NextYearClass");
        consent.parentApprovalButton.SetText(Models.currentStudent.Sentence("ProfileDeleteAgree"));
        SetSubmitValidity();
        Show(true);
        consent.Focus();
    }

    public void CloseGraduationDialog()
    {
        consent.Clear();
        levelsDropDown.CloseDropList();
        Show(false);
    }

    public void SetSubmitValidity()
    {
        var (isSame, isDue) = (levelId == Models.currentStudent?.levelId, IsDue);
        refused.Show(isSame && !isDue ? "NextYearSame" : "");
        submitButton.Interactable = consent.IsGiven && levelId > 0 && (!isSame || isDue);
        submitButton.Dress().Label!.Value = UiTexts.Get(isSame && isDue ? "ButtonSave" : "NextYearButton");
    }

    /// <summary>Asks about unsaved forms first: after the change, the program loads the new school year and all forms are closed.</summary>
    public void SubmitGraduationRequest()
    {
        if (!submitButton.IsInteractable) return;
        if (hasAgreed) SendGraduationRequest();
        else UnsavedForms.Leave(SendGraduationRequest);
    }

    void SendGraduationRequest()
    {
        hasAgreed = true;
        this.LeaveTrace("Submit Graduation Request");
        var request = DataBaseManager.CreatePostRequest(ApiList.UpdateLevel(Models.currentStudent!.id));
        request.form.Add("newLevelId", levelId);
        request.form.Add("password", consent.Password);
        request.isHarmlessTwice = true;
        DataBaseManager.SendRequestGeneric<UserModel>(request, reply => Changed(reply.data), (error, status) =>
        {
            if (consent.ShowWrongPassword(status)) return;
            Host.Log.Error("Error Encountered: " + error);
            refused.Show(status == Refused ? "NextYearRefused" : CareVerbs.WordFor(error, "CareFailed"));
            GoneVerbs.LeaveWhenMissing(status);
        });
    }

    void Changed(UserModel? inStudent)
    {
        refused.Show(inStudent == null ? "CareFailed" : "");
        if (inStudent == null) return;
        if (inStudent.levelId == Models.currentStudent?.levelId) Enter(inStudent);
        else PopUps.QuickInfo(UiTexts.Get(rebootAppRequiredMessageId), () => Enter(inStudent));
    }

    static void Enter(UserModel inStudent)
    {
        Models.currentStudent = inStudent;
        Models.selectedLevel = inStudent.level;
        Models.UpdateUser(inStudent);
        Application.LoadPlayerSceneAnyway(PlayerSceneName.MainLoading);
    }
}
