using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

/// <summary>
/// A button that gives the open question a tag or takes it away. A tag of this subject and level that the question doesn't
/// have can be deleted for all questions.
/// </summary>
public sealed class QuestionTagButton : SceneBehaviour
{
    const float DeleteSide = 40;

    StaffChip chip = null!;
    QuestionModel? question;
    Component busy = null!;
    float widest;

    public Button deleteBtn = null!;

    public LabelModel Model { get; private set; } = null!;
    public bool IsSelected => chip.IsOn;

    /// <summary>Raised when the question has got or lost the tag, which changes the width of the button.</summary>
    public event Action? OnChanged;
    public event Action<QuestionTagButton>? OnDeleted;

    internal static QuestionTagButton Build(Builder inInside, LabelModel inModel, float inWidest)
    {
        var chip = inInside.StaffChip(nameof(QuestionTagButton), inEnd: DeleteSide - 4);
        var tag = chip.Object.Add(new QuestionTagButton { chip = chip, Model = inModel, widest = inWidest });
        tag.deleteBtn = chip.Inside().StaffTool("Delete tag", "close", StaffLook.Remove, DeleteSide).At(Anchor.Right, -10);
        tag.deleteBtn.OnClick += tag.AskToDelete;
        tag.busy = chip.Inside().BusyLamps(inRadius: 4).At(Anchor.Right, -10);
        chip.Button.OnToggle += tag.OnClickBtn;
        return tag;
    }

    public void UpdateQuestion(QuestionModel inQuestion)
    {
        question = inQuestion;
        Show();
    }

    internal void Show()
    {
        var isGoing = Application.GetSystem<SavingDesk>()!.IsGoing(Model);
        chip.Show(Model.label, question!.Tags.Exists(tag => tag.id == Model.id), widest);
        chip.Button.Interactable = !isGoing;
        busy.Object.Active = isGoing;
        deleteBtn.Object.Active = !IsSelected && !isGoing && Application.GetEditorModel()!.labels!.Exists(label => label.id == Model.id);
    }

    void OnClickBtn()
    {
        question!.Tags = IsSelected ? question.Tags.FindAll(tag => tag.id != Model.id) : [.. question.Tags, Model];
        question.UpdateDataBase(null);
        Show();
        if (IsSelected) Object.SiblingIndex = 0;
        OnChanged?.Invoke();
    }

    void AskToDelete()
    {
        // When the response arrives, another question may be open and this button destroyed. The listeners must be notified all the same.
        var told = OnDeleted;
        Need<EditorPopupsSystem>().YesOrNoInfo($"All questions of this subject and level lose {Quotation.Of(Model.label)}.\nWould you delete this tag ?",
            () => Model.DeleteTag(() => told?.Invoke(this)), null);
    }

    public override void ReleaseReferences()
    {
        OnChanged = null;
        OnDeleted = null;
    }
}
