using System.Globalization;
using Norvel.App;
using Norvel.Figure;
using Norvel.Shell.Hub;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>A child in the list of its parents, with its pet.</summary>
public sealed partial class StudentAccountCard : SceneBehaviour
{
    bool isInitialised;

    public event Action<StudentAccountCard>? OnEditStudent, OnSelectStudent;

    public Button mainButton = null!, extraMainButton = null!, editButton = null!;
    public Image avatar = null!;
    public Text userName = null!, userLevel = null!;
    public TumboFigure pet = null!;
    /// <summary>Around the child that played last.</summary>
    public Box activeAccountBorder = null!;
    public GlowContainer glowContainer = null!;
    public bool skipEffects;

    public RectTransform RectTransform => Rect;
    public UserModel? Data { get; private set; }

    /// <summary>Cards are lent again and again: their buttons are bound once.</summary>
    public void Initialize()
    {
        if (isInitialised) return;
        isInitialised = true;
        mainButton.OnClick += OnClickCard;
        extraMainButton.OnClick += OnClickCard;
        editButton.OnClick += OnEdit;
    }

    public void OnClickCard() => OnSelectStudent?.Invoke(this);
    public void OnEdit() => OnEditStudent?.Invoke(this);

    public void BindData(UserModel inStudentData)
    {
        Data = inStudentData;
        userName.ShowName(inStudentData);
        Object.Name = inStudentData.fullName.Length > 0 ? inStudentData.fullName : "Child";
        userLevel.Value = MyProfilePanel.YearOf(inStudentData);
        avatar.ShowPortrait(inStudentData.avatarId);
        // Nobody has a pet before choosing one.
        pet.Object.Active = inStudentData.tumboId > 0;
        if (inStudentData.tumboId > 0) pet.Variant = inStudentData.tumboId;
        Arrange();
        SetActiveBorder();
    }

    public void SetActiveBorder()
    {
        var isActive = !skipEffects && Data != null && Data.id == LastStudent;
        activeAccountBorder.Object.Active = glowContainer.IsActive = isActive;
        if (isActive) glowContainer.StartEffect();
    }

    /// <summary>After a new start only the device remembers.</summary>
    int LastStudent => Application.GetPlayerModel() is not { } models ? 0
        : models.currentStudent?.id ?? (int.TryParse(Host.Settings.Get(models.playerPrefKeys.lastStudentKey), CultureInfo.InvariantCulture, out var id) ? id : 0);

    public void SetAvatar(Picture? inSprite) => avatar.Picture = inSprite;

    /// <summary>Before the card goes back to the pool: whoever gets it next listens anew.</summary>
    public void ForgetListeners() => OnEditStudent = OnSelectStudent = null;

    public override void ReleaseReferences()
    {
        ForgetListeners();
        Data = null;
    }
}
