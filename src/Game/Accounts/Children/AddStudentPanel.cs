using Norvel.App;
using Norvel.Presentation.Extensions;

namespace Norvel.Accounts.Children;

/// <summary>
/// The form for another child of the family. Before adding one, it shows those of the same name or school year: one may be the same child.
/// </summary>
public sealed class AddStudentPanel : ChildFormPanel
{
    protected override (string title, string submit) Words => ("ParentHomeAddChild", "AddChildButton");

    static AlertPopUp Alert => Need<AlertPopUp>();

    public static AddStudentPanel Build(Builder inScene) => Build<AddStudentPanel>(inScene, "Add child", inIsNew: true);

    public override void ResetPanel()
    {
        var parent = Application.GetPlayerModel()!.parentUser;
        Open(new UserModel { parentId = parent?.id ?? 0, stateId = parent?.stateId ?? 0, address = parent?.address ?? "" });
        Host.Keyboard.Focus(profileFieldsManager.fullName.InputField);
    }

    public override void UpdateData() => Need<AddStudentSystem>().OnceAllAreKnown(LookForTwin);

    void LookForTwin()
    {
        var (children, entered) = (Application.GetPlayerModel()!.parentChildren ?? [], profileFieldsManager.GetData());
        // The name is compared first, because one of the two school years may have been entered wrongly.
        var there = children.FindAll(child => child.fullName.WithSingleBlanks().Equals(entered.fullName, StringComparison.OrdinalIgnoreCase));
        if (there.Count == 0) there = children.FindAll(child => child.levelId == entered.levelId);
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
