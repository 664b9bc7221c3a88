using Norvel.App;

namespace Norvel.Accounts.Children;

/// <summary>Another child for the family. Brothers and sisters in the same year are shown first: the child may be there already.</summary>
public sealed class AddStudentPanel : ChildFormPanel
{
    protected override (string title, string submit) Words => ("ParentHomeAddChild", "AddChildButton");

    static AlertPopUp Alert => Need<AlertPopUp>();

    public static AddStudentPanel Build(Builder inScene) => Build<AddStudentPanel>(inScene, "Add child", inIsNew: true);

    public override void ResetPanel()
    {
        var parent = Application.GetPlayerModel()!.parentUser;
        Open(new UserModel { parentId = parent?.id ?? 0, stateId = parent?.stateId ?? 0, address = parent?.address ?? "", Gender = Gender.Female });
        Host.Input.Focus(profileFieldsManager.fullName.InputField);
    }

    public override void UpdateData() => Need<AddStudentSystem>().OnceAllAreHeard(CheckYear);

    void CheckYear()
    {
        var level = profileFieldsManager.GetLevel();
        var there = Application.GetPlayerModel()!.parentChildren?.FindAll(child => child.levelId == level) ?? [];
        if (there.Count == 0) Create();
        else Alert.Show(there, Create, Close);
    }

    public override void Close()
    {
        base.Close();
        Need<AddStudentSystem>().LookForUnheard();
    }

    void Create() => Need<AddStudentSystem>().RequestStudentCreation(profileFieldsManager.GetData());
}
