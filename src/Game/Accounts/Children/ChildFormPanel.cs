/*
 * Holds what the forms for a new and for an existing child share: the card with its fields, their
 * events and the checks on them. A derived class calls Build once and Open for each child, and
 * supplies the wording and UpdateData.
 */
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>A page of the parent's home with the form of one child.</summary>
public abstract class ChildFormPanel : FormPage
{
    const float Height = 874, SubmitTop = 718, SubmitWidth = 424;

    public ProfileFieldsManager profileFieldsManager = null!;

    protected static T Build<T>(Builder inScene, string inName, bool inIsNew) where T : ChildFormPanel, new()
    {
        // The refusal note ends 24 units above the submit button, which starts at SubmitTop.
        var panel = Begin<T>(inScene, inName, 10, Height, SubmitTop - RefusedNote.Height - 24, SubmitTop, ProfileFieldsManager.Width + 2 * Edge);
        panel.submit.At(Reading.Program, Anchor.UpperRight, -Edge, -SubmitTop).Width(SubmitWidth);
        panel.profileFieldsManager = ProfileFieldsManager.Build(panel.Card.Inside(), "Fields", inIsNew).At(Anchor.Top, 0, -40);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        profileFieldsManager.Initialize();
        profileFieldsManager.OnChanged += Changed;
        profileFieldsManager.OnSubmitted += Submit;
    }

    /// <summary>
    /// The fields are bound before Changed runs, so the form is judged by this child's values and
    /// not by those of the child before.
    /// </summary>
    protected void Open(UserModel inChild)
    {
        profileFieldsManager.BindData(inChild);
        Changed();
        OpenPanel();
    }

    public override bool IsUnsaved => profileFieldsManager.IsUnsaved;
    public override bool IsValid() => profileFieldsManager.HasValidFields();
}
