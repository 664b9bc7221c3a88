using Norvel.App;
using Norvel.Exercises;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>
/// A question in the list, below its exercise. The chosen one can be moved and deleted; the others show whether they can be played and are saved.
/// </summary>
public sealed partial class QuestionHolderButton : SelectableButton
{
    public Button indexUpButton = null!, indexDownButton = null!, editBtn = null!;

    public QuestionModel Model { get; private set; } = null!;

    /// <summary>Raised with 1 to move the question down, and with -1 to move it up.</summary>
    public event Action<QuestionHolderButton, int>? OnMove;
    public event Action<QuestionHolderButton>? OnRemoveQuestion;

    new void Initialize()
    {
        colors = colors with { selectedBg = Look.Lagoon, selectedTxt = Look.Paper };
        indexUpButton.OnClick += () => OnMove?.Invoke(this, -1);
        indexDownButton.OnClick += () => OnMove?.Invoke(this, 1);
        editBtn.OnClick += () => OnRemoveQuestion?.Invoke(this);
        base.Initialize();
    }

    public void Bind(QuestionModel inModel)
    {
        Model = inModel;
        Unselect();
    }

    public void SetPlace(int inNumber, int inCount)
    {
        LabelText.Value = $"Question {inNumber}";
        SetIndexButtons(inNumber > 1, inNumber < inCount);
    }

    public void SetIndexButtons(bool isUpActive, bool isDownActive)
    {
        indexUpButton.Interactable = isUpActive;
        indexDownButton.Interactable = isDownActive;
    }

    public override void Select()
    {
        base.Select();
        ShowMark();
    }

    public override void Unselect()
    {
        base.Unselect();
        ShowMark();
    }

    /// <summary>Shows whether the question is complete. If a change was not saved, that is shown instead, because it matters more.</summary>
    public void ShowMark()
    {
        if (Model == null) return;
        var isRefused = Application.GetSystem<SavingDesk>() is { } desk && (desk.IsRefused(Model) || Model.Fields.Exists(desk.IsRefused));
        tools.Object.Active = IsSelected && !Need<MenuSystem>().IsGoing;
        refused.Object.Active = !IsSelected && isRefused;
        var isComplete = TemplatesSystem.IsComplete(Model);
        complete.Object.Active = !IsSelected && !isRefused && isComplete;
        incomplete.Object.Active = !IsSelected && !isRefused && !isComplete;
    }

    public override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        OnMove = null;
        OnRemoveQuestion = null;
    }
}
