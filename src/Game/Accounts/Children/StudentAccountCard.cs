using System.Globalization;
using Norvel.App;
using Norvel.Figure;
using Norvel.Pupil;

namespace Norvel.Accounts.Children;

/// <summary>The card of a child and its pet in the parent's home.</summary>
public sealed partial class StudentAccountCard : SceneBehaviour
{
    bool isInitialised;

    public event Action<StudentAccountCard>? OnEditStudent, OnSelectStudent;

    public Button mainButton = null!, extraMainButton = null!, editButton = null!;
    public Image avatar = null!;
    public Text userName = null!, userLevel = null!;
    public TumboFigure pet = null!;
    /// <summary>The border that marks the child that played last.</summary>
    public Box activeAccountBorder = null!;
    public GlowContainer glowContainer = null!;
    public bool skipEffects;

    public RectTransform RectTransform => Rect;
    public UserModel? Data { get; private set; }

    /// <summary>Cards come from a pool and are initialized several times, but their buttons are bound only once.</summary>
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
        userLevel.Value = inStudentData.Year();
        avatar.ShowPortrait(inStudentData.avatarId);
        // A child has no pet until it has chosen one.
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

    /// <summary>The id of the child that played last. After a restart of the program, only this device's settings know it.</summary>
    int LastStudent => Application.GetPlayerModel() is not { } models ? 0
        : models.currentStudent?.id ?? (int.TryParse(Host.Settings.Get(models.playerPrefKeys.lastStudentKey), CultureInfo.InvariantCulture, out var id) ? id : 0);

    public void SetAvatar(Picture? inSprite) => avatar.Picture = inSprite;

    /// <summary>Removes all listeners before the card returns to the pool. Its next user adds new ones.</summary>
    public void ForgetListeners() => OnEditStudent = OnSelectStudent = null;

    public override void ReleaseReferences()
    {
        ForgetListeners();
        Data = null;
    }
}
