using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Server;

namespace Norvel.Editor.Arrange;

/// <summary>
/// Moves and copies the chosen exercise or its open question, deletes the exercise, and sets the
/// question's difficulty and tags. The list of exercises beside this panel can be used meanwhile.
/// </summary>
public sealed partial class MenuElementEditor : AppPanel
{
    /// <summary>The exercises in the order that the author is trying out. Only the button "Save order" saves it.</summary>
    List<ExerciseModel> order = [];
    GroupQuestionButton? entry;
    QuestionModel? shown;
    bool isWaiting;

    public Button closeEditor = null!, reorderBtn = null!, delete = null!, copyBtn = null!, moveButton = null!, orderUp = null!, orderDown = null!, questionMode = null!, exerciseMode = null!;
    public TargetChoice target = null!;
    public QuestionTags tags = null!;
    public List<DifficultyButton> difficultyButtons = [];

    static MenuSystem Menu => Need<MenuSystem>();
    static SavingDesk Desk => PermanentController.GetSystem<SavingDesk>()!;
    static ArrangeSystem Arranger => Need<ArrangeSystem>();
    static EditorPopupsSystem Messages => Need<EditorPopupsSystem>();
    static QuestionModel? Question => Menu.QuestionHolder?.Model;

    /// <summary>True to copy or move the whole exercise, false for its open question only.</summary>
    bool IsExercise => !target.IsExercise;

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        closeEditor.OnClick += () =>
        {
            // The Escape key presses this button, too: an open list closes first.
            if (!target.CloseOpenList()) AskBefore(CloseEditor);
        };
        foreach (var (button, press) in (ValueTuple<Button, Action>[])
            [(orderUp, () => ChangeOrder(-1)), (orderDown, () => ChangeOrder(1)), (reorderBtn, Reorder),
                (delete, static () => Menu.RemoveExercise()), (copyBtn, () => AskBefore(CopyElement)), (moveButton, () => AskBefore(MoveElement))])
            button.OnClick += () =>
            {
                // While the panel fades out, its buttons can still be pressed, but no exercise belongs to them any more.
                if (entry != null) press();
            };
        questionMode.OnClick += () => EditExerciseToggle(false);
        exerciseMode.OnClick += () => EditExerciseToggle(true);
        Desk.OnChanged += ShowWaiting;
        target.Initialize();
        target.OnChanged += ShowButtons;
        foreach (var button in difficultyButtons) button.OnClick += (_, difficulty) => ChangeDifficulty(difficulty);
    }

    /// <summary>Opens the panel for the exercise that is chosen in the list.</summary>
    public void Open()
    {
        if (Menu.SelectedGroupQuestion is not { } chosen) return;
        entry = chosen;
        Menu.LoadAll();
        order = [.. Menu.SelectedChapter.Exercises];
        Menu.OnCloseExercise -= Leave;
        Menu.OnCloseExercise += Leave;
        target.Reset();
        target.AskFor(Question != null);
        UpdateTags(Question);
        ShowWaiting();
        mainHolder.VerticalPosition = 1;
        OpenPanel();
    }

    /// <summary>
    /// True while the author is trying out an order that isn't saved. New exercises and questions aren't opened automatically then.
    /// </summary>
    internal bool IsTrying => entry != null && !order.SequenceEqual(Menu.SelectedChapter.Exercises);

    /// <summary>Takes over new and removed exercises of the chapter. The others keep the order that the author is trying out.</summary>
    internal void UpdateExercises()
    {
        if (entry == null) return;
        var exercises = Menu.SelectedChapter.Exercises;
        order = [.. order.Intersect(exercises).Union(exercises)];
        Menu.ShowOrder(order);
        ShowOrder();
    }

    /// <summary>Runs an action that discards the order that the author is trying out. If there is a new one, the author is asked first.</summary>
    internal void AskBefore(Action inGoOn)
    {
        if (IsTrying && !isWaiting) Messages.YesOrNoWarning("The new order is not saved. Go on without it?", inGoOn, null);
        else inGoOn();
    }

    /// <summary>Closes the panel because the author goes on with something else in the chapter.</summary>
    internal void Leave()
    {
        if (IsTrying && !isWaiting) Messages.Toast("The new order was not saved");
        CloseEditor();
    }

    public void CloseEditor()
    {
        if (!IsOpen || entry == null) return;
        entry = null;
        Menu.OnCloseExercise -= Leave;
        // An order that was not saved is discarded.
        Menu.ShowOrder(Menu.SelectedChapter.Exercises);
        ClosePanel();
    }

    /// <summary>Shows the difficulty and tags of the open question, or hides them when no question is open.</summary>
    public void UpdateTags(QuestionModel? inQuestion)
    {
        if (entry == null) return;
        // If the same question is only shown again, the author's choice of the whole exercise stays.
        var isExercise = inQuestion == null || IsExercise && inQuestion == shown;
        shown = inQuestion;
        ShowQuestion(inQuestion);
        if (inQuestion != null)
        {
            foreach (var button in difficultyButtons) button.Initialise(inQuestion.difficultyLevel);
            tags.UpdateQuestion(inQuestion);
        }
        EditExerciseToggle(isExercise);
    }

    void ChangeDifficulty(string inDifficulty)
    {
        if (Question is not { } question) return;
        question.difficultyLevel = inDifficulty;
        question.UpdateDataBase(null);
        foreach (var button in difficultyButtons) button.Initialise(inDifficulty);
    }

    void EditExerciseToggle(bool inIsExercise)
    {
        ShowMode(inIsExercise);
        if (IsExercise != inIsExercise) target.AskFor(!inIsExercise);
        else ShowButtons();
    }

    void ChangeOrder(int inStep)
    {
        var place = order.IndexOf(entry!.Model);
        if (place + inStep < 0 || place + inStep >= order.Count) return;
        (order[place], order[place + inStep]) = (order[place + inStep], order[place]);
        Menu.ShowOrder(order);
        Need<MenuPanel>().ScrollToTarget(entry);
        ShowOrder();
    }

    void Reorder()
    {
        List<ExerciseModel> wanted = [.. order];
        Messages.YesOrNoWarning("Save the exercises in this order?\n" + EditorPopUpText.ReorderExercise, () =>
        {
            ShowWaiting(true);
            Menu.ReorderExercises(wanted, error =>
            {
                ShowWaiting(false);
                if (error == null) Messages.QuickInfo("Exercise Reordered successfully");
                else if (entry != null) Messages.QuickError("The order was not saved");
                if (entry == null) return;
                // If the panel was opened again before this response, it still has the old order.
                order = [.. Menu.SelectedChapter.Exercises];
                Menu.ShowOrder(order);
                ShowOrder();
            });
        }, null);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        if (PermanentController.GetSystem<SavingDesk>() is { } desk) desk.OnChanged -= ShowWaiting;
        (entry, shown) = (null, null);
        order = [];
    }
}
