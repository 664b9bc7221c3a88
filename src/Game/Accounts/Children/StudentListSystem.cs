using Norvel.App;
using Norvel.App.Tools;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>Shows the parent's children, and opens the world of the one that is chosen.</summary>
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
        foreach (var child in PlayerModel.parentChildren ?? []) AddStudentCard(child);
        Panel.FixDisplay();
        Panel.ScrollToFirst();
        Panel.OpenPanel();
        this.LetScriptGoOn();
    }

    public void AddStudentCard(UserModel inNewStudent)
    {
        var card = Pool.Spawn<StudentAccountCard>(cardName);
        card.OnSelectStudent += LoadStudent;
        card.Initialize();
        card.BindData(inNewStudent);
        card.SetAsAlert();
        if (inNewStudent.fullName.Length > 0) card.Object.Name = inNewStudent.fullName;
        Panel.AddStudent(card);
    }

    public void LoadStudent(StudentAccountCard inStudentCard)
    {
        AnalyticsSystem.LogEvent(AnalyticEventNames.LoginStudent);
        PlayerModel.Play(inStudentCard.Data!);
    }

    public override void ReleaseReferences()
    {
        pool = null;
        panel = null;
    }
}
