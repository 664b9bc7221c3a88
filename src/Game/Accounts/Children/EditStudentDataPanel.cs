/*
 * Binds the child of a card to the shared form and sends the entered details through
 * EditStudentSystem. On success the student list gets the returned child and the form closes; on
 * failure it stays open with the refusal.
 */
using Norvel.Pupil;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>The form in which a parent changes a child's details.</summary>
public sealed class EditStudentDataPanel : ChildFormPanel
{
    /// <summary>
    /// Set by BindData, which has to run before UpdateData. It is sent along with the entered data
    /// as the state before the edit.
    /// </summary>
    UserModel? child;

    protected override (string title, string submit) Words => ("PupilEditNoName", "ButtonSave");

    public static EditStudentDataPanel Build(Builder inScene) => Build<EditStudentDataPanel>(inScene, "Edit child", inIsNew: false);

    public void BindData(StudentAccountCard inCard)
    {
        child = inCard.Data!;
        Title.Value = child.fullName.Length > 0 ? child.Sentence("PupilEditTitle") : UiTexts.Get(Words.title);
        Open(child);
    }

    public override void UpdateData() => Need<EditStudentSystem>().RequestStudentEdit(child!, profileFieldsManager.GetData(), OnRequestCompeted, ShowRefusal);

    void OnRequestCompeted(UserModel inStudent)
    {
        Need<StudentListPanel>().BindStudent(inStudent);
        Close();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        child = null;
    }
}
