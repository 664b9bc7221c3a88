using System.Globalization;
using Norvel.App;
using Norvel.Pet.Figure;

namespace Norvel.Accounts.Children;

/// <summary>A child in the list of its parents, with its pet.</summary>
public sealed partial class StudentAccountCard : SceneBehaviour
{
    public event Action<StudentAccountCard>? OnEditStudent, OnSelectStudent;

    public Button mainButton = null!, extraMainButton = null!, editButton = null!;
    public Image avatar = null!;
    public Text userName = null!, userLevel = null!;
    public TumboFigure pet = null!;
    /// <summary>Around the child that played last.</summary>
    public Box activeAccountBorder = null!;
    public bool skipEffects;

    public RectTransform RectTransform => Rect;
    public UserModel? Data { get; private set; }

    public void Initialize()
    {
        mainButton.OnClick += OnClickCard;
        extraMainButton.OnClick += OnClickCard;
        editButton.OnClick += OnEdit;
    }

    public void OnClickCard() => OnSelectStudent?.Invoke(this);
    public void OnEdit() => OnEditStudent?.Invoke(this);

    public void BindData(UserModel inStudentData)
    {
        Data = inStudentData;
        var models = Application.GetPlayerModel();
        userName.Value = inStudentData.fullName;
        userLevel.Value = models?.levels.Find(level => level.id == inStudentData.levelId)?.name ?? "";
        avatar.Picture = models?.avatarIconHolder.GetIcon(inStudentData.avatarId);
        // Nobody has a pet before choosing one.
        pet.Object.Active = inStudentData.tumboId > 0;
        if (inStudentData.tumboId > 0) pet.Variant = inStudentData.tumboId;
        Arrange();
        SetActiveBorder();
    }

    public void SetActiveBorder() => activeAccountBorder.Object.Active = !skipEffects && Data != null && Data.id == LastStudent;

    /// <summary>After a new start only the device remembers.</summary>
    int LastStudent => Application.GetPlayerModel() is not { } models ? 0
        : models.currentStudent?.id ?? (int.TryParse(Host.Settings.Get(models.playerPrefKeys.lastStudentKey), CultureInfo.InvariantCulture, out var id) ? id : 0);

    public void SetAvatar(Picture? inSprite) => avatar.Picture = inSprite;

    /// <summary>Only to be chosen, not edited.</summary>
    public void SetAsAlert() => editButton.Object.Active = false;

    public override void ReleaseReferences()
    {
        OnEditStudent = OnSelectStudent = null;
        Data = null;
    }
}
