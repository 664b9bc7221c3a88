using Norvel.App;
using Norvel.Server;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Arrange;

/// <summary>A tag that the open question has or may get. One that it doesn't have can be deleted for good.</summary>
public sealed class QuestionTagButton : SceneBehaviour
{
    const float DeleteSide = 40;

    StaffChip chip = null!;
    QuestionModel? question;
    float widest;

    public Button deleteBtn = null!;

    public LabelModel Model { get; private set; } = null!;
    public bool IsSelected => chip.IsOn;

    /// <summary>The tag was given or taken, which changes the width of its button.</summary>
    public event Action? OnChanged;
    public event Action<QuestionTagButton>? OnDeleted;

    internal static QuestionTagButton Build(Builder inInside, LabelModel inModel, float inWidest)
    {
        var chip = inInside.StaffChip(nameof(QuestionTagButton), inEnd: DeleteSide - 4);
        var tag = chip.Object.Add(new QuestionTagButton { chip = chip, Model = inModel, widest = inWidest });
        tag.deleteBtn = chip.Inside().StaffTool("Delete tag", "close", StaffLook.Remove, DeleteSide).At(Anchor.Right, -10);
        tag.deleteBtn.OnClick += tag.AskToDelete;
        chip.Button.OnToggle += tag.OnClickBtn;
        return tag;
    }

    public void UpdateQuestion(QuestionModel inQuestion)
    {
        question = inQuestion;
        Show();
    }

    void Show()
    {
        chip.Show(Model.label, question!.Tags.Exists(tag => tag.id == Model.id), widest);
        deleteBtn.Object.Active = !IsSelected;
    }

    void OnClickBtn()
    {
        question!.Tags = IsSelected ? question.Tags.FindAll(tag => tag.id != Model.id) : [.. question.Tags, Model];
        question.UpdateDataBase(null);
        Show();
        if (IsSelected) Object.SiblingIndex = 0;
        OnChanged?.Invoke();
    }

    void AskToDelete() => Need<EditorPopupsSystem>().YesOrNoInfo("Would you delete this tag ?", () => Model.DeleteTag(() =>
    {
        if (this.IsAlive()) OnDeleted?.Invoke(this);
    }), null);

    public override void ReleaseReferences()
    {
        OnChanged = null;
        OnDeleted = null;
    }
}
