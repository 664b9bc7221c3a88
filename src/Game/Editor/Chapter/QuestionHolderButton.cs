using Norvel.App;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Chapter;

/// <summary>A question below its exercise. The chosen one can be moved and deleted; the others tell whether they are complete and saved.</summary>
public sealed partial class QuestionHolderButton : SelectableButton
{
    bool? isComplete;

    public Button indexUpButton = null!, indexDownButton = null!, editBtn = null!;

    public QuestionModel Model { get; private set; } = null!;

    /// <summary>With 1 for down and -1 for up.</summary>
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

    /// <param name="inIsComplete">Nothing while nobody knows.</param>
    public void Bind(QuestionModel inModel, bool? inIsComplete)
    {
        Model = inModel;
        isComplete = inIsComplete;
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

    public void SetIndicatorStatus(bool isCorrect)
    {
        isComplete = isCorrect;
        ShowMark();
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

    /// <summary>What was not saved matters more than what is still missing.</summary>
    public void ShowMark()
    {
        var isRefused = Model != null && Application.GetSystem<SavingDesk>() is { } desk && (desk.IsRefused(Model) || Model.Fields.Exists(desk.IsRefused));
        tools.Object.Active = IsSelected;
        refused.Object.Active = !IsSelected && isRefused;
        indicator.Object.Active = !IsSelected && !isRefused && isComplete != null;
        indicator.Color = isComplete == true ? Look.Leaf : Look.Coral;
    }

    public override void RemoveAllListeners()
    {
        base.RemoveAllListeners();
        OnMove = null;
        OnRemoveQuestion = null;
    }
}
