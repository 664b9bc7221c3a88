/*
 * Connects the list of children with the forms and scenes that it leads to. GenerateStudents
 * either sends the parent to the check of names or fills the panel with cards, whose events lead
 * to LoadStudent and EditStudentData. A child added later arrives through the OnAddStudent event
 * of AddStudentSystem. AddStudentCard only puts a card into the panel, so Panel.FixDisplay has to
 * follow before the row fits.
 */
using Norvel.App;
using Norvel.Pet.Choice;
using Norvel.Server;

namespace Norvel.Accounts.Children;

/// <summary>Shows the parent's children, adds and changes them, and opens the hub of the chosen one.</summary>
public sealed class StudentListSystem : AppSystem
{
    PoolSystem? pool;
    StudentListPanel? panel;

    public string cardName = nameof(StudentAccountCard);

    static PlayerModels PlayerModel => Application.GetPlayerModel()!;
    PoolSystem Pool => pool ??= Need<PoolSystem>();
    StudentListPanel Panel => panel = panel.OrNull() ?? Need<StudentListPanel>();

    public void GenerateStudents()
    {
        // While the check is due, no cards are made here. Closing the check clears fixStudents and
        // calls this method again.
        if (PlayerModel is { parentChildren.Count: > 0, parentUser.fixStudents: true })
        {
            AddressableScenesSystem.OpenScene(AddressableScenesList.StudentDataVerification, static () => Need<StudentDataVerificationPanel>().OpenPanel());
            return;
        }
        foreach (var child in PlayerModel.parentChildren ?? []) AddStudentCard(child);
        Panel.FixDisplay();
        Panel.ScrollToFirst();
        Panel.OpenPanel();
        // A parent without children is asked to add one, unless the phone number must be confirmed first. The list is null if the children couldn't be loaded.
        if (PlayerModel is { parentChildren.Count: 0, parentUser.verified: true }) OpenAddStudentPanel();
        this.LetScriptGoOn();
    }

    public void OpenAddStudentPanel()
    {
        // Asked before the scene opens, because afterwards the system is there in either case.
        // Subscribing at each opening would run AddStudent several times and show several cards
        // for one child.
        var isNew = GetSystem<AddStudentSystem>() == null;
        AddressableScenesSystem.OpenScene(AddressableScenesList.AddNewStudent, () =>
        {
            var adding = Need<AddStudentSystem>();
            if (isNew) adding.OnAddStudent += AddStudent;
            adding.Open();
        });
    }

    public void AddStudentCard(UserModel inNewStudent)
    {
        var card = Pool.Spawn<StudentAccountCard>(cardName);
        card.OnSelectStudent += LoadStudent;
        card.OnEditStudent += EditStudentData;
        card.Initialize();
        card.BindData(inNewStudent);
        Panel.AddStudent(card);
    }

    public void AddStudent(UserModel inNewStudent)
    {
        AddStudentCard(inNewStudent);
        // Must come before scrolling: it widens the row for the new card, and it replaces the
        // invitation when this is the first child.
        Panel.FixDisplay();
        Panel.ScrollToLast();
    }

    public void EditStudentData(StudentAccountCard userData) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.StudentData, () => Need<EditStudentSystem>().OpenEditStudent(userData, true));

    public void LoadStudent(StudentAccountCard inStudentCard)
    {
        // AddStudentCard has bound the data before the card gets into the row. A child without a
        // name goes to the form instead of the hub.
        var child = inStudentCard.Data!;
        if (child.fullName.Length > 0) CheckTumboAndLoadScene(child);
        else AddressableScenesSystem.OpenScene(AddressableScenesList.EditStudent, () => Need<EditStudentSystem>().OpenEditStudent(inStudentCard, false));
    }

    /// <summary>Opens the child's hub. A child without a pet chooses one first.</summary>
    public void CheckTumboAndLoadScene(UserModel inStudent)
    {
        AnalyticsSystem.LogEvent(AnalyticEventNames.LoginStudent);
        PlayerModel.Play(inStudent);
    }

    public override void ReleaseReferences()
    {
        // The next use of Pool or Panel looks them up again.
        pool = null;
        panel = null;
    }
}
