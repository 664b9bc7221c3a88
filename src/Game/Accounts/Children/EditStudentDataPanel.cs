using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>What a parent can change about a child.</summary>
public sealed class EditStudentDataPanel : ChildFormPanel
{
    StudentAccountCard? studentAccountCard;

    protected override (string title, string submit) Words
    {
        get
        {
            var name = studentAccountCard?.Data?.fullName ?? "";
            return (name.Length > 0 ? string.Format(null, UiTexts.Get("PupilEditTitle"), name) : UiTexts.Get("PupilEditNoName"), UiTexts.Get("ButtonSave"));
        }
    }

    public static EditStudentDataPanel Build(Builder inScene) => Build<EditStudentDataPanel>(inScene, "Edit child", inIsNew: false);

    public void BindData(StudentAccountCard inCard)
    {
        studentAccountCard = inCard;
        ShowTitle();
        Open(inCard.Data!);
    }

    public override void OnClickSubmit() => Need<EditStudentSystem>().RequestStudentEdit(profileFieldsManager.GetData(), OnRequestCompeted, SayNotSaved);

    void OnRequestCompeted(UserModel inStudent)
    {
        Need<StudentListPanel>().BindStudent(inStudent);
        Close();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        studentAccountCard = null;
    }
}
